#include "online/rankings/LeaderboardBuckets.h"

#include <cctype>
#include <chrono>
#include <stdexcept>

#include "engine/core/Log.h"
#include "foundation/ByteSerializer.h"
#include "online/client/WebRequest.h"
#include "online/rankings/Manifests.h"

namespace {

// The campaign's manifest is a sequence of records. Each has a level's id, its "any" list and its "unbroken"
// list; the second or both lists may be missing. Nothing marks a missing list, but a list begins with rank 1
// or an empty slot, and no level id reads as one of these numbers. All Read functions throw std::out_of_range
// at the end of the bytes.
class BucketFileReader {
  public:
    explicit BucketFileReader(ByteSerializer::Source bytes) : m_Bytes(bytes) {}

    bool IsAtEnd() const { return m_Offset + 1 >= m_Bytes.size(); }  // a single last byte may be a line break

    std::string ReadLevelId() {
        std::string id(LevelIdLength, ' ');
        for (char& letter : id) {
            letter = static_cast<char>(ByteSerializer::DeserializeByte(m_Bytes, m_Offset));
            // Otherwise a web page would count as a row of levels without lists.
            if (!std::isalnum(static_cast<unsigned char>(letter))) throw std::out_of_range("No level id");
        }
        return id;
    }

    bool IsAtList() const {
        if (IsAtEnd()) return false;
        size_t ahead = m_Offset;
        const int first = ByteSerializer::DeserializeInt(m_Bytes, ahead);
        return first == 1 || first == EmptySlot;
    }

    LeaderboardBuckets::Level::Buckets ReadList() {
        LeaderboardBuckets::Level::Buckets list(LeaderboardBuckets::NUM_BUCKETS);
        for (auto& slot : list)
            if (const int startRank = ReadInt(); startRank != EmptySlot)
                slot = ResponseData::LeaderboardBucket{startRank, ReadInt(), ReadInt(), ReadInt()};
        return list;
    }

  private:
    static constexpr size_t LevelIdLength = 5;
    static constexpr int EmptySlot = -1;

    int ReadInt() { return ByteSerializer::DeserializeInt(m_Bytes, m_Offset); }

    ByteSerializer::Source m_Bytes;
    size_t m_Offset = 0;
};

}  // namespace

void LeaderboardBuckets::DownloadAsync() {
    const auto onReply = [](const engine::HttpReply& reply) {
        const std::string warning = "Download leaderboard buckets failed with error '{0}'";
        m_NumActiveDownloads--;
        if (reply.HasFailed()) return Manifests::Warn(warning, WebRequest::GetErrorMessage(reply));
        if (reply.body.empty()) return;
        if (!ReadBinaryManifest(reply.body))
            return Manifests::Warn(warning, "The file is damaged or another one");
        engine::LogInfo("Download leaderboard buckets success");
        m_DownloadSuccess = true;
    };
    m_NumActiveDownloads++;
    engine::Http::Get(Manifests::Address("leaderboards/buckets/collated.bin"), onReply,
                      DOWNLOAD_TIMEOUT_SECONDS);
}

bool LeaderboardBuckets::ReadBinaryManifest(std::span<const uint8_t> bytes) {
    using namespace std::chrono;
    const auto start = steady_clock::now();
    try {
        BucketFileReader file(bytes);
        do {
            Level& level = m_Levels[file.ReadLevelId()] = {};
            for (Level::Buckets* list : {&level.m_Any, &level.m_Unbroken}) {
                if (!file.IsAtList()) break;
                *list = file.ReadList();
                level.ComputeFirstStartScoresPastRank1000();
            }
        } while (!file.IsAtEnd());
    } catch (const std::out_of_range&) {
        return false;
    }
    const auto elapsed = duration_cast<milliseconds>(steady_clock::now() - start);
    engine::LogInfo("BUCKETS BINARY LOAD TIME: " + std::to_string(elapsed.count()) + "ms");
    return true;
}

void LeaderboardBuckets::DownloadWeeklyChallengesBucketsAsync() {
    DownloadWeeklyChallengesAsync(Manifests::Address("leaderboards/challenges/buckets/collated.json"));
}

void LeaderboardBuckets::DownloadWeeklyChallengesAsync(const std::string& url) {
    const auto onReply = [](const engine::HttpReply& reply) {
        m_NumActiveDownloads--;
        const auto json = Manifests::ReadJson(
            reply, "Download weekly challenge buckets failed with error '{0}'", &engine::Json::IsObject);
        if (!json) return;
        engine::LogInfo("Download weekly challenge buckets success");
        ResponseData::LeaderboardBucketsCollated().Populate(*json);  // stores the buckets in m_Levels
    };
    m_NumActiveDownloads++;
    engine::Http::Get(url, onReply, DOWNLOAD_TIMEOUT_SECONDS);
}

const LeaderboardBuckets::Level* LeaderboardBuckets::GetCached(const std::string& levelId) {
    const auto found = m_Levels.find(levelId);
    return found == m_Levels.end() ? nullptr : &found->second;
}
