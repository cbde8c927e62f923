/*
 * Ties the level names in a drop-down list to level ids and keeps the ranks panel on the chosen
 * level. SetOptions fills the list and m_LevelNameIdMap together, ChosenLevelId translates the
 * caption back through that map, and MaybeRefreshLeaderboard hands a changed id to the panel.
 * SetOptions has to run before a level can be selected.
 */
#include "ui/online/rankings/LeaderboardWindow.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/DropDown.h"
#include "ui/online/rankings/Panel_LeaderboardExtended.h"

FIELDS_OF_DERIVED(LeaderboardWindow, MenuWindow, m_LeaderboardExtended, m_LevelDropdown, m_CancelButton,
                  m_WaterMark)

void LeaderboardWindow::Closed() {
    m_WaterMark->SetActive(false);
}

void LeaderboardWindow::SetOptions(const std::vector<Option>& options) {
    m_LevelNameIdMap.clear();
    std::vector<std::string> texts;
    for (const auto& [text, levelId] : options) {
        texts.push_back(text);
        // If two options share a text, the id of the later one wins, though the list gets both.
        m_LevelNameIdMap[text] = levelId;
    }
    m_LevelDropdown->SetOptions(texts);
}

std::string LeaderboardWindow::ChosenLevelId() const {
    const auto found = m_LevelNameIdMap.find(m_LevelDropdown->Caption()->Text());
    return found == m_LevelNameIdMap.end() ? "" : found->second;
}

void LeaderboardWindow::SelectLevelWithId(const std::string& levelId) {
    // An id that is not in the map leaves the selection as it is.
    for (const auto& [text, id] : m_LevelNameIdMap)
        if (id == levelId) return SelectLevelNamed(text);
}

void LeaderboardWindow::SelectLevelNamed(const std::string& text) {
    if (const int index = FindLevelNameInDropdownThatContains(text); index >= 0) SetLevelFilterByIndex(index);
}

// Looks for an equal text first, because "Week 19" contains "Week 1".
int LeaderboardWindow::FindLevelNameInDropdownThatContains(const std::string& text) const {
    const auto& options = m_LevelDropdown->Options();
    auto found = std::ranges::find(options, text);
    // An empty text that equals no option is contained in each one, so it finds the first.
    if (found == options.end())
        found = std::ranges::find_if(
            options, [&](const std::string& option) { return option.find(text) != std::string::npos; });
    return found == options.end() ? -1 : static_cast<int>(found - options.begin());
}

void LeaderboardWindow::SetLevelFilterByIndex(int index) {
    m_LevelDropdown->SetValue(index);
}

void LeaderboardWindow::MaybeRefreshLeaderboard() {
    // The panel takes over the new id only when its load ends, so without this check the same
    // level would be requested again in each frame.
    if (m_LeaderboardExtended->DownloadInProgress()) return;
    const std::string levelId = ChosenLevelId();
    if (levelId != m_LeaderboardExtended->CurrentLevelId()) m_LeaderboardExtended->OnRefresh(levelId);
}

void LeaderboardWindow::OnRefresh() {
    if (const std::string levelId = ChosenLevelId(); !levelId.empty())
        return m_LeaderboardExtended->OnRefresh(levelId);
    engine::LogWarning("Could not find " + m_LevelDropdown->Caption()->Text() +
                       " in m_LevelNameCampaignLevelMap");
}
