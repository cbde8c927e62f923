// Pulls the viewers' bridges from the stream service.

#include <deque>
#include <optional>
#include <ranges>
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

struct Download {
    ConsumeReply submission;
    std::optional<float> retryUntil{};  // empty if it hasn't failed
};

std::deque<Download> g_WaitingDownloads;  // the latest pull's first, and at the end those that have failed
int g_NumPulls = 0;

void AddToDownloads(const ConsumeReply& submission) {
    constexpr size_t MaxWaiting = 5000;  // if there are more, the last are dropped
    g_WaitingDownloads.push_front({submission});
    if (g_WaitingDownloads.size() > MaxWaiting) g_WaitingDownloads.pop_back();
}

bool CanSucceedLater(const engine::HttpReply& reply) {
    return reply.HasFailed() && !reply.isRefused && !Command::IsPermanentFailure(reply.status);
}

void RetryLater(Download download) {
    constexpr float RetrySeconds = 300.0f;
    const float now = engine::Time::UnscaledNow();
    if (!download.retryUntil) download.retryUntil = now + RetrySeconds;
    if (now < *download.retryUntil &&
        Utils::MD5HashesMatch(download.submission.level_hash, Sandbox::m_CurrentLayoutHash))
        g_WaitingDownloads.push_back(std::move(download));
}

// Downloads one bridge after the other, until the service has answered the next pull. The address comes from
// outside, so the streamer's key isn't sent along.
void DownloadNext(int pull) {
    constexpr float TimeoutSeconds = 30.0f;
    if (!KeloTwitch::m_StreamStarted || pull != g_NumPulls || g_WaitingDownloads.empty()) return;
    const Download download = std::move(g_WaitingDownloads.front());
    g_WaitingDownloads.pop_front();
    engine::Http::Send({.url = download.submission.payload,
                        .timeoutSeconds = TimeoutSeconds,
                        .maxBytes = SuggestionReader::MaxBytes},
                       [pull, download](const engine::HttpReply& reply) {
                           OnPayloadDownloadComplete(download.submission, reply);
                           if (CanSucceedLater(reply)) RetryLater(download);
                           // After a failure, those that have failed wait for the next pull.
                           const bool isNextNew =
                               !g_WaitingDownloads.empty() && !g_WaitingDownloads.front().retryUntil;
                           if (isNextNew || !reply.HasFailed()) DownloadNext(pull);
                       });
}

// Downloads only a few at a time, because each keeps a connection open and there may be a thousand viewers.
// Those of earlier pulls don't count, or new bridges would wait for addresses that never answer. As each
// gives up after 30 seconds, there are never more than about 80.
void DownloadPayloads() {
    constexpr int MaxDownloads = 4;
    g_NumPulls++;
    for (int i = 0; i < MaxDownloads; i++) DownloadNext(g_NumPulls);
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
    auto submissions = ReadConsumeReplyArray(reply.http.Text());
    if (!submissions)
        return engine::LogWarning("OnPullSuggestionsComplete caught exception: the reply is no list");
    std::erase_if(*submissions, [](const ConsumeReply& submission) {
        return !submission.id.empty() && !m_ReceivedIds.insert(submission.id).second;
    });
    for (const ConsumeReply& submission : *submissions | std::views::reverse) {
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
