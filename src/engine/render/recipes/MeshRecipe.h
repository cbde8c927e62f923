#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/content/Fields.h"
#include "engine/math/Color.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Rect.h"
#include "engine/render/recipes/MeshMaker.h"

namespace engine {

class Mesh;

// One body of a mesh in content/. The first fields describe its shape, the others its color, its place and
// its copies.
struct MeshPart {
    FIELDS(MeshPart)
    std::string name;  // only for readers of the file
    // The usual shape is an outline with some depth. If the depth is 0, it is a flat face, as in the sky.
    std::vector<Vector2> outline;
    Rect rectangle;             // instead of an outline
    float circle = 0.0f;        // radius of a circle, instead of an outline
    std::vector<Vector3> path;  // instead of an outline: the middle of a strip
    float width = 0.0f;         // width of that strip
    float corner = 0.0f;  // how much the corners of a rectangle, outline, path or turned profile are rounded
    // Instead of `corner`: one value for each point; the last one applies to all further points.
    std::vector<float> corners;
    int rounding = 0;  // how often the corners of the outline are cut off, up to 4 times
    float depth = 1.0f;
    float bevel = 0.0f;
    Vector2 taper{1.0f, 1.0f};  // size of the far face relative to the near one
    bool isFaceted = false;     // looks like a stone; `bevel` is then the height of a dome on each side
    // Instead of an outline with depth, a part can have one of the following shapes.
    Vector2 cells;        // a flat sheet in the area of `rectangle`, with this number of columns and rows
    Vector3 box;          // a box of this size that stands on the origin
    float ball = 0.0f;    // a ball with this radius
    float radius = 0.0f;  // a rod along `path` with this radius and round ends
    std::vector<Vector2> turned;   // a profile of radius and height that is rotated about the y axis
    std::vector<SizedPoint> tube;  // a tube through these points, each with its radius
    // A flat round spot with this radius that gets transparent towards its rim, such as a shadow or halo.
    float blur = 0.0f;
    std::vector<CliffLedge> ledges;  // a cliff with these ledges; the outline is its ground plan, in x and z
    std::shared_ptr<const Mesh> mesh;  // another mesh; its colors are multiplied by the one below
    std::vector<MeshPart> parts;       // further parts; their colors are multiplied by the one below
    int sides = 24;                    // number of sides of round shapes
    float facet = 1.0f;                // width of a cliff's facets; must be more than the inset of its ledges

    Color color = Color::White();
    std::optional<Color> footColor;  // color of the lowest point; it changes gradually to `color` at the top
    float glow = 0.0f;               // from 0 to 1, where neither light nor haze changes the color
    float rough = 0.0f;              // largest random distance by which corners move
    bool isFlat = false;             // makes each triangle visible as a flat facet
    float mottle = 0.0f;  // how much the facets, or the copies if isFlat is false, differ in brightness

    Vector3 position;
    Quaternion rotation;
    Vector3 scale{1.0f, 1.0f, 1.0f};
    float size = 1.0f;  // factor for the scale

    int copies = 1;  // number of copies; `step` and `turn` are applied once more for each further copy
    Vector3 step;
    Quaternion turn;
    std::vector<SizedPoint> at;  // repeats all copies at each of these places, multiplied by its size
    // Random differences between the copies, the same each time the mesh is made.
    Vector3 scatter;    // largest distance along each axis
    float vary = 0.0f;  // largest difference in size, as a share
    float spin = 0.0f;  // largest rotation about the copy's own y axis, in degrees
};

// The content of a mesh file in content/.
struct MeshRecipe {
    FIELDS(MeshRecipe)
    std::vector<MeshPart> parts;

    // The lowest vertices belong to the second bone, so that a renderer can stretch the mesh downwards.
    void Make(Mesh& mesh) const;
};

}  // namespace engine
