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

// One body of a mesh in content/: made in one of several ways, finished, posed, and repeated.
struct MeshPart {
    FIELDS(MeshPart)
    std::string name;  // for who reads the file
    // An outline, given depth. Without any it is a single face, as in the sky.
    std::vector<Vector2> outline;
    Rect rectangle;             // in place of an outline
    float circle = 0.0f;        // the radius, in place of an outline
    std::vector<Vector3> path;  // in place of an outline: a band along it,
    float width = 0.0f;         // this wide
    float corner = 0.0f;  // how far the corners of a rectangle, outline, path or turned profile are rounded
    std::vector<float> corners;  // the same for each point of these; the last one holds for the rest
    int rounding = 0;            // how often the outline's corners are cut off
    float depth = 1.0f;
    float bevel = 0.0f;
    Vector2 taper{1.0f, 1.0f};  // the size of the far face, as a share of the near one's
    bool isFaceted = false;     // like a stone: the bevel is the height of a dome on each side
    // Or one of these.
    Vector2 cells;                     // columns and rows: the rectangle is a sheet without depth
    Vector3 box;                       // its size; it stands on the origin
    float ball = 0.0f;                 // its radius
    float radius = 0.0f;               // of a rod along the path, with round ends
    std::vector<Vector2> turned;       // radius and height, turned about the y axis
    std::vector<SizedPoint> tube;      // along these points, each with its radius
    float blur = 0.0f;                 // radius of a flat spot that fades to nothing: a shade, a halo
    std::vector<CliffLedge> ledges;    // a cliff, whose ground plan (x, z) is the outline
    std::shared_ptr<const Mesh> mesh;  // in its own colors, times the one below
    std::vector<MeshPart> parts;       // likewise
    int sides = 24;                    // of what is round
    float facet = 1.0f;                // how wide a cliff's facets are: more than its ledges are inset

    Color color = Color::White();
    std::optional<Color> footColor;  // the color turns into this one towards the lowest point
    float glow = 0.0f;               // 1: it shines in its own color, whatever light there is
    float rough = 0.0f;              // how far its corners stray
    bool isFlat = false;             // every triangle shows as a facet
    float mottle = 0.0f;             // how much its facets, or else its copies, differ in brightness

    Vector3 position;
    Quaternion rotation;
    Vector3 scale{1.0f, 1.0f, 1.0f};
    float size = 1.0f;  // times the scale

    int copies = 1;  // each a step further than the last, and turned further about the origin
    Vector3 step;
    Quaternion turn;
    std::vector<SizedPoint> at;  // all of that once at each of these places, in its size
    Vector3 scatter;             // by chance, but always alike: how far a copy strays each way,
    float vary = 0.0f;           // by which share its size differs,
    float spin = 0.0f;           // and by how many degrees it is turned about its own y axis
};

struct MeshRecipe {
    FIELDS(MeshRecipe)
    std::vector<MeshPart> parts;

    void Make(Mesh& mesh) const;
};

}  // namespace engine
