/*
 * Handles the selection, keys and closing of a dialog with a file list, while derived classes
 * decide what Confirm and OnDelete do. Keys, clicks and hovering all end in SetSelectedSlot, which
 * keeps m_SelectedSlotIndex and the highlighted row of the file loader in step. Key moves also
 * scroll the list, and that may bring another row under a resting pointer, so the next hover is
 * then ignored.
 */
#include "ui/menus/FileListDialog.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/Element.h"
#include "engine/ui/controls/Button.h"
#include "game/input/GameStateCommonInput.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/menus/ActivePanels.h"
#include "ui/menus/MenuKeys.h"
#include "ui/menus/Panel_FileLoader.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(FileListDialog, Window, m_FileLoader, m_Cancel, m_DeleteButton, m_Animator)

void FileListDialog::Created() {
    Connect(*m_Cancel, this, &FileListDialog::Close);
    Connect(*m_DeleteButton, this, &FileListDialog::OnDelete);
}

void FileListDialog::Show() {
    m_LastClickTime.Reset();
    m_Animator->SetBool("visible", true);
    ActivePanels::Add(Object());
}

// Only starts the closing animation. The object stays active until
// OnAnimationEventTransitionedOut.
void FileListDialog::Close() {
    InterfaceAudio::Play("ui_window_close");
    m_Animator->SetBool("visible", false);
}

void FileListDialog::OnAnimationEventTransitionedOut() {
    Object().SetActive(false);
}

void FileListDialog::ProcessInput() {
    // The dialog is still active during its closing animation, so without this test a second key
    // press could close or confirm it again.
    if (m_Animator->IsClosing() || GameStateCommonInput::IgnoreKeyboardInputForPanel(Object())) return;
    if (MenuKeys::Cancels()) return Close();
    if (MenuKeys::Confirms() && m_SelectedSlotIndex != -1) return Confirm();
    if (MenuKeys::ScrollsUp()) ScrollUp();
    if (MenuKeys::ScrollsDown()) ScrollDown();
}

void FileListDialog::ScrollUp() {
    if (m_SelectedSlotIndex > 0) return ScrollTo(m_SelectedSlotIndex - 1);
    m_SelectedSlotIndex = 0;
    InterfaceAudio::PlayErrorBeep();
}

void FileListDialog::ScrollDown() {
    // In an empty list this is -1, so the index stays at -1 and only the beep follows.
    const int last = m_FileLoader->NumSlots() - 1;
    if (m_SelectedSlotIndex < last) return ScrollTo(m_SelectedSlotIndex + 1);
    m_SelectedSlotIndex = last;
    InterfaceAudio::PlayErrorBeep();
}

void FileListDialog::ScrollTo(int index) {
    SetSelectedSlot(m_FileLoader->FindSlotByIndex(index));
    InterfaceAudio::Play("ui_menu_hover");
    MaybeAutoScroll();
}

void FileListDialog::MaybeAutoScroll() {
    engine::Element& content = *m_FileLoader->m_Content->Get<engine::Element>();
    // These are the scroll positions that show the row at the top and at the bottom of the visible
    // part; anything between them shows it completely. Row 10 gives 520 and 520 - 52 * 7 = 156. A
    // list at position 0 therefore moves to 156, just far enough to show the row as the eighth
    // one.
    const float atTop = SLOT_HEIGHT * static_cast<float>(m_SelectedSlotIndex);
    const float atBottom = atTop - SLOT_HEIGHT * (MAX_VISIBLE_SLOTS - 1);
    const engine::Vector2 position = content.Position();
    if (position.y >= atBottom && position.y <= atTop) return;
    content.SetPosition({position.x, position.y > atTop ? atTop : atBottom});
    m_IgnoreFirstHoverChange = true;
}

FileSlot* FileListDialog::GetSelectedSlot() const {
    FileSlot* slot = m_FileLoader->FindSlotByIndex(m_SelectedSlotIndex);
    // A row can be inactive while its index is still selected, and callers must not use its file
    // then.
    return slot && slot->Object().IsActive() ? slot : nullptr;
}

void FileListDialog::SetSelectedSlot(FileSlot* slot) {
    m_SelectedSlotIndex = m_FileLoader->GetSlotIndex(slot);
    m_FileLoader->SelectSlot(slot);
}

// Scrolls to the row, because the player has to see which file Enter would use.
void FileListDialog::SelectSlot(FileSlot* slot) {
    // Set here even if the row is already in view and MaybeAutoScroll moves nothing.
    m_IgnoreFirstHoverChange = true;
    SetSelectedSlot(slot);
    if (slot) MaybeAutoScroll();
}

void FileListDialog::SelectFirstSlot() {
    SelectSlot(m_FileLoader->GetFirstSlot());
}

void FileListDialog::RefreshSelectedSlotAfterDelete() {
    // With index 4 and 4 rows left, the selection moves to 3. If a row further up was deleted, the
    // index stays and now means the row that moved up. An emptied list gives -1.
    m_SelectedSlotIndex = std::min(m_SelectedSlotIndex, m_FileLoader->NumSlots() - 1);
    m_FileLoader->SelectSlotIndex(m_SelectedSlotIndex);
}

void FileListDialog::SlotClickedCallback(FileSlot& slot) {
    // Has to see each click, also one that only selects, so that the first click on a new row can
    // begin a double click. A fast second click on a different row just selects that row.
    const bool isDouble = m_LastClickTime.DetectDoubleClick();
    if (&slot != GetSelectedSlot()) {
        SetSelectedSlot(&slot);
        InterfaceAudio::Play("ui_menu_select");
    } else if (isDouble) {
        Confirm();
    }
}

void FileListDialog::SlotHoverCallback(FileSlot& slot, bool hover) {
    // The end of a hover returns before the exchange, so it doesn't use up the flag. Only the
    // first row that the pointer enters is skipped.
    if (!hover || std::exchange(m_IgnoreFirstHoverChange, false)) return;
    SetSelectedSlot(&slot);
    InterfaceAudio::Play("ui_menu_hover");
}
