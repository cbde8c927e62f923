/*
 * Declares the window that lists achievements and holds their icons. Opened() builds the rows and
 * resets the icon index, Update() then fetches icons row by row, and ShowList() reveals the list
 * after the last.
 */
#pragma once

#include <memory>
#include <vector>

#include "engine/ui/Picture.h"
#include "ui/menus/MenuWindow.h"

namespace engine {
class Label;
}
class AchievementSlot;

// The window that lists all achievements. It replaces the campaign menu, which opens again afterwards.
class Panel_Achievements : public MenuWindow {
    FIELDS(Panel_Achievements)
    // Indexed by AchievementData::Achievement.
    using Sprites = std::vector<std::shared_ptr<const engine::Picture>>;

    // While m_LoadingOverlay is active, ShowList() is still due.
    engine::Ref<engine::SceneObject> m_LoadingOverlay, m_HideDuringLoad, m_DividerObject, m_OfflineObject;
    engine::Ref<engine::SceneObject> m_AchievementSlotPrefab, m_ContentRectTransform;
    engine::Ref<engine::Label> m_NumCompleteText;
    engine::Ref<engine::Button> m_CancelButton;
    // AchievementSlot and the popup read these through GameUI.
    Sprites m_LockedSprites, m_UnlockedSprites;
    std::vector<engine::Ref<AchievementSlot>> m_AchievementSlots;

    void Open();
    void Close();

    void Created() override;
    void Opened() override;
    void Update() override;

  private:
    void UpdateList();
    void FetchNextImage();
    void ShowList();

    // The next row to get its icon; equal to the number of rows when done.
    size_t m_ImageFetchIndex = 0;
};
