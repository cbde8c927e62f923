#pragma once

#include <vector>

#include "ui/build/dialogs/BridgeSlotDialog.h"

namespace engine {
class Label;
class Toggle;
}  // namespace engine
class PointerEvents;
struct BridgeSaveSlotData;

// Puts one of the level's saved bridges in the place of the one that stands.
class Panel_LoadBridge : public BridgeSlotDialog {
    FIELDS(Panel_LoadBridge)
    engine::Ref<engine::Label> m_NoSavesText;
    engine::Ref<engine::Button> m_LoadButton;
    engine::Ref<engine::Toggle> m_LoadAutoSaveToggle;
    engine::Ref<engine::Toggle> m_SortByDateToggle;
    engine::Ref<PointerEvents> m_LoadAutoSaveTogglePointerEvents;
    engine::Ref<PointerEvents> m_SortByDateTogglePointerEvents;

    void OnLoad();
    void ForceReservedSlotsToTop();  // on the screen; the list keeps its order

    void Created() override;
    void Opened() override;
    void Update() override;

  private:
    static void OnLoadSlotComplete(const BridgeSaveSlotData* bridgeSlot);
    static bool ShouldShowPhysicsEngineWarning(const BridgeSaveSlotData& bridgeSlot);

    void Confirm() override { OnLoad(); }
    bool WouldLoseBridge() const;  // the one that stands, and is in no slot
    void LoadSelectedSlot();
    void PopulateSlots();
    void Sort();
    std::vector<FileSlot*> GetReservedSlots() const;
    void OnLoadAutoSaveToggle();
    void OnSortByDateToggle();

    std::string m_AutoSaveFilename;
};
