#pragma once

#include <cmath>
#include <cstdint>

// Math functions that give the same bits on every processor, which the physics relies on. Sin, Atan2, Pow and
// the like are computed in double from basic operations, because each C library rounds its own versions
// differently.
namespace engine {

inline constexpr float Pi = 3.14159265358979f;
inline constexpr float DegreesToRadians = Pi / 180.0f;
inline constexpr float RadiansToDegrees = 57.29578f;  // 180.0f / Pi would differ in the last bit

float Sin(float radians);
float Cos(float radians);
float Tan(float radians);
float Asin(float value);  // the value is clamped to -1..1
float Acos(float value);
float Atan2(float y, float x);
float Pow(float base, float exponent);
float Exp(float exponent);
float Log(float value);

// Unlike std::clamp, this has a defined result also if low > high (`low` is tested first) or if a limit is
// NaN (which then has no effect).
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
float MoveTowards(float current, float target, float maxChange);
// Wraps around into 0..length; a tiny negative value can give `length` itself by rounding.
float Repeat(float value, float length);

// Returns whether |a - b| < max(1e-6 * max(|a|, |b|), 8 * the smallest positive float)
bool Approximately(float a, float b);

float RoundToEven(float value);  // halves go to the even neighbor
double RoundToEven(double value);

// Rounds towards zero. Numbers outside the range of int32_t give its lowest or highest value, and NaN gives
// 0.
int32_t ToInt(double value);
inline int32_t RoundToInt(double value) {
    return ToInt(RoundToEven(value));
}

}  // namespace engine
