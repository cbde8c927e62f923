#pragma once

#include "ui/Window.h"

class Panel_WorkshopSearch;
class WorkshopSlotGrid;

// The workshop's tab of levels. Lists what the side bar searches for, or the downloaded levels while offline.
class Panel_WorkshopBrowse : public Window {
    FIELDS(Panel_WorkshopBrowse)
    static constexpr int MAX_RECENTLY_PLAYED_ITEMS = 60;

    engine::Ref<Panel_WorkshopSearch> m_WorkshopSearchPanel;
    engine::Ref<engine::SceneObject> m_Root;
    engine::Ref<WorkshopSlotGrid> m_WorkshopSlotGrid;

    void Update() override;
    void LateUpdate() override;
    void Closed() override;

    void Open();
    void SwitchToOffline();
    void SwitchToOnline();
    void SwitchToOfflineAndPopulate();
    void UpdateContentGrid();

  private:
    void Refresh();
};
