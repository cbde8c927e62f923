/*
 * Runs one template over three vector types, so that the steps are the same and only the type's
 * arithmetic differs.
 */
#include "dev/timing/SystemVectorTest.h"

#include <algorithm>

#include "engine/content/FieldValues.h"

FIELDS_OF(SystemVectorTest, count)

namespace {

template <class Vector>
void FillWithSeries(std::vector<Vector>& values, int count) {
    // The first two entries are always written, so a smaller or negative count still gives two.
    values.resize(std::max(count, 2));
    values[0] = {0.0f, 0.0f};
    values[1] = {1.0f, 1.0f};
    for (size_t i = 2; i < values.size(); i++) values[i] = values[i - 1] + values[i - 2];
}

}  // namespace

void SystemVectorTest::Update() {
    FillWithSeries(engineVectors, count);
    FillWithSeries(physicsVectors, count);
    FillWithSeries(complexNumbers, count);
}
