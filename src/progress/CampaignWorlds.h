#pragma once

#include <map>
#include <string>
#include <vector>

#include "progress/CampaignWorld.h"

// The catalogue of the campaign, from content/campaign/worlds.json. Pointers into it last as long as the
// game.
class CampaignWorlds {
    FIELDS(CampaignWorlds)
    static constexpr const char* PINE_MOUNTAINS_ID = "mAp2V";
    static constexpr const char* VOLCANO_ID = "NAgrb";
    static constexpr const char* SAVANNA_ID = "Bbm2A";
    static constexpr const char* WESTERN_ID = "JbOmn";
    static constexpr const char* ZENGARDENS_ID = "0A5Zn";
    static constexpr const char* STEAMPUNK_ID = "aVeaV";  // the secret world

    std::vector<CampaignWorld> m_Worlds;  // the secret one last

    // World after world.
    static inline std::vector<CampaignLevel*> m_AllLevels;
    static inline std::vector<CampaignLevel*> m_AllChallengeLevels;
    static inline std::map<std::string, CampaignLevel*> m_LevelDictionary;
    static inline std::map<std::string, int> m_LevelCountDictionary;  // main levels, by world id

    static CampaignWorlds& Instance();  // read at the first call
    static void Init();                 // numbers the levels and lists them

    // Each gives none when there is no such thing.
    static CampaignLevel* GetLevelFromId(const std::string& levelId);
    static CampaignWorld* GetWorldById(const std::string& worldId);
    static CampaignWorld* GetWorldWithLevelId(const std::string& levelId);
    static CampaignWorld* GetWorldByIndex(int index);
    static CampaignLevel* GetNextLevel(const CampaignLevel* level);  // stops before a locked secret world
    static CampaignLevel* GetPrevLevel(const CampaignLevel* level);

    // Once each of the other worlds has its challenges open.
    static bool IsSecretWorldUnlocked();
    static int GetNumLevelsInWorld(const std::string& worldId);
    static void ClearUnlimitedBudgetAndMaterialFlags();
};
