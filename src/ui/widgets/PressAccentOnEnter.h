#pragma once

#include <cstdint>

#include "engine/scene/Component.h"

// For windows that ask a question: Enter presses the button with the accent color. Ignores the frame in which
// the window opens, because that press of Enter was meant for something else.
class PressAccentOnEnter : public engine::Component {
    FIELDS(PressAccentOnEnter)
    void Enabled() override;
    void Update() override;

  private:
    int64_t m_FrameOpened = -1;
};
