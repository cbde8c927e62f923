#pragma once

#include <span>

#include "engine/content/Fields.h"
#include "engine/math/Color.h"
#include "engine/math/Rect.h"
#include "engine/math/Vector3.h"

// Solid bodies from outlines, added to a mesh in its own space.
namespace engine {

class Mesh;

struct Extrusion {
    float depth = 1.0f;  // along z, half of it to each side
    float bevel = 0.0f;  // how far the edges of both faces are rounded off
    Color color = Color::White();
};
// The outline may run either way round, but must not cross itself.
void AddExtruded(Mesh& mesh, std::span<const Vector2> outline, const Extrusion& settings);

// A stone: flat walls along the outline, and on both sides a dome of uneven facets, `bevel` high. The middle
// of the outline must see all of it.
void AddFaceted(Mesh& mesh, std::span<const Vector2> outline, const Extrusion& settings);

// A flat rectangle that faces the viewer, cut into triangles that share no vertex.
void AddSheet(Mesh& mesh, const Rect& area, int columns, int rows, Color color);

struct Turning {
    int sides = 24;
    Color color = Color::White();
};
// A profile of radius (x) and height (y) turned about the y axis. Ends away from the axis stay open.
void AddTurned(Mesh& mesh, std::span<const Vector2> profile, const Turning& settings);

// The outline alone, facing the viewer.
void AddFace(Mesh& mesh, std::span<const Vector2> outline);

// A round spot that faces the viewer and fades to nothing towards its rim.
void AddBlur(Mesh& mesh, float radius, int sides);

struct SizedPoint {
    Vector3 place;
    float size = 1.0f;
};
// A branch or a pipe, as thick at each point as its size says (the radius). Its ends are closed.
void AddTube(Mesh& mesh, std::span<const SizedPoint> path, int sides);
void AddBall(Mesh& mesh, const SizedPoint& ball, int sides);

// A line around a cliff. Its color and glow are those of the wall below it.
struct CliffLedge {
    FIELDS(CliffLedge)
    float y = 0.0f;
    float inset = 0.0f;    // how far it lies inside the ground plan,
    float rough = 0.0f;    // and how much further at most, here and there
    float wave = 0.0f;     // how far it strays up and down
    bool isSheer = false;  // it goes in and out where the ledge below does
    Color color = Color::White();
    float glow = 0.0f;
};
// Walls of facets from ledge to ledge, the lowest first, and a lid on the last. The plan is in x and z.
void AddCliff(Mesh& mesh, std::span<const Vector2> plan, std::span<const CliffLedge> ledges, float facet);

}  // namespace engine
