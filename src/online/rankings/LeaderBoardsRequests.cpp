// The leaderboards' requests to the web service and the content endpoint.

#include <algorithm>
#include <deque>
#include <set>

#include "engine/core/Log.h"
#include "engine/net/Url.h"
#include "online/client/Command.h"
#include "online/client/ReplyReaders.h"
#include "online/client/TnManager.h"
#include "online/client/WebRequest.h"
#include "online/rankings/LeaderBoards.h"
#include "online/rankings/LeaderboardCaches.h"
#include "online/rankings/Manifests.h"
#include "online/rankings/WeeklyChallenges.h"
#include "physics/world/World.h"

namespace {

// Requests of one kind, sent one at a time. A request stays at the front until it is completed, so that the
// reply can be matched to it.
template <class Request>
struct RequestQueue {
    // Includes the request in flight, so both forms of IsDownloading only need to look here.
    std::deque<Request> waiting;
    bool isInProgress = false;

    void SendNext(void (*send)(const Request&)) {
        if (isInProgress || waiting.empty()) return;
        // Set before sending, because a reply inside the call clears it again. The other order
        // would leave the queue blocked.
        isInProgress = true;
        send(waiting.front());
    }

    // To be called once for each request sent, as the queue must not be empty. Reply handlers call
    // it first, so the queue is consistent again before any callback adds to it.
    Request PopCompleted() {
        isInProgress = false;
        Request completed = std::move(waiting.front());
        waiting.pop_front();
        return completed;
    }
};

struct LeaderboardUploadScore {
    LeaderboardsUploadBody m_Body;
    bool m_DidBreak = false;
    std::string m_LevelId;
    LeaderBoards::OnUploaded m_OnUploadScoreCallback;
};

struct OwnRankRequest {
    std::string levelId;
    LeaderBoards::OnOwnRank callback;
};

RequestQueue<LeaderboardUploadScore> m_ScoresToUpload;
RequestQueue<std::string> m_LeaderboardsToDownload;
RequestQueue<OwnRankRequest> m_LeaderboardOwnRanksToDownload;
std::set<std::string> m_FailedDownloads;  // whose top lists couldn't be downloaded the last time

bool HasChallengePrefix(const std::string& levelId) {
    return levelId.starts_with(WeeklyChallenges::LEVEL_ID_PREFIX);
}

// The reply's body is ignored: the service checks and ranks the score only later.
void OnScoreAccepted() {
    const LeaderboardUploadScore upload = m_ScoresToUpload.PopCompleted();
    ResponseData::LeaderboardSubmitScoreResponse response;
    response.any = {.score = upload.m_Body.m_Value, .did_break = upload.m_DidBreak};
    // An unbroken run counts in both lists, a broken one only in "any".
    if (!upload.m_DidBreak) response.unbroken = response.any;
    LeaderBoards::CacheSubmitScoreResponse(upload.m_LevelId, response);
    // The response is a local variable, so the callback must not keep the pointer. The cache is
    // already updated when it runs.
    if (upload.m_OnUploadScoreCallback) upload.m_OnUploadScoreCallback(upload.m_LevelId, &response);
}

// A failed upload isn't queued again and leaves the cached scores alone. The null response leaves
// it to the callback to react.
void OnScoreFailed() {
    const LeaderboardUploadScore upload = m_ScoresToUpload.PopCompleted();
    if (upload.m_OnUploadScoreCallback) upload.m_OnUploadScoreCallback(upload.m_LevelId, nullptr);
}

void SendScore(const LeaderboardUploadScore& upload) {
    engine::HttpForm form;
    form.AddField("value", upload.m_Body.m_Value);
    form.AddField("platform", upload.m_Body.m_Platform);
    form.AddBinaryData("savefile", upload.m_Body.m_SaveFile, "file.zip", "zip");
    Command command(HasChallengePrefix(upload.m_LevelId) ? Command::Action::WeeklyChallengeUploadScore
                                                         : Command::Action::LeaderboardsUploadScore,
                    std::move(form), WeeklyChallenges::ConvertWeeklyChallengeLevelId(upload.m_LevelId),
                    std::string(upload.m_DidBreak ? "broken" : "unbroken"));
    command.AppendToUrl("?physics_engine_version=" +
                        std::to_string(KeloPhysics::World::m_PhysicsEngineVersion));
    // The lambda captures nothing: the handlers find the upload at the front of the queue. That
    // works only because one upload is in flight at a time.
    command.OnCompleted([](const std::string& failureMessage) {
        // An empty failure message means that the request succeeded.
        if (failureMessage.empty()) return OnScoreAccepted();
        OnScoreFailed();
    });
    TnManager::Send(std::move(command));
}

void OnTopLists(const engine::HttpReply& reply) {
    // Must happen before any of the returns below, or no further list would be requested.
    const std::string levelId = m_LeaderboardsToDownload.PopCompleted();
    const auto json =
        Manifests::ReadJson(reply, "Download leaderboard cache failed: {0}", &engine::Json::IsObject);
    constexpr long NotFound = 404;  // as long as nobody has a score in the level
    // A 404 without a list clears an earlier failure, but then returns below without touching the
    // cache.
    if (json || reply.status == NotFound)
        m_FailedDownloads.erase(levelId);
    else
        m_FailedDownloads.insert(levelId);
    if (!json) return;
    if (levelId.empty()) return engine::LogWarning("No level Id to match up with downloaded leaderboard");
    engine::LogInfo("Download leaderboard cache success for level '" + levelId + "'");
    LeaderboardCaches::Cache(levelId, ResponseData::Read<LeaderboardCaches::TopLists>(*json));
}

void RequestTopLists(const std::string& levelId) {
    const bool isChallenge = WeeklyChallenges::IsAWeeklyChallenge(levelId);
    const std::string folder = isChallenge ? "leaderboards/challenges/scores/" : "leaderboards/scores/";
    // The converted name is used only for the address. The reply is cached under the original
    // level id, which OnTopLists takes from the queue.
    const std::string name = isChallenge ? WeeklyChallenges::ConvertWeeklyChallengeLevelId(levelId) : levelId;
    engine::Http::Get(Manifests::Address(folder + engine::Url::EncodeSegment(name + ".json")), OnTopLists,
                      WebRequest::WEBREQUEST_TIMEOUT_SECONDS);
}

void OnOwnRanks(std::shared_ptr<ResponseData::LeaderboardDownloadOwnRankResponse> response, long) {
    const OwnRankRequest request = m_LeaderboardOwnRanksToDownload.PopCompleted();
    // Done before the callback, so that it sees the updated scores and a response with did_break
    // filled in. After a failure the response is null, and the cached scores stay.
    if (response) LeaderBoards::CacheOwnRankResponse(request.levelId, *response);
    if (request.callback) request.callback(request.levelId, response.get());
}

void RequestOwnRanks(const OwnRankRequest& request) {
    Command command(HasChallengePrefix(request.levelId) ? Command::Action::WeeklyChallengeDownloadOwnRank
                                                        : Command::Action::LeaderboardDownloadOwnRank,
                    WeeklyChallenges::ConvertWeeklyChallengeLevelId(request.levelId));
    command.OnResponse<ResponseData::LeaderboardDownloadOwnRankResponse>(OnOwnRanks);
    TnManager::Send(std::move(command));
}

}  // namespace

// Has to be called regularly, because a completed request doesn't start the next one. The three
// kinds don't wait for each other.
void LeaderBoards::UpdateManual() {
    m_ScoresToUpload.SendNext(SendScore);
    m_LeaderboardsToDownload.SendNext(RequestTopLists);
    m_LeaderboardOwnRanksToDownload.SendNext(RequestOwnRanks);
}

void LeaderBoards::UploadScoreAsync(LeaderboardsUploadBody body, const std::string& levelId, bool didBreak,
                                    OnUploaded callback) {
    // Only queues the score; UpdateManual sends it. The values must be in the order of
    // LeaderboardUploadScore's fields.
    m_ScoresToUpload.waiting.push_back({std::move(body), didBreak, levelId, std::move(callback)});
}

void LeaderBoards::DownloadLeaderboard(const std::string& levelId) {
    // A level that is waiting or in flight isn't added again, so each id is in the queue at most
    // once.
    if (!IsDownloading(levelId)) m_LeaderboardsToDownload.waiting.push_back(levelId);
}

void LeaderBoards::DownloadOwnRank(const std::string& levelId, OnOwnRank callback) {
    // Duplicates are allowed here, unlike for the top lists, because each request has its own
    // callback to answer.
    m_LeaderboardOwnRanksToDownload.waiting.push_back({levelId, std::move(callback)});
}

bool LeaderBoards::IsDownloading(const std::string& levelId) {
    return std::ranges::count(m_LeaderboardsToDownload.waiting, levelId) > 0;
}

bool LeaderBoards::HasFailedToDownload(const std::string& levelId) {
    // Changes only when a reply arrives, so an earlier failure is still reported while a new
    // attempt is under way.
    return m_FailedDownloads.contains(levelId);
}

bool LeaderBoards::IsDownloading() {
    return !m_LeaderboardsToDownload.waiting.empty();
}
