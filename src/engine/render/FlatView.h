#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Quaternion.h"

namespace engine {

struct Mesh;
class SceneObject;
class Texture;

// Draws the opaque meshes of an object tree or template as seen along z from far away. This needs no graphics
// device. It makes the icons and outlines of models, so that they always match the model.
class FlatView {
  public:
    // Uses the root's local space, rotated by `turn`.
    explicit FlatView(const SceneObject& root, Quaternion turn = {});

    std::shared_ptr<Texture> Picture() const;  // square and filled by the model
    float CoveredHeight() const;  // the share of the picture's rows that contain a part of the model
    // The model as an almost flat mesh, with its colors and light included.
    std::shared_ptr<Mesh> Drawing() const;
    // The outline of the connected area in the middle, as a polygon in the units of the root.
    std::vector<Vector2> Outline() const;

  private:
    static constexpr int Size = 256;
    struct Corner {
        Vector3 position;
        Color color;
    };
    struct Pixels {
        std::vector<Color> colors{Size * Size};
        std::vector<float> depths;
    };

    void Gather(const SceneObject& object, const SceneObject& root, Quaternion turn);
    const Pixels& Filled() const;  // draws the pixels at the first call, which takes some milliseconds
    void Fill(Pixels& pixels, const uint32_t* triangle) const;
    bool IsCovered(int x, int y) const;
    std::vector<Vector2> Border() const;  // in pixels

    std::vector<Corner> m_Corners;
    std::vector<uint32_t> m_Triangles;  // three corners each
    Vector2 m_Origin;
    float m_PixelSize = 1.0f;
    mutable std::optional<Pixels> m_Pixels;
};

}  // namespace engine
