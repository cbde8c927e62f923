#pragma once

#include <optional>

#include "progress/BindingProxy.h"
#include "progress/Profile.h"

// The content of the profile's settings file, with the default of each value. The members' names are the keys
// in the file: don't rename them.
struct ProfileProxy {
    using Ids = Profile::Ids;

    // The settings of a new player. The constructor sets those that depend on the device or on another part
    // of the game.
    ProfileProxy();
    static ProfileProxy FromProfile();
    // Copies the settings to Profile. `version` is that of the file; values that this version didn't have yet
    // are treated as their IfOlder says (ProfileProxy.cpp). The bindings and the player's progress aren't
    // settings: Profile::DeserializeProxy takes them over.
    void ApplySettings(int version) const;
    void StoreBindings();

    int m_Version = Profile::CURRENT_VERSION;
    bool m_GridEnabled = true;
    bool m_StressViewEnabled = true;
    bool m_AutoTriangulateEnabled = true;
    bool m_AutoDrawEnabled = false;
    bool m_EdgeBisectEnabled = true;
    bool m_SortSandboxLayoutByDate = false;
    bool m_SortBridgeSavesByDate = false;
    bool m_AutomatiallyLoadAutoSave = true;
    bool m_Replays;
    PointOfViewType m_PointOfViewType = PointOfViewType::SIM_LEFT;
    float m_EventEditorScreenHeightNormalized;
    CampaignLevelStates m_CampaignLevels;
    std::map<std::string, CampaignLevelStatus> m_SolvedWorkshopIds;
    std::optional<std::vector<float>> m_CampaignLevelsDurationSeconds;  // no longer used
    std::set<PopUpWarningCategory> m_NeverShowAgain;
    Ids m_ViewedTipLocIds;
    ArcShape m_ArcShape = ArcShape::CURVED;
    bool m_GalleryIncludeFails = true;
    bool m_PlayedTutorial = false;
    bool m_SeenHydraulicsTutorial = false;
    std::string m_LastSolvedCampaignLevelId;
    std::string m_LastLoadedCampaignLevelId;
    std::string m_LastLoadedCampaignChallengeLevelId;
    std::string m_LastMainMenuLayout;
    bool m_SeenMainMenu = false;
    WorkshopSortBy m_WorkshopItemsSortBy = WorkshopSortBy::MOST_RECENT;
    WorkshopSortBy m_WorkshopCampaignsSortBy = WorkshopSortBy::MOST_RECENT;
    bool m_HasClickedChallenges = false;
    std::map<int, int64_t> m_LocalAchievementIDsUnlockedList;
    std::map<std::string, int> m_LocalAchievementStats;
    bool m_LeaderboardPanelUnbreaking = false;
    bool m_LeaderboardPanelFriends = false;
    bool m_LeaderboardLevelCompleteUnbreaking = false;
    bool m_LeaderboardLevelCompleteFriends = false;
    bool m_WeeklyChallengesUnbreaking = false;
    bool m_WeeklyChallengesFriends = false;
    bool m_HideOtherPlayerSolutions = false;
    bool m_AutoPlayOnly = false;
    bool m_ExcludeAutoPlay = false;
    std::map<std::string, int> m_CachedScoresDidBreak;  // no longer used
    std::map<std::string, int> m_CachedScoresNoBreak;   // no longer used
    Ids m_FollowingUserIds;
    Ids m_FollowingUserIdsBackEnd;
    Ids m_EndorsedItemIds;
    Ids m_EndorsedItemIdsBackEnd;
    Ids m_EndorsedCampaignIds;
    Ids m_EndorsedCampaignIdsBackEnd;
    Ids m_OpenedWeeklyChallengeItemIds;
    std::string m_TwitchUsername;
    bool m_TwitchSuscribersOnly = false;
    bool m_TwitchModerated = false;
    bool m_TwitchAutoPlay = false;
    bool m_TwitchAutoAdvance = true;
    bool m_TwitchAllowSuggestions = true;
    bool m_TwitchBitsEnabled = false;
    bool m_TwitchBitsMandatory = false;
    int m_TwitchViewerCooldownSeconds = 5;
    engine::Vector2 m_TwitchStreamerWindowPos;
    bool m_TwitchStreamerWindowCollapsed = false;
    float m_TwitchStreamerWindowHeight;
    engine::Vector2 m_TwitchAuthorPanelPos;
    std::string m_TwitterToken;
    std::string m_TwitterUsername;
    std::string m_RedditRefreshToken;
    std::string m_RedditUsername;
    Language m_Language;
    PipOption m_PipOption = PipOption::Normal;
    PipOption m_PipOptionWithMouse = PipOption::Off;
    PipLocation m_PipLocation = PipLocation::TopLeft;
    bool m_ColorBlindModeOn = false;
    float m_MouseWheelSpeedNormalized;
    float m_CameraRotateSpeedNormalized;
    float m_CameraPanSpeedNormalized;
    int m_MasterVolume;
    int m_SFXVolume;
    int m_MusicVolume;
    int m_UIVolume;
    bool m_SirenAudioEnabled = true;
    bool m_FullScreen;
    bool m_Bloom = true;
    bool m_ColorGrading = true;
    bool m_VehicleLights;
    bool m_Vsync = true;
    int m_VsyncCount;
    ShadowResolution m_ShadowResolution = ShadowResolution::OFF;
    AntiAliasingQuality m_AntiAliasingQuality = AntiAliasingQuality::PERFORMANCE;
    int m_ScreenWidth;
    int m_ScreenHeight;
    std::vector<BindingProxy> m_Bindings;
    FIELDS(ProfileProxy)
};
