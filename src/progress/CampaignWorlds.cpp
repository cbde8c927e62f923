/*
 * Loads the catalogue of worlds on first use and indexes its levels. Init numbers the levels and
 * fills a dictionary by id and two lists in playing order, on which the lookups by id and the
 * steps to a neighbour depend, so it has to run before them. The indexes hold pointers into the
 * catalogue's own vectors: adding or removing levels or worlds afterwards would leave them
 * dangling.
 */
#include "progress/CampaignWorlds.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"

FIELDS_OF(CampaignWorlds, m_Worlds)

namespace {

// World 2, level 5 gives "2-05", or "2-05C" as a challenge; level 12 gives "2-12".
std::string NumberPrefix(size_t worldNumber, size_t levelNumber, bool isChallenge) {
    return std::to_string(worldNumber) + (levelNumber < 10 ? "-0" : "-") + std::to_string(levelNumber) +
           (isChallenge ? "C" : "");
}

// Gives the main or the challenge levels of all worlds their numbers, and returns them in playing order.
// Where two levels have the same id, the list holds the first one twice.
std::vector<CampaignLevel*> NumberLevels(bool challenges) {
    std::vector<CampaignLevel*> all;
    size_t worldNumber = 0;
    for (CampaignWorld& world : CampaignWorlds::Instance().m_Worlds) {
        worldNumber++;
        size_t levelNumber = 0;
        for (CampaignLevel& level : challenges ? world.m_ChallengeLevels : world.m_Levels) {
            levelNumber++;
            // The dictionary is shared by main levels and challenges, so an id used in both is
            // noticed as well. The level that came first keeps the entry.
            const auto [entry, isNew] = CampaignWorlds::m_LevelDictionary.try_emplace(level.m_Id, &level);
            all.push_back(entry->second);
            if (!isNew) {
                const std::string name = challenges ? std::string(level.m_DisplayNameLocID)
                                                    : level.GetLocalizedDisplayNameWithPrefix();
                engine::LogWarning("Duplicate Key For: " + name + " " + entry->second->m_DisplayNameLocID);
                // The duplicate has used up a level number, but gets no prefix or world id itself.
                continue;
            }
            level.m_IsChallenge = challenges;
            level.m_WorldId = world.m_Id;
            level.m_NumberPrefix = NumberPrefix(worldNumber, levelNumber, challenges);
        }
    }
    return all;
}

// Main levels and challenges are separate sequences, so the last main level has no next one.
CampaignLevel* FindLevelAtOffset(const CampaignLevel* level, int offset) {
    for (const auto* levels : {&CampaignWorlds::m_AllLevels, &CampaignWorlds::m_AllChallengeLevels}) {
        const auto found = std::ranges::find(*levels, level);
        if (found == levels->end()) continue;
        // The index is signed: one step back from the first level gives -1, which the range check
        // turns into null.
        const auto index = found - levels->begin() + offset;
        return index >= 0 && index < std::ssize(*levels) ? (*levels)[index] : nullptr;
    }
    return nullptr;
}

}  // namespace

CampaignWorlds& CampaignWorlds::Instance() {
    static CampaignWorlds catalogue = [] {
        CampaignWorlds worlds;
        engine::ReadAssetFields(StaticType(), &worlds, "campaign/worlds", nullptr);
        return worlds;
    }();
    return catalogue;
}

// The dictionary must be emptied first, or a second call would take every level for a duplicate.
// Main levels go before challenges, so they win a shared id.
void CampaignWorlds::Init() {
    m_LevelDictionary.clear();
    m_AllLevels = NumberLevels(false);
    m_AllChallengeLevels = NumberLevels(true);
    m_LevelCountDictionary.clear();
    for (const CampaignWorld& world : Instance().m_Worlds)
        m_LevelCountDictionary.emplace(world.m_Id, static_cast<int>(world.m_Levels.size()));
}

// An empty id finds nothing, even if a level in the catalogue has one.
CampaignLevel* CampaignWorlds::GetLevelFromId(const std::string& levelId) {
    const auto found = m_LevelDictionary.find(levelId);
    return levelId.empty() || found == m_LevelDictionary.end() ? nullptr : found->second;
}

CampaignWorld* CampaignWorlds::GetWorldById(const std::string& worldId) {
    std::vector<CampaignWorld>& worlds = Instance().m_Worlds;
    const auto found = std::ranges::find(worlds, worldId, &CampaignWorld::m_Id);
    return found == worlds.end() ? nullptr : &*found;
}

CampaignWorld* CampaignWorlds::GetWorldWithLevelId(const std::string& levelId) {
    const CampaignLevel* level = GetLevelFromId(levelId);
    return level ? GetWorldById(level->m_WorldId) : nullptr;
}

CampaignWorld* CampaignWorlds::GetWorldByIndex(int index) {
    std::vector<CampaignWorld>& worlds = Instance().m_Worlds;
    return index >= 0 && index < std::ssize(worlds) ? &worlds[index] : nullptr;
}

// Stepping forward from the last ordinary main level stops at the secret world until that is
// unlocked. Challenges are not held back here.
CampaignLevel* CampaignWorlds::GetNextLevel(const CampaignLevel* level) {
    CampaignLevel* next = FindLevelAtOffset(level, 1);
    const bool isSecret = next && !next->m_IsChallenge && next->IsSecretWorldLevel();
    return isSecret && !IsSecretWorldUnlocked() ? nullptr : next;
}

CampaignLevel* CampaignWorlds::GetPrevLevel(const CampaignLevel* level) {
    return FindLevelAtOffset(level, -1);
}

int CampaignWorlds::GetNumLevelsInWorld(const std::string& worldId) {
    const auto found = m_LevelCountDictionary.find(worldId);
    return found == m_LevelCountDictionary.end() ? 0 : found->second;
}

void CampaignWorlds::ClearUnlimitedBudgetAndMaterialFlags() {
    for (CampaignWorld& world : Instance().m_Worlds)
        for (auto* levels : {&world.m_Levels, &world.m_ChallengeLevels})
            for (CampaignLevel& level : *levels) level.m_UnlimitedBudget = level.m_UnlimitedMaterial = false;
}

// The last world is left out by its position, not by its id, so the secret world has to stay last
// in the catalogue. The check for an empty list keeps end() - 1 valid.
bool CampaignWorlds::IsSecretWorldUnlocked() {
    const std::vector<CampaignWorld>& worlds = Instance().m_Worlds;
    const auto isMastered = [](const CampaignWorld& world) { return world.IsChallengeModeUnlocked(); };
    return worlds.empty() || std::all_of(worlds.begin(), worlds.end() - 1, isMastered);
}
