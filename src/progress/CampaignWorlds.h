#pragma once

#include <map>
#include <string>
#include <vector>

#include "progress/CampaignWorld.h"

// The catalogue of all worlds and levels of the campaign, read from content/campaign/worlds.json. Pointers to
// them stay valid until the game ends.
class CampaignWorlds {
    FIELDS(CampaignWorlds)
    static constexpr const char* PINE_MOUNTAINS_ID = "mAp2V";
    static constexpr const char* VOLCANO_ID = "NAgrb";
    static constexpr const char* SAVANNA_ID = "Bbm2A";
    static constexpr const char* WESTERN_ID = "JbOmn";
    static constexpr const char* ZENGARDENS_ID = "0A5Zn";
    static constexpr const char* STEAMPUNK_ID = "aVeaV";  // the secret world

    std::vector<CampaignWorld> m_Worlds;  // the secret world is the last one

    // The levels of all worlds, in playing order.
    static inline std::vector<CampaignLevel*> m_AllLevels;
    static inline std::vector<CampaignLevel*> m_AllChallengeLevels;
    static inline std::map<std::string, CampaignLevel*> m_LevelDictionary;
    static inline std::map<std::string, int> m_LevelCountDictionary;  // number of main levels, by world id

    static CampaignWorlds& Instance();  // reads the file at the first call
    static void Init();  // fills the lists and dictionaries above, and gives the levels their numbers

    // These return null when there is no such level or world.
    static CampaignLevel* GetLevelFromId(const std::string& levelId);
    static CampaignWorld* GetWorldById(const std::string& worldId);
    static CampaignWorld* GetWorldWithLevelId(const std::string& levelId);
    static CampaignWorld* GetWorldByIndex(int index);
    static CampaignLevel* GetNextLevel(const CampaignLevel* level);  // null before a locked secret world, too
    static CampaignLevel* GetPrevLevel(const CampaignLevel* level);

    // Once each of the other worlds has its challenges open.
    static bool IsSecretWorldUnlocked();
    static int GetNumLevelsInWorld(const std::string& worldId);
    static void ClearUnlimitedBudgetAndMaterialFlags();
};
