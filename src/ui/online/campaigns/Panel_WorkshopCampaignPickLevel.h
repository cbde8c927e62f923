#pragma once

#include "engine/scene/Component.h"

class Panel_WorkshopCampaignPickLevel : public engine::Component {
    FIELDS(Panel_WorkshopCampaignPickLevel)
};
