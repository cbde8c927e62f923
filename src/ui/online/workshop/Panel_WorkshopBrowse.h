#pragma once

#include "engine/scene/Component.h"

class Panel_WorkshopSearch;
class WorkshopSlotGrid;

// The tab of levels: what the side bar asks for, or offline what was downloaded.
class Panel_WorkshopBrowse : public engine::Component {
    FIELDS(Panel_WorkshopBrowse)
    static constexpr int MAX_RECENTLY_PLAYED_ITEMS = 60;

    engine::Ref<Panel_WorkshopSearch> m_WorkshopSearchPanel;
    engine::Ref<engine::SceneObject> m_Root;
    engine::Ref<WorkshopSlotGrid> m_WorkshopSlotGrid;

    void Enabled() override;
    void Update() override;
    void LateUpdate() override;
    void Disabled() override;

    void Open();
    void SwitchToOffline();
    void SwitchToOnline();
    void SwitchToOfflineAndPopulate();
    void UpdateContentGrid();

  private:
    void ListLevels();
};
