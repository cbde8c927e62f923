#pragma once

#include "ui/Window.h"

class Panel_WorkshopSearch;
class WorkshopCampaignSlotGrid;

// The workshop's tab of campaigns. Lists the results of a search, the campaigns on this device, or the
// classic ones.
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
    bool ShowsRecentlyPlayed() const;

    // Whether keys are meant for the list and the selected campaign, rather than for a text field or a
    // dialog.
    bool ReadsKeys() const;

    void Update() override;
    void LateUpdate() override;
    void Closed() override;

  private:
    bool m_WasTyping = false;  // in the last frame; Return ends the typing before ReadsKeys is called
};
