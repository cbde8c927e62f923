#pragma once

#include "engine/scene/Component.h"

// The player's own campaigns. It lists none yet.
class Panel_WorkshopMyCampaigns : public engine::Component {
    FIELDS(Panel_WorkshopMyCampaigns)
    engine::Ref<engine::SceneObject> m_MyCampaignsParent;

    void Open();
    void Close();
};
