// Pulls the viewers' bridges from the stream service.

#include <deque>
#include <stdexcept>
#include <utility>

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "foundation/utils/Utils.h"
#include "level/Sandbox.h"
#include "online/client/Command.h"
#include "streaming/KeloTwitch.h"
#include "streaming/KeloTwitchReplies.h"
#include "streaming/KeloTwitchSuggestions.h"
#include "streaming/StreamService.h"
#include "streaming/SuggestionReader.h"
#include "view/audio/InterfaceAudio.h"

namespace {

void OnPayloadDownloadComplete(const ConsumeReply& submission, const engine::HttpReply& reply) {
    const std::string failure = "Download suggestion payload failure: ";
    if (reply.HasFailed()) return engine::LogWarning(failure + reply.error);
    engine::Bytes bridgeBytes;
    try {
        bridgeBytes = Utils::UnZipPayload(reply.body, SuggestionReader::MaxBytes);
    } catch (const std::runtime_error& error) {
        return engine::LogWarning(failure + error.what());
    }
    engine::LogInfo("Download suggestion payload success");
    KeloTwitch::ConsumeSuggestion(submission, bridgeBytes);
}

std::deque<ConsumeReply> g_SubmissionsToDownload;
int g_NumDownloads = 0;

void AddToDownloads(const ConsumeReply& submission) {
    constexpr size_t MaxWaiting = 5000;  // if there are more, the oldest are dropped
    g_SubmissionsToDownload.push_back(submission);
    if (g_SubmissionsToDownload.size() > MaxWaiting) g_SubmissionsToDownload.pop_front();
}

bool CanSucceedLater(const engine::HttpReply& reply) {
    return reply.HasFailed() && !reply.isRefused && !Command::IsPermanentFailure(reply.status);
}

// Downloads only a few at a time, because each keeps a connection open and there may be a thousand viewers.
// The address comes from outside, so the streamer's key isn't sent along. After a failure that may be over
// later, a bridge waits until the service has answered the next pull.
void DownloadPayloads() {
    constexpr int MaxDownloads = 4;
    constexpr float TimeoutSeconds = 30.0f;
    while (KeloTwitch::m_StreamStarted && g_NumDownloads < MaxDownloads && !g_SubmissionsToDownload.empty()) {
        const ConsumeReply submission = std::move(g_SubmissionsToDownload.front());
        g_SubmissionsToDownload.pop_front();
        g_NumDownloads++;
        engine::Http::Send({.url = submission.payload,
                            .timeoutSeconds = TimeoutSeconds,
                            .maxBytes = SuggestionReader::MaxBytes},
                           [submission](const engine::HttpReply& reply) {
                               g_NumDownloads--;
                               OnPayloadDownloadComplete(submission, reply);
                               if (CanSucceedLater(reply)) return AddToDownloads(submission);
                               DownloadPayloads();
                           });
    }
}

}  // namespace

void KeloTwitch::MaybePullSuggestions() {
    const float elapsed = engine::Time::UnscaledNow() - m_LastPullSuggestionsTime;
    if (!m_ConsumePending && elapsed > PULL_SUGGESTIONS_INTERVAL_SECONDS) {
        Service().Get("streamer/stream/submissions/consume", OnPullSuggestionsComplete);
        m_ConsumePending = true;
        m_LastPullSuggestionsTime = engine::Time::UnscaledNow();
    }
    if (elapsed > CONSUME_PENDING_TIMEOUT_SECONDS) m_ConsumePending = false;
}

void KeloTwitch::OnPullSuggestionsComplete(const StreamReply& reply) {
    m_ConsumePending = false;
    if (reply.HasFailed())
        return engine::LogWarning("streamer/stream/submissions/consume failure: " + reply.Error());
    const auto submissions = ReadConsumeReplyArray(reply.http.Text());
    if (!submissions)
        return engine::LogWarning("OnPullSuggestionsComplete caught exception: the reply is no list");
    for (const ConsumeReply& submission : *submissions) {
        engine::LogInfo("Received suggestion with layout md5: " + submission.level_hash);
        AddToDownloads(submission);
    }
    DownloadPayloads();
}

void KeloTwitch::ConsumeSuggestion(const ConsumeReply& consumeReply, std::span<const uint8_t> bridgeBytes) {
    if (!Utils::MD5HashesMatch(consumeReply.level_hash, Sandbox::m_CurrentLayoutHash)) return;
    std::optional<BridgeSaveData> bridge = SuggestionReader::Read(bridgeBytes);
    if (!bridge) return;
    const Owner& owner = consumeReply.owner;
    const int bits = consumeReply.twitch_bits_used;
    if (bits > 0) InterfaceAudio::Play("ui_twitch_bits");
    const std::string bridgeHash = Utils::MD5HashFor(bridgeBytes);
    if (KeloTwitchSuggestions::SuggestionFromSameOwnerExists(owner.id, bridgeHash))
        return KeloTwitchSuggestions::UpdateSuggestionTimeAndBits(owner.id, bridgeHash, bits);
    // The level's hash is stored as the game spells it, not as the reply does, because parked suggestions are
    // found by comparing it exactly.
    KeloTwitchSuggestions::Create(owner.username, owner.id, consumeReply.id, std::move(*bridge), bridgeHash,
                                  Sandbox::m_CurrentLayoutHash, KeloTwitchSuggestionTag::NONE, bits);
}
