#pragma once

#include "progress/Campaign.h"
#include "progress/CampaignWorlds.h"

// Replaces the campaign by six worlds with twelve levels each ("3m12") and four challenges ("2c1"; none in
// the secret world). All are the first level under other ids, so that tests don't depend on the campaign's
// real size.
namespace FakeCampaign {

inline void Make() {
    Campaign::m_CurrentLevel = nullptr;
    int worldNumber = 0;
    for (CampaignWorld& world : CampaignWorlds::Instance().m_Worlds) {
        worldNumber++;
        const auto levels = [worldNumber](const std::string& kind, size_t count) {
            std::vector<CampaignLevel> list(count);
            for (size_t i = 0; i < count; i++) {
                list[i].m_Id = std::to_string(worldNumber) + kind + std::to_string(i + 1);
                list[i].m_Filename = "1-01.layout";
                list[i].m_DisplayNameLocID = "LEVEL_HOT_FEET";
            }
            return list;
        };
        world.m_Levels = levels("m", 12);
        world.m_ChallengeLevels = levels("c", world.IsSecretWorld() ? 0 : 4);
    }
    CampaignWorlds::Init();
}

// Marks these levels as passed with this grade.
inline void Complete(const std::vector<CampaignLevel>& levels, CampaignLevelStatus grade) {
    for (const CampaignLevel& level : levels)
        Campaign::m_CampaignProgress.MarkLevelAsCompleted(level.m_Id, grade);
}

}  // namespace FakeCampaign
