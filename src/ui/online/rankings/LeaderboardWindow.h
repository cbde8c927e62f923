#pragma once

#include <map>
#include <string>
#include <vector>

#include "ui/menus/MenuWindow.h"

namespace engine {
class DropDown;
}
class Panel_LeaderboardExtended;

// Base class of the windows around a Panel_LeaderboardExtended. The caption of the drop-down list names the
// level.
class LeaderboardWindow : public MenuWindow {
    FIELDS(LeaderboardWindow)
    engine::Ref<Panel_LeaderboardExtended> m_LeaderboardExtended;
    engine::Ref<engine::DropDown> m_LevelDropdown;
    engine::Ref<engine::Button> m_CancelButton;
    engine::Ref<engine::SceneObject> m_WaterMark;

    void OnRefresh();
    void SelectLevelWithId(const std::string& levelId);
    void SetLevelFilterByIndex(int index);

    void Closed() override;

  protected:
    struct Option {
        std::string text, levelId;
    };

    void SetOptions(const std::vector<Option>& options);
    void SelectLevelNamed(const std::string& text);
    std::string ChosenLevelId() const;  // empty if the caption names no level
    void MaybeRefreshLeaderboard();     // in every frame; loads the ranks if another level was chosen

  private:
    int FindLevelNameInDropdownThatContains(const std::string& text) const;

    std::map<std::string, std::string> m_LevelNameIdMap;
};
