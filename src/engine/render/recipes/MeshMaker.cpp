/*
 * Makes simple shapes, such as extruded and turned outlines, tubes, balls and cliffs, and appends
 * them to a mesh that may already hold others. The public functions compute positions and normals,
 * partly with the helpers for 2D outlines, and pass them to a MeshBuilder, which adds to the lists
 * of vertices, normals, uvs and colors in step. Corners have to be added before their triangles,
 * whose winding is derived from the normals: a wrong normal also turns the triangle around. Random
 * numbers are seeded with the sizes of the input, so that a shape comes out the same again.
 */
#include "engine/render/recipes/MeshMaker.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/core/Random.h"
#include "engine/math/Numbers.h"
#include "engine/render/Mesh.h"

namespace engine {
namespace {

// Two sides whose directions differ by less than this angle look like one round surface.
const float RoundCosine = Cos(40.0f * DegreesToRadians);

struct Corner {
    Vector3 position;
    Vector3 normal;
};

// Takes its indices from the mesh's current size and keeps no count of its own, so several
// builders with different colors can add to one mesh in turn, as in AddBlur. The mesh has to
// outlive the builder, which holds a reference.
class MeshBuilder {
  public:
    MeshBuilder(Mesh& mesh, Color color) : m_Mesh(mesh), m_Color(color) {}

    // The returned index counts from the start of the mesh, not of the shape. The uv is the
    // position's x and y, so a texture lies as if projected along z.
    uint32_t Add(const Corner& corner) {
        m_Mesh.vertices.push_back(corner.position);
        m_Mesh.normals.push_back(corner.normal);
        m_Mesh.uvs.push_back(corner.position.XY());
        m_Mesh.colors.push_back(m_Color);
        return static_cast<uint32_t>(m_Mesh.vertices.size()) - 1;
    }

    // The corners are ordered so that the triangle's front is where its normals point.
    void Triangle(uint32_t a, uint32_t b, uint32_t c) {
        const auto& vertices = m_Mesh.vertices;
        const Vector3 front = Cross(vertices[b] - vertices[a], vertices[c] - vertices[a]);
        const Vector3 normal = m_Mesh.normals[a] + m_Mesh.normals[b] + m_Mesh.normals[c];
        // Leaves out triangles without area, which have no front. Shapes rely on this where a ring
        // shrinks to a point, as at the top of a ball or where a turned profile meets its axis.
        if (front.LengthSquared() == 0.0f) return;
        if (Dot(front, normal) < 0.0f) std::swap(b, c);
        m_Mesh.triangles.insert(m_Mesh.triangles.end(), {a, b, c});
    }

    // Adds triangles. The indices in `corners` start at the vertex `first`.
    void Fill(uint32_t first, const std::vector<uint32_t>& corners) {
        for (size_t i = 0; i < corners.size(); i += 3)
            Triangle(first + corners[i], first + corners[i + 1], first + corners[i + 2]);
    }

    void Facet(Vector3 a, Vector3 b, Vector3 c, Vector3 normal) {
        const uint32_t first = Add({a, normal});
        Add({b, normal});
        Add({c, normal});
        Triangle(first, first + 1, first + 2);
    }

    void Quad(const Corner& a, const Corner& b, const Corner& c, const Corner& d) {
        const uint32_t first = Add(a);
        Add(b);
        Add(c);
        Add(d);
        Triangle(first, first + 1, first + 2);
        Triangle(first, first + 2, first + 3);
    }

  private:
    Mesh& m_Mesh;
    Color m_Color;
};

// The triangle must be counter-clockwise.
bool IsInside(Vector2 p, Vector2 a, Vector2 b, Vector2 c) {
    // Points on an edge count as inside, so that no ear is cut along another corner of the
    // outline.
    return Cross(b - a, p - a) >= 0.0f && Cross(c - b, p - b) >= 0.0f && Cross(a - c, p - c) >= 0.0f;
}

// Divides a counter-clockwise outline into triangles, by ear clipping: it repeatedly cuts off a corner whose
// triangle contains no other point.
std::vector<uint32_t> Triangulate(const std::vector<Vector2>& outline) {
    // The corners that are not cut off yet, as indices into `outline`. Each round removes one and
    // adds a triangle, so 5 points give 3 triangles, and fewer than 3 points none.
    std::vector<uint32_t> left(outline.size());
    for (uint32_t i = 0; i < left.size(); i++) left[i] = i;
    const auto isEar = [&](size_t i) {
        const size_t count = left.size();
        const uint32_t before = left[(i + count - 1) % count], tip = left[i], after = left[(i + 1) % count];
        const Vector2 a = outline[before], b = outline[tip], c = outline[after];
        // The outline turns right or runs straight on here, so the triangle would lie outside or
        // have no area.
        if (Cross(b - a, c - b) <= 0.0f) return false;
        return std::ranges::none_of(left, [&](uint32_t other) {
            return other != before && other != tip && other != after && IsInside(outline[other], a, b, c);
        });
    };
    std::vector<uint32_t> triangles;
    while (left.size() >= 3) {
        // If there is no ear, the search stops at left.size(), which the remainder below turns
        // into 0.
        size_t ear = 0;
        while (ear < left.size() && !isEar(ear)) ear++;
        // An outline that crosses itself may have no such corner; cut off any, so that the loop ends.
        ear %= left.size();
        const size_t count = left.size();
        triangles.insert(triangles.end(),
                         {left[(ear + count - 1) % count], left[ear], left[(ear + 1) % count]});
        left.erase(left.begin() + static_cast<ptrdiff_t>(ear));
    }
    return triangles;
}

std::vector<Vector2> CounterClockwise(std::span<const Vector2> outline) {
    std::vector<Vector2> points(outline.begin(), outline.end());
    // Becomes twice the signed area: (0, 0), (1, 0), (1, 1) and (0, 1) give 0 + 1 + 1 + 0 = 2,
    // which is positive and thus counter-clockwise.
    float area = 0.0f;
    for (size_t i = 0; i < points.size(); i++) area += Cross(points[i], points[(i + 1) % points.size()]);
    if (area < 0.0f) std::ranges::reverse(points);
    return points;
}

// On a counter-clockwise outline, the right is the outside: the side from (0, 0) to (2, 0) gives
// (0, -1). Two equal points give a zero vector instead of a division by 0.
Vector2 RightOf(Vector2 from, Vector2 to) {
    const Vector2 along = to - from;
    const float length = along.Length();
    return length > 0.0f ? Vector2(along.y, -along.x) / length : Vector2();
}

// The normals at both ends of each side. Where the surface is round, neighboring sides share a normal.
struct SideNormals {
    Vector2 start;
    Vector2 end;
};
// Both sides of a round corner compute the same sum, so their normals match and no edge shows. The
// sides of a regular dodecagon turn by 30 degrees and look round; those of an octagon turn by 45
// and keep their edges. An open line has no neighbor beyond its two ends, which keep the normals
// of their sides.
std::vector<SideNormals> RoundNormals(const std::vector<Vector2>& normals, bool isClosed) {
    std::vector<SideNormals> result;
    const size_t count = normals.size();
    const auto shared = [&](size_t side, size_t neighbour, bool exists) {
        const bool isRound = exists && Dot(normals[side], normals[neighbour]) > RoundCosine;
        return isRound ? (normals[side] + normals[neighbour]).Normalized() : normals[side];
    };
    for (size_t i = 0; i < count; i++)
        result.push_back({shared(i, (i + count - 1) % count, isClosed || i > 0),
                          shared(i, (i + 1) % count, isClosed || i + 1 < count)});
    return result;
}

// Returns for each corner of a counter-clockwise outline by how much it has to move so that the sides next to
// it move outwards by one unit.
std::vector<Vector2> Miters(const std::vector<Vector2>& outline) {
    std::vector<Vector2> miters;
    const size_t count = outline.size();
    for (size_t i = 0; i < count; i++) {
        const Vector2 before = RightOf(outline[(i + count - 1) % count], outline[i]);
        const Vector2 after = RightOf(outline[i], outline[(i + 1) % count]);
        // Limits the result at very sharp corners.
        const float stretch = std::max(1.0f + Dot(before, after), 0.3f);
        // At a right angle, the normals (1, 0) and (0, 1) give (1, 1) / 1, which shifts both sides
        // by 1. Where the outline runs straight on, the sum is twice the normal, and the divisor
        // is 2.
        miters.push_back((before + after) / stretch);
    }
    return miters;
}

// Adds further corners along the sides, at uneven distances of about `length`.
std::vector<Vector2> Subdivided(const std::vector<Vector2>& outline, float length, Random& random) {
    std::vector<Vector2> points;
    for (size_t i = 0; i < outline.size(); i++) {
        const Vector2 along = outline[(i + 1) % outline.size()] - outline[i];
        // A side of 10 with a `length` of 3 becomes 3 pieces. A short side stays whole, and the
        // upper limit bounds the number of vertices.
        const int count = std::clamp(RoundToInt(along.Length() / length), 1, 256);
        for (int k = 0; k < count; k++) {
            // The original corner stays exact. The other points shift by less than half a step,
            // which keeps them in order as long as Next stays between -1 and 1.
            const float steps = k == 0 ? 0.0f : static_cast<float>(k) + 0.35f * random.Next();
            points.push_back(outline[i] + along * (steps / static_cast<float>(count)));
        }
    }
    return points;
}

// The two rings must have equally many points, matched by index, and run counter-clockwise in x
// and z, so that the cross product of each facet points outwards. Nothing corrects it later,
// because Triangle compares the winding with this very normal.
void AddCliffWall(Mesh& mesh, const std::vector<Vector3>& low, const std::vector<Vector3>& high,
                  const CliffLedge& ledge, Random& random) {
    // Fills up the glows of the earlier vertices, so that the resize at the end gives the ledge's
    // glow just to those that this wall adds.
    if (ledge.glow > 0.0f) mesh.glows.resize(mesh.vertices.size());
    MeshBuilder builder(mesh, ledge.color);
    const auto addFacet = [&](Vector3 a, Vector3 b, Vector3 c) {
        builder.Facet(a, b, c, Cross(b - a, c - a).Normalized());
    };
    for (size_t i = 0; i < low.size(); i++) {
        const size_t next = (i + 1) % low.size();
        const bool rises = random.Next() < 0.0f;  // decides which diagonal divides the rectangle
        // The two facets share the diagonal from low[i] to high[next] if `rises`, or else the one
        // from high[i] to low[next].
        addFacet(low[i], rises ? high[next] : high[i], low[next]);
        addFacet(high[i], high[next], rises ? low[i] : low[next]);
    }
    if (ledge.glow > 0.0f) mesh.glows.resize(mesh.vertices.size(), ledge.glow);
}

void AddLid(Mesh& mesh, const std::vector<Vector3>& rim, Color color) {
    MeshBuilder builder(mesh, color);
    const auto first = static_cast<uint32_t>(mesh.vertices.size());
    std::vector<Vector2> plan;
    for (const Vector3 point : rim) {
        builder.Add({point, {0.0f, 1.0f, 0.0f}});
        plan.emplace_back(point.x, point.z);
    }
    // The rim is divided as seen from above, without regard to its heights, so it may be uneven.
    // It has to be counter-clockwise in x and z.
    builder.Fill(first, Triangulate(plan));
}

}  // namespace

// The bevel is cut from the given size: with a depth of 2 and a bevel of 0.25, the faces lie at -1
// and 1, and the wall reaches from -0.75 to 0.75. The bevel must not exceed half the depth, or the
// wall would turn over.
void AddExtruded(Mesh& mesh, std::span<const Vector2> outline, const Extrusion& settings) {
    if (outline.size() < 3) return;
    MeshBuilder builder(mesh, settings.color);
    const std::vector<Vector2> outer = CounterClockwise(outline);
    const size_t count = outer.size();
    std::vector<Vector2> normals, inner;
    for (size_t i = 0; i < count; i++) normals.push_back(RightOf(outer[i], outer[(i + 1) % count]));
    const std::vector<Vector2> miters = Miters(outer);
    for (size_t i = 0; i < count; i++) inner.push_back(outer[i] - miters[i] * settings.bevel);

    // Both faces, each with its bevel, and then the wall between them.
    const std::vector<uint32_t> face = Triangulate(inner);
    const std::vector<SideNormals> round = RoundNormals(normals, true);
    const float half = settings.depth / 2.0f;
    for (const float side : {-1.0f, 1.0f}) {
        const Vector3 outward(0.0f, 0.0f, side);
        uint32_t first = 0;
        for (size_t i = 0; i < count; i++) {
            const uint32_t added = builder.Add({Vector3(inner[i], side * half), outward});
            if (i == 0) first = added;
        }
        builder.Fill(first, face);
        if (settings.bevel <= 0.0f) continue;
        // The bevel has the face's normal at its inner edge and the wall's at its outer one, so
        // that the light changes smoothly across it.
        const float edge = side * (half - settings.bevel);
        for (size_t i = 0, next = 1; i < count; i++, next = (i + 1) % count)
            builder.Quad(
                {Vector3(inner[i], side * half), outward}, {Vector3(inner[next], side * half), outward},
                {Vector3(outer[next], edge), round[i].end}, {Vector3(outer[i], edge), round[i].start});
    }
    const float wall = half - settings.bevel;
    for (size_t i = 0, next = 1; i < count; i++, next = (i + 1) % count)
        builder.Quad({Vector3(outer[i], -wall), round[i].start}, {Vector3(outer[next], -wall), round[i].end},
                     {Vector3(outer[next], wall), round[i].end}, {Vector3(outer[i], wall), round[i].start});
}

// On both faces, each side of the outline gets four triangles: one for the wall, two up to the
// ring and one to the peak. An outline with 6 corners thus gives 48. The seed is the number of
// corners, so outlines with equally many get the same irregularities.
void AddFaceted(Mesh& mesh, std::span<const Vector2> outline, const Extrusion& settings) {
    if (outline.size() < 3) return;
    const size_t count = outline.size();
    Vector2 middle;
    for (const Vector2 point : outline) middle += point / static_cast<float>(count);
    Random random(static_cast<uint32_t>(count));
    const auto addFacet = [&](Vector3 a, Vector3 b, Vector3 c) {
        Vector3 normal = Cross(b - a, c - a).Normalized();
        // Turns the normal away from the middle. That is the outside only if the whole outline can
        // be seen from there, as in a convex one.
        if (Dot(normal, a - Vector3(middle, 0.0f)) < 0.0f) normal = -normal;
        MeshBuilder(mesh, settings.color).Facet(a, b, c, normal);
    };
    const float half = settings.depth / 2.0f, wall = half - settings.bevel;
    for (const float side : {-1.0f, 1.0f}) {
        // Between the wall and the peak in the middle is a smaller ring. It has one corner for each side of
        // the outline.
        std::vector<Vector3> ring;
        for (size_t i = 0; i < count; i++) {
            const Vector2 edge = (outline[i] + outline[(i + 1) % count]) / 2.0f;
            const float reach = 0.66f + 0.12f * random.Next();
            const float height = wall + settings.bevel * (0.72f + 0.16f * random.Next());
            ring.emplace_back(middle + (edge - middle) * reach, side * height);
        }
        for (size_t i = 0; i < count; i++) {
            const size_t next = (i + 1) % count;
            const Vector3 a(outline[i], side * wall), b(outline[next], side * wall);
            // One of the two triangles of the wall; the other belongs to the opposite side.
            addFacet(a, b, Vector3(outline[side < 0.0f ? i : next], -side * wall));
            addFacet(a, b, ring[i]);
            addFacet(ring[i], b, ring[next]);
            addFacet(ring[i], ring[next], Vector3(middle, side * half));
        }
    }
}

void AddSheet(Mesh& mesh, const Rect& area, int columns, int rows, Color color) {
    MeshBuilder builder(mesh, color);
    const auto corner = [&](int column, int row) {
        return Vector3(area.x + area.width * static_cast<float>(column) / static_cast<float>(columns),
                       area.y + area.height * static_cast<float>(row) / static_cast<float>(rows));
    };
    const Vector3 normal(0.0f, 0.0f, -1.0f);
    for (int row = 0; row < rows; row++) {
        for (int column = 0; column < columns; column++) {
            // The direction of the diagonals alternates, because stripes would be visible otherwise.
            const int from = column + (row + column) % 2, to = 2 * column + 1 - from;
            // In column 2 of row 0, `from` is 2 and `to` is 3; in column 3, `from` is 4 and `to`
            // is 3, so the diagonal leans the other way.
            builder.Facet(corner(from, row), corner(to, row), corner(to, row + 1), normal);
            builder.Facet(corner(from, row), corner(to, row + 1), corner(from, row + 1), normal);
        }
    }
}

// A point of `profile` is a distance from the y axis and a height. The profile has to run upwards
// along the outside, since the normals point to its right; downwards, the surface would face the
// axis.
void AddTurned(Mesh& mesh, std::span<const Vector2> profile, const Turning& settings) {
    if (profile.size() < 2) return;
    MeshBuilder builder(mesh, settings.color);
    std::vector<Vector2> normals;
    for (size_t i = 0; i + 1 < profile.size(); i++) normals.push_back(RightOf(profile[i], profile[i + 1]));
    const std::vector<SideNormals> round = RoundNormals(normals, false);
    const int sides = std::max(settings.sides, 3);
    const auto turned = [&](Vector2 point, Vector2 normal, int side) {
        const float angle = 2.0f * Pi * static_cast<float>(side) / static_cast<float>(sides);
        const float x = Cos(angle), z = Sin(angle);
        return Corner{{point.x * x, point.y, point.x * z}, {normal.x * x, normal.y, normal.x * z}};
    };
    for (size_t i = 0; i + 1 < profile.size(); i++)
        for (int side = 0; side < sides; side++)
            builder.Quad(turned(profile[i], round[i].start, side), turned(profile[i + 1], round[i].end, side),
                         turned(profile[i + 1], round[i].end, side + 1),
                         turned(profile[i], round[i].start, side + 1));
}

void AddFace(Mesh& mesh, std::span<const Vector2> outline) {
    MeshBuilder builder(mesh, Color::White());
    const auto first = static_cast<uint32_t>(mesh.vertices.size());
    const std::vector<Vector2> points = CounterClockwise(outline);
    for (const Vector2 point : points) builder.Add({Vector3(point, 0.0f), {0.0f, 0.0f, -1.0f}});
    builder.Fill(first, Triangulate(points));
}

void AddBlur(Mesh& mesh, float radius, int sides) {
    const Vector3 normal(0.0f, 0.0f, -1.0f);
    // The builders differ just in color, so the alpha falls from 1 in the middle to 0.65 halfway
    // and 0 at the rim.
    MeshBuilder middle(mesh, Color::White()), ring(mesh, Color::White().WithAlpha(0.65f)),
        rim(mesh, Color::White().WithAlpha(0.0f));
    const uint32_t first = middle.Add({{}, normal});
    const auto count = static_cast<uint32_t>(sides);
    for (uint32_t i = 0; i < count; i++) {
        const float angle = 2.0f * Pi * static_cast<float>(i) / static_cast<float>(count);
        const Vector3 out(radius * Cos(angle), radius * Sin(angle));
        ring.Add({out * 0.5f, normal});
        rim.Add({out, normal});
    }
    for (uint32_t i = 0; i < count; i++) {
        // After the middle, each direction adds a vertex of the ring at 1 + 2 * i and one of the
        // rim behind it. With 8 sides, the last direction has `a` = 15 and wraps around to `b` =
        // 1.
        const uint32_t a = 1 + 2 * i, b = 1 + 2 * ((i + 1) % count);
        middle.Fill(first, {0, a, b, a, a + 1, b + 1, a, b + 1, b});
    }
}

void AddTube(Mesh& mesh, std::span<const SizedPoint> path, int sides) {
    if (path.size() < 2) return;
    MeshBuilder builder(mesh, Color::White());
    const auto count = static_cast<uint32_t>(sides);
    const size_t start = mesh.vertices.size();
    // A direction at a right angle to the tube. It begins anywhere, and changes as little as possible from
    // point to point, so that the tube doesn't twist.
    Vector3 across(0.12f, 0.05f, 1.0f);
    for (size_t i = 0; i < path.size(); i++) {
        const Vector3 here = path[i].position;
        // At the first point this subtracts the point from itself, as `after` does at the last
        // one, so that the other direction alone counts there.
        const Vector3 before = (here - path[i == 0 ? 0 : i - 1].position).Normalized();
        const Vector3 after = (path[std::min(i + 1, path.size() - 1)].position - here).Normalized();
        const Vector3 along = (before + after).Normalized();
        across = (across - along * Dot(across, along)).Normalized();
        const auto first = static_cast<uint32_t>(mesh.vertices.size());
        for (uint32_t k = 0; k < count; k++) {
            const float angle = 2.0f * Pi * static_cast<float>(k) / static_cast<float>(count);
            const Vector3 out = across * Cos(angle) + Cross(along, across) * Sin(angle);
            builder.Add({here + out * path[i].size, out});
        }
        for (uint32_t k = 0; i > 0 && k < count; k++) {
            const uint32_t next = (k + 1) % count;
            // Indices from `count` on belong to the new ring, lower ones to the previous. With 6
            // sides, the last strip is {5, 0, 6, 5, 6, 11}.
            builder.Fill(first - count, {k, next, count + next, k, count + next, count + k});
        }
    }
    const auto close = [&](size_t ring, Vector3 outwards) {
        const auto from = mesh.vertices.begin() + static_cast<ptrdiff_t>(start + ring * count);
        // A copy, because Facet adds to the list that `from` points into. The caps get corners of
        // their own, since the ring's normals point sideways.
        const std::vector<Vector3> rim(from, from + count);
        for (uint32_t k = 2; k < count; k++) builder.Facet(rim[0], rim[k - 1], rim[k], outwards.Normalized());
    };
    const size_t last = path.size() - 1;
    close(0, path[0].position - path[1].position);
    close(last, path[last].position - path[last - 1].position);
}

void AddBall(Mesh& mesh, const SizedPoint& ball, int sides) {
    MeshBuilder builder(mesh, Color::White());
    // With 8 sides there are 4 steps of 45 degrees from pole to pole, and so 5 rings of 8
    // vertices.
    const auto count = static_cast<uint32_t>(sides), rings = std::max(count / 2, 3u);
    for (uint32_t ring = 0; ring <= rings; ring++) {
        const float fromTop = Pi * static_cast<float>(ring) / static_cast<float>(rings);
        const auto first = static_cast<uint32_t>(mesh.vertices.size());
        for (uint32_t k = 0; k < count; k++) {
            const float angle = 2.0f * Pi * static_cast<float>(k) / static_cast<float>(count);
            const Vector3 out(Sin(fromTop) * Cos(angle), Cos(fromTop), Sin(fromTop) * Sin(angle));
            builder.Add({ball.position + out * ball.size, out});
        }
        for (uint32_t k = 0; ring > 0 && k < count; k++) {
            const uint32_t next = (k + 1) % count;
            builder.Fill(first - count, {k, next, count + next, k, count + next, count + k});
        }
    }
}

// Ledges go from the foot upwards. A wall in the ledge's color joins its ring of points to the one
// below, so the first ledge makes no wall: 4 ledges give 3 walls and a lid. The random numbers
// come from one sequence, so an added call to Next changes everything after it.
void AddCliff(Mesh& mesh, std::span<const Vector2> plan, std::span<const CliffLedge> ledges, float facet) {
    if (plan.size() < 3 || ledges.empty()) return;
    Random random(static_cast<uint32_t>(plan.size() + ledges.size()));
    const std::vector<Vector2> points = Subdivided(CounterClockwise(plan), std::max(facet, 0.1f), random);
    const std::vector<Vector2> miters = Miters(points);
    // Kept from ledge to ledge: a sheer one reuses the recesses of the ledge below, so that the
    // wall between them gets no new irregularities. They are 0 until a ledge sets them.
    std::vector<float> recess(points.size());
    std::vector<Vector3> low, high;
    for (const CliffLedge& ledge : ledges) {
        // The previous ring becomes the lower one, and `high` starts empty for the new points.
        low = std::exchange(high, {});
        for (size_t i = 0; i < points.size(); i++) {
            if (!ledge.isSheer) recess[i] = 0.5f + 0.5f * random.Next();
            const Vector2 point = points[i] - miters[i] * (ledge.inset + ledge.rough * recess[i]);
            high.emplace_back(point.x, ledge.y + ledge.wave * random.Next(), point.y);
        }
        if (!low.empty()) AddCliffWall(mesh, low, high, ledge, random);
    }
    AddLid(mesh, high, ledges.back().color);
}

}  // namespace engine
