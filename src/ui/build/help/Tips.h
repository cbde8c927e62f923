#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/text/TextKey.h"

namespace engine {
struct Picture;
}
struct CampaignLevel;

struct Tip {
    FIELDS(Tip)
    engine::TextKey m_DisplayNameLocID;  // levels and the profile know a tip by this
    engine::TextKey m_DescriptionLocID;
    engine::TextKey m_NudgeLocID;  // of a level: all that is said until the player asks for the rest
    std::shared_ptr<const engine::Picture> m_Sprite;
};

struct TipList {
    FIELDS(TipList)
    std::vector<Tip> m_Tips;  // in paging order, which the links in their texts count on
};

// Advice for builders: which tip to show. Pointers to tips last as long as the game.
class Tips : public engine::Component {
    FIELDS(Tips)
    static inline engine::Ref<Tips> m_Instance;
    static inline std::map<const Tip*, bool> m_MandatoryStatus;

    std::shared_ptr<const TipList> m_TipList;
    std::shared_ptr<const TipList> m_LevelTips;  // each for the level of its name, where it is the last page

    static void OpenManually(const CampaignLevel* level);   // none outside the campaign
    static void OpenAutomatically(const CampaignLevel*) {}  // no tip comes unasked: descriptions teach

    // Each gives none when there is no such tip.
    static const Tip* GetBestTipWhenOpenedManually(const CampaignLevel& level);
    static const Tip* GetRandomTip();  // never one that a level is meant to introduce
    static const Tip* GetNextTip(const Tip* currentTip);
    static const Tip* GetPrevTip(const Tip* currentTip);
    static const Tip* GetTipAt(int index);

    static bool IsMandatoryTip(const Tip& tip);
    static void MarkTipAsViewed(const Tip& tip);

    // A line above the level, the first time that this player meets what the text explains.
    static void SayOnce(const char* key);
    static void Say(const char* key);       // again, where it matters most
    static void TakeBack(const char* key);  // what it was about is no more
    // What was said and can't have been read yet, or nothing. The pen's own words hide the line for a while.
    static std::string WordsToRead();
    static void ShowWordsToRead();

    void Created() override { m_Instance = this; }

  private:
    static bool ComputeIfMandatory(const Tip& tip);
};
