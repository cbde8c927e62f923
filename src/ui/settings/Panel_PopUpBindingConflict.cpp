/*
 * Turns the rows that hold a key into two lines of text, the problem and the offer, and lets the
 * player accept or cancel. Display fills in the text and stores the caller's delegate before
 * showing the window. OnOk runs that delegate, while the cancel button and Escape close the window
 * without it. The window itself changes no keys.
 */
#include "ui/settings/Panel_PopUpBindingConflict.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/Label.h"
#include "foundation/Localize.h"
#include "game/input/GameStateCommonInput.h"
#include "ui/PanelHelpers.h"
#include "ui/settings/BindingSlot.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_PopUpBindingConflict, Window, m_Line1, m_Line2, m_CancelButton, m_OkButton)

namespace {

struct ConflictLines {
    std::string problem;
    std::string offer;
};

// For a key that moves between the two places of one row.
ConflictLines DescribeMoveWithinRow(const BindingSlot& edited, engine::KeyCode key) {
    const std::string name = BindingSlot::HighlightedKey(key);
    std::string from = Localize::Get("UI_BINDING_PRIMARY"), to = Localize::Get("UI_BINDING_ALT");
    // The texts start as a move from main to alternative. If the key isn't the main one, it must
    // be the alternative, and the direction is swapped.
    if (edited.GetKey(PopUpBindingType::PRIMARY) != key) std::swap(from, to);
    return {Localize::Get("UI_BINDING_ALREADY_BOUND", name, from, edited.HighlightedAction()),
            Localize::Get("UI_BINDING_MOVE", name, from, to)};
}

ConflictLines DescribeConflict(const BindingSlot& edited, engine::KeyCode key,
                               const std::vector<BindingSlot*>& holders) {
    // Has to be tested before the switch, whose first case would tell the player that the action
    // takes the key from itself.
    if (holders.size() == 1 && holders[0] == &edited) return DescribeMoveWithinRow(edited, key);
    const std::string name = BindingSlot::HighlightedKey(key);
    const auto holder = [&](size_t index) { return holders[index]->HighlightedAction(); };
    const std::string moveAll = Localize::Get("UI_BINDING_MOVE_MULTIPLE", name, edited.HighlightedAction());
    // Up to three holders are named; four or more get a general text without names. Each case
    // reads only indexes below its count.
    switch (holders.size()) {
        case 1:
            return {Localize::Get("UI_BINDING_USED_BY", name, holder(0)),
                    Localize::Get("UI_BINDING_MOVE_TWO", name, edited.HighlightedAction(), holder(0))};
        case 2:
            return {Localize::Get("UI_BINDING_USED_BY_TWO", name, holder(0), holder(1)), moveAll};
        case 3:
            return {Localize::Get("UI_BINDING_USED_BY_THREE", name, holder(0), holder(1), holder(2)),
                    moveAll};
        default:
            return {Localize::Get("UI_BINDING_USED_BY_MULTIPLE", name), moveAll};
    }
}

}  // namespace

void Panel_PopUpBindingConflict::Created() {
    Connect(*m_CancelButton, this, &Panel_PopUpBindingConflict::OnCancel);
    Connect(*m_OkButton, this, &Panel_PopUpBindingConflict::OnOk);
}

void Panel_PopUpBindingConflict::Display(const BindingSlot& edited, engine::KeyCode key,
                                         const std::vector<BindingSlot*>& holders, OnOkDelegate okDelegate) {
    const ConflictLines lines = DescribeConflict(edited, key, holders);
    m_Line1->SetText(lines.problem);
    m_Line2->SetText(lines.offer);
    // The delegate stays stored after the window closes, until the next Display replaces it.
    m_OnOkDelegate = std::move(okDelegate);
    Object().SetActive(true);
}

void Panel_PopUpBindingConflict::Update() {
    if (GameStateCommonInput::IgnoreKeyboardInputForPanel(Object())) return;
    // Escape goes through OnCancel, so it sounds and acts like the button.
    if (engine::Input::WentDown(engine::KeyCode::Escape)) OnCancel();
}

void Panel_PopUpBindingConflict::OnOk() {
    if (m_OnOkDelegate) m_OnOkDelegate();
    InterfaceAudio::Play("ui_menu_accept");
    Object().SetActive(false);
}

void Panel_PopUpBindingConflict::OnCancel() {
    InterfaceAudio::Play("ui_menu_cancel");
    Object().SetActive(false);
}
