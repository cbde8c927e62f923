/*
 * Waits for a key or mouse button and assigns it to the main or alternative key of a BindingSlot.
 * Display stores the row and the choice before it activates the window, and Update then polls the
 * input. A key without conflicts is applied at once. Otherwise m_ConflictKeyCode remembers it
 * while the conflict window asks, and OnKeyConflictPopupOK takes it from its holders and applies
 * it.
 */
#include "ui/settings/Panel_PopUpBinding.h"

#include <optional>

#include "engine/content/FieldValues.h"
#include "engine/ui/Label.h"
#include "foundation/Localize.h"
#include "input/DeveloperConsole.h"
#include "ui/GameUI.h"
#include "ui/menus/ActivePanels.h"
#include "ui/settings/Panel_PopUpBindingConflict.h"
#include "ui/settings/Panel_Settings.h"
#include "ui/settings/Panel_SettingsControls.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_PopUpBinding, Window, m_PromptBindingText, m_CurrentBindingText)

using engine::KeyCode;

namespace {

std::optional<KeyCode> FindPressedKey() {
    // The key with the signs ` and ~ reports both key codes. Always store it as Tilde, or conflicts with
    // other actions would go unnoticed.
    if (engine::Input::WentDown(KeyCode::Tilde)) return KeyCode::Tilde;
    // If several keys go down in one frame, the first in the order of AllKeys wins.
    for (const KeyCode key : engine::Input::AllKeys())
        if (engine::Input::WentDown(key) && Panel_PopUpBinding::IsBindableKeyCode(key)) return key;
    return std::nullopt;
}

}  // namespace

bool Panel_PopUpBinding::IsBindableKeyCode(KeyCode key) {
    // Relies on the order of KeyCode: the range from RightShift to LeftAlt must hold the
    // modifiers, and codes after Mouse6 are refused. Escape is excluded because it cancels the
    // window.
    const bool isModifier = (key >= KeyCode::RightShift && key <= KeyCode::LeftAlt) || key == KeyCode::AltGr;
    return !isModifier && key != KeyCode::Escape && key <= KeyCode::Mouse6;
}

void Panel_PopUpBinding::Display(BindingSlot& slot, PopUpBindingType which) {
    m_BindingSlot = &slot;
    m_PopupBindingType = which;
    m_PromptBindingText->SetText(Localize::Get("UI_BINDING_PRESS_KEY", slot.HighlightedAction()));
    // Reads m_BindingSlot, so the row must be stored before this.
    m_CurrentBindingText->SetText(DescribeCurrentKeys());
    Object().SetActive(true);
}

std::string Panel_PopUpBinding::DescribeCurrentKeys() const {
    std::vector<std::string> keys;
    for (const PopUpBindingType which : {PopUpBindingType::PRIMARY, PopUpBindingType::ALT})
        if (const KeyCode key = m_BindingSlot->GetKey(which); key != KeyCode::None)
            keys.push_back(BindingSlot::HighlightedKey(key));
    // Unbound keys were left out above, so a row with just an alternative key has it in keys[0]
    // and gets the text for one key.
    if (keys.size() == 2) return Localize::Get("UI_BINDING_ALREADY_BOUND_TWO", keys[0], keys[1]);
    return keys.empty() ? "" : Localize::Get("UI_BINDING_ALREADY_BOUND_ONE", keys[0]);
}

void Panel_PopUpBinding::Update() {
    // Ignores input while another window, such as the conflict window, is on top; its Escape or
    // click must not count here.
    if (!ActivePanels::IsTopPanel(Object()) || DeveloperConsole::IsOpen()) return;
    // A tap cancels, because a finger can't be assigned to an action.
    const bool taps = engine::Input::IsFinger() && engine::Input::MouseWentDown(0);
    if (taps || engine::Input::WentDown(KeyCode::Escape)) {
        InterfaceAudio::Play("ui_menu_cancel");
        return Object().SetActive(false);
    }
    if (const auto key = FindPressedKey(); key && m_BindingSlot) OnKey(*key);
}

std::vector<BindingSlot*> Panel_PopUpBinding::ConflictsFor(KeyCode key) const {
    const Panel_SettingsControls& controls = *GameUI::m_Instance->m_Settings->m_ControlsPanel;
    return controls.GetConflictingBindingSlots(*m_BindingSlot, key, m_PopupBindingType);
}

void Panel_PopUpBinding::OnKey(KeyCode key) {
    const std::vector<BindingSlot*> conflicts = ConflictsFor(key);
    if (conflicts.empty()) {
        InterfaceAudio::Play("ui_menu_accept");
        return ApplyKeyBindingChange(key);
    }
    m_ConflictKeyCode = key;
    GameUI::m_Instance->m_PopUpBindingConflict->Display(*m_BindingSlot, key, conflicts,
                                                        [this] { OnKeyConflictPopupOK(); });
}

void Panel_PopUpBinding::OnKeyConflictPopupOK() {
    // Removal must come before the assignment. The edited row can itself be a holder, and
    // RemoveKey clears both of its keys, so the reverse order would delete the new assignment.
    for (BindingSlot* slot : ConflictsFor(m_ConflictKeyCode)) slot->RemoveKey(m_ConflictKeyCode);
    ApplyKeyBindingChange(m_ConflictKeyCode);
}

void Panel_PopUpBinding::ApplyKeyBindingChange(KeyCode key) {
    m_BindingSlot->SetKey(m_PopupBindingType, key);
    Object().SetActive(false);
}
