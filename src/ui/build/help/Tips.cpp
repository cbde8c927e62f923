/*
 * Finds the tip to open for a level, and the pages before and after a tip. The level's own keys
 * come first, with a random tip from the shared list as the fallback; paging runs through the
 * shared list and then the current campaign level's tips. Results are pointers into the two lists,
 * and null stands for no tip.
 */
#include "ui/build/help/Tips.h"

#include <algorithm>
#include <iterator>

#include "engine/content/FieldValues.h"
#include "engine/ui/Picture.h"
#include "foundation/GameManager.h"
#include "foundation/utils/UtilsNumbers.h"
#include "progress/Campaign.h"
#include "progress/CampaignWorlds.h"
#include "progress/Profile.h"
#include "ui/GameUI.h"
#include "ui/build/help/Panel_Tip.h"

FIELDS_OF(Tip, m_DisplayNameLocID, m_DescriptionLocID, m_NudgeLocID, m_Sprite, m_Pointer)
FIELDS_OF(TipList, m_Tips)
FIELDS_OF(Tips, m_TipList, m_LevelTips)

namespace {

const std::vector<Tip>& AllTips() {
    // Gives callers an empty list to refer to while there are no tips. The function returns a
    // reference because callers keep the addresses of the elements.
    static const std::vector<Tip> none;
    return Tips::m_Instance && Tips::m_Instance->m_TipList ? Tips::m_Instance->m_TipList->m_Tips : none;
}

int CountTips() {
    return static_cast<int>(AllTips().size());
}

const Tip* FindTip(const std::string& key) {
    // A level's tip wins over a shared one with the same id. Unlike AllTips, this needs m_Instance
    // and both lists to be present.
    for (const auto& list : {Tips::m_Instance->m_LevelTips, Tips::m_Instance->m_TipList})
        for (const Tip& tip : list->m_Tips)
            if (tip.m_DisplayNameLocID == key) return &tip;
    return nullptr;
}

// All tips that the player can page through now. In a campaign level that has its own tips, those come last.
std::vector<const Tip*> GetPages() {
    std::vector<const Tip*> pages;
    for (const Tip& tip : AllTips()) pages.push_back(&tip);
    if (GameManager::GetGameMode() != GameMode::CAMPAIGN || !Campaign::m_CurrentLevel) return pages;
    // The count leaves out a tip that is already a page, be it a shared one or one that the level
    // names twice.
    for (const std::string& key :
         {Campaign::m_CurrentLevel->m_MandatoryTip, Campaign::m_CurrentLevel->m_PreferredTip})
        if (const Tip* tip = FindTip(key); tip && std::ranges::count(pages, tip) == 0) pages.push_back(tip);
    return pages;
}

// The tip before or after this one. After the last comes the first. For a tip that isn't among the pages, the
// next one is the first.
const Tip* FindAdjacentPage(const Tip* tip, int step) {
    const std::vector<const Tip*> pages = GetPages();
    const auto count = std::ssize(pages);
    const auto found = std::ranges::find(pages, tip);
    const auto index = found == pages.end() ? -1 : found - pages.begin();
    if (count == 0) return nullptr;
    // With 5 pages, 4 + 1 wraps to 0, and 0 - 1 leads to 4. A tip that isn't a page has index -1,
    // so a step back gives -2 and also leads to the last page.
    const auto next = index + step;
    return pages[static_cast<size_t>(next < 0 ? count - 1 : next % count)];
}

}  // namespace

void Tips::OpenManually(const CampaignLevel* level) {
    if (const Tip* tip = level ? GetBestTipWhenOpenedManually(*level) : GetRandomTip())
        GameUI::m_Instance->m_Tip->Open(*tip);
}

const Tip* Tips::GetBestTipWhenOpenedManually(const CampaignLevel& level) {
    if (const Tip* mandatory = FindTip(level.m_MandatoryTip)) return mandatory;
    if (const Tip* preferred = FindTip(level.m_PreferredTip)) return preferred;
    return GetRandomTip();
}

const Tip* Tips::GetRandomTip() {
    std::vector<const Tip*> choices;
    for (const Tip& tip : AllTips())
        if (!IsMandatoryTip(tip)) choices.push_back(&tip);
    return choices.empty() ? nullptr : choices[Utils::RandomIndex(choices.size())];
}

const Tip* Tips::GetNextTip(const Tip* currentTip) {
    return FindAdjacentPage(currentTip, 1);
}

const Tip* Tips::GetPrevTip(const Tip* currentTip) {
    return FindAdjacentPage(currentTip, -1);
}

const Tip* Tips::GetTipAt(int index) {
    return index >= 0 && index < CountTips() ? &AllTips()[static_cast<size_t>(index)] : nullptr;
}

bool Tips::IsMandatoryTip(const Tip& tip) {
    // An entry is added only for a tip not asked about before, so the search through all levels
    // runs once per tip.
    const auto [status, isNew] = m_MandatoryStatus.try_emplace(&tip);
    if (isNew) status->second = ComputeIfMandatory(tip);
    return status->second;
}

bool Tips::ComputeIfMandatory(const Tip& tip) {
    for (const CampaignWorld& world : CampaignWorlds::Instance().m_Worlds)
        for (const auto* levels : {&world.m_Levels, &world.m_ChallengeLevels})
            for (const CampaignLevel& level : *levels)
                if (level.m_MandatoryTip == tip.m_DisplayNameLocID) return true;
    return false;
}

void Tips::MarkTipAsViewed(const Tip& tip) {
    // insert reports whether the id was new, so the profile is saved only at the first view.
    if (Profile::m_ViewedTipLocIds.insert(tip.m_DisplayNameLocID).second) Profile::Save();
}
