#pragma once

#include "engine/scene/Component.h"

class Panel_WorkshopMyCampaigns;
class Panel_WorkshopSearch;
class WorkshopCampaignSlotGrid;

// The workshop's campaigns. It lists none yet.
class Panel_WorkshopCampaign : public engine::Component {
    FIELDS(Panel_WorkshopCampaign)
    static inline bool m_ShowClassicCampaigns = false;

    engine::Ref<Panel_WorkshopMyCampaigns> m_WorkshopMyCampaignsPanel;
    engine::Ref<WorkshopCampaignSlotGrid> m_WorkshopCampaignSlotGrid;
    engine::Ref<Panel_WorkshopSearch> m_WorkshopSearchPanel;

    void Open();
};
