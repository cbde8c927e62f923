#pragma once

#include "ui/menus/FileListDialog.h"

struct SaveSlotMetaData;

// A list of the bridges that are saved for the current level.
class BridgeSlotDialog : public FileListDialog {
    FIELDS(BridgeSlotDialog)

  protected:
    void OnDelete() override;
    // With what the bridge costs. The game's own slots go by their names in the player's language.
    void AddFileSlot(const SaveSlotMetaData& saved);
};
