#pragma once

#include "engine/scene/Component.h"

// Lets its children swell one after another, in real time, for as long as the player has to wait.
class WaitingDots : public engine::Component {
    FIELDS(WaitingDots)
    float m_RoundSeconds = 1.2f;

    void Update() override;
};
