#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "ui/menus/MenuWindow.h"
#include "ui/widgets/ClickOutside.h"
#include "ui/widgets/DoubleClickDetector.h"

namespace engine {
class Image;
class Label;
class RawImage;
class Toggle;
}  // namespace engine
class FileSlot;
class Panel_CampaignTabButton;
class Panel_FileLoader;
struct BudgetProxy;
struct CampaignLevel;

// The menu in which the player chooses a campaign level: worlds are tabs, their levels are rows, and the
// selected level is shown with its picture.
class Panel_Campaign : public MenuWindow {
    FIELDS(Panel_Campaign)
    engine::Ref<engine::SceneObject> m_LoadingParent, m_RootParent;
    engine::Ref<engine::Toggle> m_ChallengesToggle;
    engine::Ref<engine::Label> m_WorldName;
    engine::Ref<Panel_FileLoader> m_FileLoader;
    engine::Ref<engine::SceneObject> m_ChallengeModeWaterMark, m_LockedWorldsNote, m_LockedChallengesNote,
        m_Legend, m_FooterAndroid, m_FooterIOS;
    engine::Color m_TabSelectedColor, m_TabUnSelectedColor;
    std::vector<engine::Ref<Panel_CampaignTabButton>> m_TabButtons;  // the secret world is the last one

    // The selected level.
    engine::Ref<engine::Image> m_PreloadedImage;
    engine::Ref<engine::RawImage> m_RawImage;  // shows the picture of a saved bridge
    engine::Ref<engine::Label> m_LevelName, m_LevelDescription, m_LevelBudget;
    engine::Ref<engine::SceneObject> m_RoadIcon, m_WoodIcon, m_SteelIcon, m_HydraulicIcon, m_RopeIcon,
        m_CableIcon, m_SpringIcon;
    engine::Ref<engine::Toggle> m_UnlimitedBudgetToggle, m_UnlimitedMaterialToggle;

    engine::Ref<engine::Button> m_CancelButton, m_ThumbnailButton, m_PlayButton, m_AchievementsButton,
        m_LeaderboardsButton, m_LeaderboardsUnbreakingButton, m_MyRankingsButton, m_ReplayTutorialButton;
    engine::Ref<engine::Label> m_LeaderboardsUnbreakingText;

    // Selects this level; for an unknown id, the world that was shown last.
    void Open(const std::string& levelID);
    void Close() { FadeOut(); }

    void OnTabButtonClicked(Panel_CampaignTabButton& tabButton);
    void SelectTab(Panel_CampaignTabButton& tabButton);
    void SelectLevel(const std::string& levelId);  // only levels of the current world
    CampaignLevel* GetLevelForSlot(const FileSlot* slot) const;
    CampaignLevel* GetSelectedLevel() const;
    bool IsLastTabButtonIndex(int index) const { return index == NumTabs() - 1; }
    static bool IgnoreKeyboardInput();

    void UpdateLevelThumbnail(const CampaignLevel& level);
    void ShowAutoSavePreview(const CampaignLevel& level);

    // Does nothing: this edition has no leaderboards for the campaign.
    void LaunchLeaderboard(bool /*unbreaking*/) {}
    void OnLeaderboards() { LaunchLeaderboard(false); }
    void OnLeaderboardsUnbreaking() { LaunchLeaderboard(true); }

    void Created() override;
    void Started() override;
    void Update() override;

  private:
    void MaybeFinishLoading();
    void Init(const std::string& levelID);
    void ProcessInput();
    void ProcessListKeys();
    bool IsDoubleClick();
    void SlotClickedCallback(FileSlot& slot);
    void OnThumbnail();
    void OnPlay();
    void OnCancel();
    void OnAchievements();
    void OnMyRankings();
    void OnReplayTutorial();
    void OnChallengesToggle(bool isOn);
    void ConnectRewardToggle(engine::Toggle& toggle, bool CampaignLevel::*flag);

    // Worlds and rows, in Panel_CampaignList.cpp.
    int NumTabs() const { return static_cast<int>(m_TabButtons.size()); }
    void UpdateTabs();
    void UpdateChallengesToggleRow();
    Panel_CampaignTabButton& CurrentOrFirstOpenTab() const;
    void AcvitateTabUI();
    void PopulateSlots();
    void UpdateHeader();
    void SelectAdjacentTab(int step);
    void SelectSlot(int index);
    void SelectSlotAbove();
    void SelectSlotBelow();

    // The selected level, in Panel_CampaignDetails.cpp.
    void ShowDetails(const CampaignLevel& level);
    void ShowBudget(const BudgetProxy* budget);

    engine::Ref<Panel_CampaignTabButton> m_CurrentTab;
    engine::Ref<FileSlot> m_SelectedSlot;
    int m_SelectedSlotIndex = -1;
    std::map<const FileSlot*, CampaignLevel*> m_SlotLevels;
    DoubleClickDetector m_LastClickTime;
    std::string m_OpenedLevelID;
    ClickOutside m_ClickOutside;
};
