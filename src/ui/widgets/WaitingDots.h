#pragma once

#include "engine/scene/Component.h"

// Makes its children (dots) grow and shrink one after another while the player has to wait, also while the
// game is paused. The dots appear after a short delay, so that quick answers don't make them flash.
class WaitingDots : public engine::Component {
    FIELDS(WaitingDots)
    float m_CycleSeconds = 1.2f;

    void Enabled() override;
    void Update() override;

  private:
    float m_ElapsedTime = 0.0f;
};
