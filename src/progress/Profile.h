#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "bridge/tools/trace/ArcShape.h"
#include "engine/core/AsyncSave.h"
#include "engine/core/Files.h"
#include "engine/math/Vector2.h"
#include "engine/platform/CloudFile.h"
#include "foundation/Localize.h"
#include "online/workshop/WorkshopSortBy.h"
#include "progress/BindingProxy.h"
#include "progress/CampaignProgress.h"
#include "progress/PopUpWarningCategory.h"
#include "view/GraphicsSettings.h"
#include "view/PointOfViewType.h"

struct ProfileLeaderboardsProxy;
struct ProfileProgressProxy;
struct ProfileProxy;

// The player's settings and progress, as global values. Any code may read and write them; whoever changes a
// value calls Save. The defaults for a new player stand in ProfileProxy.h.
class Profile {
  public:
    using Ids = std::set<std::string>;

    static constexpr const char* SAVE_DIRECTORY = "Profiles";
    static constexpr const char* DEFAULT_PROFILE_NAME = "DefaultProfile";
    static constexpr const char* DEFAULT_PROFILE_CAMPAIGN_PROGRESS_NAME = "DefaultProfileProgress";
    static constexpr const char* DEFAULT_PROFILE_LEADERBOARDS_PROGRESS_NAME = "DefaultLeaderboardsProgress2";
    static constexpr int CURRENT_VERSION = 68;

    static inline int m_Version;

    // Building.
    static inline bool m_GridEnabled, m_StressViewEnabled;
    static inline bool m_AutoTriangulateEnabled, m_AutoDrawEnabled, m_EdgeBisectEnabled;
    static inline ArcShape m_ArcShape;
    static inline PointOfViewType m_PointOfViewType;  // the camera's view of a run
    static inline float m_EventEditorScreenHeightNormalized;

    // Files and lists.
    static inline bool m_SortSandboxLayoutsByDate, m_SortBridgeSavesByDate;
    static inline bool m_AutomatiallyLoadAutoSave;
    static inline bool m_Replays;
    static inline bool m_GalleryIncludeFails, m_HideOtherPlayerSolutions;
    static inline WorkshopSortBy m_WorkshopItemsSortBy, m_WorkshopCampaignsSortBy;
    static inline bool m_AutoPlayOnly, m_ExcludeAutoPlay;  // workshop filters, reset at every start
    static inline bool m_LeaderboardPanelUnbreaking, m_LeaderboardPanelFriends;
    static inline bool m_LeaderboardLevelCompleteUnbreaking, m_LeaderboardLevelCompleteFriends;
    static inline bool m_WeeklyChallengesUnbreaking, m_WeeklyChallengesFriends;

    // What the player has seen and played.
    static inline std::set<PopUpWarningCategory> m_NeverShowAgain;
    static inline Ids m_ViewedTipLocIds, m_OpenedWeeklyChallengeItemIds;
    static inline bool m_HasClickedChallenges, m_SeenMainMenu;
    static inline std::string m_LastMainMenuThemeName;
    static inline bool m_PlayedTutorial, m_SeenHydraulicsTutorial;
    static inline std::string m_LastSolvedCampaignLevelId;
    static inline std::string m_LastLoadedCampaignLevelId, m_LastLoadedCampaignChallengeLevelId;
    // Time of unlocking, in local ticks, by achievement.
    static inline std::map<int, int64_t> m_LocalAchievementIDsUnlockedList;
    static inline std::map<std::string, int> m_LocalAchievementStats;

    // Language, input, sound and picture. Speeds go from 0 to 1, volumes from 0 to 100.
    static inline Language m_Language;
    static inline float m_MouseWheelSpeedNormalized, m_CameraRotateSpeedNormalized,
        m_CameraPanSpeedNormalized;
    static inline int m_MasterVolume, m_SFXVolume, m_MusicVolume, m_UIVolume;
    static inline bool m_SirenAudioEnabled;
    static inline PipOption m_PipOption, m_PipOptionWithMouse;
    static inline PipLocation m_PipLocation;
    static inline bool m_ColorBlindModeOn, m_FullScreen, m_Bloom, m_ColorGrading, m_VehicleLights, m_Vsync;
    static inline int m_ScreenWidth, m_ScreenHeight;
    static inline int m_VsyncCount;  // frames per second = the screen's rate / this; 0 means no limit
    static inline ShadowResolution m_ShadowResolution;
    static inline AntiAliasingQuality m_AntiAliasingQuality;

    // Streaming.
    static inline std::string m_TwitchUsername;
    static inline bool m_TwitchAllowSuggestions, m_TwitchSuscribersOnly, m_TwitchModerated;
    static inline bool m_TwitchAutoPlay, m_TwitchAutoAdvance, m_TwitchBitsEnabled, m_TwitchBitsMandatory;
    static inline int m_TwitchViewerCooldownSeconds;
    static inline engine::Vector2 m_TwitchStreamerWindowPos, m_TwitchAuthorPanelPos;
    static inline bool m_TwitchStreamerWindowCollapsed;
    static inline float m_TwitchStreamerWindowHeight;

    // Online: what the player has chosen on this device, and (BackEnd) what the web service has confirmed of
    // it.
    static inline Ids m_FollowingUserIds, m_FollowingUserIdsBackEnd;
    static inline Ids m_EndorsedItemIds, m_EndorsedItemIdsBackEnd;
    static inline Ids m_EndorsedCampaignIds, m_EndorsedCampaignIdsBackEnd;
    // Stored by older versions and kept in the file, but not used. Sign-in data: never log it.
    static inline std::string m_TwitterToken, m_TwitterUsername, m_RedditRefreshToken, m_RedditUsername;

    static void Init();

    // These functions apply the stored values to the running game.
    static void Apply();
    static void ApplyVolumes();
    static void ApplyResolution();
    static void ApplyGraphicsSettings();
    static void ApplyReplaySetting();
    static void ApplyBindings(const std::vector<BindingProxy>& bindings);
    // Applies the key bindings of the settings file that was read last. The file may be read before Bindings
    // has its list of actions; then this is called again once it has.
    static void ApplyStoredBindings();
    static const std::vector<BindingProxy>& StoredBindings() { return m_StoredBindings; }
    static void ApplyCampaignLevels(const CampaignLevelStates& levels);  // an empty map changes nothing
    static void ApplySolvedWorkshopLevels(const std::map<std::string, CampaignLevelStatus>& levels);
    static int GetVsyncCountClosestTo30FPS();

    // The files of a profile, in ProfileFiles.cpp: settings, campaign progress and best scores. A failed save
    // is logged, returns false, and leaves the old file intact.
    static engine::AsyncSave Save() { return Write(DEFAULT_PROFILE_NAME); }
    static engine::AsyncSave SaveCampaignProgress();  // writes nothing before a first level was opened
    static engine::AsyncSave SaveLeaderboardsProgress();
    static engine::AsyncSave Write(const std::string& filename);
    static engine::AsyncSave WriteCampaignProgress(const std::string& filename);
    // Overwrites the progress, also in the cloud. (SaveCampaignProgress merges the cloud's copy into it
    // first.)
    [[nodiscard]] static engine::AsyncSave ReplaceCampaignProgress();
    static engine::AsyncSave WriteLeaderboardsProgress(const std::string& filename);
    // These return false, and change nothing, when the file is missing or damaged.
    static bool Load();
    static bool LoadCampaignProgress();
    static bool LoadLeaderboardsProgress();
    static void DeserializeProxy(const ProfileProxy& proxy);
    static void DeserializeCampaignProgressProxy(const ProfileProgressProxy& proxy);
    static void DeserializeLeaderboardsProgressProxy(const ProfileLeaderboardsProxy& proxy);
    static int64_t GetLastWriteTime(const std::string& filename);  // in UTC ticks; 0 if there is no such file

    static bool ProfileReadAttempted() { return m_ProfileReadAttempted; }
    static bool ProfileProgressReadAttempted() { return m_ProfileProgressReadAttempted; }
    static void MarkProfileAsReadAttempted() { m_ProfileReadAttempted = true; }
    static void MarkProfileProgressAsReadAttempted() { m_ProfileProgressReadAttempted = true; }

    // The copies in the cloud. OnCloudFilesListed is called when the list of files in the cloud has arrived,
    // or couldn't be fetched.
    static void OnCloudFilesListed(bool succeeded);
    static void LoadFromCloudAsync();
    static void OnProfileReadComplete(engine::CloudStatus status, const engine::Bytes& bytes);
    static void ProfileLoadProcessBytes(const engine::Bytes& bytes);
    static void LoadCampaignProgressFromCloudAsync();
    static void OnCampaignProgressReadComplete(engine::CloudStatus status, const engine::Bytes& bytes);
    static void CamapignProgressLoadProcessBytes(const engine::Bytes& bytes);
    static void MergeLocalCampaignProgress();

  private:
    // What has become of the progress that the cloud holds. Nothing is uploaded before that was merged with
    // the local progress, because an upload replaces it.
    enum class CloudProgress { Unknown, Downloading, Merged };

    static void UploadCampaignProgress(const std::string& filename, const engine::Bytes& bytes);

    static inline std::vector<BindingProxy> m_StoredBindings;
    // The copy of the campaign's progress that the settings file holds. It may be newer than the progress
    // file, if that couldn't be written or was copied from elsewhere, so the two are merged.
    static inline CampaignProgress m_StoredProgress;
    static inline CloudProgress m_CloudProgress = CloudProgress::Unknown;
    static inline bool m_ProgressUploadIsDue = false;
    static inline bool m_ProfileReadAttempted = false;
    static inline bool m_ProfileProgressReadAttempted = false;
};
