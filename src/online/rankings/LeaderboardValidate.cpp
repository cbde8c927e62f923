/*
 * Judges one submitted score in a chain of downloads and state changes that ends in a single
 * logged verdict. The command line gives the address of the bridge; once that has arrived, the
 * level comes from the campaign, from the stored workshop items or from a further download.
 * Loading the level opens the build mode, where the bridge is put in and the simulation starts.
 * m_State tells the functions called in each frame whether it is their turn, and they move it on
 * so that their step runs once. Errors on the way and the simulated result meet in
 * SendResultsAndQuit, where only the first verdict counts.
 */
#include "online/rankings/LeaderboardValidate.h"

#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <csignal>
#include <cstdlib>
#include <exception>
#include <new>

#include "bridge/Bridge.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/net/Http.h"
#include "engine/platform/Quality.h"
#include "engine/platform/Window.h"
#include "foundation/GameManager.h"
#include "foundation/GameState.h"
#include "foundation/GameStateManager.h"
#include "foundation/ParseNumber.h"
#include "foundation/utils/Utils.h"
#include "online/client/ResponseData.h"
#include "online/client/WebRequest.h"
#include "online/rankings/WeeklyChallenges.h"
#include "online/workshop/PersistentWorkshopItems.h"
#include "online/workshop/Workshop.h"
#include "progress/Campaign.h"
#include "progress/CampaignWorlds.h"
#include "records/bridge/BridgeSaveData.h"

namespace {

constexpr size_t MaxSubmittedBytes = 4 << 20;  // far larger than any bridge that could be simulated in time

// A std::exception thrown while unzipping or deserializing is caught in LoadSaveFromBinary and
// leads to a FAIL verdict.
BridgeSaveData ReadSubmittedBridge(const engine::Bytes& zipped) {
    BridgeSaveData bridge;
    size_t offset = 0;
    bridge.DeserializeBinary(Utils::UnZipPayload(zipped, MaxSubmittedBytes), offset);
    return bridge;
}

// Whether a verdict was logged. The flag lies in memory that the judging process shares with its parent.
std::atomic<bool>& HasVerdict() {
    using Flag = std::atomic<bool>;
    // Created by the first call, which must come before fork(): a mapping made later in the child
    // would be unknown to the parent. Init makes such a call when it clears the flag. The flag is
    // never freed, because it is needed until the process ends.
    static Flag& flag = *[] {
        void* const shared =
            mmap(nullptr, sizeof(Flag), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
        // If mmap fails, a flag on the heap takes its place and still settles which thread of a
        // process logs first.
        return shared == MAP_FAILED ? new Flag() : new (shared) Flag();
    }();
    return flag;
}

// The space after the colon must stay, since it sets these lines apart from the verdict that
// LogVerdict writes.
void LogValidation(const std::string& text) {
    engine::LogInfo("LeaderBoardValidate: " + text);
}

void WarnValidation(const std::string& text) {
    engine::LogWarning("LeaderBoardValidate: " + text);
}

// Logs the reason before the verdict, because SendResultsAndQuit already starts to quit. ERROR
// means that the check could not be carried out, whereas FAIL is a judgement on the submission.
void EndValidationInError(const std::string& reason, void (*log)(const std::string&) = LogValidation) {
    log(reason);
    LeaderboardValidate::SendResultsAndQuit(LeaderboardValidateResult::ERROR);
}

// Both kinds of level end up here once they are loaded. READY_FOR_SIMULATION is what
// ProcessBuildMode waits for in the build mode.
void EnterLevelToValidate(GameMode mode) {
    LeaderboardValidate::m_State = LeaderboardValidateState::READY_FOR_SIMULATION;
    GameManager::SetGameMode(mode);
    GameStateManager::SwitchToState(GameState::BUILD);
}

}  // namespace

void LeaderboardValidate::Init() {
    m_State = LeaderboardValidateState::IDLE;
    HasVerdict() = false;
}

// The parent only waits, then offers ERROR as the verdict. If the child has already logged one,
// the shared flag makes LogVerdict drop it, so ERROR appears just when the child ended without a
// verdict.
void LeaderboardValidate::RunInChildProcess(const std::function<void()>& validate) {
    const pid_t process = fork();
    if (process == 0) {
        // Ends this child if the server ends the parent.
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        validate();
        // Unlike exit(), _Exit runs no static destructors or atexit handlers, so the child doesn't
        // tear down what it inherited from the parent.
        std::_Exit(0);
    }
    // Without a child process, the validation runs in this one.
    if (process < 0) return validate();
    // The exit status isn't needed, as the shared flag tells whether a verdict was logged.
    waitpid(process, nullptr, 0);
    LogVerdict(LeaderboardValidateResult::ERROR);
}

void LeaderboardValidate::StartFromCommandline(std::span<const std::string> args) {
    constexpr float DownloadTimeoutSeconds = 10.0f;
    if (!ReadCommandline(args)) return SendResultsAndQuit(LeaderboardValidateResult::ERROR);
    GameStateManager::SwitchToStateImmediate(GameState::VALIDATE_LEADERBOARD);
    engine::Http::Get(m_BridgeSaveUrl, OnSaveDownloaded, DownloadTimeoutSeconds);
    m_State = LeaderboardValidateState::DOWNLOADING_SAVEFILE;
    // The level of a weekly challenge is found through this list, so it is requested alongside the
    // bridge. ProcessDownload waits for it.
    if (IsForWeeklyChallenge() && !WeeklyChallenges::IsDownloaded())
        WeeklyChallenges::DownloadWeeklyChallenges();
}

// For "-validateScore WC.7 5000 <address>", the value after the switch has the prefix, so three
// values are enough: m_LevelID stays empty, m_ItemID is "WC.7" and m_Score is 5000. Without the
// prefix, a level id comes first and four values are needed.
bool LeaderboardValidate::ReadCommandline(std::span<const std::string> args) {
    auto value = std::find(args.begin(), args.end(), SWITCH);
    if (value == args.end()) {
        LogValidation("Did not find -validateScore in the command line");
        return false;
    }
    // The comparison with end() must come first, because the switch may be the last argument. Then
    // namesLevel is true, none of the four values is left, and the next check returns false.
    const bool namesLevel = ++value == args.end() || !value->starts_with(WeeklyChallenges::LEVEL_ID_PREFIX);
    if (args.end() - value < (namesLevel ? 4 : 3)) {
        LogValidation("Values are missing after -validateScore");
        return false;
    }
    // Steps over the level id, so that value[0] to value[2] mean the same in both forms.
    m_LevelID = namesLevel ? *value++ : "";
    m_ItemID = value[0];
    m_BridgeSaveUrl = value[2];
    const std::optional<int> score = ParseWholeNumber(value[1]);
    m_Score = score.value_or(0);
    if (score) return true;
    LogValidation("Could not parse score from: " + value[1]);
    for (const std::string& arg : args) engine::LogInfo(arg);
    return false;
}

bool LeaderboardValidate::IsForWeeklyChallenge() {
    return m_ItemID.starts_with(WeeklyChallenges::LEVEL_ID_PREFIX);
}

void LeaderboardValidate::OnSaveDownloaded(const engine::HttpReply& reply) {
    if (reply.HasFailed())
        return EndValidationInError(
            "Workshop savefile download failure: " + WebRequest::GetErrorMessage(reply), WarnValidation);
    // A bridge that arrived but can't be read is the submission's fault, hence FAIL and not ERROR.
    if (!LoadSaveFromBinary(reply.body)) {
        WarnValidation("Failed to load savefile");
        return SendResultsAndQuit(LeaderboardValidateResult::FAIL);
    }
    if (const CampaignLevel* level = CampaignWorlds::GetLevelFromId(m_LevelID))
        return LoadCampaignLevel(*level);
    // Reached only if m_LevelID is no campaign level, so a real item id is required from here on.
    if (m_ItemID == INVALID_ITEM_ID)
        return EndValidationInError(
            "Trying to perform validation for workshop level but itemID is " + m_ItemID, WarnValidation);
    // An item that is already stored needs no download. Otherwise ProcessDownload goes on in a
    // later frame.
    if (const Item stored = PersistentWorkshopItems::GetItem(m_ItemID)) return LoadWorkshopLevel(stored);
    m_State = LeaderboardValidateState::READY_FOR_DOWNLOAD_ITEM;
}

bool LeaderboardValidate::LoadSaveFromBinary(const engine::Bytes& zipped) {
    if (zipped.empty()) return false;
    try {
        // Assigned only after the whole bridge was read, so an exception leaves the pointer as it
        // was.
        m_BridgeSaveData = std::make_shared<BridgeSaveData>(ReadSubmittedBridge(zipped));
        return true;
    } catch (const std::exception& exception) {
        LogValidation(std::string("Exception trying to unzip and deserialize savefile: ") + exception.what());
        return false;
    }
}

void LeaderboardValidate::ProcessDownload() {
    if (m_State != LeaderboardValidateState::READY_FOR_DOWNLOAD_ITEM) return;
    // The list of challenges is still being downloaded.
    if (IsForWeeklyChallenge() && engine::Http::CountPending() > 0) return;
    // Set before the request, so that the next frame doesn't start a second one.
    m_State = LeaderboardValidateState::DOWNLOADING_ITEM;
    // The downloaded list already holds the item. If the challenge isn't in it, OnItemRead gets
    // nullptr and ends with ERROR.
    if (IsForWeeklyChallenge()) return OnItemRead(WeeklyChallenges::GetWeeklyChallengeByItemId(m_ItemID));
    Workshop::ReadItemInternalAsync(m_ItemID, [](const Item& item, long) { OnItemRead(item); });
}

void LeaderboardValidate::OnItemRead(const Item& item) {
    if (!item) return EndValidationInError("Failed to get Workshop ItemID: " + m_ItemID);
    // Kept in a member because OnPayloadDownloaded receives only the reply, but needs the item to
    // store and load the level.
    m_DownloadedItem = item;
    engine::Http::Get(item->payload, OnPayloadDownloaded);
}

void LeaderboardValidate::OnPayloadDownloaded(const engine::HttpReply& reply) {
    if (reply.HasFailed())
        return EndValidationInError(
            "Workshop payload download failure: " + WebRequest::GetErrorMessage(reply), WarnValidation);
    LogValidation("Download Workshop payload success");
    PersistentWorkshopItems::Create(m_DownloadedItem, {}, reply.body);
    // A failed write shows only here, by the item missing from the store.
    if (!PersistentWorkshopItems::Exists(m_DownloadedItem->id))
        return EndValidationInError("Failed to write Workshop level to cache");
    LoadWorkshopLevel(m_DownloadedItem);
}

void LeaderboardValidate::LoadCampaignLevel(const CampaignLevel& level) {
    if (!Campaign::LoadLevel(&level))
        return EndValidationInError("Failed to load Campaign LevelID:" + m_LevelID);
    EnterLevelToValidate(GameMode::CAMPAIGN);
}

void LeaderboardValidate::LoadWorkshopLevel(const Item& item) {
    if (!Workshop::LoadLevel(*item, false))
        return EndValidationInError("Failed to load Workshop LevelID: " + m_LevelID);
    Workshop::m_LastPlayedWorkshopItem = item;
    EnterLevelToValidate(GameMode::WORKSHOP);
}

void LeaderboardValidate::ProcessBuildMode() {
    if (m_State != LeaderboardValidateState::READY_FOR_SIMULATION) return;
    // The bridge is present by now, since OnSaveDownloaded loads it before any level. It must be
    // in place before the switch to SIM.
    Bridge::ClearAndLoad(*m_BridgeSaveData);
    // Nobody is watching, so each frame may simulate as much as it can.
    engine::Window::SetFrameRate(10000);
    engine::Quality::SetVerticalSyncCount(0);
    engine::Time::SetMaxFrameTime(100.0f);
    GameStateManager::SwitchToState(GameState::SIM);
    m_State = LeaderboardValidateState::SIMULATING;
}

// Needs both a passed simulation and the exact score. With 5000 expected, a bridge that passes at
// 4990 still gets FAIL.
void LeaderboardValidate::SendResultsAfterSimulation(bool pass, int score) {
    if (score != m_Score)
        engine::LogInfo("LeaderboardValidate: Simulated score of " + std::to_string(score) +
                        " differs from expected score of " + std::to_string(m_Score));
    SendResultsAndQuit(pass && score == m_Score ? LeaderboardValidateResult::PASS
                                                : LeaderboardValidateResult::FAIL);
}

void LeaderboardValidate::SendResultsAndQuit(LeaderboardValidateResult result) {
    // A later caller returns here, as the first one has already stopped the time and asked to
    // quit.
    if (!LogVerdict(result)) return;
    engine::Time::SetScale(0.0f);  // stops the run: thousands of steps may still be due in this frame
    GameManager::QuitWithoutConfirmation();
}

bool LeaderboardValidate::LogVerdict(LeaderboardValidateResult result) {
    // exchange sets the flag and reads its old value in one atomic step, so of two simultaneous
    // callers only one sees false and logs.
    if (HasVerdict().exchange(true)) return false;
    const std::string verdict = result == LeaderboardValidateResult::PASS   ? "true"
                                : result == LeaderboardValidateResult::FAIL ? "false"
                                                                            : engine::NameOf(result);
    // The server looks for this line. Unlike in all others, no space follows the colon.
    engine::LogInfo("LeaderBoardValidate:" + verdict);
    return true;
}
