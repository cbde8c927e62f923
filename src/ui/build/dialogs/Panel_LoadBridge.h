#pragma once

#include <vector>

#include "ui/build/dialogs/BridgeSlotDialog.h"

namespace engine {
class Label;
class Toggle;
}  // namespace engine
class PointerEvents;
struct BridgeSaveSlotData;

// The dialog that replaces the current bridge by one of the level's saved bridges.
class Panel_LoadBridge : public BridgeSlotDialog {
    FIELDS(Panel_LoadBridge)
    engine::Ref<engine::Label> m_NoSavesText;
    engine::Ref<engine::Button> m_LoadButton;
    engine::Ref<engine::Toggle> m_LoadAutoSaveToggle;
    engine::Ref<engine::Toggle> m_SortByDateToggle;
    engine::Ref<PointerEvents> m_LoadAutoSaveTogglePointerEvents;
    engine::Ref<PointerEvents> m_SortByDateTogglePointerEvents;

    void OnLoad();
    // Reserved slots are filled by the game (ReservedSlot). They are moved only on the screen;
    // m_FileLoader->m_Slots keeps its order.
    void ForceReservedSlotsToTop();

    void Created() override;
    void Opened() override;
    void Update() override;

  private:
    static void OnLoadSlotComplete(const BridgeSaveSlotData* bridgeSlot);
    // True for a bridge from an older version of the physics, in which it may have held better.
    static bool ShouldShowPhysicsEngineWarning(const BridgeSaveSlotData& bridgeSlot);

    void Confirm() override { OnLoad(); }
    const char* GetLossQuestionKey() const;
    void LoadSelectedSlot();
    void PopulateSlots();
    void Sort();
    std::vector<FileSlot*> GetReservedSlots() const;
    void OnLoadAutoSaveToggle();
    void OnSortByDateToggle();

    std::string m_AutoSaveFilename;
};
