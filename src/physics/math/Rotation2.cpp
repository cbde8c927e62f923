/*
 * Turns degrees into the stored cosine and sine and back, the conversions that need trigonometry.
 */
#include "physics/math/Rotation2.h"

#include "engine/core/Log.h"
#include "engine/math/Numbers.h"

namespace Kelo::Math {

Rotation2 Rotation2::Rotation_Slow(float degrees) {
    const float radians = degrees * engine::DegreesToRadians;
    if (std::fabs(radians) > 1e15f) {
        // The caller gets the default rotation, cosine 1 and sine 0, which turns nothing.
        engine::LogWarning("Rotation2's angle value too high");
        return {};
    }
    return Rotation2({engine::Cos(radians), engine::Sin(radians)});
}

float Rotation2::angle_slow() const {
    return engine::Atan2(m10, m00) * engine::RadiansToDegrees;
}

}  // namespace Kelo::Math
