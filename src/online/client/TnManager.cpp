/*
 * Sends commands to the web service one at a time and looks after the player's token. Send puts a
 * command in a queue, Update starts the front one when no request is under way and the interval
 * has passed, and OnCommandComplete removes it and tells its listeners. Beside the queue runs the
 * bootstrap, whose response code decides whether the token stays, a new sign-in is needed or
 * another attempt is scheduled. Replies to commands also reveal an outage, and its end brings the
 * next bootstrap forward. A single instance holds all this state and survives scene changes.
 */
#include "online/client/TnManager.h"

#include <algorithm>
#include <cerrno>
#include <cstring>

#include "engine/content/FieldValues.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/SecretFile.h"
#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"
#include "foundation/utils/Utils.h"
#include "online/client/AuthenticationProvider.h"
#include "online/client/ReplyReaders.h"
#include "online/client/WebAddresses.h"
#include "online/client/WebRequest.h"
#include "online/workshop/BackEndSync.h"
#include "online/workshop/Workshop.h"
#include "online/workshop/WorkshopBootstrap.h"
#include "saves/SaveRetryQueue.h"

FIELDS_OF(TnManager)

void TnManager::Created() {
    // A later scene may contain another manager. It discards itself before it touches anything, so
    // the first one keeps its queue and token.
    if (m_Instance) {
        return Object().Discard();
    }
    m_Instance = this;
    Object().KeepAcrossScenes();
    m_TokenStoragePath = engine::PersistentPath(CACHED_TOKEN_FILENAME);
}

void TnManager::Started() {
    m_Auth = Object().GetBelow<AuthenticationProvider>();
    if (!m_Auth) return;
    m_CachedToken = engine::ReadSecretFile(m_TokenStoragePath).value_or("");
    // Only tests that there is a token. Whether the service still accepts it shows in the
    // bootstrap, where a 401 deletes it.
    if (!m_CachedToken.empty()) {
        engine::LogInfo("Tn: Valid cached token found");
        m_State = State::Ready;
    }
    // A state other than None is left alone.
    if (m_State == State::None) m_State = State::NeedsAuthentication;
}

void TnManager::Update() {
    FailForcedOfflineCommands();
    ProcessQueue();
    MaybeBootstrap();
}

void TnManager::Destroyed() {
    // The callback of the request holds a bare `this`, so the request mustn't outlive the manager.
    engine::Http::Cancel(m_CurrentProcessingCommand);
    // A discarded duplicate also gets here and mustn't clear the pointer to the real instance.
    if (m_Instance == this) m_Instance = nullptr;
}

const std::string& TnManager::apiAuthedPrefix() {
    return WebAddresses::Get().m_Service;
}

std::string TnManager::Token() {
    return m_Instance ? m_Instance->m_CachedToken : std::string();
}

void TnManager::Send(Command command) {
    // Without a manager the listeners run inside this call, with code 0. Otherwise they run later,
    // from Update or when the reply arrives.
    if (!m_Instance) return command.CommandFailed({}, 0);
    m_Instance->EnqueueCommand(std::move(command));
}

void TnManager::EnqueueCommand(Command command) {
    if (m_ForceOffline)
        m_CommandsToFail.push_back(std::move(command));
    else
        m_CommandsQueue.push_back(std::move(command));
}

// The command being sent stays at the front of the queue until its reply arrives, so a filled
// queue alone doesn't mean that one can start.
bool TnManager::HasCommandToSend() const {
    return !m_CommandsQueue.empty() && !m_CurrentProcessingCommand;
}

// Commands that a listener enqueues during this call fail in the next frame.
void TnManager::FailForcedOfflineCommands() {
    // The list is emptied before the loop, so a listener can add to it without disturbing the
    // iteration.
    for (const Command& command : std::exchange(m_CommandsToFail, {}))
        command.CommandFailed({}, FORCED_OFFLINE_CODE);
}

void TnManager::ProcessQueue() {
    if (!HasCommandToSend() || engine::Time::UnscaledNow() < m_NextCommandProcessTime) return;
    const Command& command = m_CommandsQueue.front();
    engine::HttpRequest request;  // without a URL the request fails, as it should for an unknown action
    if (const Command::CommandDefinition* definition = command.Definition()) {
        CountEndpoint(definition->apiUrl);
        request = WebRequest::Post(apiAuthedPrefix() + command.GetAPIUrl(), m_CachedToken, command.form());
        // Set after Post has built the request, so that the verb of the definition is the one
        // sent.
        request.method = definition->httpVerb;
    }
    m_CurrentProcessingCommand =
        engine::Http::Send(request, [this](const engine::HttpReply& reply) { OnCommandComplete(reply); });
    engine::LogInfo(request.url);
    // The interval counts from the start of a request, not from its reply. After a slow reply the
    // next command can go out at once.
    m_NextCommandProcessTime = engine::Time::UnscaledNow() + COMMAND_PROCESSING_INTERVAL_SECONDS;
}

// Counts by the template instead of the finished address, so calls for different levels share one
// counter.
void TnManager::CountEndpoint(std::string_view pathTemplate) {
    for (auto& [known, count] : m_EndpointCounters) {
        if (known != pathTemplate) continue;
        count++;
        return;
    }
    m_EndpointCounters.emplace_back(pathTemplate, 1);
}

void TnManager::OnCommandComplete(const engine::HttpReply& reply) {
    // Remove the command before its listeners run, because they may enqueue others or ask HasCommandToSend.
    const Command command = std::move(m_CommandsQueue.front());
    m_CommandsQueue.pop_front();
    m_CurrentProcessingCommand = 0;

    HurryBootstrapAfterOutage(reply);
    WebRequest::LogFailure(reply, m_CachedToken);
    // If offline mode was forced while the request was under way, even a good reply counts as
    // failed. The listeners then get the status of the reply, not FORCED_OFFLINE_CODE.
    if (reply.HasFailed() || m_ForceOffline) return command.CommandFailed({}, reply.status);
    engine::LogInfo("Repsonse Code: " + std::to_string(reply.status));
    // A success without a body is normal for some requests, so it isn't parsed and the listeners
    // get empty data.
    if (reply.body.empty()) return command.CommandSucceeded({}, reply.status);

    engine::LogInfo(WebRequest::TextForLog(reply, m_CachedToken));
    // Only a reply beyond the limits fails. One that isn't valid JSON is passed on as null and
    // still succeeds.
    if (const auto json = ResponseData::ParseReplyWithinLimits(reply.Text()))
        return command.CommandSucceeded(command.ParseResponseData(*json), reply.status);
    engine::LogWarning("Tn: The reply is too long or nested too deeply");
    command.CommandFailed({}, reply.status);
}

void TnManager::MaybeBootstrap() {
    if (!IsAuthenticated() || !m_NeedsBootstrap || engine::Time::UnscaledNow() < m_NextBootstrapTime) return;
    // Cleared before the download starts, so Update doesn't start a second one in the next frame.
    // The callback sets it again if another attempt is needed.
    m_NeedsBootstrap = false;
    m_NumBoostrapCalls++;
    WorkshopBootstrap::DownloadAsync([self = engine::Ref(this)](long responseCode) {
        if (self) self->OnBootstrapCallback(responseCode);
    });
}

// Response code 401 means that the stored token has expired, so it is deleted. If the service also refuses
// the token of a new sign-in, another sign-in wouldn't help, and that token is kept.
void TnManager::OnBootstrapCallback(long responseCode) {
    // A reply with a good status but without a player id counts as failed too, because the
    // bootstrap is there to find out who the player is.
    const bool hasFailed = responseCode < 200 || responseCode >= 300 || Workshop::GetLocalPlayerId().empty();
    if (hasFailed && responseCode != 401) return ScheduleBootstrapRetry();
    // The first 401 finds a count of 1 and goes on to delete the token. After a new sign-in the
    // count is 2, and a second 401 ends here.
    if (responseCode != 401 || m_NumBoostrapCalls > 1) return;
    ClearToken();
    // A sign-in that is already under way keeps its state.
    if (m_State != State::Authenticating) m_State = State::NeedsAuthentication;
    m_NeedsBootstrap = true;
}

// Without a successful bootstrap the game doesn't recognise the player's own levels and scores. So it is
// repeated, and each pause is twice as long as the one before, up to a limit.
void TnManager::ScheduleBootstrapRetry() {
    constexpr int FirstPauseSeconds = 10, MaxDoublings = 6;
    // The pauses are 10, 20, 40 and so on up to 10 << 6 = 640 seconds, where they stay. The limit
    // also keeps the shift from overflowing.
    const int pause = FirstPauseSeconds << std::min(m_NumFailedBootstraps, MaxDoublings);
    m_NextBootstrapTime = BackEndSync::GetNextTimeWithJitter(pause);
    m_NumFailedBootstraps++;
    // Takes back the count of MaybeBootstrap, so that only calls with a definite answer count.
    // Otherwise a 401 after an outage would look like a second refusal, and the expired token
    // would stay.
    m_NumBoostrapCalls--;
    m_NeedsBootstrap = true;
}

// The first command that succeeds again brings the next bootstrap at once. Later ones don't, because a
// service that answers commands may still refuse the bootstrap.
void TnManager::HurryBootstrapAfterOutage(const engine::HttpReply& reply) {
    // Refusals such as 404 don't count, because a service that sends them is there.
    if (reply.IsNetworkError() || reply.status >= 500) m_IsServiceAway = true;
    // The flag is reset only if the reply succeeded, since || skips the exchange otherwise. A
    // failed command thus leaves the outage on record.
    if (reply.HasFailed() || !std::exchange(m_IsServiceAway, false)) return;
    // Zero lets a waiting bootstrap start in the next Update, and if that fails too, the pauses
    // begin at 10 seconds again.
    m_NextBootstrapTime = 0.0f;
    m_NumFailedBootstraps = 0;
}

void TnManager::OnUserAuthenticatedSuccess(const std::string& token) {
    m_CachedToken = token;
    StoreToken();
    m_State = State::Ready;
    engine::LogInfo("Tn: Back End Authentication succeeded");
}

void TnManager::OnUserAuthenticatedFail(long responseCode) {
    engine::LogWarning("Tn: Back End Authentication FAILED with response code: " +
                       std::to_string(responseCode));
    ClearToken();
    m_State = State::NeedsAuthentication;
}

void TnManager::StoreToken() {
    // The callback captures this copy instead of the manager, which may be gone when the write
    // ends.
    const std::string path = m_TokenStoragePath;
    const bool hasFolder = engine::FolderExists(path.substr(0, path.rfind('/')));
    // A missing folder becomes an ordinary failed result, so both cases reach the same warning.
    // The token still works from memory until the game ends.
    const engine::AsyncSave saving =
        hasFolder ? SaveRetryQueue::Write(path, {m_CachedToken.begin(), m_CachedToken.end()})
                  : engine::FileResult{ENOENT};
    saving.Then([path](engine::FileResult result) {
        if (!result)
            engine::LogWarning("Tn: Exception " + result.ErrorMessage() + " trying to write token to " +
                               path);
    });
}

// Both copies have to go, or Started would read the refused token again at the next start.
void TnManager::ClearToken() {
    m_CachedToken.clear();
    SaveRetryQueue::Delete(m_TokenStoragePath);
}

void TnManager::DumpEndpointCounters() const {
    engine::LogInfo("*** ENDPOINT COUNTERS ***");
    int total = 0;
    for (const auto& [pathTemplate, count] : m_EndpointCounters) {
        engine::LogInfo(std::to_string(count) + " : " + std::string(pathTemplate));
        total += count;
    }
    const float minutes = engine::Time::UnscaledNow() / 60.0f;
    // For example, 90 calls in 180 seconds give 30 per minute. At time zero the rate is 0 instead
    // of a division by zero.
    const float perMinute = minutes > 0.0f ? static_cast<float>(total) / minutes : 0.0f;
    engine::LogInfo("Total endpoint calls: " + std::to_string(total));
    engine::LogInfo("Calls per minute: " + engine::Json(perMinute).ToText());
}
