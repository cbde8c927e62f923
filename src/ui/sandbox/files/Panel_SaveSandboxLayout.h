#pragma once

#include <string>

#include "ui/sandbox/files/LayoutSlotDialog.h"

namespace engine {
class Label;
}

// The dialog that saves the level. The first row saves it under a new name, the others replace one of the
// player's levels. The row of the open level is selected at first.
class Panel_SaveSandboxLayout : public LayoutSlotDialog {
    FIELDS(Panel_SaveSandboxLayout)
    engine::Ref<engine::Button> m_SaveButton;
    engine::Ref<engine::Label> m_KeyHint;

    void OnSave();
    void SaveNew(const std::string& displayName);  // asks first if a level of that name exists
    void SaveAfterConfirmation();

    void Created() override;
    void Opened() override;
    void Update() override;

  private:
    void Confirm() override { OnSave(); }
    void PopulateSlots();
    FileSlot* SlotOfOpenLevel() const;  // or the row for a new level
    void NameQuickSaveKey();
    void AskToOverwrite(FileSlot& slot);

    engine::Ref<FileSlot> m_SlotToSave;
};
