#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Button;
}

// A button that appears when the player has lost sight of the level, and that brings the camera back. On a
// phone, it also appears during a run that isn't seen from the chosen point of view, and while building when
// no joint is in sight.
class Panel_Recenter : public engine::Component {
    FIELDS(Panel_Recenter)
    static constexpr float DISPLAY_DELAY_SECONDS = 1.0f;
    // Longer in the editor, where the player may want to build far out.
    static constexpr float DISPLAY_DELAY_SECONDS_SANDBOX = 5.0f;

    engine::Ref<engine::Button> m_RecenterButton;

    void UpdateManual();  // call in every frame, also while the button is hidden
    void OnRecenter();
    void OnLayoutLoaded() { m_DisplayTimer = 0.0f; }

    void Created() override;

  private:
    float m_DisplayTimer = 0.0f;
};
