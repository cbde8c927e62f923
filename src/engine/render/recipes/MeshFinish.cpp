/*
 * Recolors, bends, facets, reorders and copies meshes in place. The steps work on parallel lists,
 * where one index names a vertex, its normal, uv and color, and its glow if there is one. Their
 * order matters: roughening leaves the normals as they were, and breaking into facets computes new
 * ones, while moving transparent triangles last has to follow any step that changes the alpha or
 * adds a copy.
 */
#include "engine/render/recipes/MeshFinish.h"

#include <algorithm>
#include <span>

#include "engine/math/Numbers.h"
#include "engine/render/Mesh.h"

namespace engine {
namespace {

Color Brightened(Color color, float factor) {
    return {color.r * factor, color.g * factor, color.b * factor, color.a};
}

template <class T>
void Append(std::vector<T>& list, const std::vector<T>& more) {
    list.insert(list.end(), more.begin(), more.end());
}

// Gives each corner of a triangle an item of its own.
template <class T>
void Unshare(std::vector<T>& list, const std::vector<uint32_t>& corners) {
    if (list.empty()) return;
    std::vector<T> own;
    own.reserve(corners.size());
    // The list of glows may be shorter than that of the vertices, because AddCopy lengthens it
    // only for a copy that glows. Corners past its end get the default.
    for (const uint32_t corner : corners) own.push_back(corner < list.size() ? list[corner] : T());
    list = std::move(own);
}

}  // namespace

// Places that are about a hundredth apart get different dice. The large primes spread their seeds.
Random RandomAt(Vector3 position) {
    const auto whole = [](float value) { return static_cast<uint32_t>(RoundToInt(value * 97.0f)); };
    Random random(whole(position.x) * 73856093u ^ whole(position.y) * 19349663u ^
                  whole(position.z) * 83492791u);
    random.Next();  // similar seeds give similar first numbers
    return random;
}

void Paint(Mesh& mesh, Color top, Color foot) {
    if (top == foot && top == Color::White()) return;
    mesh.RecalculateBounds();
    // The minimum keeps a flat mesh from dividing by 0; all of it then gets the color of the foot.
    const float low = mesh.bounds.Min().y, height = std::max(mesh.bounds.Max().y - low, 1e-6f);
    for (size_t i = 0; i < mesh.colors.size(); i++) {
        // In a mesh that reaches from 2 to 6, a vertex at 3 is a quarter of the way from `foot` to
        // `top`.
        const Color own = mesh.colors[i], tint = Lerp(foot, top, (mesh.vertices[i].y - low) / height);
        mesh.colors[i] = {own.r * tint.r, own.g * tint.g, own.b * tint.b, own.a * tint.a};
    }
}

// The scale depends on z. To stay perpendicular to the surface, a normal is divided by the scale, and leans
// by how fast the scale changes.
void Taper(Mesh& mesh, float depth, Vector2 farScale) {
    if (depth <= 0.0f) return;
    const Vector2 slope = (farScale - Vector2(1.0f, 1.0f)) / depth;
    for (size_t i = 0; i < mesh.vertices.size(); i++) {
        Vector3 &vertex = mesh.vertices[i], &normal = mesh.normals[i];
        // The body must be centered at z = 0, so that its near face is at -depth / 2, where the
        // scale is 1.
        const float distance = vertex.z + depth / 2.0f;
        // The lower limit lets a body end almost in a point, without dividing by 0 or turning
        // inside out.
        const Vector3 scale(std::max(1.0f + slope.x * distance, 0.01f),
                            std::max(1.0f + slope.y * distance, 0.01f), 1.0f);
        const Vector2 across(normal.x / scale.x, normal.y / scale.y);
        // Needs the vertex as it was before scaling, so the normal has to be changed first.
        const float lean = across.x * vertex.x * slope.x + across.y * vertex.y * slope.y;
        normal = Vector3(across, normal.z - lean).Normalized();
        vertex = Scale(vertex, scale);
    }
}

void Roughen(Mesh& mesh, float distance) {
    for (Vector3& vertex : mesh.vertices) {
        Random random = RandomAt(vertex);
        // Braces evaluate the three calls from left to right; with parentheses, the order would be
        // up to the compiler.
        vertex += Vector3{random.Next(), random.Next(), random.Next()} * distance;
    }
}

void BreakIntoFacets(Mesh& mesh, float mottle) {
    // The lists are spread out before the loop below overwrites the indices by which they are
    // read.
    Unshare(mesh.vertices, mesh.triangles);
    Unshare(mesh.normals, mesh.triangles);
    Unshare(mesh.uvs, mesh.triangles);
    Unshare(mesh.colors, mesh.triangles);
    Unshare(mesh.glows, mesh.triangles);
    Random random;
    for (uint32_t first = 0; first < mesh.triangles.size(); first += 3) {
        const Vector3* corner = &mesh.vertices[first];
        Vector3 normal = Cross(corner[1] - corner[0], corner[2] - corner[0]).Normalized();
        if (Dot(normal, mesh.normals[first]) < 0.0f) normal = -normal;
        const float brightness = 1.0f + mottle * random.Next();
        for (uint32_t i = first; i < first + 3; i++) {
            // The triangles keep their order, so transparent ones that are at the end stay there.
            mesh.triangles[i] = i;
            if (normal != Vector3()) mesh.normals[i] = normal;
            mesh.colors[i] = Brightened(mesh.colors[i], brightness);
        }
    }
}

void MoveTransparentLast(Mesh& mesh) {
    if (std::ranges::all_of(mesh.colors, [](Color color) { return color.a >= 0.999f; })) return;
    const auto isTransparent = [&](uint32_t corner) { return mesh.colors[corner].a < 0.999f; };
    std::vector<uint32_t> opaque, transparent;
    for (size_t i = 0; i + 2 < mesh.triangles.size(); i += 3) {
        const auto corners = std::span(mesh.triangles).subspan(i, 3);
        // One transparent corner is enough, because the color is blended across the triangle.
        std::vector<uint32_t>& list = std::ranges::any_of(corners, isTransparent) ? transparent : opaque;
        list.insert(list.end(), corners.begin(), corners.end());
    }
    mesh.transparentIndexCount = transparent.size();
    mesh.triangles = std::move(opaque);
    mesh.triangles.insert(mesh.triangles.end(), transparent.begin(), transparent.end());
}

void AddCopy(Mesh& mesh, const Mesh& other, const MeshCopy& copy) {
    const size_t first = mesh.vertices.size(), corners = mesh.triangles.size();
    // Gives the earlier vertices a default glow if they have none, so that the copy's glows line
    // up with its own vertices.
    if (!other.glows.empty()) mesh.glows.resize(first);
    Append(mesh.vertices, other.vertices);
    Append(mesh.normals, other.normals);
    Append(mesh.colors, other.colors);
    Append(mesh.uvs, other.uvs);
    Append(mesh.glows, other.glows);
    Append(mesh.triangles, other.triangles);
    for (size_t i = corners; i < mesh.triangles.size(); i++)
        mesh.triangles[i] += static_cast<uint32_t>(first);
    if (copy.brightness != 1.0f)
        for (size_t i = first; i < mesh.colors.size(); i++)
            mesh.colors[i] = Brightened(mesh.colors[i], copy.brightness);

    const Vector3 axis(copy.rotation.x, copy.rotation.y, copy.rotation.z);
    // A quaternion whose x, y and z are 0 doesn't turn anything, so the normals can stay as they
    // are.
    if (axis == Vector3() && copy.scale == Vector3(1.0f, 1.0f, 1.0f)) {
        for (size_t i = first; i < mesh.vertices.size(); i++) mesh.vertices[i] += copy.position;
        return;
    }
    // Normals are scaled inversely, so that they stay perpendicular to the surface.
    const Vector3 inverse(1.0f / copy.scale.x, 1.0f / copy.scale.y, 1.0f / copy.scale.z);
    for (size_t i = first; i < mesh.vertices.size(); i++) {
        mesh.vertices[i] = copy.rotation * Scale(mesh.vertices[i], copy.scale) + copy.position;
        mesh.normals[i] = (copy.rotation * Scale(mesh.normals[i], inverse)).Normalized();
    }
}

}  // namespace engine
