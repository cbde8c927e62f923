#pragma once

#include <span>

#include "engine/math/Color.h"
#include "engine/math/Rect.h"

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

}  // namespace engine
