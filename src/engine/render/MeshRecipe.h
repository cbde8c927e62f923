#pragma once

#include <memory>
#include <vector>

#include "engine/content/Fields.h"
#include "engine/math/Color.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Rect.h"

namespace engine {

class Mesh;

// One body of a mesh in content/meshes/: an outline given depth, a profile turned about the y axis, or
// another mesh.
struct MeshPart {
    FIELDS(MeshPart)
    std::vector<Vector2> outline;
    Rect rectangle;       // in place of an outline
    float circle = 0.0f;  // the radius, in place of an outline
    float corner = 0.0f;  // radius of a rectangle's corners
    float depth = 1.0f;
    float bevel = 0.0f;
    bool isFaceted = false;            // like a stone: the bevel is the height of a dome on each side
    Vector2 cells;                     // columns and rows: the rectangle is a sheet without depth
    std::vector<Vector2> turned;       // radius and height
    int sides = 24;                    // of what is round
    std::shared_ptr<const Mesh> mesh;  // in its own colors, times the one below
    Color color = Color::White();
    Vector3 position;
    Quaternion rotation;
    Vector3 scale{1.0f, 1.0f, 1.0f};
};

struct MeshRecipe {
    FIELDS(MeshRecipe)
    std::vector<MeshPart> parts;

    void Make(Mesh& mesh) const;
};

}  // namespace engine
