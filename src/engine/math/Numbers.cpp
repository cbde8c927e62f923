#include "engine/math/Numbers.h"

#include <algorithm>
#include <limits>

#include "engine/core/Assert.h"

namespace engine {
namespace {

constexpr double HalfPi = 1.57079632679489661923;
// Pi / 2 as the sum of three numbers. The first two have so few bits that their products with an integer
// below 2^20 are exact.
constexpr double HalfPiHigh = 1.57079632673412561417e+00;
constexpr double HalfPiMiddle = 6.07710050630396597660e-11;
constexpr double HalfPiLow = 2.02226624879595063154e-21;
// The natural logarithm of 2 as a sum of two numbers, for the same reason.
constexpr double Ln2High = 6.93147180369123816490e-01;
constexpr double Ln2Low = 1.90821492927058770002e-10;

// Returns c[0] + c[1] x + c[2] x^2 + ...
template <size_t Count>
double Polynomial(double x, const double (&c)[Count]) {
    double sum = c[Count - 1];
    for (size_t i = Count - 1; i-- > 0;) sum = sum * x + c[i];
    return sum;
}

// SinNearZero and CosNearZero are Taylor series, precise for angles up to pi / 4 on both sides of 0.
double SinNearZero(double x) {
    constexpr double Terms[] = {
        -1.0 / 6,        1.0 / 120,        -1.0 / 5040,          1.0 / 362880,
        -1.0 / 39916800, 1.0 / 6227020800, -1.0 / 1307674368000, 1.0 / 355687428096000};
    const double s = x * x;
    return x + x * (s * Polynomial(s, Terms));
}

double CosNearZero(double x) {
    constexpr double Terms[] = {1.0,
                                -1.0 / 2,
                                1.0 / 24,
                                -1.0 / 720,
                                1.0 / 40320,
                                -1.0 / 3628800,
                                1.0 / 479001600,
                                -1.0 / 87178291200,
                                1.0 / 20922789888000,
                                -1.0 / 6402373705728000};
    return Polynomial(x * x, Terms);
}

// Returns the sine of x + quarters * pi / 2.
double SinShifted(double x, int quarters) {
    if (!std::isfinite(x)) return std::numeric_limits<double>::quiet_NaN();
    if (std::fabs(x) > 1e6) x = std::fmod(x, 4.0 * HalfPi);
    const double turns = std::nearbyint(x / HalfPi);
    const double rest = x - turns * HalfPiHigh - turns * HalfPiMiddle - turns * HalfPiLow;
    switch ((static_cast<int64_t>(turns) + quarters) & 3) {
        case 0:
            return SinNearZero(rest);
        case 1:
            return CosNearZero(rest);
        case 2:
            return -SinNearZero(rest);
        default:
            return -CosNearZero(rest);
    }
}

// Returns the arctangent of x, which must lie between 0 and 1. For the nearest eighth t, atan(x) is atan(t) +
// atan((x - t) / (1 + x t)). The second argument is below 1/16, where the series is short.
double AtanOfFraction(double x) {
    // The values of atan(0 / 8) to atan(8 / 8).
    constexpr double Eighths[] = {0.0,
                                  0.12435499454676143503,
                                  0.24497866312686415417,
                                  0.35877067027057222040,
                                  0.46364760900080611621,
                                  0.55859931534356243597,
                                  0.64350110879328438680,
                                  0.71882999962162450542,
                                  0.78539816339744830962};
    const int eighth = static_cast<int>(x * 8.0 + 0.5);
    const double t = eighth / 8.0;
    const double rest = (x - t) / (1.0 + x * t);
    constexpr double Terms[] = {1.0, -1.0 / 3, 1.0 / 5, -1.0 / 7, 1.0 / 9, -1.0 / 11, 1.0 / 13, -1.0 / 15};
    return Eighths[eighth] + rest * Polynomial(rest * rest, Terms);
}

// The functions called "Exact" calculate in double, precisely enough that the result can be rounded to float.
double Atan2Exact(double y, double x) {
    if (std::isnan(x) || std::isnan(y)) return std::numeric_limits<double>::quiet_NaN();
    const double height = std::fabs(y);
    const double width = std::fabs(x);
    double angle = 0.0;
    if (std::isinf(height) && std::isinf(width)) {
        angle = HalfPi / 2.0;
    } else if (height <= width) {
        angle = width == 0.0 ? 0.0 : AtanOfFraction(height / width);
    } else {
        angle = HalfPi - AtanOfFraction(width / height);
    }
    if (std::signbit(x)) angle = 2.0 * HalfPi - angle;
    return std::signbit(y) ? -angle : angle;
}

// With value = mantissa * 2^exponent and s = (mantissa - 1) / (mantissa + 1), the logarithm is exponent * ln
// 2 + 2 (s + s^3 / 3 + s^5 / 5 + ...).
double LogExact(double value) {
    if (std::isnan(value) || value < 0.0) return std::numeric_limits<double>::quiet_NaN();
    if (value == 0.0) return -std::numeric_limits<double>::infinity();
    if (std::isinf(value)) return value;
    int exponent = 0;
    double mantissa = std::frexp(value, &exponent);
    if (mantissa < 0.70710678118654752440) {
        mantissa *= 2.0;
        exponent--;
    }
    const double s = (mantissa - 1.0) / (mantissa + 1.0);
    constexpr double Terms[] = {1.0,      1.0 / 3,  1.0 / 5,  1.0 / 7,  1.0 / 9,  1.0 / 11,
                                1.0 / 13, 1.0 / 15, 1.0 / 17, 1.0 / 19, 1.0 / 21, 1.0 / 23};
    return exponent * Ln2High + (2.0 * s * Polynomial(s * s, Terms) + exponent * Ln2Low);
}

// With x = twos * ln 2 + rest, the result is 2^twos times the Taylor series of exp(rest).
double ExpExact(double x) {
    if (std::isnan(x)) return x;
    // Beyond these limits, the result is too large or too small for a double.
    if (x > 709.0) return std::numeric_limits<double>::infinity();
    if (x < -745.0) return 0.0;
    const double twos = std::nearbyint(x / (Ln2High + Ln2Low));
    const double rest = x - twos * Ln2High - twos * Ln2Low;
    double sum = 1.0;
    for (int n = 14; n >= 1; n--) sum = 1.0 + rest / n * sum;
    return std::ldexp(sum, static_cast<int>(twos));
}

}  // namespace

float Sin(float radians) {
    return static_cast<float>(SinShifted(radians, 0));
}
float Cos(float radians) {
    return static_cast<float>(SinShifted(radians, 1));
}
float Tan(float radians) {
    return static_cast<float>(SinShifted(radians, 0) / SinShifted(radians, 1));
}

float Asin(float value) {
    const double x = Clamp(static_cast<double>(value), -1.0, 1.0);
    return static_cast<float>(Atan2Exact(x, std::sqrt((1.0 - x) * (1.0 + x))));
}

float Acos(float value) {
    const double x = Clamp(static_cast<double>(value), -1.0, 1.0);
    return static_cast<float>(Atan2Exact(std::sqrt((1.0 - x) * (1.0 + x)), x));
}

float Atan2(float y, float x) {
    return static_cast<float>(Atan2Exact(y, x));
}
float Exp(float exponent) {
    return static_cast<float>(ExpExact(exponent));
}
float Log(float value) {
    return static_cast<float>(LogExact(value));
}

float Pow(float base, float exponent) {
    if (exponent == 0.0f || base == 1.0f) return 1.0f;
    if (base >= 0.0f) return static_cast<float>(ExpExact(exponent * LogExact(base)));
    if (exponent != std::nearbyint(exponent)) return std::numeric_limits<float>::quiet_NaN();
    const double size = ExpExact(exponent * LogExact(-static_cast<double>(base)));
    const bool odd = std::fmod(exponent, 2.0f) != 0.0f;
    return static_cast<float>(odd ? -size : size);
}

float SmoothStep(float from, float to, float t) {
    t = Clamp01(t);
    return from + (to - from) * (t * t * (3.0f - 2.0f * t));
}

float MoveTowards(float current, float target, float maxChange) {
    if (std::fabs(target - current) <= maxChange) return target;
    return current + Sign(target - current) * maxChange;
}

float Repeat(float value, float length) {
    ASSERT(length > 0.0f);
    return Clamp(value - std::floor(value / length) * length, 0.0f, length);
}

bool Approximately(float a, float b) {
    if (a == b) return true;
    const float smallest = 8.0f * std::numeric_limits<float>::denorm_min();
    return std::fabs(a - b) < std::max(1e-6f * std::max(std::fabs(a), std::fabs(b)), smallest);
}

float RoundToEven(float value) {
    return std::nearbyint(value);
}
double RoundToEven(double value) {
    return std::nearbyint(value);
}

int32_t ToInt(double value) {
    if (std::isnan(value)) return 0;
    constexpr double Low = std::numeric_limits<int32_t>::min();
    constexpr double High = std::numeric_limits<int32_t>::max();
    return static_cast<int32_t>(Clamp(value, Low, High));
}

}  // namespace engine
