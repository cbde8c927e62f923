#pragma once

#include <map>
#include <string>

#include "engine/content/Fields.h"
#include "progress/CampaignLevelStatus.h"

// The player's progress in one level.
struct CampaignLevelState {
    bool m_Completed = false;
    float m_ElapsedSeconds = 0.0f;  // time played until the first pass
    CampaignLevelStatus m_Status = CampaignLevelStatus::NONE;

    // Whether newStatus should replace m_Status. While the level has no grade, any status does, even NONE.
    bool StatusIsUpgrade(CampaignLevelStatus newStatus) const {
        return m_Status == CampaignLevelStatus::NONE || newStatus > m_Status;
    }
    bool operator==(const CampaignLevelState&) const = default;
    FIELDS(CampaignLevelState)
};

using CampaignLevelStates = std::map<std::string, CampaignLevelState>;  // by level id
