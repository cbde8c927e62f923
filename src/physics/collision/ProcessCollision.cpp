#include "physics/collision/ProcessCollision.h"

#include <algorithm>
#include <cmath>
#include <limits>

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
    Vec2 direction;
    float length;

    Line(const Shape& shape, const Transform2& t2) {
        const float halfLength = static_cast<const Segment&>(shape).halfLengthX;
        direction = t2.right();
        start = t2.position - direction * halfLength;
        length = halfLength * 2.0f;
    }
    Vec2 At(float distance) const { return start + direction * distance; }
};

// From the points of two centre lines to the points on the surfaces.
void SetContact(Vec2 point0, Vec2 point1, Vec2 normal, float distance, CollisionType type,
                const HandlerInput& input, CollisionInfo& info) {
    info.normal = normal;
    info.contactPoint0 = point0 + normal * input.a->radius;
    info.contactPoint1 = point1 - normal * input.b->radius;
    info.distance = distance - (input.a->radius + input.b->radius);
    info.debug_type = type;
}

void SetContact(Vec2 point0, Vec2 point1, Vec2 normalWhenEqual, CollisionType type, const HandlerInput& input,
                CollisionInfo& info) {
    const Vec2 delta = point1 - point0;
    const float distance = delta.magnitude();
    const Vec2 normal = distance > Epsilon ? delta / distance : normalWhenEqual;
    SetContact(point0, point1, normal, distance, type, input, info);
}

void UpdateManifold(const HandlerInput& input, CollisionInfo& info) {
    uint8_t& numPoints = info.cacheValue.numContactPoints;
    if (info.distance <= input.maxDistForNewPoint || numPoints > 0) {
        numPoints = 1;
        return;
    }
    info.distance = std::numeric_limits<float>::max();  // the contact never acts
}

// Crossing lines: the one that is crossed nearer to its own end is pushed out across the other. Returns how
// deep it lies.
float CalcSeparatingNormal(const Line& line0, float t0, const Line& line1, float t1, Vec2& normal) {
    const float toEnd0 = std::min(t0, 1.0f - t0) * line0.length;
    const float toEnd1 = std::min(t1, 1.0f - t1) * line1.length;
    float depth, side;
    if (toEnd0 <= toEnd1) {
        normal = -line1.direction.rotated90();
        const float sine = Dot(line1.direction.rotated90(), line0.direction);
        depth = toEnd0 * std::fabs(sine);
        side = (t0 - 0.5f) * sine;
    } else {
        normal = line0.direction.rotated90();
        const float sine = Dot(normal, line1.direction);
        depth = toEnd1 * std::fabs(sine);
        side = (t1 - 0.5f) * sine;
    }
    if (side >= 0.0f) normal = -normal;
    return depth;
}

}  // namespace

void Collide_CircleCircle(const HandlerInput& input, HandlerOutput& output) {
    SetContact(input.wTa.position, input.wTb.position, Vec2::down, CollisionType::TwoCircles, input,
               output.info0);
    UpdateManifold(input, output.info0);
}

void Collide_SegmentCircle(const HandlerInput& input, HandlerOutput& output) {
    const Line line(*input.a, input.wTa);
    const Vec2 center = input.wTb.position;
    const Vec2 nearest = line.At(Clamp(Dot(center - line.start, line.direction), 0.0f, line.length));
    SetContact(nearest, center, Vec2::up, CollisionType::SegmentCircle, input, output.info0);
    UpdateManifold(input, output.info0);
}

void Collide_SegmentSegment(const HandlerInput& input, HandlerOutput& output) {
    const Line line0(*input.a, input.wTa);
    const Line line1(*input.b, input.wTb);

    // The closest points of the endless lines, then each clamped to its segment in turn.
    const float cosine = Dot(line0.direction, line1.direction);
    const Vec2 between = line0.start - line1.start;
    const float along0 = Dot(line0.direction, between);
    const float along1 = Dot(line1.direction, between);
    float s = Clamp((cosine * along1 - along0) / (1.0f - cosine * cosine + Epsilon2), 0.0f, line0.length);
    const float t = Clamp(along1 + cosine * s, 0.0f, line1.length);
    s = Clamp(cosine * t - along0, 0.0f, line0.length);

    const Vec2 point0 = line0.At(s);
    const Vec2 point1 = line1.At(t);
    if (DistanceSqr(point0, point1) > Epsilon2) {
        SetContact(point0, point1, {}, CollisionType::TwoSegments, input, output.info0);
    } else {
        Vec2 normal;
        const float depth = CalcSeparatingNormal(line0, s / (line0.length + Zv::Mathf::MinDenominator), line1,
                                                 t / (line1.length + Zv::Mathf::MinDenominator), normal);
        SetContact(point0, point1, normal, -depth, CollisionType::TwoSegments, input, output.info0);
    }
    UpdateManifold(input, output.info0);
}

}  // namespace KeloPhysics::ProcessCollision
