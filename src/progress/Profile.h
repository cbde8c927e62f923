#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "bridge/tools/trace/ArcShape.h"
#include "engine/core/Files.h"
#include "engine/core/Saving.h"
#include "engine/math/Vector2.h"
#include "engine/platform/CloudFile.h"
#include "foundation/Localize.h"
#include "online/workshop/WorkshopSortBy.h"
#include "progress/BindingProxy.h"
#include "progress/CampaignProgress.h"
#include "progress/PopUpWarningCategory.h"
#include "view/PictureOptions.h"
#include "view/PointOfViewType.h"

struct ProfileLeaderboardsProxy;
struct ProfileProgressProxy;
struct ProfileProxy;

// What the game remembers about its player. Anyone reads and writes the values, and who changes one calls
// Save. What they are for a new player stands in ProfileProxy.h.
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
    static inline PointOfViewType m_PointOfViewType;  // from where runs are watched
    static inline float m_EventEditorScreenHeightNormalized;

    // Files and lists.
    static inline bool m_SortSandboxLayoutsByDate, m_SortBridgeSavesByDate;
    static inline bool m_AutomatiallyLoadAutoSave;
    static inline bool m_Replays;
    static inline bool m_GalleryIncludeFails, m_HideOtherPlayerSolutions;
    static inline WorkshopSortBy m_WorkshopItemsSortBy, m_WorkshopCampaignsSortBy;
    static inline bool m_AutoPlayOnly, m_ExcludeAutoPlay;  // filters that last for one session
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
    static inline std::map<int, int64_t> m_LocalAchievementIDsUnlockedList;  // when, in ticks of local time
    static inline std::map<std::string, int> m_LocalAchievementStats;

    // Language, input, sound and picture. Speeds go from 0 to 1, volumes to 100.
    static inline Language m_Language;
    static inline float m_MouseWheelSpeedNormalized, m_CameraRotateSpeedNormalized,
        m_CameraPanSpeedNormalized;
    static inline int m_MasterVolume, m_SFXVolume, m_MusicVolume, m_UIVolume;
    static inline bool m_SirenAudioEnabled;
    static inline PipOption m_PipOption, m_PipOptionWithMouse;
    static inline PipLocation m_PipLocation;
    static inline bool m_ColorBlindModeOn, m_FullScreen, m_Bloom, m_ColorGrading, m_VehicleLights, m_Vsync;
    static inline int m_ScreenWidth, m_ScreenHeight;
    static inline int m_VsyncCount;  // the screen's rate is divided by it; 0 sets no limit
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

    // Online: what was chosen on this device, and what the web service has confirmed of it.
    static inline Ids m_FollowingUserIds, m_FollowingUserIdsBackEnd;
    static inline Ids m_EndorsedItemIds, m_EndorsedItemIdsBackEnd;
    static inline Ids m_EndorsedCampaignIds, m_EndorsedCampaignIdsBackEnd;
    // Carried along from older versions. Never log them.
    static inline std::string m_TwitterToken, m_TwitterUsername, m_RedditRefreshToken, m_RedditUsername;

    static void Init();

    // From the store into the game.
    static void Apply();
    static void ApplyVolumes();
    static void ApplyResolution();
    static void ApplyGraphicsSettings();
    static void ApplyReplaySetting();
    static void ApplyBindings(const std::vector<BindingProxy>& bindings);
    // The keys of the file that was read last, which may have been before the game's own keys existed.
    static void ApplyStoredBindings();
    static const std::vector<BindingProxy>& StoredBindings() { return m_StoredBindings; }
    static void ApplyCampaignLevels(const CampaignLevelStates& levels);  // none leaves the progress alone
    static void ApplySolvedWorkshopLevels(const std::map<std::string, CampaignLevelStatus>& levels);
    static int GetVsyncCountClosestTo30FPS();

    // The three files. A failed save is logged, gives false, and leaves the old file whole.
    static engine::Saving Save() { return Write(DEFAULT_PROFILE_NAME); }
    static engine::Saving SaveCampaignProgress();  // writes nothing while no level has a state
    static engine::Saving SaveLeaderboardsProgress();
    static engine::Saving Write(const std::string& filename);
    static engine::Saving WriteCampaignProgress(const std::string& filename);
    // Also over a copy in the cloud that is still unread, which any other save would merge first.
    [[nodiscard]] static engine::Saving ReplaceCampaignProgress();
    static engine::Saving WriteLeaderboardsProgress(const std::string& filename);
    // False when the file is missing or damaged; nothing has changed then.
    static bool Load();
    static bool LoadCampaignProgress();
    static bool LoadLeaderboardsProgress();
    static void DeserializeProxy(const ProfileProxy& proxy);
    static void DeserializeCampaignProgressProxy(const ProfileProgressProxy& proxy);
    static void DeserializeLeaderboardsProgressProxy(const ProfileLeaderboardsProxy& proxy);
    static int64_t GetLastWriteTime(const std::string& filename);  // in UTC ticks; 0 without the file

    static bool ProfileReadAttempted() { return m_ProfileReadAttempted; }
    static bool ProfileProgressReadAttempted() { return m_ProfileProgressReadAttempted; }
    static void MarkProfileAsReadAttempted() { m_ProfileReadAttempted = true; }
    static void MarkProfileProgressAsReadAttempted() { m_ProfileProgressReadAttempted = true; }

    // The copies in the cloud. The first is called when the list of files there has come, or has failed to.
    static void OnCloudFilesListed(bool succeeded);
    static void LoadFromCloudAsync();
    static void OnProfileReadComplete(engine::CloudStatus status, const engine::Bytes& bytes);
    static void ProfileLoadProcessBytes(const engine::Bytes& bytes);
    static void LoadCampaignProgressFromCloudAsync();
    static void OnCampaignProgressReadComplete(engine::CloudStatus status, const engine::Bytes& bytes);
    static void CamapignProgressLoadProcessBytes(const engine::Bytes& bytes);
    static void MergeLocalCampaignProgress();

  private:
    // Progress is uploaded only once the cloud's own has been merged in, or it would take that one's place.
    enum class CloudProgress { Unknown, BeingRead, Merged };

    static void UploadCampaignProgress(const std::string& filename, const engine::Bytes& bytes);

    static inline std::vector<BindingProxy> m_StoredBindings;
    // The copy in the settings. Either file may be the older one: it couldn't be written, or comes from
    // elsewhere.
    static inline CampaignProgress m_StoredProgress;
    static inline CloudProgress m_CloudProgress = CloudProgress::Unknown;
    static inline bool m_ProgressUploadIsDue = false;
    static inline bool m_ProfileReadAttempted = false;
    static inline bool m_ProfileProgressReadAttempted = false;
};
