// The gallery's drop-down lists of worlds, levels, players and sort orders, and the filter that they result
// in.

#include <algorithm>

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/ui/controls/DropDown.h"
#include "engine/ui/controls/Toggle.h"
#include "foundation/GameManager.h"
#include "foundation/Localize.h"
#include "progress/Campaign.h"
#include "progress/CampaignWorlds.h"
#include "progress/Profile.h"
#include "ui/online/gallery/Panel_Gallery.h"

namespace {

constexpr int AllOption = 0;
// Index of the additional option that names one player. It equals the number of standard options,
// so a list longer than this has that option.
constexpr auto UserOption = static_cast<size_t>(GalleryCreatedBy::USER);

bool IsListed(const CampaignWorld& world) {
    return !world.IsSecretWorld() || GameManager::IsSecretWorldUnlocked();
}

// Searches from the end, because a player may have named a level "All".
void SelectOption(engine::DropDown& list, const std::string& text) {
    // A text that isn't listed leaves the choice as it was. In {"All", "A", "B", "A"}, searching
    // for "A" stops at the last option: `rend() - found` is 4, and 4 - 1 gives index 3.
    const std::vector<std::string>& options = list.Options();
    const auto found = std::find(options.rbegin(), options.rend(), text);
    if (found != options.rend()) list.SetValue(static_cast<int>(options.rend() - found) - 1);
}

// What the chosen option stands for. Null for the first option, which means "all".
template <class Map>
const typename Map::mapped_type* FindChosen(const engine::DropDown& list, const Map& valuesByName) {
    // The result points into the map, so it must not be kept after the map was cleared. Null also
    // results if the chosen text isn't in this map, which is how a workshop level is told from a
    // campaign level.
    if (list.Value() <= AllOption) return nullptr;
    const auto found = valuesByName.find(list.Options()[static_cast<size_t>(list.Value())]);
    return found == valuesByName.end() ? nullptr : &found->second;
}

// The order must match GalleryCreatedBy, because the index of the chosen option is converted
// straight into that enum.
std::vector<std::string> StandardCreatedByOptions() {
    return {Localize::Get("UI_COMMUNITY"), Localize::Get("UI_FRIENDS"), Localize::Get("UI_SELF")};
}

}  // namespace

void Panel_Gallery::InitFilters() {
    // Lists that were filled earlier are kept, together with what was chosen in them.
    if (m_WorldNameDropdown->Options().empty()) PopulateLists(nullptr);
    UpdateDropdownItemLoc();
    m_IncludeFails = Profile::m_GalleryIncludeFails;
    // Set before the listener is added below, so that showing the stored value doesn't save the
    // profile again.
    m_IncludeFailsToggle->SetOn(m_IncludeFails);

    m_IncludeFailsToggle->m_OnChange.Add(this, [this](bool isOn) { OnIncludeFailsChanged(isOn); });
    // Passing null drops a workshop level from the list as soon as another world is chosen.
    m_WorldNameDropdown->m_OnChange.Add(this, [this](int) { PopulateLevelNameDropdown(nullptr); });
    m_SortByDropdown->m_OnChange.Add(this, [this](int option) { m_SortByFilter = GallerySortBy{option}; });
    m_CreatedByDropdown->m_OnChange.Add(this,
                                        [this](int option) { m_CreatedByFilter = GalleryCreatedBy{option}; });
}

// The worlds come first: that resets the chosen world, which would otherwise leave out the levels of others.
void Panel_Gallery::PopulateLists(const Item& item) {
    PopulateWorldNameDropdown();
    PopulateLevelNameDropdown(item);
}

void Panel_Gallery::PopulateWorldNameDropdown() {
    std::vector<std::string> options{Localize::Get("UI_ALL")};
    m_WorldNameWorldMap.clear();
    for (const CampaignWorld& world : CampaignWorlds::Instance().m_Worlds) {
        if (!IsListed(world)) continue;
        // The number is the size of the list so far. With only "All" in it, the first world gets
        // "1 - ", and a world that isn't listed leaves no gap.
        options.push_back(std::to_string(options.size()) + " - " + Localize::Get(world.m_DisplayNameLocID));
        // The map holds pointers into the list of worlds, and the complete option text is the key
        // by which FindChosen finds them again.
        m_WorldNameWorldMap[options.back()] = &world;
    }
    m_WorldNameDropdown->SetOptions(options);
}

// Lists "All", then the levels, then the challenge levels and last the workshop item, if there is
// one. The two maps are rebuilt along with the options, so that they don't hold texts of the
// previous list. If two levels have the same text, the later one replaces the earlier one in the
// map.
void Panel_Gallery::PopulateLevelNameDropdown(const Item& item) {
    std::vector<std::string> options{Localize::Get("UI_ALL")};
    m_LevelNameLevelMap.clear();
    m_LevelNameItemMap.clear();
    const auto add = [&](const CampaignLevel& level) {
        options.push_back(level.GetLocalizedDisplayNameWithPrefix());
        m_LevelNameLevelMap[options.back()] = &level;
    };

    std::vector<const CampaignWorld*> worlds;
    // Null if "All" is chosen, and then the levels of every listed world are added.
    const CampaignWorld* const* chosenWorld = FindChosen(*m_WorldNameDropdown, m_WorldNameWorldMap);
    for (const CampaignWorld& world : CampaignWorlds::Instance().m_Worlds)
        if (!chosenWorld || *chosenWorld == &world) worlds.push_back(&world);
    for (const CampaignWorld* world : worlds) {
        if (!IsListed(*world)) continue;
        for (const CampaignLevel& level : world->m_Levels) add(level);
    }
    if (Campaign::IsChallengeModeUnlocked())
        for (const CampaignWorld* world : worlds)
            for (const CampaignLevel& level : world->m_ChallengeLevels) add(level);

    // The item comes last because SelectOption searches from the end: its title is found even if a
    // campaign level has the same one.
    if (item) {
        options.push_back(item->GetTitle());
        m_LevelNameItemMap[item->GetTitle()] = item;
    }
    m_LevelNameDropdown->SetOptions(options);
}

// Finds only levels that are in the level list at this moment. Without a match the name is empty,
// and Open then leaves the level filter unchanged.
std::string Panel_Gallery::GetLevelNameFromId(const std::string& id) const {
    for (const auto& [name, level] : m_LevelNameLevelMap)
        if (level->m_Id == id) return name;
    return {};
}

void Panel_Gallery::SetWorkshopItem(const Item& item) {
    // The title must be an option before it can be chosen.
    PopulateLists(item);
    SetLevelFilterByName(item->GetTitle());
}

void Panel_Gallery::SetLevelFilterByName(const std::string& name) {
    SelectOption(*m_LevelNameDropdown, name);
}

void Panel_Gallery::SetWorldFilterByName(const std::string& name) {
    SelectOption(*m_WorldNameDropdown, name);
}

void Panel_Gallery::DownloadAllItemsByOwnerIdAsync(const std::string& ownerId,
                                                   const std::string& createdByName) {
    m_LevelNameDropdown->SetValue(AllOption);
    m_WorldNameDropdown->SetValue(AllOption);
    AddNameToCreatedByDropdown(createdByName);
    // The id is looked up by the option's text when the filter is next computed, so it is enough
    // to store it after the option was added. A second player with the same name replaces the id
    // of the first.
    m_NameOwnerIdMap[createdByName] = ownerId;
    // Back to the first page, even if this player's replays were already listed.
    m_LastGalleryFilterParameters.Clear();
}

// The list is built anew, so it offers one named player at a time: the new name takes the place of
// an earlier one.
void Panel_Gallery::AddNameToCreatedByDropdown(const std::string& name) {
    std::vector<std::string> options = StandardCreatedByOptions();
    options.push_back(name);
    m_CreatedByDropdown->SetOptions(options, static_cast<int>(UserOption));
}

void Panel_Gallery::UpdateDropdownItemLoc() {
    UpdateCreatedByLoc();
    UpdateSortByLoc();
}

// Builds the texts again in the current language. A player's name isn't translated, so it is
// carried over from the old list, and as the order stays the same, the old index still means the
// same choice.
void Panel_Gallery::UpdateCreatedByLoc() {
    std::vector<std::string> options = StandardCreatedByOptions();
    if (m_CreatedByDropdown->Options().size() > UserOption)
        options.push_back(m_CreatedByDropdown->Options()[UserOption]);
    m_CreatedByDropdown->SetOptions(options, m_CreatedByDropdown->Value());
}

void Panel_Gallery::UpdateSortByLoc() {
    m_SortByDropdown->SetOptions({Localize::Get("UI_MOST_RECENT"), Localize::Get("UI_BUDGET")},
                                 m_SortByDropdown->Value());
}

void Panel_Gallery::SetCreatedByFilterToCommunity() {
    m_CreatedByDropdown->SetValue(static_cast<int>(GalleryCreatedBy::COMMUNITY));
}

void Panel_Gallery::SetSortByFilterToMostRecent() {
    m_SortByDropdown->SetValue(static_cast<int>(GallerySortBy::MOST_RECENT));
}

void Panel_Gallery::OnIncludeFailsChanged(bool isOn) {
    // The member feeds the filter, which Update compares in the next frame. The profile keeps the
    // choice for the next start.
    Profile::m_GalleryIncludeFails = m_IncludeFails = isOn;
    Profile::Save();
}

std::string_view Panel_Gallery::ResolveCreatedBy(GalleryCreatedBy createdBy) const {
    switch (createdBy) {
        case GalleryCreatedBy::COMMUNITY:
            return {};
        case GalleryCreatedBy::FRIENDS:
            return GalleryFilterParameters::OWNERSHIP_FRIENDS_TAG;
        case GalleryCreatedBy::SOLO:
            return GalleryFilterParameters::OWNERSHIP_MINE_TAG;
        case GalleryCreatedBy::USER: {
            // If no id is known for the chosen name, the result is empty, as for the community.
            // Otherwise it is a view into `m_NameOwnerIdMap`, valid only while that entry stays
            // unchanged.
            const std::string* ownerId = FindChosen(*m_CreatedByDropdown, m_NameOwnerIdMap);
            return ownerId ? std::string_view(*ownerId) : std::string_view();
        }
    }
    // Reached by a number outside the enum, which is possible because the option's index is
    // converted without a check.
    engine::LogWarning("Unexpected GalleryCreatedBy value: " + engine::NameOf(createdBy));
    return {};
}

void Panel_Gallery::GalleryItemsFilterUpdate() {
    using Id = std::string_view;
    const auto* world = FindChosen(*m_WorldNameDropdown, m_WorldNameWorldMap);
    const auto* item = FindChosen(*m_LevelNameDropdown, m_LevelNameItemMap);
    // A workshop item hides a campaign level with the same text, so at most one of the two ids is
    // set.
    const auto* level = item ? nullptr : FindChosen(*m_LevelNameDropdown, m_LevelNameLevelMap);
    // Pages are counted from 1 in the request, but from 0 in this class.
    m_GalleryFilterParameters->Set(m_CurrentPageNum + 1, world ? Id((*world)->m_Id) : Id(),
                                   level ? Id((*level)->m_Id) : Id(), item ? Id((*item)->id) : Id(),
                                   ResolveCreatedBy(m_CreatedByFilter), m_SortByFilter, m_IncludeFails);
}
