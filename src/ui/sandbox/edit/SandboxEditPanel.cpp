/*
 * Does the work of the editor's panels that is the same for all kinds of objects: it connects
 * buttons and toggles to handlers, places duplicates, opens panels and turns keys into rotation.
 * Changes are made first and SandboxUndo is called after them, so a snapshot holds the finished
 * result. A new copy passes from FinishDuplicate to PlaceDuplicate, which settles its position
 * before selecting it.
 */
#include "ui/sandbox/edit/SandboxEditPanel.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/controls/Button.h"
#include "game/GameStateSandbox.h"
#include "game/input/GameStateCommonInput.h"
#include "input/GameInput.h"
#include "level/SandboxItem.h"
#include "level/SandboxItems.h"
#include "level/editor/SandboxInput.h"
#include "level/editor/SandboxUndo.h"
#include "ui/GameUI.h"
#include "ui/sandbox/Panel_SandboxMenu.h"
#include "ui/sandbox/SandboxCopies.h"
#include "ui/sandbox/fields/SandboxControls.h"
#include "ui/sandbox/fields/SandboxInputField.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF(SandboxEditPanel, Optional, m_InputFieldPosX, m_InputFieldPosY)

void SandboxEditPanel::RefreshPosition(const engine::Component& object) const {
    RefreshFields(object, {m_InputFieldPosX, m_InputFieldPosY});
}

void SandboxEditPanel::RefreshFields(const engine::Component& object,
                                     std::initializer_list<SandboxInputField*> fields) {
    // Null entries are skipped, so RefreshPosition also works for panels without position fields.
    for (SandboxInputField* field : fields)
        if (field) field->Restore(&object.Object());
}

void SandboxEditPanel::OnClick(engine::Button& button, const char* sound, std::function<void()> handler) {
    button.m_OnClick.Add(this, [sound, handler = std::move(handler)] {
        // OnDuplicate passes null here and leaves the sound to FinishDuplicate, which plays it
        // once a copy exists.
        if (sound) InterfaceAudio::Play(sound);
        handler();
    });
}

void SandboxEditPanel::OnToggleClicked(engine::Toggle& toggle, std::function<bool(bool isOn)> apply) {
    SandboxControls::OnToggleClicked(toggle, [apply = std::move(apply)](bool isOn) {
        // OnToggle returns false from `apply` if no object is selected, and then no undo step is
        // taken.
        if (apply(isOn)) SandboxUndo::SnapShotIfChanged();
    });
}

void SandboxEditPanel::FinishDuplicate(const engine::Component* copy, const char* sound) {
    if (!copy) return;
    InterfaceAudio::Play(sound);
    PlaceDuplicate(*copy);
    SandboxUndo::SnapShotIfChanged();
}

void SandboxEditPanel::PlaceDuplicate(const engine::Component& copy) {
    // The copy must have a SandboxItem.
    SandboxItem& item = *copy.Object().Get<SandboxItem>();
    // The editor tells the player which land vehicles overlap.
    if (item.m_Type != SandboxItemType::VEHICLE) SandboxItems::ResolveOverlap(item);
    // Overlap is resolved before this, so that the placement is finalized at the position the copy
    // keeps.
    SandboxCopies::FinalizePlacement({&item});
    Select(copy);
    GameStateSandbox::PanToNewItem(item);
}

void SandboxEditPanel::Select(const engine::Component& object) {
    SandboxSelectionSet::ForceSelection(object.Object().Get<SandboxItem>());
}

void SandboxEditPanel::SelectAndShow(const engine::Component& object, const engine::Component& panel) {
    // The selection comes first because a panel reads the selected object when it is enabled.
    Select(object);
    GameUI::m_Instance->m_SandboxMenu->ActivateSandboxSubMenu(&panel.Object());
}

void SandboxEditPanel::SwitchToPanel(const engine::Component& panel) {
    GameUI::m_Instance->m_SandboxMenu->ActivateSandboxSubMenu(&panel.Object());
}

bool SandboxEditPanel::AreKeysIgnored() {
    return GameStateCommonInput::IgnoreKeyboardInput() || SandboxInput::IsDragging();
}

bool SandboxEditPanel::FlipKeyPressed() {
    return GameInput::JustPressed(BindingType::FLIP_HORIZONTAL);
}

void SandboxEditPanel::ProcessRotationKeys(SandboxInputField& field) {
    constexpr BindingType Left = BindingType::ROTATE_CLIPBOARD_LEFT,
                          Right = BindingType::ROTATE_CLIPBOARD_RIGHT;
    // The single step comes on release, ahead of the snapshot below, which therefore includes it.
    if (GameInput::JustReleased(Left)) field.OnIncrease();
    if (GameInput::JustReleased(Right)) field.OnDecrease();
    if (GameInput::IsDown(Left) || GameInput::IsDown(Right)) {
        // Stays true while either key is down. Once both are up, std::exchange resets it, so the
        // branch below runs once per hold and not in every later frame.
        field.m_ExternalContinuousHoldActive = true;
        // Left wins if both keys are down.
        GameInput::IsDown(Left) ? field.OnIncreaseContinuous() : field.OnDecreaseContinuous();
    } else if (std::exchange(field.m_ExternalContinuousHoldActive, false)) {
        field.ContinuousHoldReset();
        SandboxUndo::SnapShotIfChanged();
    }
}
