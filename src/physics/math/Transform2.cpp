/*
 * Computes a remainder by taking whole multiples of the range away.
 */
#include "physics/math/Transform2.h"

#include "engine/math/Numbers.h"

namespace Kelo::Math {

float Transform2::CircularClipPlusMinusRange_Slow(float value, float range) {
    // For 370 and a range of 360 the whole quotient is 1, which leaves 10.
    return value - static_cast<float>(engine::ToInt(value / range)) * range;
}

}  // namespace Kelo::Math
