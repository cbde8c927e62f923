/*
 * Keeps one shared list of entries and a selected index that pointer and keys both change. A menu
 * calls Init, adds its visible entries in order, and then calls ProcessInput and
 * UpdateSelectedSlot in each frame. Moving the selection only changes the index; the colors follow
 * in UpdateSelectedSlot.
 */
#include "ui/menus/pause/MenuSlots.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Interface.h"
#include "engine/ui/controls/Button.h"
#include "input/GameInput.h"
#include "ui/GameUI.h"
#include "ui/menus/MenuKeys.h"
#include "ui/menus/pause/MenuSlot.h"
#include "view/audio/InterfaceAudio.h"

void MenuSlots::Init() {
    m_Slots.clear();
    m_SelectedSlotIndex = -1;
}

void MenuSlots::Add(MenuSlot& slot) {
    m_Slots.emplace_back(&slot);
    slot.SetPointerEnterCallback(OnPointerEnterSlot);
}

int MenuSlots::GetSlotIndex(const MenuSlot& slot) {
    const auto found = std::find(m_Slots.begin(), m_Slots.end(), &slot);
    return found == m_Slots.end() ? 0 : static_cast<int>(found - m_Slots.begin());
}

MenuSlot* MenuSlots::GetSlotUnderPointer() {
    // The hit object may be a part of an entry, such as its label, so the parents are searched
    // too. The first hit that belongs to a slot wins.
    for (const engine::SceneObject* hit :
         engine::HitTest(GameInput::GetMousePosition(), GameUI::m_Instance->m_RectTransform))
        if (MenuSlot* slot = hit->GetInParents<MenuSlot>()) return slot;
    return nullptr;
}

void MenuSlots::OnPointerEnterSlot(MenuSlot& slot) {
    const int index = GetSlotIndex(slot);
    if (std::exchange(m_SelectedSlotIndex, index) != index) InterfaceAudio::Play("ui_menu_hover");
}

void MenuSlots::MaybeResetSelectedSlot(engine::SceneObject& parent) {
    if (m_LastParent == &parent) return;
    ResetSelectedSlot();
    m_LastParent = &parent;
}

void MenuSlots::ResetSelectedSlot() {
    const MenuSlot* slot = GetSlotUnderPointer();
    m_SelectedSlotIndex = slot ? GetSlotIndex(*slot) : -1;
    UpdateSelectedSlot();
}

void MenuSlots::ForceClearSelection() {
    m_SelectedSlotIndex = -1;
    UpdateSelectedSlot();
}

void MenuSlots::UpdateSelectedSlot() {
    const GameUI& ui = *GameUI::m_Instance;
    int index = 0;
    // An index of -1 matches no slot, so all of them get the normal color.
    for (const auto& slot : m_Slots)
        slot->m_Background->m_Color =
            index++ == m_SelectedSlotIndex ? ui.m_MenuSlotHoverColor : ui.m_MenuSlotColor;
}

void MenuSlots::ProcessInput() {
    if (MenuKeys::Confirms()) DoActionForSelectedSlot();
    if (MenuKeys::ScrollsUp()) ScrollUp();
    if (MenuKeys::ScrollsDown()) ScrollDown();
}

void MenuSlots::ScrollUp() {
    // With nothing selected, -1 becomes -2 and wraps to the last entry. In ScrollDown, -1 becomes
    // 0, the first one.
    if (--m_SelectedSlotIndex < 0) m_SelectedSlotIndex = Count() - 1;
    InterfaceAudio::Play("ui_menu_hover");
}

void MenuSlots::ScrollDown() {
    if (++m_SelectedSlotIndex >= Count()) m_SelectedSlotIndex = 0;
    InterfaceAudio::Play("ui_menu_hover");
}

void MenuSlots::DoActionForSelectedSlot() {
    // Covers both no selection and an empty list, where ScrollDown leaves the index at 0.
    if (m_SelectedSlotIndex < 0 || m_SelectedSlotIndex >= Count()) return;
    m_Slots[static_cast<size_t>(m_SelectedSlotIndex)]->m_Button->m_OnClick.Invoke();
}
