/*
 * Brings the engine's rotation angles into half-turn ranges with AngleToSigned180.
 */
#include "foundation/MathExtension.h"

namespace Common::Extension {

using engine::Vector3;

Vector3 GetSafeSignedEuler(engine::Quaternion rotation) {
    const Vector3 angles = rotation.ToEuler();
    return {AngleToSigned180(angles.x), AngleToSigned180(angles.y), AngleToSigned180(angles.z)};
}

void ToAngleAxisSafe(engine::Quaternion rotation, float& degrees, Vector3& axis) {
    rotation.ToAngleAxis(degrees, axis);
    degrees = AngleToSigned180(degrees);
    // An angle of 270 degrees has become -90 here, which equals 90 degrees about the opposite
    // axis.
    if (degrees >= 0.0f) return;
    degrees = -degrees;
    axis = -axis;
}

}  // namespace Common::Extension
