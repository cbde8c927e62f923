#pragma once

#include <complex>
#include <vector>

#include "engine/scene/Component.h"
#include "physics/math/Vec2.h"

// Work to compare in a profiler: every frame adds up the same series with three types of vectors.
class SystemVectorTest : public engine::Component {
    FIELDS(SystemVectorTest)
    int count = 10'000;
    std::vector<engine::Vector2> engineVectors;
    std::vector<Kelo::Math::Vec2> physicsVectors;
    std::vector<std::complex<float>> complexNumbers;

    void Update() override;
};
