#include "foundation/utils/UtilsNumbers.h"

#include <random>

namespace Utils {

float LowResSin(float x) {
    if (x < -engine::Pi)
        x += 2.0f * engine::Pi;
    else if (x > engine::Pi)
        x -= 2.0f * engine::Pi;
    // The coefficients are 4/pi and 4/pi^2, so that the parabola meets the sine at 0, pi/2 and pi.
    const float bend = x < 0.0f ? 0.40528473f : -0.40528473f;
    return x * (1.2732395f + bend * x);
}

static std::mt19937& RandomSource() {
    static std::mt19937 source(std::random_device{}());
    return source;
}

size_t RandomIndex(size_t count) {
    return std::uniform_int_distribution<size_t>(0, count - 1)(RandomSource());
}

void SeedRandomIndex(unsigned seed) {
    RandomSource().seed(seed);
}

std::string IntToLetters(int value) {
    std::string letters;
    for (; value > 0; value = (value - 1) / 26)
        letters.insert(0, 1, static_cast<char>('A' + (value - 1) % 26));
    return letters;
}

}  // namespace Utils
