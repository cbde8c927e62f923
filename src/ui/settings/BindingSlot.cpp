/*
 * Runs one row of the key list, where the player sees, changes and clears the two keys of an
 * action. SetBinding copies the game's binding into m_ShadowBinding, and SetKey changes only that
 * copy and redraws the labels. Init and ResetToDefaults refill the copy's keys from the live
 * binding, while Commit writes them back; until then the game keeps its old keys. Before a
 * successful SetBinding there is no copy, and GetKey reports None.
 */
#include "ui/settings/BindingSlot.h"

#include "engine/content/FieldValues.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/Localize.h"
#include "input/Bindings.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/popups/PopUpWarning.h"
#include "ui/settings/Panel_PopUpBinding.h"

FIELDS_OF(BindingSlot, m_ActionDisplayName, m_KeyPressDisplayName, m_AltKeyPressDisplayName, m_Background,
          m_EditKeyButton, m_ClearKeyButton, m_EditAltKeyButton, m_ClearAltKeyButton)

using engine::KeyCode;

void BindingSlot::Created() {
    m_EditKeyButton->m_OnClick.Add(this, [this] { OnEdit(PopUpBindingType::PRIMARY); });
    m_ClearKeyButton->m_OnClick.Add(this, [this] { OnClear(PopUpBindingType::PRIMARY); });
    m_EditAltKeyButton->m_OnClick.Add(this, [this] { OnEdit(PopUpBindingType::ALT); });
    m_ClearAltKeyButton->m_OnClick.Add(this, [this] { OnClear(PopUpBindingType::ALT); });
}

void BindingSlot::SetBinding(BindingType type) {
    const Binding* live = Bindings::GetBinding(type);
    if (!live) return engine::LogWarning("No binding found for type " + engine::NameOf(type));
    // Copies the whole binding by value, so later edits don't reach the game's own object.
    m_ShadowBinding = *live;
    m_ActionDisplayName->SetKey(live->m_DisplayNameLocId);
    UpdateBindingDisplayNames();
}

void BindingSlot::MakeReadOnly() const {
    engine::Color pale = m_ActionDisplayName->m_Color;
    // About 51% opacity. All three labels get the action label's colour, so the key labels lose
    // any colour of their own.
    pale.a = 130.0f / 255.0f;
    for (engine::Label* label : {m_ActionDisplayName, m_KeyPressDisplayName, m_AltKeyPressDisplayName})
        label->m_Color = pale;
    SetButtonsShown(false, {m_ClearKeyButton, m_ClearAltKeyButton});
    for (engine::Button* edit : {m_EditKeyButton, m_EditAltKeyButton}) {
        // The edit buttons stay active as objects but ignore clicks and lose their image, whereas
        // the clear buttons are hidden.
        edit->m_IsInteractable = false;
        edit->Object().Get<engine::Image>()->SetEnabled(false);
    }
}

// Looks the binding up anew by its type instead of keeping a pointer. Null means that the row has
// no copy yet or that the type is unknown.
Binding* BindingSlot::LiveBinding() const {
    return m_ShadowBinding ? Bindings::GetBinding(m_ShadowBinding->m_BindingType) : nullptr;
}

void BindingSlot::Init() {
    if (!m_ShadowBinding) return engine::LogWarning("null m_ShadowBinging in BindingSlot.Init()");
    const Binding* live = LiveBinding();
    if (!live)
        return engine::LogWarning("Failed to find Binding " + engine::NameOf(m_ShadowBinding->m_BindingType) +
                                  " int BindingSlot.Init()");
    // Overwrites edits that weren't committed.
    SetKey(PopUpBindingType::PRIMARY, live->m_KeyCode);
    SetKey(PopUpBindingType::ALT, live->m_AltKeyCode);
}

void BindingSlot::ResetToDefaults() {
    const Binding* live = LiveBinding();
    if (!live) return;
    // The defaults go into the copy only, so they too need a Commit to take effect.
    SetKey(PopUpBindingType::PRIMARY, live->m_KeyCodeDefault);
    SetKey(PopUpBindingType::ALT, live->m_AltKeyCodeDefault);
}

void BindingSlot::Commit() const {
    Binding* live = LiveBinding();
    if (!live) return;
    // A live binding is found only through the shadow copy, so the copy surely exists here.
    live->SetBindingKeyCode(m_ShadowBinding->m_KeyCode);
    live->SetBindingAltKeyCode(m_ShadowBinding->m_AltKeyCode);
}

KeyCode BindingSlot::GetKey(PopUpBindingType which) const {
    if (!m_ShadowBinding) return KeyCode::None;
    return which == PopUpBindingType::PRIMARY ? m_ShadowBinding->m_KeyCode : m_ShadowBinding->m_AltKeyCode;
}

void BindingSlot::SetKey(PopUpBindingType which, KeyCode key) {
    if (!m_ShadowBinding) return;
    (which == PopUpBindingType::PRIMARY ? m_ShadowBinding->m_KeyCode : m_ShadowBinding->m_AltKeyCode) = key;
    UpdateBindingDisplayNames();
}

// Checks both keys, since the same key can be the main and the alternative key of one row.
void BindingSlot::RemoveKey(KeyCode key) {
    for (const PopUpBindingType which : {PopUpBindingType::PRIMARY, PopUpBindingType::ALT})
        if (GetKey(which) == key) SetKey(which, KeyCode::None);
}

void BindingSlot::UpdateBindingDisplayNames() const {
    m_KeyPressDisplayName->SetText(Binding::FormatKeyCodeForDisplay(GetKey(PopUpBindingType::PRIMARY)));
    m_AltKeyPressDisplayName->SetText(Binding::FormatKeyCodeForDisplay(GetKey(PopUpBindingType::ALT)));
}

bool BindingSlot::SharesModeWith(const BindingSlot& other) const {
    return m_ShadowBinding && other.m_ShadowBinding &&
           m_ShadowBinding->SharesModeWith(*other.m_ShadowBinding);
}

// One match is enough. Rows with W/Up and W/Down overlap in the main key, but W/Up and Up/W don't,
// because a main key is never compared with an alternative one.
bool BindingSlot::BindingsOverlap(const BindingSlot& other) const {
    const auto isShared = [&](PopUpBindingType which) { return GetKey(which) == other.GetKey(which); };
    return isShared(PopUpBindingType::PRIMARY) || isShared(PopUpBindingType::ALT);
}

std::string BindingSlot::GetClearMessage() const {
    const std::string keys = m_ShadowBinding ? m_ShadowBinding->GetTooltipBindingString() : "";
    return Localize::Get("UI_BINDING_DELETE", m_ActionDisplayName->Text(), keys);
}

std::string BindingSlot::HighlightedAction() const {
    return GameUI::MarkupForYellow(m_ActionDisplayName->Text());
}

std::string BindingSlot::HighlightedKey(KeyCode key) {
    return GameUI::MarkupForYellow(Binding::FormatKeyCodeForDisplay(key));
}

void BindingSlot::OnEdit(PopUpBindingType which) {
    if (PopUpMessage::IsActive())
        return engine::LogWarning("Tried to display popup message when popup is currently active");
    GameUI::m_Instance->m_PopUpBinding->Display(*this, which);
}

void BindingSlot::OnClear(PopUpBindingType which) {
    const KeyCode key = GetKey(which);
    // An unbound key gets a warning, as there is nothing to confirm.
    if (key == KeyCode::None)
        return PopUpWarning::Display(Localize::Get("WARN_KEY_ALREADY_UNBOUND", HighlightedAction()));
    // The key is cleared in the callback, not here. The callback holds a pointer to this row, so
    // the row must still exist when it runs.
    PopUpMessage::Display(Localize::Get("POPUP_KEY_DELETE_BINDING", HighlightedAction(), HighlightedKey(key)),
                          [this, which] { SetKey(which, KeyCode::None); });
}
