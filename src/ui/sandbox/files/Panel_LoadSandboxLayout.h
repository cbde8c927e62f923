#pragma once

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <vector>

#include "ui/sandbox/files/LayoutSlotDialog.h"

class Panel_TabButton;
class PointerEvents;
namespace engine {
class Label;
class Toggle;
}  // namespace engine
namespace ResponseData {
struct Item;
struct ItemList;
}  // namespace ResponseData

enum class SandboxLayoutTab { LOCAL, WORKSHOP };

// The dialog that opens one of the player's levels in the editor: from this device, or from the levels that
// the player has uploaded to the workshop.
class Panel_LoadSandboxLayout : public LayoutSlotDialog {
    FIELDS(Panel_LoadSandboxLayout)
    using Item = std::shared_ptr<ResponseData::Item>;

    engine::Ref<Panel_TabButton> m_LocalTabButton, m_WorkshopTabButton;
    engine::Ref<engine::Button> m_LoadButton;
    engine::Ref<engine::Toggle> m_SortByDateToggle;
    engine::Ref<PointerEvents> m_SortByDateTogglePointerEvents;
    engine::Ref<engine::Label> m_ErrorMessage, m_WorkshopHint;  // shown if the list is empty
    // Says how to play a level, or what the selected row with an unsaved level is.
    engine::Ref<engine::Label> m_PlayHint;
    engine::Ref<engine::SceneObject> m_WaitAnimation;

    SandboxLayoutTab m_CurrentTab = SandboxLayoutTab::LOCAL;
    bool m_Downloading = false;  // while the list of workshop levels is downloaded

    void SelectTab(SandboxLayoutTab tab);
    void PopulateSlots(SandboxLayoutTab tab);
    void OnLoad();
    void LocalSlotLoad();

    // The workshop's tab. Implemented in Panel_LoadSandboxLayoutWorkshop.cpp.
    void DownloadListPageAsync(int page);
    void DownloadListComplete(int page, const ResponseData::ItemList& list);
    void DownloadListFailed();
    void WorkshopSlotClickedCallback(FileSlot& slot);
    void WorkshopSlotLoad();
    void DownloadLevel(Item item);
    void OnDownloadLevelComplete(const std::string& failure);

    void Created() override;
    void Opened() override;
    void Update() override;

  private:
    void Confirm() override;
    void OnTab(SandboxLayoutTab tab);
    void OnSortByDateToggle();
    void Sort();
    void RefreshWidgets();
    void PopulateLocalSlots();
    static void ConfirmAndLoad(const std::function<void()>& load);  // asks first if changes would be lost

    void PopulateWorkshopSlots();
    void DisplayDownloadedItems();
    void EditAndClose(const Item& item);

    engine::Ref<FileSlot> m_SlotToLoadLocal,
        m_SlotToLoadWorkshop;  // set while ConfirmAndLoad asks the player
    std::vector<Item> m_DownloadedItems;
    std::map<const FileSlot*, Item> m_SlotDict;
    std::set<const FileSlot*> m_RecoveryCopies;  // their rows
    Item m_DownloadingLevel;                     // the level chosen last since the dialog was opened
};
