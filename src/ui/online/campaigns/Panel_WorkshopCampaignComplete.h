#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"

// The last words of a workshop campaign. Empty so far.
class Panel_WorkshopCampaignComplete : public engine::Component {
    FIELDS(Panel_WorkshopCampaignComplete)
    void Open(const std::string& /*title*/, const std::string& /*winMessage*/) { Object().SetActive(true); }
};
