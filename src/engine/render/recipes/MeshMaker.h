#pragma once

#include <span>

#include "engine/content/Fields.h"
#include "engine/math/Color.h"
#include "engine/math/Rect.h"
#include "engine/math/Vector3.h"

// Adds solid bodies to a mesh, mostly made from outlines. Used by MeshRecipe.
namespace engine {

class Mesh;

struct Extrusion {
    float depth = 1.0f;  // along z, from -depth / 2 to depth / 2
    float bevel = 0.0f;  // how far the edges of both faces are cut off
    Color color = Color::White();
};
// The outline may have either direction, but must not cross itself.
void AddExtruded(Mesh& mesh, std::span<const Vector2> outline, const Extrusion& settings);

// Adds a stone: it has flat walls along the outline, and on both sides a dome of uneven facets that is
// `bevel` high. No part of the outline may be hidden from its middle.
void AddFaceted(Mesh& mesh, std::span<const Vector2> outline, const Extrusion& settings);

// Adds a flat rectangle that faces the viewer, divided into triangles that share no vertex.
void AddSheet(Mesh& mesh, const Rect& area, int columns, int rows, Color color);

struct Turning {
    int sides = 24;
    Color color = Color::White();
};
// Rotates a profile about the y axis. In the profile, x is the radius and y the height. Ends that aren't on
// the axis stay open.
void AddTurned(Mesh& mesh, std::span<const Vector2> profile, const Turning& settings);

// Adds only the outline's area, facing the viewer.
void AddFace(Mesh& mesh, std::span<const Vector2> outline);

// Adds a round spot that faces the viewer and gets transparent towards its rim.
void AddBlur(Mesh& mesh, float radius, int sides);

// A point with a size; for tubes and balls the size is the radius.
struct SizedPoint {
    Vector3 position;
    float size = 1.0f;
};
// Adds a branch or a pipe whose radius changes from point to point. Its ends are closed.
void AddTube(Mesh& mesh, std::span<const SizedPoint> path, int sides);
void AddBall(Mesh& mesh, const SizedPoint& ball, int sides);

// A line around a cliff, at one height. `color` and `glow` belong to the wall below it.
struct CliffLedge {
    FIELDS(CliffLedge)
    float y = 0.0f;
    float inset = 0.0f;    // distance from the ground plan inwards
    float rough = 0.0f;    // largest random distance in addition
    float wave = 0.0f;     // largest random distance up or down
    bool isSheer = false;  // uses the same random distances as the ledge below, which makes the wall vertical
    Color color = Color::White();
    float glow = 0.0f;
};
// Adds a cliff with walls of facets between its ledges, the lowest first, and a lid on the last. `plan` is
// the outline seen from above, in x and z. `facet` is the width of the facets.
void AddCliff(Mesh& mesh, std::span<const Vector2> plan, std::span<const CliffLedge> ledges, float facet);

}  // namespace engine
