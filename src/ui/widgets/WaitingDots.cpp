#include "ui/widgets/WaitingDots.h"

#include <cmath>
#include <numbers>

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"

FIELDS_OF(WaitingDots, m_RoundSeconds)

void WaitingDots::Enabled() {
    m_Waited = 0.0f;
    Update();
}

void WaitingDots::Update() {
    constexpr float LagOfEach = 0.9f;  // phase between two neighbouring dots, in radians
    constexpr float HiddenSeconds = 0.4f, GrowingSeconds = 0.2f;
    m_Waited += engine::Time::UnscaledFrameTime();
    const float grown = engine::Clamp01((m_Waited - HiddenSeconds) / GrowingSeconds);
    float angle = engine::Time::UnscaledNow() / m_RoundSeconds * 2.0f * std::numbers::pi_v<float>;
    for (engine::SceneObject* dot : Object().Children()) {
        const float scale = grown * (0.75f + 0.25f * std::sin(angle));
        dot->transform.SetLocalScale({scale, scale, 1.0f});
        angle -= LagOfEach;
    }
}
