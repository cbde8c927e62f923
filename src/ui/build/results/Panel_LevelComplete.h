#pragma once

#include "ui/build/results/Panel_LevelEnd.h"

namespace engine {
class Element;
class Image;
}  // namespace engine
class Panel_LevelCompleteGallery;
class Panel_LevelCompleteLeaderboard;
class Panel_WorkshopCampaignComplete;
class Vehicle;
class ZedAxisVehicle;
enum class CampaignLevelStatus : int;

// The dialog after a run in which every vehicle got across: shows the marks, and leads to the next level. The
// run has already recorded its result when the dialog opens.
class Panel_LevelComplete : public Panel_LevelEnd {
    FIELDS(Panel_LevelComplete)
    engine::Ref<engine::SceneObject> m_Root;
    engine::Ref<Panel_WorkshopCampaignComplete> m_WorkshopCampaignComplete;
    engine::Ref<Panel_LevelCompleteGallery> m_GalleryPanel;
    engine::Ref<Panel_LevelCompleteLeaderboard> m_LeaderboardPanel;
    engine::Ref<engine::Element> m_LevelCompleteRectTransform;
    engine::Ref<engine::Label> m_MaxStress, m_EndorsementsText;
    engine::Ref<engine::Image> m_EndorseIcon;
    engine::Ref<engine::SceneObject> m_PassIcon, m_UnderBudgetIcon, m_UnderBudgetUnbreakingIcon;
    engine::Ref<engine::Button> m_AltCancelButton, m_NextLevelButton, m_EndorseButton;
    // A boat or plane that hadn't set off yet when the level was passed. Set by the run.
    engine::Ref<const ZedAxisVehicle> m_UnstartedVehicle;

    void Created() override;
    void Update() override;

    void Open();
    void Close();
    void CloseOnStateChange() override { Close(); }
    void RefreshTexts() override;
    void OnCancel();
    void OnRetry();
    void OnExit() override;
    void OnNextLevel();
    void OnEndorse();

  private:
    void SetProgressIcons(CampaignLevelStatus status);
    void ShowWinMessageOnce();
    void ShowEndorsements();
    void UpdateEndorsements(int numEndorsements, bool hasPlayerEndorsed);
    void MoveToNextLevel();
    void MoveToNextLevelCampaign();
    void ProcessInput();

    // Values from when the dialog opened. The run continues behind the dialog and changes them.
    CampaignLevelStatus m_Status{};
    float m_PeakStress = 0.0f;  // 1 means that a piece reached its strength
    int m_NumBreaks = 0;
    int m_Overspent = 0;                       // dollars
    bool m_EarnsMarks = true;                  // false if the bridge broke a rule of building
    engine::Ref<const Vehicle> m_LostVehicle;  // lost after it had reached its flag
};
