#pragma once

#include "engine/scene/Component.h"

class Panel_WorkshopMyCampaigns;

// The workshop's campaigns. It lists none yet.
class Panel_WorkshopCampaign : public engine::Component {
    FIELDS(Panel_WorkshopCampaign)
    engine::Ref<Panel_WorkshopMyCampaigns> m_WorkshopMyCampaignsPanel;
};
