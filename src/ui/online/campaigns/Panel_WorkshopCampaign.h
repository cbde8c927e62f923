#pragma once

#include "ui/Window.h"

class Panel_WorkshopSearch;
class WorkshopCampaignSlotGrid;

// The workshop's tab of campaigns: those that a search finds, those on this device, or the classic ones.
class Panel_WorkshopCampaign : public Window {
    FIELDS(Panel_WorkshopCampaign)
    static inline bool m_ShowClassicCampaigns = false;

    engine::Ref<engine::SceneObject> m_SortAndSearchParent, m_ClassicCampaginsText;
    engine::Ref<WorkshopCampaignSlotGrid> m_WorkshopCampaignSlotGrid;
    engine::Ref<Panel_WorkshopSearch> m_WorkshopSearchPanel;

    void Open();
    void Refresh();
    void SwitchToOnline();
    void SwitchToOffline();
    void SwitchToOfflineAndPopulate();
    void UpdateContentGrid();
    bool ListsRecentlyPlayed() const;

    // Whether the keys are meant for the list and the chosen campaign: not for a text, nor for a dialog.
    bool TakesKeys() const;

    void Update() override;
    void LateUpdate() override;
    void Closed() override;

  private:
    bool m_WasTyping = false;  // Return ends the typing before anybody asks
};
