#pragma once

#include "engine/scene/Component.h"

// The tutorial's hints. Empty so far.
class Panel_CampaignTutorial : public engine::Component {
    FIELDS(Panel_CampaignTutorial)
    void PauseTweens() {}
    void ResumeTweens() {}
};
