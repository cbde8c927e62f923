/*
 * Stores every score it gets and derives ranks, top lists and buckets from them anew at each
 * request, so a reply reflects all scores that came before it. Uploads and AddCrowd both end in
 * AddScore, which appends to m_Scores. Ranked reduces a level's raw scores to one for each player,
 * and BestOf, TopLists, OwnRanks and both kinds of buckets build on its order. Campaign levels and
 * weekly challenges share the map and are told apart by the "WC." at the start of a challenge's
 * key.
 */
#include "tests/online/service/RankingRoutes.h"

#include <algorithm>
#include <array>
#include <set>

#include "foundation/ByteSerializer.h"
#include "tests/online/service/JsonWith.h"

using engine::Json;

namespace {

using RankedScores = std::vector<RankingRoutes::Score>;
// Names of the two lists, and whether each leaves out bridges that broke.
constexpr std::pair<const char*, bool> BothLists[] = {{"any", false}, {"unbroken", true}};

// 100 buckets of nearly the same size, each with its first and last rank, and its lowest and highest score.
std::vector<std::optional<std::array<int, 4>>> BucketsOf(const RankedScores& scores) {
    std::vector<std::optional<std::array<int, 4>>> buckets(100);
    const int count = static_cast<int>(scores.size());
    // Whole-number division spreads the remainder: with 250 scores, the first bucket has ranks 1
    // to 2 and the second 3 to 5. With fewer than 100 scores some buckets stay empty: 3 scores
    // fill only those at index 33, 66 and 99.
    for (int i = 0; i < 100; i++)
        if (const int first = i * count / 100, end = (i + 1) * count / 100; first < end)
            buckets[i] = {first + 1, end, scores[first].value, scores[end - 1].value};
    return buckets;
}

}  // namespace

RankingRoutes::RankingRoutes(WebService& service) : m_Service(service) {
    using Request = WebService::Request;
    using Reply = WebService::Reply;
    struct Kind {
        std::string prefix, upload, board, manifests;
    };
    // Both kinds behave alike and differ in their paths and key prefix. The handlers capture
    // `kind` by value, since these objects are gone after the loop.
    for (const Kind& kind :
         {Kind{"", "leaderboard/{}/{}/v3", "leaderboard", "leaderboards"},
          Kind{"WC.", "weekly_challenge/{}/{}", "weekly_challenge", "leaderboards/challenges"}}) {
        service.Route("POST /v1/score/create/in/" + kind.upload, [this, kind](const Request& request) {
            if (!request.files.contains("savefile")) return Reply{422};
            // The second part of the path tells whether the bridge broke; any word but "broken"
            // counts as unbroken.
            AddScore(kind.prefix + request.parameters[0],
                     {request.user->id, request.user->name, std::stoi(request.Field("value")),
                      request.parameters[1] == "broken"});
            return Reply{200};
        });
        service.Route("GET /v1/" + kind.board + "/{}/read/own/ranks", [this, kind](const Request& request) {
            return Reply::Of(OwnRanks(kind.prefix + request.parameters[0], request.user->id));
        });
        service.Route("GET /content/manifests/" + kind.manifests + "/scores/{}.json",
                      [this, kind](const Request& request) {
                          const std::string levelId = kind.prefix + request.parameters[0];
                          // A level is known from its first score on; before that there is no list
                          // to publish.
                          return m_Scores.contains(levelId) ? Reply::Of(TopLists(levelId)) : Reply{404};
                      });
    }
    service.Route("GET /content/manifests/leaderboards/buckets/collated.bin",
                  [this](const Request&) { return Reply::Of(CampaignBuckets()); });
    service.Route("GET /content/manifests/leaderboards/challenges/buckets/collated.json",
                  [this](const Request&) { return Reply::Of(ChallengeBuckets()); });
    service.Route("GET /content/manifests/weeklyChallenges.json",
                  [this](const Request&) { return Reply::Of(m_Challenges); });
}

// The numbers start at 1 in each call, so a second crowd on the same level has the same players,
// and only their best scores count. `tie` must not be 0.
void RankingRoutes::AddCrowd(const std::string& levelId, int count, int firstScore, int step, int tie) {
    for (int i = 0; i < count; i++) {
        const std::string number = std::to_string(i + 1);
        // With a first score of 1000, a step of 10 and a tie of 2, the values are 1000, 1000,
        // 1010, 1010.
        AddScore(levelId, {"p" + number, "Builder " + number, firstScore + i / tie * step, i % 3 == 2});
    }
}

void RankingRoutes::AddChallenge(int week, engine::Bytes payload, engine::Bytes preview) {
    m_Challenges.Add(JsonWith({{"id", "c" + std::to_string(week)},
                               {"week", week},
                               {"payload", m_Service.Store(std::move(payload))},
                               {"preview", m_Service.Store(std::move(preview))}}));
}

std::optional<int> RankingRoutes::BestOf(const std::string& levelId, const std::string& ownerId) const {
    // Counts broken bridges too.
    const RankedScores scores = Ranked(levelId, false);
    const auto own = std::ranges::find(scores, ownerId, &Score::ownerId);
    return own == scores.end() ? std::nullopt : std::optional(own->value);
}

RankedScores RankingRoutes::Ranked(const std::string& levelId, bool unbroken) const {
    RankedScores sorted = m_Scores.contains(levelId) ? m_Scores.at(levelId) : RankedScores(), ranked;
    // Stable, so of two equal scores the one that came first ranks higher.
    std::ranges::stable_sort(sorted, {}, &Score::value);
    // Scores come in rising order, so an owner's first insertion is the best score. Broken ones
    // must be skipped before the insertion, or they would use up the owner's place: with 900
    // broken and 950 unbroken, a player has 900 in "any" and 950 in "unbroken".
    std::set<std::string> owners;
    for (const Score& score : sorted)
        if (!(unbroken && score.didBreak) && owners.insert(score.ownerId).second) ranked.push_back(score);
    return ranked;
}

Json RankingRoutes::TopLists(const std::string& levelId) const {
    Json lists = Json::NewObject();
    for (const auto& [key, unbroken] : BothLists) {
        const RankedScores scores = Ranked(levelId, unbroken);
        Json rows = Json::NewArray();
        for (size_t i = 0; i < std::min<size_t>(scores.size(), 1000); i++)
            rows.Add(
                JsonWith({{"id", "s" + scores[i].ownerId},
                          {"owner", JsonWith({{"id", scores[i].ownerId}, {"display_name", scores[i].name}})},
                          {"value", scores[i].value},
                          {"didBreak", scores[i].didBreak}}));
        // Counts all ranked players, also those beyond the 1000 rows.
        const Json metadata = JsonWith({{"uniqueRanksCount", static_cast<int>(scores.size())}});
        lists.Add(key, JsonWith({{"top1000", rows}, {"metadata", metadata}}));
    }
    return lists;
}

Json RankingRoutes::OwnRanks(const std::string& levelId, const std::string& ownerId) const {
    Json ranks = Json::NewObject();
    for (const auto& [key, unbroken] : BothLists) {
        const RankedScores scores = Ranked(levelId, unbroken);
        const auto own = std::ranges::find(scores, ownerId, &Score::ownerId);
        // A list in which the player has no score is left out of the reply. Players with equal
        // scores still get different ranks.
        if (own != scores.end())
            ranks.Add(
                key, JsonWith({{"rank", static_cast<int>(own - scores.begin()) + 1}, {"value", own->value}}));
    }
    return ranks;
}

engine::Bytes RankingRoutes::CampaignBuckets() const {
    engine::Bytes bytes;
    for (const auto& [levelId, scores] : m_Scores) {
        if (levelId.starts_with("WC.")) continue;
        // The id goes in as bare bytes, without a length or an end mark. The 100 buckets of "any"
        // follow, then the 100 of "unbroken".
        bytes.insert(bytes.end(), levelId.begin(), levelId.end());
        for (const bool unbroken : {false, true})
            for (const auto& bucket : BucketsOf(Ranked(levelId, unbroken))) {
                // An empty bucket takes one number and a full one four. A reader can tell them
                // apart by the first, as ranks start at 1.
                if (!bucket) ByteSerializer::SerializeInt(bytes, -1);
                for (size_t i = 0; bucket && i < bucket->size(); i++)
                    ByteSerializer::SerializeInt(bytes, (*bucket)[i]);
            }
    }
    return bytes;
}

Json RankingRoutes::ChallengeBuckets() const {
    Json challenges = Json::NewObject();
    for (const auto& [levelId, scores] : m_Scores) {
        if (!levelId.starts_with("WC.")) continue;
        Json lists = Json::NewObject();
        for (const auto& [key, unbroken] : BothLists) {
            Json list = Json::NewArray();
            // Empty buckets keep their place in the list, so that it always has 100 elements and
            // the index tells the bucket.
            for (const auto& bucket : BucketsOf(Ranked(levelId, unbroken)))
                list.Add(bucket ? JsonWith({{"startRank", (*bucket)[0]},
                                            {"endRank", (*bucket)[1]},
                                            {"startValue", (*bucket)[2]},
                                            {"endValue", (*bucket)[3]}})
                                : Json());
            lists.Add(key, list);
        }
        // Cuts off "WC.", so "WC.c7" is published under the challenge's own id, "c7".
        challenges.Add(levelId.substr(3), lists);
    }
    return challenges;
}
