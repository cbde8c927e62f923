#pragma once

#include <string>

#include "ui/sandbox/files/LayoutSlotDialog.h"

// Saves the level under a new name, which is the first row, or over one of the player's others.
class Panel_SaveSandboxLayout : public LayoutSlotDialog {
    FIELDS(Panel_SaveSandboxLayout)
    engine::Ref<engine::Button> m_SaveButton;

    void OnSave();
    void SaveNew(const std::string& displayName);  // asks first if the name is taken
    void SaveAfterConfirmation();

    void Created() override;
    void Opened() override;
    void Update() override;

  private:
    void Confirm() override { OnSave(); }
    void PopulateSlots();
    void AskToOverwrite(FileSlot& slot);

    engine::Ref<FileSlot> m_SlotToSave;
};
