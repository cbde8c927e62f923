#pragma once

#include <string>

#include "engine/scene/Component.h"

class WorkshopCampaignSlotGrid : public engine::Component {
    FIELDS(WorkshopCampaignSlotGrid)
    void DestroySlots();
    void DownloadSingleCampaignAsync(const std::string& id);
};
