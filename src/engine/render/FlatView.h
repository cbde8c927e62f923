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

// The solid meshes of a tree or template as seen along z from far away, drawn without a graphics device. So
// a model gives its own icon and outline, and they can never be out of date.
class FlatView {
  public:
    // In the root's own space, turned by `turn`.
    explicit FlatView(const SceneObject& root, Quaternion turn = {});

    std::shared_ptr<Texture> Picture() const;  // square, and filled by the model
    float CoveredHeight() const;               // the share of the picture's rows that show something
    std::shared_ptr<Mesh> Drawing() const;     // all but flat, in its own colors and light
    // Once around the piece that hangs together with the middle, without the first point again.
    std::vector<Vector2> Outline() const;

  private:
    static constexpr int Size = 256;
    struct Corner {
        Vector3 place;
        Color color;
    };
    struct Pixels {
        std::vector<Color> colors{Size * Size};
        std::vector<float> depths;
    };

    void Gather(const SceneObject& object, const SceneObject& root, Quaternion turn);
    const Pixels& Filled() const;  // takes some milliseconds, once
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
