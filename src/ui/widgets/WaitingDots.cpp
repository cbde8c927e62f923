#include "ui/widgets/WaitingDots.h"

#include <cmath>
#include <numbers>

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"

FIELDS_OF(WaitingDots, m_RoundSeconds)

void WaitingDots::Update() {
    constexpr float LagOfEach = 0.9f;  // radians
    float angle = engine::Time::UnscaledNow() / m_RoundSeconds * 2.0f * std::numbers::pi_v<float>;
    for (engine::SceneObject* dot : Object().Children()) {
        const float scale = 0.75f + 0.25f * std::sin(angle);
        dot->transform.SetLocalScale({scale, scale, 1.0f});
        angle -= LagOfEach;
    }
}
