#include "physics/math/Geometry.h"

#include "engine/core/Log.h"
#include "engine/math/Numbers.h"

namespace Kelo::Geometry {

using Math::Vec2;

float GetSignedAngle(Vec2 a, Vec2 b) {
    const float angle = engine::Atan2(b.y, b.x) * engine::RadiansToDegrees -
                        engine::Atan2(a.y, a.x) * engine::RadiansToDegrees;
    if (angle <= -180.0f) return angle + 360.0f;
    return angle > 180.0f ? angle - 360.0f : angle;
}

// The angles by which an outline turns at its corners add up to 360 degrees if it runs counter-clockwise, and
// to -360 if it runs clockwise.
WindingDirection GetWindingDirection(std::span<const Vec2> verts) {
    const size_t count = verts.size();
    if (count < 3) return WindingDirection::CounterClockWise;
    Vec2 previous = verts[count - 1];
    Vec2 previousDirection = previous - verts[count - 2];
    float sum = 0.0f;
    for (const Vec2 vert : verts) {
        const Vec2 direction = vert - previous;
        sum += GetSignedAngle(previousDirection, direction);
        previous = vert;
        previousDirection = direction;
    }
    if (std::fabs(sum - 360.0f) <= 1.0f) return WindingDirection::CounterClockWise;
    if (std::fabs(sum + 360.0f) <= 1.0f) return WindingDirection::ClockWise;
    engine::LogInfo("Winding broken");
    return WindingDirection::Invalid;
}

}  // namespace Kelo::Geometry
