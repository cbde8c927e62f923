#pragma once

#include "engine/scene/Component.h"

// For a button with the accent color, which marks the next thing to do. Shows the normal colors while the
// button can't be pressed: then there is nothing to do, and dimmed dark letters on the accent are hard to
// read.
class AccentButton : public engine::Component {
    FIELDS(AccentButton)
    void LateUpdate() override;

  private:
    bool m_HasAccent = true;
};
