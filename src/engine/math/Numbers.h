#pragma once

#include <cmath>
#include <cstdint>

// Arithmetic that gives the same bits on every processor. Sine, arctangent, power and the like are
// computed here in double from basic operations alone, because each C library rounds its own differently.
namespace engine {

inline constexpr float Pi = 3.14159265358979f;
inline constexpr float DegreesToRadians = Pi / 180.0f;
inline constexpr float RadiansToDegrees = 57.29578f;  // 180.0f / Pi would be off in the last place

float Sin(float radians);
float Cos(float radians);
float Tan(float radians);
float Asin(float value);  // the value is clamped to -1..1
float Acos(float value);
float Atan2(float y, float x);
float Pow(float base, float exponent);
float Exp(float exponent);
float Log(float value);

// Defined for crossing limits (the lower one is tested first) and for limits that are no numbers.
template <class T>
constexpr T Clamp(T value, T low, T high) {
    if (value < low) return low;
    if (value > high) return high;
    return value;
}

constexpr float Clamp01(float value) {
    return Clamp(value, 0.0f, 1.0f);
}
constexpr float Lerp(float from, float to, float t) {
    return from + (to - from) * Clamp01(t);
}
constexpr float LerpUnclamped(float from, float to, float t) {
    return from + (to - from) * t;
}
constexpr float Sign(float value) {
    return value < 0.0f ? -1.0f : 1.0f;
}
float SmoothStep(float from, float to, float t);
float MoveTowards(float current, float target, float greatestChange);
float Repeat(float value, float length);  // 0 up to, not including, length

// |a - b| < max(1e-6 * max(|a|, |b|), 8 * the smallest positive float)
bool Approximately(float a, float b);

float RoundToEven(float value);  // halves go to the even neighbour
double RoundToEven(double value);

// Cuts towards zero and saturates; what is no number gives 0.
int32_t ToInt(double value);
inline int32_t RoundToInt(double value) {
    return ToInt(RoundToEven(value));
}

}  // namespace engine
