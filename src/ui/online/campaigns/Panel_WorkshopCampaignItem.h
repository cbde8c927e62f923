#pragma once

#include <string>

#include "engine/scene/Component.h"

// One campaign of the workshop. Empty so far.
class Panel_WorkshopCampaignItem : public engine::Component {
    FIELDS(Panel_WorkshopCampaignItem)

    static void SetPersistentCampaignAsPlayed(const std::string& campaignId);
};
