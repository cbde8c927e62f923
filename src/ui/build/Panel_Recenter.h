#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Button;
}

// A button that shows up when the player has lost sight of the level, and brings the camera back.
class Panel_Recenter : public engine::Component {
    FIELDS(Panel_Recenter)
    static constexpr float DISPLAY_DELAY_SECONDS = 1.0f;
    static constexpr float DISPLAY_DELAY_SECONDS_SANDBOX = 5.0f;  // there one may want to build far out

    engine::Ref<engine::Button> m_RecenterButton;

    void UpdateManual();  // in every frame, also while it is hidden
    void OnRecenter();
    void OnLayoutLoaded() { m_DisplayTimer = 0.0f; }

    void Created() override;

  private:
    float m_DisplayTimer = 0.0f;
};
