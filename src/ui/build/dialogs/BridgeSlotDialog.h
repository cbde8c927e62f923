#pragma once

#include "ui/menus/FileListDialog.h"

struct SaveSlotMetaData;

// Base of the dialogs that list the saved bridges of the current level.
class BridgeSlotDialog : public FileListDialog {
    FIELDS(BridgeSlotDialog)

  protected:
    void OnDelete() override;
    // Adds a row with the bridge's name and cost. Reserved slots, which the game fills by itself, appear
    // under their translated names.
    void AddFileSlot(const SaveSlotMetaData& saved);
};
