/*
 * Formats the vector as text in square brackets, with five as the default precision.
 */
#include "physics/math/Vector2s.h"

#include <algorithm>

#include "foundation/NumberFormat.h"

namespace KeloPhysics {

std::string Vector2s::ToString() const {
    return ToString(5);
}

std::string Vector2s::ToString(int precision) const {
    // Precision 5 gives 4 decimals; 0 gives none.
    const int decimals = std::clamp(precision - 1, 0, 9);
    return "[" + FormatDecimals(x, decimals) + ", " + FormatDecimals(y, decimals) + "]";
}

}  // namespace KeloPhysics
