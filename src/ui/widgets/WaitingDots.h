#pragma once

#include "engine/scene/Component.h"

// Lets its children swell one after another, in real time, for as long as the player has to wait. They come
// only after a moment: a wait that is over by then is none.
class WaitingDots : public engine::Component {
    FIELDS(WaitingDots)
    float m_RoundSeconds = 1.2f;

    void Enabled() override;
    void Update() override;

  private:
    float m_Waited = 0.0f;
};
