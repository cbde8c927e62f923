/*
 * Copies leaderboard replies, already parsed as JSON, into records. Replies with an "any" and an
 * "unbroken" part have both read in the same way, so a change to the reading of one list belongs
 * in the other too. What a reply lacks ends up as zero, an empty text or an empty optional, and
 * nothing here reports an error.
 */
#include "online/client/LeaderboardRecords.h"

#include "engine/content/FieldValues.h"
#include "foundation/ParseNumber.h"
#include "online/client/ReplyReaders.h"

FIELDS_OF(ResponseData::LeaderboardRankAndScore, rank, score, did_break)

namespace ResponseData {

using engine::Json;

namespace {

// Some ranks in the manifests are texts instead of numbers.
int ReadRank(const Json& json, std::string_view key) {
    // A rank sent as a text reads as 0 here and goes on to the text parser, so 1500 and "1500"
    // both give 1500. A rank that is neither gives 0.
    if (const int number = ParseIntSafe(json, key)) return number;
    return ParseWholeNumber(json[key].AsText()).value_or(0);
}

void ReadTopList(const Json& json, LeaderboardScoreItems& rows, int& uniqueRankCounts,
                 LeaderboardDownloadReponse::ByOwnerId& byOwnerId) {
    rows = ReadList(json["top1000"], ReadShared<LeaderboardScoreItem>);
    uniqueRankCounts = ParseIntSafe(json["metadata"], "uniqueRanksCount");
    // The map shares its rows with the list. If an owner occurs twice, the first row stays, which
    // is the better one in a list sorted best first.
    for (const auto& row : rows) byOwnerId.try_emplace(row->ownerId, row);
}

}  // namespace

void LeaderboardScoreItem::Populate(const Json& json) {
    ownerId = ParseStringSafe(json["owner"], "id");
    scoreId = ParseStringSafe(json, "id");
    displayName = ShortLine(ParseStringSafe(json["owner"], "display_name"));
    score = ParseIntSafe(json, "value");
    didBreak = ParseBoolSafe(json, "didBreak");
}

void LeaderboardRankAndScore::Populate(const Json& json) {
    rank = ParseIntSafe(json, "rank");
    score = ParseIntSafe(json, "value");
}

void LeaderboardSubmitScoreResponse::Populate(const Json& json) {
    any = ReadUnlessNull<LeaderboardRankAndScore>(json["any"]);
    unbroken = ReadUnlessNull<LeaderboardRankAndScore>(json["unbroken"]);
}

void LeaderboardDownloadReponse::Populate(const Json& json) {
    ReadTopList(json["any"], any, anyUniqueRankCounts, anyByOwnerId);
    ReadTopList(json["unbroken"], unbroken, unbrokenUniqueRankCounts, unbrokenByOwnerId);
}

void LeaderboardBucket::Populate(const Json& json) {
    m_StartRank = ReadRank(json, "startRank");
    m_EndRank = ReadRank(json, "endRank");
    m_StartScore = ParseIntSafe(json, "startValue");
    m_EndScore = ParseIntSafe(json, "endValue");
}

void LeaderboardBucketsForLevel::Populate(const Json& json) {
    // A null bucket becomes an empty entry instead of being dropped, because the position in the
    // list stands for the percent.
    m_Any = ReadList(json["any"], ReadUnlessNull<LeaderboardBucket>);
    m_Unbroken = ReadList(json["unbroken"], ReadUnlessNull<LeaderboardBucket>);
    // Comes last, because it works on the two lists just read.
    ComputeFirstStartScoresPastRank1000();
}

}  // namespace ResponseData
