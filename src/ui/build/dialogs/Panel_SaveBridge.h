#pragma once

#include "ui/build/dialogs/BridgeSlotDialog.h"

// The dialog that saves the current bridge, either into a new slot (the first row) or over one that the
// player has saved before.
class Panel_SaveBridge : public BridgeSlotDialog {
    FIELDS(Panel_SaveBridge)
    engine::Ref<engine::Button> m_SaveButton;

    void OnSave();

    void Created() override;
    void Opened() override;
    void Update() override;

  private:
    void Confirm() override { OnSave(); }
    void PopulateSlots();
    void AskForName();
    void SaveNew(const std::string& slotName);
    void Save();

    // The slot that is being saved.
    std::string m_SlotDisplayName;
    std::string m_SlotFilename;
};
