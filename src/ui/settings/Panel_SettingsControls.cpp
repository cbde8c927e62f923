/*
 * Builds a list of rows, one per action, from templates, and passes opening, OK and reset on to
 * them. Init has to run before the first OnEnableManual, because that only reaches rows that
 * already exist. All the methods share m_Slots, which holds the rows in the order on the screen.
 * The search for conflicts walks the same list, so an action without a row is never reported as a
 * conflict.
 */
#include "ui/settings/Panel_SettingsControls.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/Localize.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/settings/BindingHeader.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF(Panel_SettingsControls, m_Content, m_BindingHeaderPrefab, m_BindingHeaderSlimPrefab,
          m_BindingSlotPrefab, m_ResetToDefaults, m_BackgroundEven, m_BackgroundOdd)

void Panel_SettingsControls::Init() {
    using enum BindingType;
    // The order in these lists is the order on the screen. The groups only serve as headings:
    // whether two actions can conflict is decided by SharesModeWith, not by their group.
    AddGroup("UI_SETTINGS_AVAIL_ALL_MODES",
             {DRAW_BUILD_PAN, PAN_WITH_MOUSE, START_SIM, DELETE_SELECTION, LEVEL_INFO, STRESS_VIS,
              AUTO_TRIANGULATE, GRID, INCREASE_SIM_SPEED, DECREASE_SIM_SPEED, PAN_CAMERA_UP, PAN_CAMERA_LEFT,
              PAN_CAMERA_DOWN, PAN_CAMERA_RIGHT, TOGGLE_HUD, SCREENSHOT, ZOOM_IN, ZOOM_OUT});
    AddGroup("UI_SETTINGS_AVAIL_BUILD_MODE",
             {SELECT_INTERRUPT, SPLIT_JOINT, TRACE_START, TRACE_CLEAR, TRACE_FILL, TRACE_LOCK_TANGENTS,
              TRACE_SHAPE, COPY_SELECTION, CUT_SELECTION, ROTATE_CLIPBOARD_LEFT, ROTATE_CLIPBOARD_RIGHT,
              SHOW_ALL_SPLIT_JOINT_NUMBERS, SELECT_ROAD, SELECT_WOOD, SELECT_STEEL, SELECT_HYDRAULICS,
              SELECT_ROPE, SELECT_CABLE, SELECT_SPRING});
    AddGroup("UI_SETTINGS_AVAIL_SANDBOX_MODE", {QUICKSAVE, HORIZONTAL_CONSTRAINT, VERTICAL_CONSTRAINT});
    AddGroup("UI_SETTINGS_AVAIL_BUILD_AND_SANDBOX_MODE",
             {SANDBOX_BUILD_SIM_CYCLE, UNDO, REDO, FLIP_HORIZONTAL, FLIP_VERTICAL, SAVE, LOAD});
    AddGroup("UI_SETTINGS_AVAIL_SIM_MODE", {PAUSE_SIM, ROTATE_SIM_CAMERA, CYCLE_SIM_VIEW});

    AddHeaderReadOnly("UI_MODIFIER_KEYS");
    // These rows can't be edited but are in m_Slots like the others, so they also take part in
    // commits, resets and the search for conflicts.
    for (const BindingType action : {MULTI_SELECT, MOVE_OFF_GRID, EMULATE_MOUSE1})
        AddSlot(action).MakeReadOnly();
}

void Panel_SettingsControls::AddGroup(const char* title, std::initializer_list<BindingType> actions) {
    AddHeader(title);
    for (const BindingType action : actions) AddSlot(action);
}

// The first heading needs no gap above it, so it has a slimmer template.
BindingHeader& Panel_SettingsControls::AddHeader(const char* title) {
    // No rows yet means that this is the first heading. That holds as long as each group adds a
    // row before the next heading.
    const engine::SceneObject& prefab = m_Slots.empty() ? *m_BindingHeaderSlimPrefab : *m_BindingHeaderPrefab;
    BindingHeader& header = *engine::SceneObject::Copy(prefab, m_Content).Get<BindingHeader>();
    header.m_ModeLocId = title;
    return header;
}

void Panel_SettingsControls::AddHeaderReadOnly(const char* title) {
    const BindingHeader& header = AddHeader(title);
    SetShown(*header.m_BindingText, false);
    SetShown(*header.m_AltBindingText, false);
}

BindingSlot& Panel_SettingsControls::AddSlot(BindingType action) {
    engine::SceneObject& row = engine::SceneObject::Copy(*m_BindingSlotPrefab, m_Content);
    row.name = engine::NameOf(action);
    BindingSlot& slot = *row.Get<BindingSlot>();
    slot.SetBinding(action);
    // Read before the row is added, so the size is the new row's index: the first row gets the
    // even color, the second the odd one. Headings don't count, so the pattern runs on across
    // groups. The first two have 18 and 19 rows, so the third starts at index 37 with the odd
    // color.
    slot.m_Background->m_Color = m_Slots.size() % 2 == 1 ? m_BackgroundOdd : m_BackgroundEven;
    m_Slots.emplace_back(&slot);
    return slot;
}

void Panel_SettingsControls::OnEnableManual() {
    // Connected at each opening, and removed by OnDisableManual when the window closes.
    Connect(*m_ResetToDefaults, this, &Panel_SettingsControls::OnResetToDefaults);
    for (BindingSlot* slot : m_Slots) slot->Init();
}

void Panel_SettingsControls::OnDisableManual() {
    m_ResetToDefaults->m_OnClick.RemoveAll();
}

void Panel_SettingsControls::Apply() {
    for (const BindingSlot* slot : m_Slots) {
        slot->Commit();
        slot->UpdateBindingDisplayNames();  // the language may have changed with the same OK
    }
    // Once, after the loop, so that no text is renewed while some rows are still uncommitted.
    GameUI::RefreshTexts();
}

void Panel_SettingsControls::OnResetToDefaults() {
    InterfaceAudio::Play("ui_settings_reset");
    // Returns before the player has answered. The rows are reset only in the callback.
    PopUpMessage::AskBeforeLoss(Localize::Get("POPUP_RESET_CONTROLS"), [this] {
        for (BindingSlot* slot : m_Slots) slot->ResetToDefaults();
    });
}

// The result can contain `source` itself, when its other key is the wanted one. The pointers refer
// to the panel's own rows, so the caller must not delete them.
std::vector<BindingSlot*> Panel_SettingsControls::GetConflictingBindingSlots(
    const BindingSlot& source, engine::KeyCode keyCode, PopUpBindingType bindingType) const {
    std::vector<BindingSlot*> conflicts;
    for (BindingSlot* slot : m_Slots)
        if (ConflictExistsBetweenSlots(source, *slot, bindingType, keyCode)) conflicts.push_back(slot);
    return conflicts;
}

bool Panel_SettingsControls::ConflictExistsBetweenSlots(const BindingSlot& source, const BindingSlot& compare,
                                                        PopUpBindingType bindingType,
                                                        engine::KeyCode keyCode) {
    using enum PopUpBindingType;
    // Within one row, only the other key matters: a new primary key is compared with the
    // alternative one and the reverse. The key about to be replaced is no conflict.
    if (&source == &compare) return source.GetKey(bindingType == PRIMARY ? ALT : PRIMARY) == keyCode;
    // Two actions may share a key if there is no mode in which both work.
    return source.SharesModeWith(compare) && compare.m_ShadowBinding->Contains(keyCode);
}
