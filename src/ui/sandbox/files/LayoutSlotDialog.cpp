/*
 * Fills the list with saved levels and deletes the selected one. A deletion passes from the
 * selected slot through a confirmation to DeleteSaveSlot, with m_SlotToDelete carrying the slot
 * across the pop-up. The row is hidden at once, and removed or shown again when the result
 * arrives.
 */
#include "ui/sandbox/files/LayoutSlotDialog.h"

#include <utility>

#include "engine/content/FieldValues.h"
#include "engine/text/TextMarkup.h"
#include "engine/ui/Label.h"
#include "foundation/FileErrors.h"
#include "foundation/Localize.h"
#include "level/Sandbox.h"
#include "saves/RecoveryCopy.h"
#include "saves/SandboxLayout.h"
#include "ui/menus/FileSlot.h"
#include "ui/menus/Panel_FileLoader.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/popups/PopUpWarning.h"

FIELDS_OF_DERIVED(LayoutSlotDialog, FileListDialog)

void LayoutSlotDialog::AddLayoutSlots(const SaveSlotMetaData::List& layouts) {
    for (const SaveSlotMetaData& layout : layouts) {
        if (RecoveryCopy::IsOfOpenLevel(layout.m_DisplayName)) continue;
        m_FileLoader->AddSlot(layout.m_Filename, layout.m_LastModifiedTicks, layout.m_DisplayName,
                              [this](FileSlot& clicked) { SlotClickedCallback(clicked); });
    }
}

void LayoutSlotDialog::OnDelete() {
    if (FileSlot* slot = GetSelectedSlot()) SlotDeleteCallback(*slot);
}

void LayoutSlotDialog::SlotDeleteCallback(FileSlot& slot) {
    m_SlotToDelete = &slot;
    PopUpMessage::AskBeforeLoss(
        Localize::Get("POPUP_DELETE_SLOT", engine::EscapeMarkup(slot.m_DisplayName->Text())),
        [this] { DeleteSaveSlot(); });
}

void LayoutSlotDialog::DeleteSaveSlot() {
    // Emptied right away, so a second call does nothing.
    const engine::Ref<FileSlot> slot = std::exchange(m_SlotToDelete, nullptr);
    if (!slot) return;
    // Copied now, because the slot may be gone when the result arrives.
    const std::string name = slot->m_DisplayName->Text();
    // The row for a new level has no file to delete, even if its name is that of a level.
    const bool hasFile = slot->m_FileName.ends_with(SandboxLayout::SAVE_EXTENSION);
    slot->Object().SetActive(false);  // comes back if the file can't be deleted
    const engine::AsyncSave deletion =
        hasFile ? SandboxLayout::Delete(slot->m_FileName, name) : engine::FileResult();
    // The dialog may be destroyed before the result arrives, so it is held by a Ref that is tested
    // before use.
    deletion.Then([self = engine::Ref(this), slot, name](engine::FileResult result) {
        if (!result) {
            PopUpWarning::Display(FileErrors::DescribeFailedDelete(name, result));
            if (slot) slot->Object().SetActive(true);
            return;
        }
        // Comes before the test of the dialog, because the open level must lose its link to the
        // deleted save even if the dialog is gone.
        if (name == Sandbox::GetCurrentLayoutName()) Sandbox::SetSavedLevel(nullptr);
        if (!self || !slot) return;
        self->m_FileLoader->DeleteSlot(slot);
        self->RefreshSelectedSlotAfterDelete();
    });
}
