#include "ui/sandbox/shapes/Panel_ColorPicker.h"

#include "engine/content/FieldValues.h"
#include "engine/platform/Device.h"
#include "engine/platform/Input.h"
#include "engine/ui/controls/TextField.h"
#include "game/input/GameStateCommonInput.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/sandbox/shapes/ColorPalette.h"
#include "ui/sandbox/shapes/ColorPicker.h"
#include "ui/sandbox/shapes/Panel_SandboxEditCustomShape.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_ColorPicker, Window, m_CancelButton, m_ColorPicker)

void Panel_ColorPicker::Created() {
    Connect(*m_CancelButton, this, &Panel_ColorPicker::OnCancel);
    // The click that ends typing may also close the editor, and then Update isn't called again.
    m_ColorPicker->m_HexInput->m_OnEndEdit.Add(this, [this](const std::string&) { ApplyColor(); });
}

void Panel_ColorPicker::Update() {
    if (engine::Input::MouseWentUp(0)) ApplyColor();
    if (GameStateCommonInput::IgnoreKeyboardInputForPanel(Object())) return;
    if (engine::Input::WentDown(engine::KeyCode::Escape)) Close();
}

void Panel_ColorPicker::Open(engine::Color color) {
    InterfaceAudio::Play("ui_window_open");
    Object().SetActive(true);
    m_ColorPicker->SetColor(color);
    if (!engine::Device::IsPhone())
        m_ColorPicker->m_HexInput->Focus();  // a phone's keyboard would hide the palette
}

void Panel_ColorPicker::Close() {
    InterfaceAudio::Play("ui_window_close");
    Object().SetActive(false);
}

// Applies the color first, because Update isn't called any more once the window is closed.
void Panel_ColorPicker::OnCancel() {
    ApplyColor();
    Close();
}

void Panel_ColorPicker::ApplyColor() const {
    Panel_SandboxEditCustomShape& panel = *GameUI::m_Instance->m_SandboxEditCustomShape;
    if (panel.IsActiveAndEnabled()) panel.SetShapeColor(m_ColorPicker->CurrentColor());
}

bool Panel_ColorPicker::PointerOverPaletteGradient() {
    return GameUI::PointerOverStrict(ColorPalette::StaticType());
}
