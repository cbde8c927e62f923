#pragma once

#include <map>
#include <string>
#include <vector>

#include "ui/menus/MenuWindow.h"

namespace engine {
class Toggle;
}
class Panel_MyRankingsRow;
class RankSlot;
class EmptyListMessage;
struct CampaignLevel;

// The player's rank and percentile in every campaign level. Both are first estimated from LeaderboardBuckets,
// and become exact when the level's top list has arrived.
class Panel_MyRankings : public MenuWindow {
    FIELDS(Panel_MyRankings)
    std::vector<engine::Ref<Panel_MyRankingsRow>> m_Rows;  // one for each world, the secret world last
    engine::Ref<engine::SceneObject> m_LoadingOverlay, m_HideDuringLoad;
    engine::Ref<EmptyListMessage> m_FailedToLoadOverlay;
    engine::Ref<engine::Button> m_CancelButton;
    engine::Ref<engine::Toggle> m_ChallengesToggle, m_UnbreakingToggle;

    void Open(const std::string& levelId);
    void Close();  // returns to the campaign menu

    void Created() override;
    void Update() override;

  private:
    static constexpr int NoScore = -1;

    void OnRefreshSlots();
    void ShowRanks();
    void InitHeaders();
    void InitSlots();
    void InitSlot(RankSlot& slot, const CampaignLevel& level);
    void UpdateSlots(bool unbreaking);
    void UpdateSlot(RankSlot& slot, bool unbreaking);
    void RefineSlots(bool unbreaking);
    void RefineSlot(RankSlot& slot, bool unbreaking);
    int GetPersonalBest(const std::string& levelId, bool unbreaking);
    int GetSavedBest(const std::string& levelId, bool unbreaking);

    std::map<std::string, engine::Ref<RankSlot>> m_SlotDict;  // the visible slots, by level id
    // Cached, so that the save files aren't read in every frame.
    std::map<std::pair<std::string, bool>, int> m_SavedBests;
    bool m_SlotsDirty = false;
    std::string m_LevelIdToSelectOnClose;
};
