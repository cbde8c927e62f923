/*
 * Carries the player's settings between the static members of Profile and a ProfileProxy, the
 * object whose fields make up the settings file. One table pairs each live setting with its stored
 * member and the file version that introduced it. FromProfile runs the table towards the proxy,
 * then adds progress, solved workshop levels and bindings from their own places. ApplySettings
 * runs it the other way and compares the file's version with each row, to choose between the
 * stored value, a substitute for old files and leaving Profile alone. The constructor supplies
 * what a new player gets, and the substitutes start from the same values.
 */
#include "progress/ProfileProxy.h"

#include <limits>

#include "engine/content/FieldValues.h"
#include "engine/platform/Device.h"
#include "engine/platform/Screen.h"
#include "foundation/GameSettings.h"
#include "input/Bindings.h"
#include "online/workshop/Workshop.h"
#include "progress/Campaign.h"
#include "progress/CampaignTutorial.h"
#include "progress/ProfileLeaderboardsProxy.h"
#include "progress/ProfileProgressProxy.h"
#include "sim/vehicles/Vehicles.h"
#include "streaming/KeloTwitch.h"
#include "ui/sandbox/events/EventEditor.h"
#include "view/audio/AudioMixerManager.h"

// A new setting needs its name in the ProfileProxy list and also a row in AllSettings. Names in
// the list without a row are m_Version, m_CampaignLevels, m_SolvedWorkshopIds, m_Bindings and the
// three members that are no longer used; ApplySettings leaves those alone.
FIELDS_OF(BindingProxy, m_BindingType, m_KeyCode, m_AltKeyCode)
FIELDS_OF(ProfileProgressProxy, m_CampaignLevels)
FIELDS_OF(ProfileLeaderboardsProxy, m_CachedBestScores, m_CachedBestUnbrokenScores)
FIELDS_OF(ProfileProxy, m_Version, m_GridEnabled, m_StressViewEnabled, m_AutoTriangulateEnabled,
          m_AutoDrawEnabled, m_EdgeBisectEnabled, m_SortSandboxLayoutByDate, m_SortBridgeSavesByDate,
          m_AutomatiallyLoadAutoSave, m_Replays, m_PointOfViewType, m_EventEditorScreenHeightNormalized,
          m_CampaignLevels, m_SolvedWorkshopIds, m_CampaignLevelsDurationSeconds, m_NeverShowAgain,
          m_ViewedTipLocIds, m_ArcShape, m_GalleryIncludeFails, m_PlayedTutorial, m_SeenHydraulicsTutorial,
          m_LastSolvedCampaignLevelId, m_LastLoadedCampaignLevelId, m_LastLoadedCampaignChallengeLevelId,
          m_LastMainMenuLayout, m_SeenMainMenu, m_WorkshopItemsSortBy, m_WorkshopCampaignsSortBy,
          m_HasClickedChallenges, m_LocalAchievementIDsUnlockedList, m_LocalAchievementStats,
          m_LeaderboardPanelUnbreaking, m_LeaderboardPanelFriends, m_LeaderboardLevelCompleteUnbreaking,
          m_LeaderboardLevelCompleteFriends, m_WeeklyChallengesUnbreaking, m_WeeklyChallengesFriends,
          m_HideOtherPlayerSolutions, m_AutoPlayOnly, m_ExcludeAutoPlay, m_CachedScoresDidBreak,
          m_CachedScoresNoBreak, m_FollowingUserIds, m_FollowingUserIdsBackEnd, m_EndorsedItemIds,
          m_EndorsedItemIdsBackEnd, m_EndorsedCampaignIds, m_EndorsedCampaignIdsBackEnd,
          m_OpenedWeeklyChallengeItemIds, m_TwitchUsername, m_TwitchSuscribersOnly, m_TwitchModerated,
          m_TwitchAutoPlay, m_TwitchAutoAdvance, m_TwitchAllowSuggestions, m_TwitchBitsEnabled,
          m_TwitchBitsMandatory, m_TwitchViewerCooldownSeconds, m_TwitchStreamerWindowPos,
          m_TwitchStreamerWindowCollapsed, m_TwitchStreamerWindowHeight, m_TwitchAuthorPanelPos,
          m_TwitterToken, m_TwitterUsername, m_RedditRefreshToken, m_RedditUsername, m_Language, m_PipOption,
          m_PipOptionWithMouse, m_PipLocation, m_ColorBlindModeOn, m_MouseWheelSpeedNormalized,
          m_CameraRotateSpeedNormalized, m_CameraPanSpeedNormalized, m_MasterVolume, m_SFXVolume,
          m_MusicVolume, m_UIVolume, m_SirenAudioEnabled, m_FullScreen, m_Bloom, m_ColorGrading,
          m_VehicleLights, m_Vsync, m_VsyncCount, m_ShadowResolution, m_AntiAliasingQuality, m_ScreenWidth,
          m_ScreenHeight, m_Bindings)

namespace {

// The smallest int, so that version >= since holds whatever version the file has.
constexpr int Always = std::numeric_limits<int>::min();
// The largest int, so that version >= since fails for the version of a real file, and ifOlder
// decides at every load.
constexpr int Never = std::numeric_limits<int>::max();

// What happens to a value of Profile when the file is older than the setting: it is set as in
// DefaultsForOldFiles, or left alone.
enum class IfOlder { Reset, Keep };

// Links a value of Profile to its member in ProfileProxy.
struct Setting {
    // The first version of the file that holds the value. Never: the value is written, but not read, and all
    // files count as older.
    int since;
    // Looked at only when the file's version is below since.
    IfOlder ifOlder;
    // Plain function pointers, so that settings of different types fit in one constexpr table.
    void (*store)(ProfileProxy& proxy);
    void (*apply)(const ProfileProxy& proxy);
};

// Live is a reference to a static member of Profile and Stored a pointer to a member of
// ProfileProxy. Because both are template arguments, the lambdas capture nothing and convert to
// the function pointers in Setting. Each pair gets its own two functions, with the types deduced.
template <auto& Live, auto Stored>
constexpr Setting SettingOf(int since, IfOlder ifOlder = IfOlder::Reset) {
    // Both directions are plain assignments, so the two types must convert to each other. Sets,
    // maps and strings are copied, and later changes on one side don't reach the other.
    return {since, ifOlder, [](ProfileProxy& proxy) { proxy.*Stored = Live; },
            [](const ProfileProxy& proxy) { Live = proxy.*Stored; }};
}

// Works only where both members have the same name. The rows for m_SortSandboxLayoutsByDate and
// m_LastMainMenuThemeName call SettingOf directly, because the names in the file differ from those
// in Profile.
#define SETTING(name, ...) SettingOf<Profile::name, &ProfileProxy::name>(__VA_ARGS__)
// For a file of version 20, m_Language (15) comes from the file, m_UIVolume (22) is reset to 100
// by DefaultsForOldFiles, and m_ViewedTipLocIds (42, Keep) stays as Profile has it. Don't raise
// the number of an existing row: files between the old and the new number would lose their stored
// value. The order of the rows doesn't matter, as each touches only its own pair.
constexpr Setting AllSettings[] = {
    SETTING(m_GridEnabled, 2),
    SETTING(m_StressViewEnabled, 5),
    SETTING(m_AutoTriangulateEnabled, 62),
    SETTING(m_AutoDrawEnabled, 63),
    SETTING(m_EdgeBisectEnabled, 68),
    SettingOf<Profile::m_SortSandboxLayoutsByDate, &ProfileProxy::m_SortSandboxLayoutByDate>(7),
    SETTING(m_SortBridgeSavesByDate, 7),
    SETTING(m_AutomatiallyLoadAutoSave, 7),
    SETTING(m_Replays, 52),
    SETTING(m_PointOfViewType, 3),
    SETTING(m_EventEditorScreenHeightNormalized, 4),
    SETTING(m_NeverShowAgain, 9, IfOlder::Keep),
    SETTING(m_ViewedTipLocIds, 42, IfOlder::Keep),
    SETTING(m_ArcShape, 17),
    SETTING(m_GalleryIncludeFails, 47),
    SETTING(m_PlayedTutorial, 28),
    SETTING(m_SeenHydraulicsTutorial, 41),
    SETTING(m_LastSolvedCampaignLevelId, 30),
    SETTING(m_LastLoadedCampaignLevelId, 46),
    SETTING(m_LastLoadedCampaignChallengeLevelId, 46),
    SettingOf<Profile::m_LastMainMenuThemeName, &ProfileProxy::m_LastMainMenuLayout>(31),
    SETTING(m_SeenMainMenu, 32),
    SETTING(m_WorkshopItemsSortBy, 34),
    SETTING(m_WorkshopCampaignsSortBy, 34),
    SETTING(m_HasClickedChallenges, 35),
    SETTING(m_LocalAchievementIDsUnlockedList, 44, IfOlder::Keep),
    SETTING(m_LocalAchievementStats, 44, IfOlder::Keep),
    SETTING(m_LeaderboardPanelUnbreaking, 49, IfOlder::Keep),
    SETTING(m_LeaderboardPanelFriends, 49, IfOlder::Keep),
    SETTING(m_LeaderboardLevelCompleteUnbreaking, 49, IfOlder::Keep),
    SETTING(m_LeaderboardLevelCompleteFriends, 49, IfOlder::Keep),
    SETTING(m_WeeklyChallengesUnbreaking, 60, IfOlder::Keep),
    SETTING(m_WeeklyChallengesFriends, 60, IfOlder::Keep),
    SETTING(m_HideOtherPlayerSolutions, 51, IfOlder::Keep),
    SETTING(m_AutoPlayOnly, Never, IfOlder::Keep),
    SETTING(m_ExcludeAutoPlay, Never, IfOlder::Keep),
    SETTING(m_FollowingUserIds, 55, IfOlder::Keep),
    SETTING(m_FollowingUserIdsBackEnd, 55, IfOlder::Keep),
    SETTING(m_EndorsedItemIds, 55, IfOlder::Keep),
    SETTING(m_EndorsedItemIdsBackEnd, 55, IfOlder::Keep),
    SETTING(m_EndorsedCampaignIds, 55, IfOlder::Keep),
    SETTING(m_EndorsedCampaignIdsBackEnd, 55, IfOlder::Keep),
    SETTING(m_OpenedWeeklyChallengeItemIds, 61, IfOlder::Keep),
    SETTING(m_TwitchUsername, 38),
    SETTING(m_TwitchSuscribersOnly, 19),
    SETTING(m_TwitchModerated, 29),
    SETTING(m_TwitchAutoPlay, Always),
    SETTING(m_TwitchAutoAdvance, 36),
    SETTING(m_TwitchAllowSuggestions, 19),
    SETTING(m_TwitchBitsEnabled, 43),
    SETTING(m_TwitchBitsMandatory, 43),
    SETTING(m_TwitchViewerCooldownSeconds, 45),
    SETTING(m_TwitchStreamerWindowPos, 19),
    SETTING(m_TwitchStreamerWindowCollapsed, 19),
    SETTING(m_TwitchStreamerWindowHeight, 23),
    SETTING(m_TwitchAuthorPanelPos, 39),
    SETTING(m_TwitterToken, 25),
    SETTING(m_TwitterUsername, 25),
    SETTING(m_RedditRefreshToken, 25),
    SETTING(m_RedditUsername, 25),
    SETTING(m_Language, 15),
    SETTING(m_PipOption, 64),
    SETTING(m_PipOptionWithMouse, 68),
    SETTING(m_PipLocation, 65),
    SETTING(m_ColorBlindModeOn, 16),
    SETTING(m_MouseWheelSpeedNormalized, 16),
    SETTING(m_CameraRotateSpeedNormalized, 16),
    SETTING(m_CameraPanSpeedNormalized, 16),
    SETTING(m_MasterVolume, 11),
    SETTING(m_SFXVolume, 11),
    SETTING(m_MusicVolume, 11),
    SETTING(m_UIVolume, 22),
    SETTING(m_SirenAudioEnabled, 59),
    SETTING(m_FullScreen, 12),
    SETTING(m_Bloom, 50),
    SETTING(m_ColorGrading, 50),
    SETTING(m_VehicleLights, 66),
    SETTING(m_Vsync, 57),
    SETTING(m_VsyncCount, 67),
    SETTING(m_ShadowResolution, Never),
    SETTING(m_AntiAliasingQuality, Never),
    SETTING(m_ScreenWidth, 12),
    SETTING(m_ScreenHeight, 12),
};
#undef SETTING

// Values for settings that the player's file is too old to hold. They keep the game as it was before the
// setting existed.
ProfileProxy DefaultsForOldFiles() {
    // Starts with a new player's values, so a setting that isn't changed below falls back to the
    // same default as in a new profile.
    ProfileProxy old;
    // A new player has both of these on.
    old.m_StressViewEnabled = old.m_EdgeBisectEnabled = false;
    // Overrides the constructor, which turns replays on only from 4000 megabytes of memory.
    old.m_Replays = true;
    // Used for three of the volumes below version 11 and for m_UIVolume below 22. A file of
    // version 15 thus keeps its own first three and gets 100 for the last.
    old.m_MasterVolume = old.m_SFXVolume = old.m_MusicVolume = old.m_UIVolume = 100;
    return old;
}

// A phone fills its screen. A desktop starts in a window: the largest 16:9 size that is smaller than the
// display.
engine::Screen::Resolution DefaultResolution() {
    const engine::Screen::Resolution display = engine::Screen::CurrentResolution();
    if (engine::Device::IsPhone()) return display;
    // Stays the display's own size if no listed resolution passes the test below.
    engine::Screen::Resolution chosen = display;
    // The last match wins, so the result is the largest only if the list runs from small to large.
    // Multiplying avoids the rounding of a division: 1600x900 passes, as both products are 14400,
    // while 1366x768 gives 12294 and 12288 and fails. On a 1920x1080 display, 1920x1080 itself
    // fails because the comparison is strict.
    for (const engine::Screen::Resolution& each : engine::Screen::Resolutions())
        if (each.width * 9 == each.height * 16 && each.width < display.width && each.height < display.height)
            chosen = each;
    return chosen;
}

}  // namespace

// Sets the members that have no initializer in the header. A new number or bool needs a value in
// one of the two places, or it would be indeterminate. This also runs for each save and each load,
// through FromProfile and DefaultsForOldFiles, so it should stay free of side effects.
ProfileProxy::ProfileProxy()
    : m_Replays(engine::Device::MemoryMegabytes() >= 4000),
      m_EventEditorScreenHeightNormalized(EventEditor::DEFAULT_SCREEN_HEIGHT_NORMALIZED),
      m_TwitchStreamerWindowPos(KeloTwitch::DEFAULT_STREAMER_WINDOW_POS),
      m_TwitchStreamerWindowHeight(KeloTwitch::DEFAULT_STREAMER_WINDOW_HEIGHT),
      m_TwitchAuthorPanelPos(KeloTwitch::DEFAULT_AUTHOR_WINDOW_POS),
      m_Language(Localize::GetSystemLanguage()),
      m_MouseWheelSpeedNormalized(GameSettings::DefaultMouseWheelSpeedNormalized()),
      m_CameraRotateSpeedNormalized(GameSettings::DefaultCameraRotateSpeedNormalized()),
      m_CameraPanSpeedNormalized(GameSettings::DefaultCameraPanSpeedNormalized()),
      m_MasterVolume(AudioMixerManager::DEFAULT_MASTER_VOLUME),
      m_SFXVolume(AudioMixerManager::DEFAULT_SFX_VOLUME),
      m_MusicVolume(AudioMixerManager::DEFAULT_MUSIC_VOLUME),
      m_UIVolume(AudioMixerManager::DEFAULT_UI_VOLUME),
      m_FullScreen(engine::Device::IsPhone()),
      m_VehicleLights(Vehicles::GetDefaultVehicleLightsEnabled()),
      // A phone draws about 30 frames per second, to spare its battery.
      m_VsyncCount(engine::Device::IsPhone() ? Profile::GetVsyncCountClosestTo30FPS() : 1),
      m_ScreenWidth(DefaultResolution().width),
      m_ScreenHeight(DefaultResolution().height) {}

ProfileProxy ProfileProxy::FromProfile() {
    // m_Version is already CURRENT_VERSION here, which marks the result as written by the present
    // format.
    ProfileProxy proxy;
    for (const Setting& setting : AllSettings) setting.store(proxy);
    // Must follow the loop. While a tutorial runs, Profile holds the tutorial's switches, such as
    // stress view off, and the loop has just copied them. This puts the player's own back, so that
    // a save during a tutorial doesn't make the tutorial's choice permanent. Without a tutorial it
    // changes nothing.
    CampaignTutorial::StorePlayerSwitches(proxy);
    proxy.m_CampaignLevels = Campaign::m_CampaignProgress.m_State;
    proxy.m_SolvedWorkshopIds = Workshop::m_SolvedLevelIds;
    proxy.StoreBindings();
    return proxy;
}

// Replaces the whole list, so calling it again doesn't add duplicates.
void ProfileProxy::StoreBindings() {
    // During start-up, Bindings may still be empty. Then write the bindings that were read from the file, or
    // they would be lost.
    m_Bindings = Bindings::m_Bindings.empty() ? Profile::StoredBindings() : std::vector<BindingProxy>();
    // Runs zero times when Bindings is empty, which leaves the stored list as it is. Otherwise the
    // list was just emptied and is filled from the live bindings.
    for (const Binding& binding : Bindings::m_Bindings)
        m_Bindings.push_back({binding.m_BindingType, binding.m_KeyCode, binding.m_AltKeyCode});
}

// Changes only the static members of Profile. A row that is too old and marked Keep is skipped, so
// whatever Profile held before the call survives. The comparison includes equality: a file of
// version 62 does hold m_AutoTriangulateEnabled, but not m_AutoDrawEnabled, which starts at 63.
void ProfileProxy::ApplySettings(int version) const {
    const ProfileProxy old = DefaultsForOldFiles();
    for (const Setting& setting : AllSettings) {
        if (version >= setting.since)
            setting.apply(*this);
        else if (setting.ifOlder == IfOlder::Reset)
            setting.apply(old);
    }
}
