/*
 * Collects the triangles of vehicles, theme objects and bare meshes, and looks for two of
 * different color that overlap in almost the same plane where a viewer could see them. Objects
 * pass through TrianglesOf, which brings each mesh into world space, while bare meshes go straight
 * to AddTriangles. FindFlicker then groups the triangles by direction, compares neighbours by
 * distance, cuts one with the other and casts rays towards viewers. It reports the first such
 * place as text, so an empty string means that the test passes for that name.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <map>
#include <string>
#include <tuple>
#include <vector>

#include "engine/content/Content.h"
#include "engine/core/Files.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "tests/game/Game.h"

using namespace engine;

struct Flicker : Game {};

namespace {

// The normal has length 1 and follows the order of the corners, so distance is the same for each
// point of the plane. FindFlicker relies on both.
struct Triangle {
    Vector3 corners[3];
    Vector3 normal;
    float distance;  // of its plane from the origin
    Color color;
    bool isSeeThrough;
};

template <class Place>
void AddTriangles(std::vector<Triangle>& triangles, const Mesh& mesh, const Place& place) {
    // An incomplete triangle at the end of the index list is left out.
    for (size_t i = 0; i + 2 < mesh.triangles.size(); i += 3) {
        const auto corner = [&](size_t number) { return place(mesh.vertices[mesh.triangles[i + number]]); };
        const Vector3 a = corner(0), b = corner(1), c = corner(2), across = Cross(b - a, c - a);
        // The cross product is twice as long as the area. A triangle of almost no area has no
        // usable normal and covers nothing.
        if (across.Length() < 1e-7f) continue;
        const Vector3 normal = across.Normalized();
        // The first corner's color stands for the whole triangle.
        const Color color = mesh.colors.empty() ? Color::White() : mesh.colors[mesh.triangles[i]];
        // The transparent indices stand at the end of the list. With 30 indices, 6 of them
        // transparent, the triangles that start at 24 and 27 are see-through. With none, the
        // condition can't be true.
        triangles.push_back({{a, b, c},
                             normal,
                             Dot(normal, a),
                             color,
                             i + mesh.transparentIndexCount >= mesh.triangles.size()});
    }
}

// Solves for the point where the ray meets the plane, as shares u and v of the two edges that
// leave the first corner. Triangles count from both sides, because the sign of scale isn't tested.
bool IsHit(const Triangle& triangle, Vector3 from, Vector3 way) {
    const Vector3 origin = triangle.corners[0], b = triangle.corners[1] - origin,
                  c = triangle.corners[2] - origin, across = Cross(way, c), start = from - origin;
    const float scale = Dot(b, across);
    // The ray runs along the plane, and dividing by scale would give useless shares.
    if (std::abs(scale) < 1e-9f) return false;
    const Vector3 up = Cross(start, b);
    const float u = Dot(start, across) / scale, v = Dot(way, up) / scale;
    // The last condition drops triangles behind the start of the ray.
    return u >= 0.0f && v >= 0.0f && u + v <= 1.0f && Dot(c, up) / scale > 0.0f;
}

// Finds the middle of what two triangles in one plane share, if that is more than some square millimetres.
bool FindShared(const Triangle& one, const Triangle& other, Vector3& middle) {
    // Starts with all of the first triangle and cuts off what lies outside each edge of the other.
    // What remains is convex and may be empty.
    std::vector<Vector3> shared(std::begin(one.corners), std::end(one.corners));
    // With opposite normals the other triangle's corners run the other way round, and the negative
    // sign turns its edges' inward directions back.
    const float turn = Dot(one.normal, other.normal);
    for (int i = 0; i < 3 && !shared.empty(); i++) {
        const Vector3 from = other.corners[i],
                      inwards = Cross(one.normal, other.corners[(i + 1) % 3] - from) * turn;
        std::vector<Vector3> rest;
        for (size_t k = 0; k < shared.size(); k++) {
            const Vector3 a = shared[k], b = shared[(k + 1) % shared.size()];
            // Positive depths are inside the edge. For depths of 3 and -1 the side crosses the
            // edge at 3 / (3 + 1), so a new corner is put at three quarters of the way from a to
            // b.
            const float depthA = Dot(inwards, a - from), depthB = Dot(inwards, b - from);
            if (depthA >= 0.0f) rest.push_back(a);
            if ((depthA >= 0.0f) != (depthB >= 0.0f)) rest.push_back(Lerp(a, b, depthA / (depthA - depthB)));
        }
        shared = rest;
    }
    float area = 0.0f;
    middle = {};
    for (size_t k = 0; k < shared.size(); k++) {
        // Adds up a fan of triangles around the first corner, so the first two corners add nothing
        // yet.
        if (k > 1) area += Cross(shared[k - 1] - shared[0], shared[k] - shared[0]).Length() / 2.0f;
        // The mean of the corners of a convex shape lies within it, which makes it a fair point to
        // look at.
        middle += shared[k] / static_cast<float>(shared.size());
    }
    return area > 2e-5f;
}

// Returns where a player sees two colors in one place, or "".
std::string FindFlicker(const std::vector<Triangle>& triangles) {
    constexpr float Nearest = 4e-4f;  // surfaces that are closer than this take turns in being in front
    // A place is seen if at least one of the directions to viewers is free of triangles.
    // See-through triangles block the view like others.
    const auto isSeen = [&](Vector3 place, Vector3 normal) {
        constexpr Vector3 ToViewers[] = {
            {0, 0.25f, -1}, {0.5f, 0.25f, -1}, {-0.5f, 0.25f, -1}, {0, 1, -0.5f}};
        return std::ranges::any_of(ToViewers, [&](Vector3 way) {
            const float facing = Dot(way, normal);
            // The ray starts a little off the surface, on the viewer's side. The offset is larger
            // than Nearest, as otherwise the two surfaces in question would hide themselves.
            const Vector3 from = place + normal * std::copysign(2e-3f, facing);
            // Surfaces seen almost edge-on don't count.
            return std::abs(facing) > 0.02f && std::ranges::none_of(triangles, [&](const Triangle& triangle) {
                       return IsHit(triangle, from, way);
                   });
        });
    };
    // Only triangles whose normals agree when rounded to 1/32 are compared, which spares comparing
    // each with each. A part of 0.7071 becomes 23.
    std::map<std::tuple<int, int, int>, std::vector<const Triangle*>> parallel;
    for (const Triangle& triangle : triangles) {
        const auto rounded = [](float part) { return static_cast<int>(std::lround(part * 32.0f)); };
        const Vector3 normal = triangle.normal;
        parallel[{rounded(normal.x), rounded(normal.y), rounded(normal.z)}].push_back(&triangle);
    }
    for (auto& [normal, group] : parallel) {
        // Sorted by distance, the inner loop can stop at the first triangle that is too far away.
        std::ranges::sort(group, {}, &Triangle::distance);
        for (size_t i = 0; i < group.size(); i++)
            for (size_t k = i + 1; k < group.size(); k++) {
                const Triangle &one = *group[i], &other = *group[k];
                // This limit is coarser than Nearest because normals in one group may differ
                // slightly, which shifts the distances. isInPlane decides precisely.
                if (other.distance - one.distance > 0.02f) break;
                const Color a = one.color, b = other.color;
                // Colors this much alike can change places without anyone noticing.
                if (std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b) < 0.08f) continue;
                if (one.isSeeThrough && other.isSeeThrough) continue;
                const auto isInPlane = [&](Vector3 corner) {
                    return std::abs(Dot(one.normal, corner) - one.distance) < Nearest;
                };
                Vector3 place;
                // The order matters: FindShared sets the place that isSeen looks at, and isSeen
                // comes last because it may go through all triangles for each direction.
                if (std::ranges::all_of(other.corners, isInPlane) && FindShared(one, other, place) &&
                    isSeen(place, one.normal))
                    return a.ToHex() + " and " + b.ToHex() + " at " + std::to_string(place.x) + ", " +
                           std::to_string(place.y) + ", " + std::to_string(place.z);
            }
    }
    return "";
}

// All that the object shows when it is new.
std::vector<Triangle> TrianglesOf(const SceneObject& object) {
    std::vector<Triangle> triangles;
    object.VisitBelow<MeshRenderer>([&](const MeshRenderer& renderer) {
        // Parts that are hidden at the start can't flicker and mustn't hide others.
        if (!renderer.IsActiveAndEnabled() || !renderer.m_Mesh) return;
        const Transform& place = renderer.GetTransform();
        AddTriangles(triangles, *renderer.m_Mesh, [&](Vector3 point) { return place.PointToWorld(point); });
    });
    return triangles;
}

}  // namespace

// Where two surfaces lie in one place, the picture changes between them while anything moves.
TEST_F(Flicker, NoObjectShowsTwoColorsInOnePlace) {
    // The slash put before the file lets start match a name in the top folder too, and makes "/"
    // match every file. Meshes in a "/meshes/" folder are left out here.
    const auto check = [](const std::string& folder, const std::string& start, const auto& trianglesOf) {
        for (const std::string& file : ListFilesRecursive(ContentPath(folder), ".json"))
            if (file.find("/meshes/") == std::string::npos && ("/" + file).find(start) != std::string::npos) {
                // Cuts off ".json", so "van/model.json" in "vehicles" becomes
                // "vehicles/van/model".
                const std::string name = folder + "/" + file.substr(0, file.size() - 5);
                EXPECT_EQ(FindFlicker(trianglesOf(name)), "") << name;
            }
    };
    const auto ofObject = [](const std::string& name) {
        return TrianglesOf(SceneObject::Copy(*LoadTemplate(name)));
    };
    check("vehicles", "/model.json", ofObject);
    check("themes", "/bank_", ofObject);
    check("themes", "/island_", ofObject);
    // A bare mesh has no object to place it, so its points are taken as they are.
    check("meshes", "/", [](const std::string& name) {
        std::vector<Triangle> triangles;
        AddTriangles(triangles, *LoadAsset<Mesh>(name), std::identity());
        return triangles;
    });
}
