#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Button;
class Label;
}  // namespace engine
class PointerEvents;

// The buttons that rotate, flip and paste the copied part of a bridge.
class Panel_Clipboard : public engine::Component {
    FIELDS(Panel_Clipboard)
    engine::Ref<engine::Label> m_RotationText;
    engine::Ref<engine::Button> m_Paste, m_Close, m_FlipHoriz, m_FlipVert, m_RotateLeft, m_RotateRight;
    // The copy keeps rotating while the pointer is held on one of these buttons.
    engine::Ref<PointerEvents> m_RotateLeftHoverMobile, m_RotateRightHoverMobile;
    bool m_DisplayRotationText = false;  // true once the copy was rotated

    void Created() override;
    void Enabled() override;
    void Update() override;

    void OnPaste();
    void OnClose();
    void OnFlipHoriz();
    void OnFlipVert();
    void OnRotateLeft();
    void OnRotateRight();
};
