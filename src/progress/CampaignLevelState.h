#pragma once

#include <map>
#include <string>

#include "engine/content/Fields.h"
#include "progress/CampaignLevelStatus.h"

// How far the player has come with one level.
struct CampaignLevelState {
    bool m_Completed = false;
    float m_ElapsedSeconds = 0.0f;  // spent on it before the first pass
    CampaignLevelStatus m_Status = CampaignLevelStatus::NONE;

    // Without a grade, anything is one: also a state that has none either.
    bool StatusIsUpgrade(CampaignLevelStatus newStatus) const {
        return m_Status == CampaignLevelStatus::NONE || newStatus > m_Status;
    }
    bool operator==(const CampaignLevelState&) const = default;
    FIELDS(CampaignLevelState)
};

using CampaignLevelStates = std::map<std::string, CampaignLevelState>;  // by level id
