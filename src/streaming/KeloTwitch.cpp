/*
 * Runs the live stream from frame to frame and decides whether a run counts for a viewer.
 * UpdateManual exchanges data with the service once the stream has started and the options were
 * sent, then refreshes the windows, may start autoplay and counts down the repeated calls.
 * LoadSuggestion makes a viewer's bridge the current one and keeps it in m_LastLoadedSuggestion.
 * Later functions compare that suggestion's hash with the hash of the bridge that runs, to show
 * its author, set its status or accept it.
 */
#include "streaming/KeloTwitch.h"

#include <algorithm>

#include "bridge/Bridge.h"
#include "bridge/BridgeSave.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/SecretFile.h"
#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"
#include "foundation/GameManager.h"
#include "foundation/GameStateManager.h"
#include "foundation/Localize.h"
#include "foundation/utils/Utils.h"
#include "progress/CampaignTutorial.h"
#include "progress/Profile.h"
#include "saves/SaveRetryQueue.h"
#include "streaming/KeloTwitchAutoPlay.h"
#include "streaming/KeloTwitchAutoSaves.h"
#include "streaming/KeloTwitchSuggestions.h"
#include "ui/GameUI.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/streaming/Panel_KeloTwitchAuthor.h"
#include "ui/streaming/Panel_KeloTwitchAutoPlay.h"
#include "ui/streaming/Panel_KeloTwitchBridge.h"
#include "ui/streaming/Panel_KeloTwitchMain.h"
#include "ui/streaming/slots/KeloTwitchSuggestionSlot.h"
#include "view/CameraInterpolate.h"

namespace {

// From the highest tier to the lowest.
constexpr struct {
    // The last tier has to start at 0, because GetBitsTier relies on it to end its search.
    int minBits;
    const char* picture;
    const char* color;
} BitsTiers[] = {{10000, "bitsRed", "#f43021"},
                 {5000, "bitsBlue", "#0099fe"},
                 {1000, "bitsGreen", "#1db2a5"},
                 {100, "bitsPurple", "#9c3ee8"},
                 {0, "bitsGrey", "#979797"}};

// Returns null if no suggestion was loaded or if the hash belongs to another bridge. The pointer
// is borrowed from m_LastLoadedSuggestion, so don't keep it after another suggestion is loaded.
KeloTwitchSuggestion* FindLoadedSuggestion(const std::string& bridgeHash) {
    KeloTwitchSuggestion* loaded = KeloTwitch::m_LastLoadedSuggestion.get();
    return loaded && loaded->m_BridgeHash == bridgeHash ? loaded : nullptr;
}

}  // namespace

// Needs GameUI::m_Instance, as it restores the windows' saved layout. A key cached on disk
// authorizes the game right away.
void KeloTwitch::Init(engine::Vector2 authorWindowPos, engine::Vector2 mainWindowPos, float mainWindowHeight,
                      bool windowCollapsed) {
    LoadCachedKey();
    Panel_KeloTwitchMain& window = *GameUI::m_Instance->m_KeloTwitchMain;
    if (windowCollapsed)
        window.Collapse();
    else
        window.UnCollapse();
    window.m_AuthorPanel->m_PanelRectTransform->SetPosition(authorWindowPos);
    window.m_PanelRectTransform->SetPosition(mainWindowPos);
    window.SetHeight(mainWindowHeight);
    m_NextStreamOptionCheckTime = engine::Time::UnscaledNow() + SEND_STREAM_OPTIONS_INTERVAL_SECONDS;
    m_ConsumePending = false;
}

void KeloTwitch::UpdateManual() {
    // During the tutorial nothing below runs, so the timers stand still too.
    if (CampaignTutorial::IsRunning()) return;
    if (m_StreamStarted && m_LastSentOptions) {
        if (GameStateManager::GetState() == GameState::BUILD) MaybePushLayout();
        if (Profile::m_TwitchAllowSuggestions) MaybePullSuggestions();
        // The time is compared first, so the options aren't compared in every frame.
        if (engine::Time::UnscaledNow() > m_NextStreamOptionCheckTime && StreamOptionsChangedSinceLastSend())
            SetStreamOptions();
    }
    ShowWindows();
    MaybeShowAuthor();
    MaybeStartAutoPlay();
    if (m_StreamStarted) UpdateTimers();
}

// The bridge window is only hidden here, never opened. It must not outlast the main window.
void KeloTwitch::ShowWindows() {
    const GameUI& ui = *GameUI::m_Instance;
    const bool isShown = m_StreamStarted && GameModeAllowsKeloTwitch();
    ui.m_KeloTwitchMain->Object().SetActive(isShown);
    if (!isShown) ui.m_KeloTwitchBridge->Object().SetActive(false);
    ui.m_KeloTwitchMain->m_AutoPlayPanel->UpdateVisibility();
}

// The box gets the suggestion even while hidden, so it has the right author when the run starts.
void KeloTwitch::MaybeShowAuthor() {
    Panel_KeloTwitchAuthor& box = *GameUI::m_Instance->m_KeloTwitchMain->m_AuthorPanel;
    if (m_LastLoadedSuggestion) box.SetCurrentSuggestion(m_LastLoadedSuggestion);
    box.Object().SetActive(GameStateManager::GetState() == GameState::SIM &&
                           BridgeForSimulationMatchesLastSuggestion());
}

void KeloTwitch::MaybeStartAutoPlay() {
    if (!m_StreamStarted || !Profile::m_TwitchAutoPlay || GameManager::IsPaused()) return;
    // Don't start a run if the streamer has just asked for the menu or the editor.
    if (GameStateManager::GetState() != GameState::BUILD ||
        GameStateManager::GetPendingState() != GameState::INVALID)
        return;
    // While the camera moves, the top bar starts no run. This bridge would then be loaded into the next run
    // that the streamer starts.
    if (CameraInterpolate::IsActive()) return;
    const auto first = KeloTwitchSuggestions::GetFirstAutoplaySuggestion();
    // Without a slot, autoplay would have no current entry for its title or for muting.
    if (!first || !first->m_Slot) return;
    // This has to come before OnSim, because MaybeLoadForSimulation takes the bridge for the run
    // from what Start has stored.
    KeloTwitchAutoPlay::Start(first);
    KeloTwitchAutoPlay::m_SimStartedAutomatically = true;
    GameUI::m_Instance->m_TopBar->OnSim();
}

// Each timer starts at 1 second. The ban list, for example, is first fetched after about 1 second
// and then about every 5. A timer that runs out before the options were sent keeps falling, so its
// call follows in the first frame after they were sent.
void KeloTwitch::UpdateTimers() {
    const auto repeat = [](float& timer, float interval, void (*call)()) {
        timer -= engine::Time::UnscaledFrameTime();
        if (!m_LastSentOptions || timer >= 0.0f) return;
        call();
        timer = interval;
    };
    repeat(m_GrabBanListTimer, GRAB_BAN_LIST_INTERVAL_SECONDS, GetBannedPlayers);
    repeat(m_GrabModListTimer, GRAB_MOD_LIST_INTERVAL_SECONDS, RefreshModeratorList);
    repeat(m_ForceSendOptionsTimer, FORCE_SEND_OPTIONS_INTERVAL_SECONDS, SetStreamOptions);
}

// A missing file is normal and gives no warning. A file without a readable key does.
void KeloTwitch::LoadCachedKey() {
    const std::string path = GetCachedKeyPathAndFilename();
    if (!Utils::FileExists(path)) return;
    if (auto key = engine::ReadSecretFile(path))
        AuthorizeWithKey(std::move(*key));
    else
        engine::LogWarning("LoadCachedKey caught exception: the file holds no key");
}

void KeloTwitch::SaveCachedKey() {
    const std::string path = GetCachedKeyPathAndFilename();
    // The callback holds its own copy of the path, so it doesn't depend on this function's
    // variables. The warning names the path but not the key.
    SaveRetryQueue::Write(path, {m_Key.begin(), m_Key.end()}).Then([path](bool isWritten) {
        if (!isWritten)
            engine::LogWarning("Exception 'the file can't be written' trying to write key to '" + path + "'");
    });
}

void KeloTwitch::DeleteCachedToken() {
    SaveRetryQueue::Delete(GetCachedKeyPathAndFilename());
}

std::string KeloTwitch::GetCachedKeyPathAndFilename() {
    return engine::PersistentPath(CACHED_TOKEN_FILENAME);
}

// Changes only the state in memory. SaveCachedKey writes the key to disk.
void KeloTwitch::AuthorizeWithKey(std::string key) {
    m_Authorized = true;
    m_Key = std::move(key);
}

// Leaves the cached file alone. Unless DeleteCachedToken removes it, the next LoadCachedKey
// authorizes the game again.
void KeloTwitch::DeAuthorize() {
    m_Authorized = false;
    m_Key.clear();
    m_BanRequests.clear();  // these were for the old channel
}

// Walks down until the amount reaches a tier's minimum: 4999 is below 10000 and 5000 but not below
// 1000, so it gives 2. Negative amounts count as 0 and give 4.
int KeloTwitch::GetBitsTier(int numBits) {
    int tier = 0;
    while (std::max(numBits, 0) < BitsTiers[tier].minBits) tier++;
    return tier;
}

// For 250 bits the tier is 3, so the picture is bitsPurple and the number is shown in #9c3ee8.
std::string KeloTwitch::GetBitsString(int numBits) {
    const auto& tier = BitsTiers[GetBitsTier(numBits)];
    return std::string("<size=140%><sprite name=\"") + tier.picture + "\"><color=" + tier.color + ">" +
           std::to_string(numBits) + "</color></size>";
}

bool KeloTwitch::GameModeAllowsKeloTwitch() {
    const GameState state = GameStateManager::GetState();
    return state == GameState::BUILD || state == GameState::SANDBOX || state == GameState::SIM;
}

void KeloTwitch::OnLayoutLoaded() {
    KeloTwitchAutoSaves::DeleteAll();
    // The UI may not exist yet. DeleteAll copes with that too, as it touches the UI only if there
    // are saves.
    if (GameUI::m_Instance) GameUI::m_Instance->m_KeloTwitchMain->OnLayoutLoaded();
}

bool KeloTwitch::SessionIsActiveWithUnviewedSuggestions() {
    return m_StreamStarted && KeloTwitchSuggestions::GetNumberOfUnseenNotifications() > 0;
}

// If the streamer has switched this warning off, okDelegate runs at once, before this function
// returns. It must not be empty.
void KeloTwitch::ConfirmLeaveLevel(std::function<void()> okDelegate) {
    if (Profile::m_NeverShowAgain.contains(PopUpWarningCategory::UNSEEN_NOTIFICATIONS)) return okDelegate();
    PopUpMessage::Display(Localize::Get("POPUP_KELOTWITCH_CONFIRM"), std::move(okDelegate));
}

// The suggestion must not be null.
void KeloTwitch::LoadSuggestion(std::shared_ptr<KeloTwitchSuggestion> suggestion) {
    Bridge::ClearAndLoad(suggestion->m_BridgeSaveData);
    // Hash the bridge after loading, as it is serialized from the current bridge. This hash is
    // kept apart from m_BridgeHash, so that IsLoadedSuggestionOnScreen compares two results of the
    // same serialization.
    suggestion->m_BridgeHashAsLoaded = Utils::MD5HashFor(BridgeSave::SerializeBinary());
    m_LastLoadedSuggestion = std::move(suggestion);
}

bool KeloTwitch::IsLoadedSuggestionOnScreen() {
    return m_LastLoadedSuggestion &&
           m_LastLoadedSuggestion->m_BridgeHashAsLoaded == Utils::MD5HashFor(BridgeSave::SerializeBinary());
}

bool KeloTwitch::BridgeForSimulationMatchesLastSuggestion() {
    return FindLoadedSuggestion(m_BridgeHashForSimulation) != nullptr;
}

// A suggestion that already counts as simulated keeps its status.
void KeloTwitch::MarkLastLoadedSuggestionAsSimulated(const std::string& currentBridgeHash) {
    KeloTwitchSuggestion* suggestion = FindLoadedSuggestion(currentBridgeHash);
    if (suggestion && !suggestion->HasBeenSimulated())
        suggestion->SetStatus(KeloTwitchSuggestionStatus::SIMULATED);
}

// The result is true only for PASSED. A failed run still sets the status but returns false, as
// does a bridge that isn't the loaded suggestion.
bool KeloTwitch::SetStatusForLastLoadedSuggestion(KeloTwitchSuggestionStatus status,
                                                  const std::string& currentBridgeHash) {
    KeloTwitchSuggestion* suggestion = FindLoadedSuggestion(currentBridgeHash);
    if (!suggestion) return false;
    suggestion->SetStatus(status);
    if (status != KeloTwitchSuggestionStatus::PASSED) return false;
    // The stream may have stopped during the run. The pass still counts then, but the service
    // isn't told.
    if (m_StreamStarted) AcceptSubmission(suggestion->m_FileId);
    return true;
}
