#pragma once

#include <string>

#include "engine/math/Numbers.h"
#include "engine/math/Vector2.h"

// Rounds before comparing. A precision of 100 keeps two decimals.
namespace Utils {

inline float ApproximateFloat(float val, float precision) {
    return 1.0f / precision * engine::RoundToEven(precision * val);
}
inline engine::Vector2 ApproximateV2(engine::Vector2 val, float precision) {
    return {ApproximateFloat(val.x, precision), ApproximateFloat(val.y, precision)};
}
inline bool ApproximatelyEquals(float a, float b, float precision) {
    return engine::RoundToEven(precision * a) == engine::RoundToEven(precision * b);
}
inline bool ApproximatelyEquals(engine::Vector2 a, engine::Vector2 b, float precision) {
    return ApproximatelyEquals(a.x, b.x, precision) && ApproximatelyEquals(a.y, b.y, precision);
}

// FloatLessThan and the three comparisons after it round to two decimals.
inline bool FloatLessThan(float a, float b) {
    return engine::RoundToEven(a * 100.0f) < engine::RoundToEven(b * 100.0f);
}
inline bool FloatLessOrEqualThan(float a, float b) {
    return engine::RoundToEven(a * 100.0f) <= engine::RoundToEven(b * 100.0f);
}
inline bool FloatGreaterThan(float a, float b) {
    return FloatLessThan(b, a);
}
inline bool FloatGreaterOrEqualThan(float a, float b) {
    return FloatLessOrEqualThan(b, a);
}

inline float RoundToNearestMultipleOf(float value, float n) {
    return engine::RoundToEven(value / n) * n;
}
// Approximates each half wave of the sine by a parabola. x must lie between -3 pi and 3 pi.
float LowResSin(float x);
// Returns a random index below `count`, which must be at least 1. The order differs each time the game is
// started.
size_t RandomIndex(size_t count);
void SeedRandomIndex(unsigned seed);  // for tests that need the same order each time
// Converts numbers to letters like the columns of a spreadsheet: 1 is A, 27 is AA. Returns an empty text
// below 1.
std::string IntToLetters(int value);

}  // namespace Utils
