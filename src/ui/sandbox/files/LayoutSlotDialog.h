#pragma once

#include "saves/SaveSlotMetaData.h"
#include "ui/menus/FileListDialog.h"

// The base class of the dialogs that list the player's own levels.
class LayoutSlotDialog : public FileListDialog {
    FIELDS(LayoutSlotDialog)
    void SlotDeleteCallback(FileSlot& slot);  // asks before the file is deleted
    void DeleteSaveSlot();

  protected:
    void OnDelete() override;
    void AddLayoutSlots(const SaveSlotMetaData::List& layouts);

  private:
    engine::Ref<FileSlot> m_SlotToDelete;
};
