#pragma once

#include <string>

#include "ui/sandbox/files/LayoutSlotDialog.h"

namespace engine {
class Label;
}

// The dialog that saves the level. The first row is for a new name, the others replace one of the player's
// levels. The level that is open is selected at first.
class Panel_SaveSandboxLayout : public LayoutSlotDialog {
    FIELDS(Panel_SaveSandboxLayout)
    engine::Ref<engine::Button> m_SaveButton;
    engine::Ref<engine::Label> m_KeyHint;

    void OnSave();
    void SaveNew(const std::string& displayName);  // asks before replacing a level of this name
    void SaveAfterConfirmation();

    void Created() override;
    void Opened() override;
    void Update() override;

  private:
    void Confirm() override { OnSave(); }
    void PopulateSlots();
    FileSlot* SlotOfOpenLevel() const;  // the row for a new name if the open level was never saved
    void RefreshKeyHint();
    void AskToOverwrite(FileSlot& slot);

    engine::Ref<FileSlot> m_SlotToSave;
};
