/*
 * Both ways to open the panel only activate its object. OpenCampaign ignores the campaign it is
 * given, so it shows the same as Open.
 */
#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"
#include "online/client/ResponseData.h"

class Panel_WorkshopCampaign;
class Panel_WorkshopCampaignItem;
class Panel_WorkshopItem;

// Other players' levels. It lists none yet.
class Panel_Workshop : public engine::Component {
    FIELDS(Panel_Workshop)
    engine::Ref<Panel_WorkshopItem> m_WorkshopItemPanel;
    engine::Ref<Panel_WorkshopCampaignItem> m_WorkshopCampaignItemPanel;
    engine::Ref<Panel_WorkshopCampaign> m_WorkshopCampaignPanel;

    void Open() { Object().SetActive(true); }
    void OpenCampaign(const ResponseData::Campaign&) { Open(); }
};
