#pragma once

#include "engine/scene/Component.h"

// The accent marks the next thing to do. While its button can't be pressed there is no such thing, and the
// button rests like any other: dark letters on a pale accent can't be read.
class AccentButton : public engine::Component {
    FIELDS(AccentButton)
    void LateUpdate() override;

  private:
    bool m_HasAccent = true;
};
