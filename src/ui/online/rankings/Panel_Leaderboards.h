/*
 * Declares a window that steps through the campaign levels by button, key or list and keeps the
 * ranks, picture and description on the chosen one.
 */
#pragma once

#include "ui/online/rankings/LeaderboardWindow.h"

namespace engine {
class Image;
class Label;
class Toggle;
}  // namespace engine

// The leaderboards of all campaign levels, one at a time.
class Panel_Leaderboards : public LeaderboardWindow {
    FIELDS(Panel_Leaderboards)
    engine::Ref<engine::Button> m_NextButton, m_PrevButton;
    engine::Ref<engine::Toggle> m_ChallengesToggle;
    engine::Ref<engine::Image> m_Thumbnail;
    engine::Ref<engine::Label> m_LevelDescription;

    void Open(const std::string& levelId);
    void Close();  // returns to the campaign menu

    void Created() override;
    void Update() override;

  private:
    void OnNext() { StepLevel(1); }
    void OnPrev() { StepLevel(-1); }
    void StepLevel(int step);
    void OnChallengesToggleChanged();
    void PopulateLevelDropdown();
    void ProcessInput();
    void ShowChosenLevel();

    // The id given to Open, unchanged while the player steps through other levels; Close hands it
    // to the campaign menu.
    std::string m_LevelIdToSelectOnClose;
    // The level whose picture and description are shown. Clearing it makes ShowChosenLevel load
    // both again.
    std::string m_ShownLevelId;
};
