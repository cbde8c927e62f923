/*
 * Builds a mesh by adding the parts of a recipe one after another to the same lists. For each
 * part, Make remembers how many vertices there are, has one function append the body in the part's
 * own space, and lets Place move only what was appended. The bounds are computed once, after the
 * last part has its final place.
 */
#include "engine/render/MeshRecipe.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshMaker.h"

namespace engine {

FIELDS_OF(MeshPart, outline, rectangle, circle, corner, depth, bevel, isFaceted, cells, turned, sides, mesh,
          color, position, rotation, scale)
FIELDS_OF(MeshRecipe, parts)

namespace {

// Adds both ends, so `steps` pieces give one point more: 0 to 90 degrees in 2 steps gives 0, 45
// and 90.
void AddArc(std::vector<Vector2>& outline, Vector2 center, float radius, float from, float to, int steps) {
    for (int i = 0; i <= steps; i++) {
        const float angle =
            (from + (to - from) * static_cast<float>(i) / static_cast<float>(steps)) * DegreesToRadians;
        outline.push_back(center + Vector2(Cos(angle), Sin(angle)) * radius);
    }
}

std::vector<Vector2> OutlineOf(const MeshPart& part) {
    std::vector<Vector2> outline = part.outline;
    // A body needs at least 3 sides to enclose anything.
    const int sides = std::clamp(part.sides, 3, 256);
    if (part.circle > 0.0f) {
        AddArc(outline, {}, part.circle, 0.0f, 360.0f, sides);
        outline.pop_back();  // the first again
    } else if (part.rectangle.width > 0.0f) {
        const Vector2 low = part.rectangle.Min(), high = part.rectangle.Max();
        if (part.corner <= 0.0f) return {low, {high.x, low.y}, high, {low.x, high.y}};
        const float c = part.corner;
        // `sides` counts for a full turn, so each corner gets a quarter: 24 sides give 6 steps, or
        // 7 points per corner. With fewer than 8, a corner is a single straight cut.
        const int steps = std::max(sides / 4, 1);
        AddArc(outline, {high.x - c, high.y - c}, c, 0.0f, 90.0f, steps);
        AddArc(outline, {low.x + c, high.y - c}, c, 90.0f, 180.0f, steps);
        AddArc(outline, {low.x + c, low.y + c}, c, 180.0f, 270.0f, steps);
        AddArc(outline, {high.x - c, low.y + c}, c, 270.0f, 360.0f, steps);
    }
    return outline;
}

void AddCopy(Mesh& mesh, const Mesh& other, Color tint) {
    // The copied triangles count from the other mesh's first vertex. If 100 vertices are here
    // already, its corner 0 has to become 100. This must be read before the vertices are added.
    const auto first = static_cast<uint32_t>(mesh.vertices.size());
    mesh.vertices.insert(mesh.vertices.end(), other.vertices.begin(), other.vertices.end());
    mesh.normals.insert(mesh.normals.end(), other.normals.begin(), other.normals.end());
    mesh.texturePlaces.insert(mesh.texturePlaces.end(), other.texturePlaces.begin(),
                              other.texturePlaces.end());
    for (const Color& c : other.colors)
        mesh.colors.emplace_back(c.r * tint.r, c.g * tint.g, c.b * tint.b, c.a * tint.a);
    for (const uint32_t corner : other.triangles) mesh.triangles.push_back(first + corner);
}

// Normals keep standing upright on what a scale stretches.
void Place(Mesh& mesh, size_t first, const MeshPart& part) {
    const Vector3 s = part.scale;
    // A slope along (1, -1) stretched to twice its width runs along (2, -1). Its normal (1, 1) is
    // still perpendicular only if x is halved, to (0.5, 1). No component of the scale may be 0.
    const Vector3 inverse(1.0f / s.x, 1.0f / s.y, 1.0f / s.z);
    for (size_t i = first; i < mesh.vertices.size(); i++) {
        // Scale comes first, then rotation, then position. Normals are read by the same index, so
        // whatever adds a vertex has to add its normal too.
        mesh.vertices[i] = part.rotation * Scale(mesh.vertices[i], s) + part.position;
        mesh.normals[i] = (part.rotation * Scale(mesh.normals[i], inverse)).Normalized();
    }
}

}  // namespace

void MeshRecipe::Make(Mesh& mesh) const {
    for (const MeshPart& part : parts) {
        const size_t first = mesh.vertices.size();
        // The first match decides: a part with a mesh ignores its cells and outline, and a faceted
        // part ignores `turned`.
        if (part.mesh)
            AddCopy(mesh, *part.mesh, part.color);
        else if (part.cells.x > 0.0f)
            AddSheet(mesh, part.rectangle, ToInt(part.cells.x), ToInt(part.cells.y), part.color);
        else if (part.isFaceted)
            AddFaceted(mesh, OutlineOf(part), {part.depth, part.bevel, part.color});
        else if (part.turned.empty())
            AddExtruded(mesh, OutlineOf(part), {part.depth, part.bevel, part.color});
        else
            AddTurned(mesh, part.turned, {std::clamp(part.sides, 3, 256), part.color});
        Place(mesh, first, part);
    }
    mesh.RecalculateBounds();
}

}  // namespace engine
