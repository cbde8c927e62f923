/*
 * Hashing, text and averaging for Vec2, kept apart from its inline arithmetic.
 */
#include "physics/math/Vec2.h"

#include <functional>

#include "foundation/NumberFormat.h"

namespace Kelo::Math {

size_t Vec2::GetHashCode() const {
    const std::hash<float> hash;
    // Swapped coordinates share a hash, so equality has to tell them apart.
    return hash(x) ^ hash(y);
}

std::string Vec2::ToString() const {
    return "(" + FormatDecimals(x, 1) + ", " + FormatDecimals(y, 1) + ")";
}

// The points must not be empty, because the sum is divided by their count.
Vec2 CalcGeometricCenter(std::span<const Vec2> points) {
    Vec2 sum;
    for (const Vec2 point : points) sum += point;
    return sum / static_cast<float>(points.size());
}

}  // namespace Kelo::Math
