#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Rect.h"
#include "engine/math/Vector2.h"

namespace engine {

class Texture;

// A corner of a triangle for the Painter.
struct PaintVertex {
    Vector2 position;  // in pixels of the picture, from its lower left corner
    Vector2 texture;   // from 0 to 1, from the texture's lower left corner
    Color color;
};

// Collects flat triangles that are drawn over the finished world, in the order of the calls. The interface is
// painted with it. Triangles with the same texture and clip rectangle are drawn together.
class Painter {
  public:
    // A null texture gives plain colors.
    void Triangles(const Texture* texture, const PaintVertex* vertices, size_t vertexCount,
                   const uint16_t* indices, size_t indexCount);
    // Until PopClip(), only what is inside of this and all earlier rectangles is painted.
    void PushClip(const Rect& pixels);
    void PopClip();

    struct Batch {
        const Texture* texture = nullptr;
        Rect clip;
        bool isClipped = false;
        size_t firstIndex = 0;
        size_t indexCount = 0;
    };
    const std::vector<Batch>& Batches() const { return m_Batches; }
    const std::vector<PaintVertex>& Vertices() const { return m_Vertices; }
    const std::vector<uint32_t>& Indices() const { return m_Indices; }
    void Clear();

  private:
    // The texture coordinates of vertices without a texture. They tell the shader to ignore the texture, so
    // that plain and textured triangles can be in one batch.
    static constexpr Vector2 PlainColor{-1.0f, -1.0f};
    Batch& BatchFor(const Texture* texture);

    std::vector<Batch> m_Batches;
    std::vector<PaintVertex> m_Vertices;
    std::vector<uint32_t> m_Indices;
    std::vector<Rect> m_Clips;
};

}  // namespace engine
