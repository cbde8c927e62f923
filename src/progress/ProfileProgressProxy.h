#pragma once

#include "progress/CampaignLevelState.h"

// The content of the profile's file of campaign progress.
struct ProfileProgressProxy {
    CampaignLevelStates m_CampaignLevels;
    FIELDS(ProfileProgressProxy)
};
