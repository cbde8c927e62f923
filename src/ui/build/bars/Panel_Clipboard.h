#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Button;
class Label;
}  // namespace engine
class PointerEvents;

// Turns, flips and pastes what was copied.
class Panel_Clipboard : public engine::Component {
    FIELDS(Panel_Clipboard)
    engine::Ref<engine::Label> m_RotationText;
    engine::Ref<engine::Button> m_Paste, m_Close, m_FlipHoriz, m_FlipVert, m_RotateLeft, m_RotateRight;
    // The clipboard goes on turning while the pointer is held on one of these.
    engine::Ref<PointerEvents> m_RotateLeftHoverMobile, m_RotateRightHoverMobile;
    bool m_DisplayRotationText = false;  // from the first turn on

    void Created() override;
    void Enabled() override;
    void Update() override;
    void Disabled() override;

    void OnPaste();
    void OnClose();
    void OnFlipHoriz();
    void OnFlipVert();
    void OnRotateLeft();
    void OnRotateRight();
};
