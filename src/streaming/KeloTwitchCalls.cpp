// Calls to the stream service that start and stop a stream, set its options and ban viewers.

#include <utility>

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/net/Url.h"
#include "foundation/Localize.h"
#include "online/client/Command.h"
#include "progress/Profile.h"
#include "streaming/KeloTwitch.h"
#include "streaming/KeloTwitchBans.h"
#include "streaming/KeloTwitchReplies.h"
#include "streaming/StreamService.h"
#include "ui/popups/PopUpWarning.h"

using engine::Url::EncodeSegment;

namespace {

void WarnStreamer(const char* textKey, const StreamReply& reply) {
    PopUpWarning::DisplayAndLog(Localize::Get(textKey) + "\n" + reply.Error());
}

void LogStop(const StreamReply& reply) {
    reply.Log("streamer/stream/stop success: ", "Failed to stop stream.\n");
}

}  // namespace

StreamService KeloTwitch::Service() {
    return StreamService(m_Key);
}

void KeloTwitch::StartStream() {
    m_StreamStarting = true;
    m_ConsumePending = false;
    if (!m_StopPending) SendStart();  // otherwise the service might receive the stop after the start
}

void KeloTwitch::SendStart() {
    Service().Post("streamer/stream/start", {}, OnStartStreamComplete);
}

void KeloTwitch::OnStopStreamComplete() {
    m_StopPending = false;
    m_StreamStarting &= m_Authorized;
    if (m_StreamStarting) SendStart();
}

void KeloTwitch::OnStartStreamComplete(const StreamReply& reply) {
    m_StreamStarting = false;
    if (reply.HasFailed()) return WarnStreamer("WARN_FAILED_SESSION_START", reply);
    engine::LogInfo("streamer/stream/start success: " + reply.TextForLog());
    // The streamer has unlinked the channel in the meantime, and nobody could stop this stream any more.
    if (reply.key != m_Key) return StreamService(reply.key).Post("streamer/stream/stop", {}, LogStop);
    m_StreamStarted = true;
    m_ReceivedIds.clear();
    m_CanUseBits = ReadStartStreamResponse(reply.http.Text()).can_use_bits;
    SetStreamOptions();
}

void KeloTwitch::StopStream() {
    Service().Post("streamer/stream/stop", {}, [](const StreamReply& reply) {
        OnStopStreamComplete();
        if (reply.HasFailed()) return WarnStreamer("WARN_FAILED_STREAM_STOP", reply);
        LogStop(reply);
    });
    ClearLastPush();
    m_StopPending = true;
    m_StreamStarted = false;
}

void KeloTwitch::StopStreamSilent() {
    Service().Post("streamer/stream/stop", {}, [](const StreamReply& reply) {
        OnStopStreamComplete();
        LogStop(reply);
    });
    m_StopPending = true;
    m_StreamStarted = false;
}

KeloTwitch::Options KeloTwitch::Options::FromProfile() {
    return {Profile::m_TwitchAllowSuggestions, Profile::m_TwitchViewerCooldownSeconds,
            Profile::m_TwitchSuscribersOnly,   Profile::m_TwitchModerated,
            Profile::m_TwitchBitsEnabled,      Profile::m_TwitchBitsMandatory};
}

bool KeloTwitch::StreamOptionsChangedSinceLastSend() {
    return m_LastSentOptions != Options::FromProfile();
}

void KeloTwitch::SetStreamOptions() {
    const Options options = Options::FromProfile();
    engine::HttpForm form;
    form.AddField("enabled", options.allowSuggestions);
    form.AddField("submissions_cooldown", options.cooldownSeconds);
    form.AddField("subscribers_only", options.subscribersOnly);
    form.AddField("chat_bot_enabled", "0");  // the game has no setting for the service's chat bot
    form.AddField("moderated", options.moderated);
    form.AddField("chat_bot_interval", "30");
    if (m_CanUseBits) {
        form.AddField("bits_enabled", options.bitsEnabled);
        form.AddField("bits_only", options.bitsMandatory);
    }
    Service().Post("streamer/stream/set/options", std::move(form), OnSetStreamOptionsComplete);
    m_LastSentOptions = options;
    m_NextStreamOptionCheckTime = engine::Time::UnscaledNow() + SEND_STREAM_OPTIONS_INTERVAL_SECONDS;
    m_ForceSendOptionsTimer += SEND_STREAM_OPTIONS_INTERVAL_SECONDS;
}

void KeloTwitch::OnSetStreamOptionsComplete(const StreamReply& reply) {
    constexpr int SilentRetries = 4;
    if (!reply.HasFailed()) {
        m_SetOptionsRetryCounter = 0;
        engine::LogInfo("streamer/stream/set/options success: " + reply.TextForLog());
    } else if (m_SetOptionsRetryCounter < SilentRetries) {
        m_SetOptionsRetryCounter++;
        m_ForceSendOptionsTimer = SEND_STREAM_OPTIONS_INTERVAL_SECONDS;
    } else {
        m_SetOptionsRetryCounter = 0;
        WarnStreamer("WARN_FAILED_STREAM_ENABLE", reply);
    }
}

// Viewers whom the service has banned are muted in the game, too. They stay muted until the streamer lifts
// the ban, because a viewer who is missing in a later list need not have been unbanned. What the streamer has
// decided since the list was requested takes precedence over the list.
void KeloTwitch::GetBannedPlayers() {
    for (const auto& [ownerId, request] : m_BanRequests) SendBanRequest(ownerId);
    Service().Get("streamer/stream/users/banned", [numReplies = m_NumBanReplies](const StreamReply& reply) {
        if (reply.HasFailed()) return engine::LogWarning("stream/users/banned failure: " + reply.Error());
        const auto banned = ReadBanListEntryArray(reply.http.Text());
        if (!banned) return engine::LogWarning("stream/users/banned failure: the reply is no list");
        if (numReplies != m_NumBanReplies || reply.key != m_Key) return;
        for (const BanListEntry& viewer : *banned)
            if (!m_BanRequests.contains(viewer.id)) KeloTwitchBans::MutePlayer(viewer.username, viewer.id);
    });
}

void KeloTwitch::RefreshModeratorList() {
    Service().Post("streamer/stream/moderators/refresh", {}, [](const StreamReply& reply) {
        if (reply.HasFailed())
            engine::LogWarning("streamer/stream/moderators fail: " + reply.TextForLog());
        else
            engine::LogInfo("streamer/stream/moderators success: " + reply.TextForLog());
    });
}

void KeloTwitch::BanPlayer(const std::string& ownerId) {
    m_BanRequests[ownerId].isBan = true;
    SendBanRequest(ownerId);
}

void KeloTwitch::UnBanPlayer(const std::string& ownerId) {
    m_BanRequests[ownerId].isBan = false;
    SendBanRequest(ownerId);
}

// Sends one call at a time for each viewer. Otherwise a ban could overtake the call that lifts it.
void KeloTwitch::SendBanRequest(const std::string& ownerId) {
    BanRequest& request = m_BanRequests.at(ownerId);
    if (std::exchange(request.isInFlight, true)) return;
    const std::string path = "streamer/stream/user/" + EncodeSegment(ownerId) + "/ban";
    Service().Post(path + (request.isBan ? "" : "/lift"), {},
                   [ownerId, isBan = request.isBan](const StreamReply& reply) {
                       reply.Log(isBan ? "banned player success: " : "lift ban for player success: ",
                                 isBan ? "Ban failed on back end.\n" : "Lift ban failed on back end.\n");
                       OnBanRequestComplete(ownerId, isBan, reply);
                   });
}

// If a call has failed for now, GetBannedPlayers sends it again.
void KeloTwitch::OnBanRequestComplete(const std::string& ownerId, bool wasBan, const StreamReply& reply) {
    m_NumBanReplies++;
    const auto request = m_BanRequests.find(ownerId);
    if (request == m_BanRequests.end()) return;
    request->second.isInFlight = false;
    if (request->second.isBan != wasBan)
        SendBanRequest(ownerId);
    else if (!reply.HasFailed() || Command::IsPermanentFailure(reply.http.status))
        m_BanRequests.erase(request);
}

void KeloTwitch::UnBanAllPlayers(std::function<void(const std::string&)> callback) {
    Service().Post(
        "streamer/stream/users/banned/flush", {}, [callback = std::move(callback)](const StreamReply& reply) {
            reply.Log("Unban for all players success: ", "Unban all players failed on back end.\n");
            m_NumBanReplies++;
            if (!reply.HasFailed())
                // A ban that was in flight may arrive after the flush.
                for (auto& [ownerId, request] : m_BanRequests) request.isBan = false;
            callback(reply.HasFailed() ? reply.Error() : "");
        });
}

void KeloTwitch::AcceptSubmission(const std::string& fileId) {
    Service().PostAndLog("streamer/stream/submission/" + EncodeSegment(fileId) + "/accept",
                         "Accept submission success: ", "Accept Submission failed on back end.\n");
}
