/*
 * Passes the buttons' clicks on to ClipboardManager and shows the angle of the copy. The angle is
 * asked for in each frame, so the text follows a rotation that goes on while a button is held. The
 * text stays empty until m_DisplayRotationText is set.
 */
#include "ui/build/bars/Panel_Clipboard.h"

#include "bridge/tools/clipboard/ClipboardManager.h"
#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/ui/Label.h"
#include "foundation/utils/UtilsFormat.h"
#include "input/PointerEvents.h"
#include "ui/PanelHelpers.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF(Panel_Clipboard, m_RotationText, m_Paste, m_Close, m_FlipHoriz, m_FlipVert, m_RotateLeft,
          m_RotateRight, m_RotateLeftHoverMobile, m_RotateRightHoverMobile)

void Panel_Clipboard::Created() {
    Connect(*m_Paste, this, &Panel_Clipboard::OnPaste);
    Connect(*m_Close, this, &Panel_Clipboard::OnClose);
    Connect(*m_FlipHoriz, this, &Panel_Clipboard::OnFlipHoriz);
    Connect(*m_FlipVert, this, &Panel_Clipboard::OnFlipVert);
    // Rotate by the first degree when the button goes down, not when it is clicked: holding it continues the
    // rotation.
    m_RotateLeftHoverMobile->RegisterOnDownDelegate([this] { OnRotateLeft(); });
    m_RotateRightHoverMobile->RegisterOnDownDelegate([this] { OnRotateRight(); });
}

void Panel_Clipboard::Enabled() {
    // Each opening starts without an angle. The call of Update clears the text of the last use at
    // once.
    m_DisplayRotationText = false;
    Update();
}

void Panel_Clipboard::Update() {
    if (!m_DisplayRotationText) return m_RotationText->SetText("");
    const int degrees = engine::RoundToInt(ClipboardManager::GetRotationDegrees());
    // More than half a turn is shown as a negative angle: 270 becomes -90, while 180 stays.
    // Rounding comes first, so 180.4 is still 180, but 180.6 becomes -179.
    const auto signedDegrees = static_cast<float>(degrees > 180 ? degrees - 360 : degrees);
    m_RotationText->SetText(Utils::FormatAngle(signedDegrees));
}

void Panel_Clipboard::OnPaste() {
    ClipboardManager::OnPasteButton();
}

void Panel_Clipboard::OnClose() {
    ClipboardManager::ClearClipboard();
    InterfaceAudio::Play("ui_window_close");
}

void Panel_Clipboard::OnFlipHoriz() {
    ClipboardManager::FlipHorizontal();
    InterfaceAudio::Play("ui_build_flip");
}

void Panel_Clipboard::OnFlipVert() {
    ClipboardManager::FlipVertical();
    InterfaceAudio::Play("ui_build_flip");
}

void Panel_Clipboard::OnRotateLeft() {
    // Positive is to the left, negative to the right.
    ClipboardManager::StartRotate(1.0f);
}

void Panel_Clipboard::OnRotateRight() {
    ClipboardManager::StartRotate(-1.0f);
}
