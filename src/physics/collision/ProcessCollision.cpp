/*
 * Computes the contact between two circles, a segment and a circle, or two segments, where a
 * segment is a line with a radius around it. Each handler reduces its shapes to centre points or
 * centre lines, finds where these are closest, and lets SetContact move the points out to the
 * surfaces. UpdateManifold then decides whether the result counts as a contact. Normals point from
 * shape a to shape b, and a negative distance means that the surfaces overlap.
 */
#include "physics/collision/ProcessCollision.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "engine/core/Assert.h"
#include "engine/math/Numbers.h"
#include "physics/math/shapes/Segment.h"

namespace KeloPhysics::ProcessCollision {

namespace {

using engine::Clamp;
using Zv::Mathf::Epsilon;
using Zv::Mathf::Epsilon2;

// The centre line of a segment shape in the world.
struct Line {
    Vec2 start;
    // Has to be of unit length, because distances along the line are measured by dot products with
    // it.
    Vec2 direction;
    float length;

    Line(Vec2 start, Vec2 direction, float length) : start(start), direction(direction), length(length) {}
    Line(const Shape& shape, const Transform2& t2) {
        ASSERT(shape.type == Shape::Type::Segment);
        const float halfLength = static_cast<const Segment&>(shape).halfLengthX;
        direction = t2.right();
        start = t2.position - direction * halfLength;
        length = halfLength * 2.0f;
    }
    Vec2 At(float distance) const { return start + direction * distance; }
    // The small addend keeps a segment without length from dividing by zero.
    float FractionOf(float distance) const { return distance / (length + Zv::Mathf::MinDenominator); }
};

// Where two segments are closest: how far from the start of each, in metres. The closest points of two
// endless lines solve two linear equations. For segments, the point on line 0 is then clamped to the ends of
// the segment, the point on line 1 follows from it, and from that the point on line 0 again.
inline std::pair<float, float> ClosestDistances(const Line& line0, const Line& line1) {
    const float cosine = Dot(line0.direction, line1.direction);
    const Vec2 between = line0.start - line1.start;
    const float along0 = Dot(line0.direction, between);
    const float along1 = Dot(line1.direction, between);
    const float s =
        Clamp((cosine * along1 - along0) / (1.0f - cosine * cosine + Epsilon2), 0.0f, line0.length);
    const float t = Clamp(along1 + cosine * s, 0.0f, line1.length);
    return {Clamp(cosine * t - along0, 0.0f, line0.length), t};
}

// Fills a contact from the nearest points of two centre lines. The surfaces lie a radius farther out.
void SetContact(Vec2 point0, Vec2 point1, Vec2 normal, float distance, CollisionType type,
                const HandlerInput& input, CollisionInfo& info) {
    info.normal = normal;
    info.contactPoint0 = point0 + normal * input.a->radius;
    info.contactPoint1 = point1 - normal * input.b->radius;
    // Centres 2 metres apart with radii of 1 and 0.5 leave a gap of 0.5. At 1 metre, the result is
    // -0.5.
    info.distance = distance - (input.a->radius + input.b->radius);
    info.debug_type = type;
}

void SetContact(Vec2 point0, Vec2 point1, Vec2 normalWhenEqual, CollisionType type, const HandlerInput& input,
                CollisionInfo& info) {
    const Vec2 delta = point1 - point0;
    const float distance = delta.magnitude();
    // Points that coincide give no direction, so the caller provides one.
    const Vec2 normal = distance > Epsilon ? delta / distance : normalWhenEqual;
    SetContact(point0, point1, normal, distance, type, input, info);
}

// The count in the record tells whether the pair already had a contact. If so, the contact stays
// at any distance, while a new one has to be within maxDistForNewPoint. The count is never set
// back to zero here.
void UpdateManifold(const HandlerInput& input, CollisionInfo& info) {
    uint8_t& numPoints = info.cacheValue.numContactPoints;
    if (info.distance <= input.maxDistForNewPoint || numPoints > 0) {
        numPoints = 1;
        return;
    }
    info.distance = std::numeric_limits<float>::max();  // so that the contact never acts
}

}  // namespace

Vec2 CalcClosestPoint_Approx(Vec2 start0, Vec2 dir0, float len0, Vec2 start1, Vec2 dir1, float len1,
                             Vec2& closest0, Vec2& closest1) {
    const Line line0(start0, dir0, len0), line1(start1, dir1, len1);
    const auto [s, t] = ClosestDistances(line0, line1);
    closest0 = line0.At(s);
    closest1 = line1.At(t);
    return {line0.FractionOf(s), line1.FractionOf(t)};
}

// Segments that don't cross are closest at an end of one of them.
Vec2 CalcClosestPoint_older_unused(Vec2 start0, Vec2 end0, Vec2 start1, Vec2 end1, Vec2& closest0,
                                   Vec2& closest1) {
    const Vec2 side0 = end0 - start0, side1 = end1 - start1;
    const auto nearest = [](Vec2 point, Vec2 start, Vec2 side) {
        return engine::Clamp01(Dot(point - start, side) / (side.sqrMagnitude() + Zv::Mathf::MinDenominator));
    };
    const float sine = Cross(side0, side1);
    // Where the endless lines cross, as fractions of both sides. Clamping may move this off the
    // crossing, and parallel sides give the two starts, but both remain valid candidates, since
    // the smallest distance decides below.
    const Vec2 crossing = sine == 0.0f ? Vec2::zero
                                       : Vec2(engine::Clamp01(Cross(start1 - start0, side1) / sine),
                                              engine::Clamp01(Cross(start1 - start0, side0) / sine));
    const Vec2 best = std::ranges::min(
        {crossing, Vec2(0.0f, nearest(start0, start1, side1)), Vec2(1.0f, nearest(end0, start1, side1)),
         Vec2(nearest(start1, start0, side0), 0.0f), Vec2(nearest(end1, start0, side0), 1.0f)},
        {}, [&](Vec2 t) { return DistanceSqr(start0 + side0 * t.x, start1 + side1 * t.y); });
    closest0 = start0 + side0 * best.x;
    closest1 = start1 + side1 * best.y;
    return best;
}

void CalcSeparatingNormal_Approx(Vec2 dir0, float len0, float t0, Vec2 dir1, float len1, float t1,
                                 Vec2& normal, float& distance) {
    // The segment whose end is nearer to the crossing is pushed back over the other one. Both
    // depths would have the same sine as a factor, so comparing the lengths is enough. Example: a
    // segment of 10 metres along (1, 0) is crossed in its middle by one of 4 metres along (0, 1)
    // at t1 = 0.75. The latter sticks out by 1 metre, so the normal is (0, -1) and the distance
    // -1.
    const float toEnd0 = std::min(t0, 1.0f - t0) * len0;
    const float toEnd1 = std::min(t1, 1.0f - t1) * len1;
    float depth, side;
    if (toEnd0 <= toEnd1) {
        normal = -dir1.rotated90();
        const float sine = Dot(dir1.rotated90(), dir0);
        depth = toEnd0 * std::fabs(sine);
        side = (t0 - 0.5f) * sine;
    } else {
        normal = dir0.rotated90();
        const float sine = Dot(normal, dir1);
        depth = toEnd1 * std::fabs(sine);
        side = (t1 - 0.5f) * sine;
    }
    // `side` tells on which side the nearer end sticks out. The normal has to move shape b, or
    // shape a in the opposite direction, back from there.
    if (side >= 0.0f) normal = -normal;
    distance = -depth;
}

void Collide_CircleCircle(const HandlerInput& input, HandlerOutput& output) {
    SetContact(input.wTa.position, input.wTb.position, Vec2::down, CollisionType::TwoCircles, input,
               output.info0);
    UpdateManifold(input, output.info0);
}

void Collide_SegmentCircle(const HandlerInput& input, HandlerOutput& output) {
    const Line line(*input.a, input.wTa);
    const Vec2 center = input.wTb.position;
    // Beyond the ends, the clamp makes the end itself the nearest point, so the segment has round
    // caps.
    const Vec2 nearest = line.At(Clamp(Dot(center - line.start, line.direction), 0.0f, line.length));
    SetContact(nearest, center, Vec2::up, CollisionType::SegmentCircle, input, output.info0);
    UpdateManifold(input, output.info0);
}

void Collide_SegmentSegment(const HandlerInput& input, HandlerOutput& output) {
    const Line line0(*input.a, input.wTa);
    const Line line1(*input.b, input.wTb);
    const auto [s, t] = ClosestDistances(line0, line1);
    const Vec2 point0 = line0.At(s);
    const Vec2 point1 = line1.At(t);
    // Where the centre lines cross, the closest points coincide and their difference has no usable
    // direction. The normal and a depth then come from how the segments cross, and SetContact
    // subtracts the radii from that as well.
    if (DistanceSqr(point0, point1) > Epsilon2) {
        SetContact(point0, point1, {}, CollisionType::TwoSegments, input, output.info0);
    } else {
        Vec2 normal;
        float distance;
        CalcSeparatingNormal_Approx(line0.direction, line0.length, line0.FractionOf(s), line1.direction,
                                    line1.length, line1.FractionOf(t), normal, distance);
        SetContact(point0, point1, normal, distance, CollisionType::TwoSegments, input, output.info0);
    }
    UpdateManifold(input, output.info0);
}

}  // namespace KeloPhysics::ProcessCollision
