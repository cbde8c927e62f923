#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/math/Vector2.h"
#include "engine/scene/Component.h"
#include "engine/text/TextKey.h"

namespace engine {
struct Picture;
}
struct CampaignLevel;

// One piece of advice on building: its texts and its picture.
struct Tip {
    FIELDS(Tip)
    engine::TextKey m_DisplayNameLocID;  // also the tip's id in levels and profiles
    engine::TextKey m_DescriptionLocID;
    // Only in a level's tip: a hint that is shown until the player asks for more.
    engine::TextKey m_NudgeLocID;
    std::shared_ptr<const engine::Picture> m_Sprite;
    // Where the player's arrow or fingertip is in the picture, in its pixels; (0, 0) if the picture has none.
    engine::Vector2 m_Pointer;
};

// The content of a file with tips.
struct TipList {
    FIELDS(TipList)
    // In paging order. Links in the tips' texts refer to them by number ("tip_3").
    std::vector<Tip> m_Tips;
};

// Chooses the tip (advice on building) that a level shows. Pointers to tips stay valid until the game ends.
class Tips : public engine::Component {
    FIELDS(Tips)
    static inline engine::Ref<Tips> m_Instance;
    static inline std::map<const Tip*, bool> m_MandatoryStatus;

    std::shared_ptr<const TipList> m_TipList;
    std::shared_ptr<const TipList> m_LevelTips;  // tips that belong to one level each; there, they come last

    static void OpenManually(const CampaignLevel* level);  // null outside the campaign
    // This edition opens no tip by itself; the levels' descriptions teach instead.
    static void OpenAutomatically(const CampaignLevel*) {}

    // These return null when there is no such tip.
    static const Tip* GetBestTipWhenOpenedManually(const CampaignLevel& level);
    static const Tip* GetRandomTip();  // never a mandatory one
    static const Tip* GetNextTip(const Tip* currentTip);
    static const Tip* GetPrevTip(const Tip* currentTip);
    static const Tip* GetTipAt(int index);

    // Mandatory tips are introduced by a certain level.
    static bool IsMandatoryTip(const Tip& tip);
    static void MarkTipAsViewed(const Tip& tip);

    void Created() override { m_Instance = this; }

  private:
    static bool ComputeIfMandatory(const Tip& tip);
};
