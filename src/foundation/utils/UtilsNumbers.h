#pragma once

#include <string>

#include "engine/math/Numbers.h"
#include "engine/math/Vector2.h"

// Comparisons after rounding: with a precision of 100, two decimals count.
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

// Two decimals.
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
// A parabola in place of the wave, for one turn around zero and one more on either side.
float LowResSin(float x);
// One of so many, which is at least 1, and another each time the game is played.
size_t RandomIndex(size_t count);
void SeedRandomIndex(unsigned seed);  // for who needs the same picks every time
// The letters of a spreadsheet's columns: 1 is A, 27 is AA. Nothing below 1.
std::string IntToLetters(int value);

}  // namespace Utils
