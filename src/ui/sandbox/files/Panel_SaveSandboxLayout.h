#pragma once

#include <string>

#include "ui/sandbox/files/LayoutSlotDialog.h"

namespace engine {
class Label;
}

// Saves the level under a new name, which is the first row, or over one of the player's own: as a rule the
// one that is open.
class Panel_SaveSandboxLayout : public LayoutSlotDialog {
    FIELDS(Panel_SaveSandboxLayout)
    engine::Ref<engine::Button> m_SaveButton;
    engine::Ref<engine::Label> m_KeyHint;

    void OnSave();
    void SaveNew(const std::string& displayName);  // asks first if the name is taken
    void SaveAfterConfirmation();

    void Created() override;
    void Opened() override;
    void Update() override;

  private:
    void Confirm() override { OnSave(); }
    void PopulateSlots();
    FileSlot* SlotOfOpenLevel() const;  // or that for a new one
    void NameQuickSaveKey();
    void AskToOverwrite(FileSlot& slot);

    engine::Ref<FileSlot> m_SlotToSave;
};
