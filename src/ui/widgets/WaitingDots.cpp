/*
 * Scales the child objects along one sine wave in unscaled time, and lets them grow in again from
 * nothing whenever the component is enabled.
 */
#include "ui/widgets/WaitingDots.h"

#include <cmath>
#include <numbers>

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"

FIELDS_OF(WaitingDots, m_CycleSeconds)

void WaitingDots::Enabled() {
    m_ElapsedTime = 0.0f;
    Update();
}

void WaitingDots::Update() {
    constexpr float PhaseStep = 0.9f;  // phase between two neighbouring dots, in radians
    constexpr float HiddenSeconds = 0.4f, GrowingSeconds = 0.2f;
    m_ElapsedTime += engine::Time::UnscaledFrameTime();
    // Stays 0 until 0.4 s, is 0.5 at 0.5 s, and 1 from 0.6 s on.
    const float grown = engine::Clamp01((m_ElapsedTime - HiddenSeconds) / GrowingSeconds);
    float angle = engine::Time::UnscaledNow() / m_CycleSeconds * 2.0f * std::numbers::pi_v<float>;
    for (engine::SceneObject* dot : Object().Children()) {
        // Once grown, a dot swings between 0.5 and 1.
        const float scale = grown * (0.75f + 0.25f * std::sin(angle));
        dot->transform.SetLocalScale({scale, scale, 1.0f});
        angle -= PhaseStep;
    }
}
