#pragma once

#include "saves/SaveSlotMetaData.h"
#include "ui/menus/FileListDialog.h"

// A list of the levels that the player has made.
class LayoutSlotDialog : public FileListDialog {
    FIELDS(LayoutSlotDialog)
    void SlotDeleteCallback(FileSlot& slot);  // asks first
    void DeleteSaveSlot();

  protected:
    void OnDelete() override;
    void AddLayoutSlots(const SaveSlotMetaData::List& layouts);

  private:
    engine::Ref<FileSlot> m_SlotToDelete;
};
