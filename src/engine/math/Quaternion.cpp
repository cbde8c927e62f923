/*
 * Builds unit quaternions from an axis and angle, Euler angles, a view direction or a pair of
 * directions, blends them, and turns them back into angles. Components hold the sine and cosine of
 * half the rotation angle, which is why angles are halved on the way in and doubled on the way
 * out. Callers pass and receive degrees, while the trigonometry from Numbers.h works in radians.
 */
#include "engine/math/Quaternion.h"

#include <algorithm>

#include "engine/math/Numbers.h"

namespace engine {
namespace {

// Returns the rotation that turns the x, y and z axes into `right`, `up` and `forward`.
Quaternion FromAxes(Vector3 right, Vector3 up, Vector3 forward) {
    // Each branch divides by four times a component that is known to be large, since dividing by
    // one near 0 would magnify rounding errors. For a half turn about z the trace is -1 and
    // forward.z is the largest, so s is 4, z is 1 and w is 0.
    const float trace = right.x + up.y + forward.z;
    if (trace > 0.0f) {
        const float s = std::sqrt(trace + 1.0f) * 2.0f;
        return {(up.z - forward.y) / s, (forward.x - right.z) / s, (right.y - up.x) / s, s / 4.0f};
    }
    if (right.x >= up.y && right.x >= forward.z) {
        const float s = std::sqrt(1.0f + right.x - up.y - forward.z) * 2.0f;
        return {s / 4.0f, (right.y + up.x) / s, (forward.x + right.z) / s, (up.z - forward.y) / s};
    }
    if (up.y >= forward.z) {
        const float s = std::sqrt(1.0f + up.y - right.x - forward.z) * 2.0f;
        return {(right.y + up.x) / s, s / 4.0f, (up.z + forward.y) / s, (forward.x - right.z) / s};
    }
    const float s = std::sqrt(1.0f + forward.z - right.x - up.y) * 2.0f;
    return {(forward.x + right.z) / s, (up.z + forward.y) / s, s / 4.0f, (right.y - up.x) / s};
}

float Degrees0To360(float radians) {
    const float degrees = radians * RadiansToDegrees;
    if (degrees >= 0.0f) return degrees;
    const float turned = degrees + 360.0f;
    // A tiny negative angle plus 360 can round to 360 itself, which must become 0.
    return turned < 360.0f ? turned : 0.0f;
}

}  // namespace

float AngleBetween(Vector3 a, Vector3 b) {
    const float lengths = std::sqrt(a.LengthSquared() * b.LengthSquared());
    return lengths < 1e-15f ? 0.0f : Acos(Dot(a, b) / lengths) * RadiansToDegrees;
}

Quaternion Quaternion::AngleAxis(float degrees, Vector3 axis) {
    const float half = degrees * DegreesToRadians / 2.0f;
    const Vector3 part = axis.Normalized() * Sin(half);
    return {part.x, part.y, part.z, Cos(half)};
}

Quaternion Quaternion::AboutZ(float degrees) {
    const float half = degrees * DegreesToRadians / 2.0f;
    return {0.0f, 0.0f, Sin(half), Cos(half)};
}

Quaternion Quaternion::FromEuler(Vector3 degrees) {
    return AngleAxis(degrees.y, {0.0f, 1.0f, 0.0f}) * AngleAxis(degrees.x, {1.0f, 0.0f, 0.0f}) *
           AboutZ(degrees.z);
}

Quaternion Quaternion::LookRotation(Vector3 forward, Vector3 up) {
    forward = forward.Normalized();
    if (forward.LengthSquared() == 0.0f) return {};
    const Vector3 right = Cross(up, forward).Normalized();
    // `up` is parallel to `forward` here, so it can't settle the roll.
    if (right.LengthSquared() == 0.0f) return FromTo({0.0f, 0.0f, 1.0f}, forward);
    return FromAxes(right, Cross(forward, right), forward);
}

Quaternion Quaternion::FromTo(Vector3 from, Vector3 to) {
    from = from.Normalized();
    to = to.Normalized();
    const float cosine = Dot(from, to);
    if (cosine < -0.999999f) {
        // Opposite directions: any axis at a right angle to `from` will do.
        const Vector3 side = std::fabs(from.x) < 0.9f ? Vector3(1.0f, 0.0f) : Vector3(0.0f, 1.0f);
        return AngleAxis(180.0f, Cross(from, side));
    }
    const Vector3 axis = Cross(from, to);
    // The cross product has length 2 sin(h) cos(h) for the half angle h, and 1 + cosine is 2
    // cos(h)^2, so normalizing leaves sin(h) and cos(h). From x to y this gives (0, 0, 1, 1), then
    // about 0.707 for z and w.
    return Quaternion{axis.x, axis.y, axis.z, 1.0f + cosine}.Normalized();
}

Quaternion Quaternion::Slerp(Quaternion from, Quaternion to, float t) {
    t = Clamp01(t);
    float cosine = Dot(from, to);
    // A quaternion and its negative are the same rotation. This chooses the one that is closer to `from`.
    if (cosine < 0.0f) {
        to = {-to.x, -to.y, -to.z, -to.w};
        cosine = -cosine;
    }
    float fromPart = 1.0f - t;
    float toPart = t;
    // For almost equal rotations, the linear weights above are precise enough, and Sin(angle) would be near
    // 0.
    if (cosine < 0.9995f) {
        const float angle = Acos(cosine);
        fromPart = Sin((1.0f - t) * angle) / Sin(angle);
        toPart = Sin(t * angle) / Sin(angle);
    }
    // Linear weights give a result slightly shorter than 1, so it is normalized.
    return Quaternion{from.x * fromPart + to.x * toPart, from.y * fromPart + to.y * toPart,
                      from.z * fromPart + to.z * toPart, from.w * fromPart + to.w * toPart}
        .Normalized();
}

Vector3 Quaternion::ToEuler() const {
    const float sineOfPitch = 2.0f * (w * x - y * z);
    if (std::fabs(sineOfPitch) > 0.999999f) {
        // At a pitch of 90 degrees up or down, yaw and roll rotate about the same axis. The whole rotation is
        // returned as yaw.
        const float yaw = 2.0f * Atan2(y, w);
        return {Degrees0To360(std::copysign(Pi / 2.0f, sineOfPitch)), Repeat(Degrees0To360(yaw), 360.0f),
                0.0f};
    }
    // Asin gives -90 to 90 degrees, so a pitch of -30 is returned as 330. These formulas match the
    // rotation order in FromEuler and must change with it.
    return {Degrees0To360(Asin(sineOfPitch)),
            Degrees0To360(Atan2(2.0f * (w * y + x * z), 1.0f - 2.0f * (x * x + y * y))),
            Degrees0To360(Atan2(2.0f * (w * z + x * y), 1.0f - 2.0f * (x * x + z * z)))};
}

void Quaternion::ToAngleAxis(float& degrees, Vector3& axis) const {
    const Vector3 part(x, y, z);
    degrees = 2.0f * Atan2(part.Length(), w) * RadiansToDegrees;
    // Without a rotation there is no axis to divide out, so x is returned.
    axis = part.LengthSquared() > 0.0f ? part / part.Length() : Vector3(1.0f, 0.0f);
}

float AngleBetween(Quaternion a, Quaternion b) {
    // The absolute value makes a quaternion and its negative count as the same rotation, which
    // keeps the result within 0 to 180 degrees.
    const float cosine = std::min(std::fabs(Dot(a, b)), 1.0f);
    return cosine > 0.999999f ? 0.0f : Acos(cosine) * 2.0f * RadiansToDegrees;
}

}  // namespace engine
