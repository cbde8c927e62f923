#pragma once

#include "progress/CampaignLevelState.h"

// What the file of the campaign's progress holds.
struct ProfileProgressProxy {
    CampaignLevelStates m_CampaignLevels;
    FIELDS(ProfileProgressProxy)
};
