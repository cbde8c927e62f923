#pragma once

#include "saves/SaveSlotMetaData.h"
#include "ui/menus/FileListDialog.h"

// Base class of the dialogs for opening and saving the player's own levels.
class LayoutSlotDialog : public FileListDialog {
    FIELDS(LayoutSlotDialog)
    void SlotDeleteCallback(FileSlot& slot);  // asks the player before deleting
    void DeleteSaveSlot();

  protected:
    void OnDelete() override;
    void AddLayoutSlots(const SaveSlotMetaData::List& layouts);

  private:
    engine::Ref<FileSlot> m_SlotToDelete;
};
