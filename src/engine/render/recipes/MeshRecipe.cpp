/*
 * Builds a mesh from a tree of parts. Each part is first made as a body of its own, then tapered,
 * painted and roughened, and only then copied to its places in the target mesh. Nested parts go
 * through the same steps before the outer part's finish and copies apply to them as a group. The
 * bounds and bone weights come at the end, because they depend on the final vertices.
 */
#include "engine/render/recipes/MeshRecipe.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/core/Random.h"
#include "engine/math/Numbers.h"
#include "engine/render/Mesh.h"
#include "engine/render/recipes/MeshFinish.h"
#include "engine/render/recipes/MeshPaths.h"

namespace engine {

// Content files contain [x, y, z, size]; the size may be missing.
void ReadValue(SizedPoint& value, const Json& json, FieldReader& reader) {
    float numbers[4] = {0.0f, 0.0f, 0.0f, 1.0f};
    if (ReadNumbers(numbers, 4, json, reader)) value = {{numbers[0], numbers[1], numbers[2]}, numbers[3]};
}

Json WriteValue(const SizedPoint& value, FieldWriter&) {
    const float numbers[] = {value.position.x, value.position.y, value.position.z, value.size};
    return WriteNumbers(numbers, 4);
}

FIELDS_OF(CliffLedge, y, inset, rough, wave, isSheer, color, glow)
FIELDS_OF(MeshPart, name, outline, rectangle, circle, path, width, corner, corners, rounding, depth, bevel,
          taper, isFaceted, cells, box, ball, radius, turned, tube, blur, ledges, mesh, parts, sides, facet,
          color, footColor, glow, rough, isFlat, mottle, position, rotation, scale, size, copies, step, turn,
          at, scatter, vary, spin)
FIELDS_OF(MeshRecipe, parts)

namespace {

// Fewer than 3 sides enclose no area, and the upper limit bounds the number of vertices whatever
// the content says.
int SidesOf(const MeshPart& part) {
    return std::clamp(part.sides, 3, 256);
}

// Takes degrees and adds both ends, so there is one point more than steps: 0 to 90 in 6 steps
// gives 7 points, 15 degrees apart. `steps` must not be 0, because it is a divisor.
void AddArc(std::vector<Vector2>& outline, Vector2 center, float radius, float from, float to, int steps) {
    for (int i = 0; i <= steps; i++) {
        const float angle =
            (from + (to - from) * static_cast<float>(i) / static_cast<float>(steps)) * DegreesToRadians;
        outline.push_back(center + Vector2(Cos(angle), Sin(angle)) * radius);
    }
}

// Puts two corners in the place of each, a quarter of the way along its two sides.
std::vector<Vector2> WithCornersCut(const std::vector<Vector2>& outline) {
    std::vector<Vector2> cut;
    // The outline counts as closed, so its last side leads back to the first point. A side from
    // (0, 0) to (4, 0) gives (1, 0) and (3, 0).
    for (size_t i = 0; i < outline.size(); i++) {
        const Vector2 from = outline[i], along = outline[(i + 1) % outline.size()] - from;
        cut.insert(cut.end(), {from + along * 0.25f, from + along * 0.75f});
    }
    return cut;
}

std::vector<Vector3> WithCornersRounded(const std::vector<Vector3>& points, const MeshPart& part,
                                        bool isClosed) {
    if (part.corners.empty() && part.corner <= 0.0f) return points;
    return Rounded(points,
                   {part.corners.empty() ? std::vector{part.corner} : part.corners, SidesOf(part), isClosed});
}

std::vector<Vector2> WithCornersRounded(const std::vector<Vector2>& points, const MeshPart& part,
                                        bool isClosed) {
    std::vector<Vector2> rounded;
    for (const Vector3 point :
         WithCornersRounded(std::vector<Vector3>(points.begin(), points.end()), part, isClosed))
        rounded.push_back(point.XY());
    return rounded;
}

std::vector<Vector2> OutlineOf(const MeshPart& part) {
    if (!part.path.empty()) return BandAlong(WithCornersRounded(part.path, part, false), part.width);
    std::vector<Vector2> outline = WithCornersRounded(part.outline, part, true);
    for (int i = 0; i < std::min(part.rounding, 4); i++) outline = WithCornersCut(outline);
    const int sides = SidesOf(part);
    if (part.circle > 0.0f) {
        AddArc(outline, {}, part.circle, 0.0f, 360.0f, sides);
        outline.pop_back();  // the last point is the first one again
    } else if (part.rectangle.width > 0.0f) {
        const Vector2 low = part.rectangle.Min(), high = part.rectangle.Max();
        if (part.corner <= 0.0f) return {low, {high.x, low.y}, high, {low.x, high.y}};
        // Each corner gets a quarter of the sides, and the straight sides result from the gaps
        // between the arcs. A corner of more than half the shorter side would make the arcs cross.
        const float c = part.corner;
        const int steps = std::max(sides / 4, 1);
        AddArc(outline, {high.x - c, high.y - c}, c, 0.0f, 90.0f, steps);
        AddArc(outline, {low.x + c, high.y - c}, c, 90.0f, 180.0f, steps);
        AddArc(outline, {low.x + c, low.y + c}, c, 180.0f, 270.0f, steps);
        AddArc(outline, {high.x - c, low.y + c}, c, 270.0f, 360.0f, steps);
    }
    return outline;
}

void AddBox(Mesh& mesh, Vector3 size, float bevel) {
    const float half = size.x / 2.0f;
    const Vector2 outline[] = {{-half, 0.0f}, {half, 0.0f}, {half, size.y}, {-half, size.y}};
    AddExtruded(mesh, outline, {size.z, bevel});
}

// A rod is thin, so half as many sides are enough.
void AddRod(Mesh& mesh, const MeshPart& part) {
    // front() and back() below need at least one point.
    if (part.path.empty()) return;
    const int sides = std::max(SidesOf(part) / 2, 4);
    std::vector<SizedPoint> tube;
    for (const Vector3 point : WithCornersRounded(part.path, part, false))
        tube.push_back({point, part.radius});
    AddTube(mesh, tube, sides);
    for (const SizedPoint& end : {tube.front(), tube.back()}) AddBall(mesh, end, sides);
}

// AddBody and AddParts call each other, which makes nested parts possible.
void AddParts(Mesh& mesh, const std::vector<MeshPart>& parts);

// Adds the part's shape, without its color, position and copies. The first field that is set decides which
// shape it is.
void AddBody(Mesh& mesh, const MeshPart& part) {
    if (part.mesh) return AddCopy(mesh, *part.mesh, {});
    if (!part.parts.empty()) return AddParts(mesh, part.parts);
    if (part.box.x > 0.0f) return AddBox(mesh, part.box, part.bevel);
    if (part.blur > 0.0f) return AddBlur(mesh, part.blur, SidesOf(part));
    if (part.ball > 0.0f) return AddBall(mesh, {{}, part.ball}, SidesOf(part));
    // Must precede the outline shapes, since a path without a radius is the middle of a strip
    // instead.
    if (part.radius > 0.0f) return AddRod(mesh, part);
    if (!part.turned.empty())
        return AddTurned(mesh, WithCornersRounded(part.turned, part, false), {SidesOf(part)});
    if (!part.tube.empty()) return AddTube(mesh, part.tube, SidesOf(part));
    if (!part.ledges.empty()) return AddCliff(mesh, OutlineOf(part), part.ledges, part.facet);
    if (part.cells.x > 0.0f)
        return AddSheet(mesh, part.rectangle, ToInt(part.cells.x), ToInt(part.cells.y), Color::White());
    if (part.isFaceted) return AddFaceted(mesh, OutlineOf(part), {part.depth, part.bevel});
    if (part.depth == 0.0f) return AddFace(mesh, OutlineOf(part));
    AddExtruded(mesh, OutlineOf(part), {part.depth, part.bevel});
}

void Finish(Mesh& body, const MeshPart& part) {
    if (part.taper != Vector2(1.0f, 1.0f)) Taper(body, part.depth, part.taper);
    Paint(body, part.color, part.footColor.value_or(part.color));
    // Replaces any glow that is already in the body; 0 leaves it unchanged.
    if (part.glow > 0.0f) body.glows.assign(body.vertices.size(), part.glow);
    if (part.rough > 0.0f) Roughen(body, part.rough);
    if (part.isFlat) BreakIntoFacets(body, part.mottle);
}

void AddCopies(Mesh& mesh, const Mesh& body, const MeshPart& part, const SizedPoint& origin) {
    // Each part has its own random numbers, so that a change to one part doesn't affect the others.
    Random random = RandomAt(part.position + origin.position + part.step);
    Quaternion turn;
    for (int i = 0; i < std::min(part.copies, 1000); i++, turn = part.turn * turn) {
        // The braces make the three draws happen in this order. All copies share one sequence, so
        // an additional draw changes the copies after it.
        const Vector3 chance{random.Next(), random.Next(), random.Next()};
        // Only the position is turned, not the step or the scatter. A quarter turn about y with a
        // step upwards makes a spiral stair around the y axis.
        const Vector3 position =
            turn * part.position + part.step * static_cast<float>(i) + Scale(part.scatter, chance);
        MeshCopy copy;
        // The size of a place also scales the distances, so the group of copies grows as a whole:
        // a copy at x = 1 lands 2 away from a place of size 2.
        copy.position = origin.position + position * origin.size;
        // Applied from right to left: the part's own rotation, then the random spin, then the turn
        // of this copy.
        copy.rotation = turn * Quaternion::FromEuler({0.0f, part.spin * random.Next(), 0.0f}) * part.rotation;
        copy.scale = part.scale * (part.size * origin.size * (1.0f + part.vary * random.Next()));
        copy.brightness = part.isFlat ? 1.0f : 1.0f + part.mottle * random.Next();
        AddCopy(mesh, body, copy);
    }
}

void AddParts(Mesh& mesh, const std::vector<MeshPart>& parts) {
    for (const MeshPart& part : parts) {
        // The body is made once, however many copies follow: 3 copies at 4 places add it 12 times.
        // Without places, the default origin has size 1 and moves nothing.
        Mesh body;
        AddBody(body, part);
        Finish(body, part);
        if (part.at.empty()) AddCopies(mesh, body, part, {});
        for (const SizedPoint& origin : part.at) AddCopies(mesh, body, part, origin);
    }
}

}  // namespace

void MeshRecipe::Make(Mesh& mesh) const {
    AddParts(mesh, parts);
    MoveTransparentLast(mesh);
    mesh.RecalculateBounds();
    // The margin tolerates small differences in height: if the lowest vertex is at -2, all below
    // -1.99 belong to the foot.
    const float foot = mesh.bounds.Min().y + 0.01f;
    // The weights are appended, so they match the vertices by index only if the mesh had none
    // before.
    mesh.secondBoneWeights.reserve(mesh.vertices.size());
    for (const Vector3 vertex : mesh.vertices)
        mesh.secondBoneWeights.push_back(vertex.y < foot ? 1.0f : 0.0f);
}

}  // namespace engine
