/*
 * Keeps a short queue of stress readings and the peak of the run, both fed by FixedUpdateManual.
 */
#include "bridge/edges/StressSamples.h"

#include <algorithm>
#include <numeric>

#include "engine/math/Numbers.h"
#include "physics/world/World.h"
#include "sim/GameStateSim.h"

void StressSamples::Reset() {
    m_StressSamples.clear();
    m_MaxStressNormalized = 0.0f;
}

void StressSamples::FixedUpdateManual() {
    const float stress = KeloPhysics::World::instance()->maxMomentaryStressNormalizedSmoothed;
    // Steps without stress are not recorded, so they do not pull the average down.
    if (engine::Approximately(stress, 0.0f)) return;
    if (GameStateSim::IsSimulatingWithoutPassOrFail())
        m_MaxStressNormalized = std::max<float>(m_MaxStressNormalized, stress);
    // The oldest sample makes room first, so the queue never exceeds five.
    if (m_StressSamples.size() == MAX_SAMPLES_IN_QUEUE) m_StressSamples.erase(m_StressSamples.begin());
    m_StressSamples.push_back(stress);
}

float StressSamples::ComputeAverage() {
    if (m_StressSamples.empty()) return 0.0f;
    const float sum = std::accumulate(m_StressSamples.begin(), m_StressSamples.end(), 0.0f);
    // Samples may exceed 1: 0.9 and 1.3 average 1.1, which becomes 1.
    return engine::Clamp01(sum / static_cast<float>(m_StressSamples.size()));
}
