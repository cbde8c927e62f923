#pragma once

#include <cstdint>

#include "engine/scene/Component.h"

// On a window that asks something: Enter takes the answer that has the accent. The press that has opened the
// window, or closed another above it, was meant for something else.
class EnterKey : public engine::Component {
    FIELDS(EnterKey)
    void Enabled() override;
    void Update() override;

  private:
    int64_t m_FrameOfOpening = -1;
};
