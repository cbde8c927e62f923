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

// Ends a run in which everyone got across: the marks it earned, and the way on. It only shows the result;
// the run has recorded it before.
class Panel_LevelComplete : public Panel_LevelEnd {
    FIELDS(Panel_LevelComplete)
    engine::Ref<engine::SceneObject> m_Root;
    engine::Ref<Panel_WorkshopCampaignComplete> m_WorkshopCampaignComplete;
    engine::Ref<Panel_LevelCompleteGallery> m_GalleryPanel;
    engine::Ref<Panel_LevelCompleteLeaderboard> m_LeaderboardPanel;
    engine::Ref<engine::Element> m_LevelCompleteRectTransform;
    engine::Ref<engine::Label> m_MaxStress, m_EndorsementsText;
    engine::Ref<engine::Image> m_EndorseIcon;
    engine::Ref<engine::SceneObject> m_PassIcon, m_UnderBudgetIcon, m_UnderBudgetUnbreakingIcon, m_Foreman;
    engine::Ref<engine::Button> m_AltCancelButton, m_NextLevelButton, m_EndorseButton;

    engine::Ref<const ZedAxisVehicle> m_Latecomer;  // the last run's, noted when that was passed

    void Created() override;
    void Update() override;

    void Open();
    void Close();
    void CloseWithMode() override { Close(); }
    void RefreshTexts() override;
    void OnCancel();
    void OnRetry();
    void OnExit() override;
    void OnNextLevel();
    void OnEndorse();

  private:
    void CelebrateEnd();
    void SetProgressIcons(CampaignLevelStatus grade);
    void ShowWinMessageOnce();
    void ShowEndorsements();
    void UpdateEndorsements(int numEndorsements, bool hasPlayerEndorsed);
    void MoveToNextLevel();
    void MoveToNextLevelCampaign();
    void ProcessInput();

    float m_SecondsUntilNews = 0.0f;
    // As they were when the dialog opened: the run goes on behind it.
    CampaignLevelStatus m_Grade{};
    float m_MostStress = 0.0f;
    int m_Breaks = 0;
    int m_Overspent = 0;  // dollars
    bool m_Counts = true;
    bool m_EndsCampaign = false;
    float m_SecondsUntilConfetti = 0.0f;    // then
    engine::Ref<const Vehicle> m_Reveller;  // lost after the flag
};
