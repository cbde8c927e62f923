/*
 * Checks how replies of the service become records and pictures. Reply text goes through
 * ParseReply and then Read, which fills a record even where members are null, absent or of another
 * type, so odd JSON goes in and the results of the records' own methods are compared. Later tests
 * hand raw bytes to DecodePicture. The last one lets records load previews from two WebService
 * instances, and judges the downloads after Settle has let them end.
 */
#include "online/client/ResponseData.h"

#include <gtest/gtest.h>

#include "engine/core/Limits.h"
#include "engine/render/PictureFile.h"
#include "engine/render/Texture.h"
#include "foundation/Localize.h"
#include "online/client/ReplyReaders.h"
#include "online/workshop/PersistentWorkshopItems.h"
#include "progress/CampaignWorlds.h"
#include "tests/engine/render/Jpeg.h"
#include "tests/online/service/WebService.h"

namespace {

using engine::Bytes;
namespace Data = ResponseData;

template <class Record>
Record ReadText(std::string_view text) {
    return Data::Read<Record>(Data::ParseReply(text));
}

TEST(Replies, TheReadersTakeAnyValue) {
    // Each row holds a reply, then what the string reader and the int reader make of it when asked
    // for "a" or else "b". The second name counts only if the first is absent: null under "a"
    // gives "" and 0, although "b" is 5. Fractions are cut towards zero, so -2.75 becomes -2, and
    // -1e30 stops at INT32_MIN. An array or an unclosed object reads as if it had no members.
    const std::tuple<const char*, const char*, int> cases[] = {
        {R"({"a":"x\/\u00e9\\n"})", "x/é\\n", 0},
        {R"({"a":12,"a":13,"b":14})", "12", 12},
        {R"({"b":-2.75})", "-2.75", -2},
        {R"({"a":null,"b":5})", "", 0},
        {R"({"a":true})", "0", 0},
        {R"({"a":12345678})", "1.234568E+07", 12345678},
        {R"({"a":1600000001})", "1.6E+09", 1600000000},  // large numbers pass through a float
        {R"({"a":-1e30})", "-1E+30", INT32_MIN},
        {"[1]", "", 0},
        {R"({"a":1)", "", 0}};
    for (const auto& [reply, text, number] : cases) {
        const engine::Json json = Data::ParseReply(reply);
        EXPECT_EQ(Data::ParseStringSafe(json, "a", "b"), text) << reply;
        EXPECT_EQ(Data::ParseIntSafe(json, "a", "b"), number) << reply;
    }
    // ParseStringSafe took the first of two equal names above, 12 and not 13. ExtractString passes
    // over the number here and returns the string after it.
    EXPECT_EQ(Data::ExtractString(Data::ParseReply(R"({"a":1,"a":"x"})"), "a"), "x");
}

TEST(Replies, APageOfLevels) {
    // The entries mix two spellings of the counts, scoreCount with subscribers and score_count
    // with raw_subscribers_count. The rates are 7 / 10 = 0.7, then 15 / 10, which is capped at
    // 1.0, and 0.0 for the entry that has no subscribers to divide by.
    const auto page = ReadText<Data::ItemList>(R"({"data":[
        {"id":12,"leaderboard_id":"L","scoreCount":7,"subscribers":10,"ownedBy":{"id":"u1","display_name":"Ada"},
         "tags":["hydraulics","springs","hydraulic-controller"],"metadata":{"size":3,"budget":"Unlimited"}},
        {"score_count":15,"raw_subscribers_count":10,"tags":["none"],"metadata":{"budget":"$5"},"payload":5},
        {"scoreCount":7,"ownedBy":null}]})");
    ASSERT_EQ(page.data.size(), 3u);
    EXPECT_FALSE(page.meta);
    EXPECT_FALSE(page.links);
    // Joins four text fields into one, so that a single comparison covers them. The numeric id 12
    // arrives as "12", while the numeric payload 5 of the second entry adds nothing. An ownedBy
    // that is null still leaves an owner with an empty name to read.
    const auto told = [&](size_t i) {
        const Data::Item& item = *page.data[i];
        return std::tuple(item.id + item.leaderboardId + item.ownedBy.displayName + item.payload,
                          item.CalculateWinRate(), item.tags.FormatAsCommaDelimited(),
                          item.GetFormattedBudget());
    };
    EXPECT_EQ(told(0), std::tuple("12LAda", 0.7f, "springs, hydraulic-controller",
                                  Localize::Get("UI_UNLIMITED_BUDGET")));
    EXPECT_EQ(told(1), std::tuple("", 1.0f, "", "$5"));
    EXPECT_EQ(told(2), std::tuple("", 0.0f, "", ""));
}

TEST(Replies, AReplayIsNamedAfterItsLevel) {
    CampaignWorlds::Init();
    const CampaignWorld& world = CampaignWorlds::Instance().m_Worlds[0];
    // Builds a reply that names a campaign level by its ids and also carries the item title "No".
    // The title must lose against the level's own localized name.
    const auto inCampaign = [&](const CampaignLevel& level) {
        return R"({"item":{"title":"No"},"leaderboard":{"id":")" + level.m_Id + R"(","world":{"id":")" +
               world.m_Id + R"("}}})";
    };
    const std::string worldName = Localize::Get(world.m_DisplayNameLocID);
    // Each row is a reply, the level's name and the world's name. A leaderboard with unknown ids
    // falls back to the name in the reply and to "Workshop" as its world. Without a leaderboard
    // the item's title or the week's number is used, and no world is named.
    const std::string cases[][3] = {
        {inCampaign(world.m_Levels[1]), world.m_Levels[1].GetLocalizedDisplayNameWithPrefix(), worldName},
        {inCampaign(world.m_ChallengeLevels[0]),
         world.m_ChallengeLevels[0].GetLocalizedDisplayNameWithPrefix(), worldName},
        {R"({"leaderboard":{"id":"x","name":"Far","world":{"id":"y"}}})", "Far", "Workshop"},
        {R"({"leaderboard":null,"item":{"title":"Gorge"}})", "Gorge", ""},
        {R"({"weeklyChallenge":{"id":12,"week":3}})", Localize::Get("UI_WEEKLY_CHALLENGE_OLD", "3"), ""},
        {"{}", "", ""}};
    for (const auto& [reply, level, place] : cases) {
        SCOPED_TRACE(reply);
        const auto entry = ReadText<Data::GalleryItem>(reply);
        EXPECT_EQ(entry.GetLevelName(), level);
        EXPECT_EQ(entry.GetWorldName(), place);
    }
    // Row 4 is the weekly challenge. Reading it also makes a workshop item, whose leaderboard id
    // is the challenge's id 12 behind the prefix "WC.".
    const auto challenge = ReadText<Data::GalleryItem>(cases[4][0]).workshopItem;
    EXPECT_EQ(challenge->leaderboardId + " by " + challenge->ownedBy.displayName, "WC.12 by Tarnwick");
}

TEST(Replies, TopListsAndBuckets) {
    // Both entries belong to owner 7. The list keeps the two of them, but the lookup by owner
    // keeps the first, with score 100 and not 200. The group "unbroken" is absent from the reply
    // and reads as an empty list.
    const auto lists =
        ReadText<Data::LeaderboardDownloadReponse>(R"({"any":{"metadata":{"uniqueRanksCount":2},
        "top1000":[{"owner":{"id":7},"value":100},{"owner":{"id":7},"value":200}]}})");
    EXPECT_EQ(std::tuple(lists.any.size(), lists.anyUniqueRankCounts, lists.unbroken.size()),
              std::tuple(2u, 2, 0u));
    EXPECT_EQ(lists.anyByOwnerId.at("7")->score, 100);

    // A null bucket keeps its place in the list, so the real one stays at index 1 and users must
    // check for null. Ranks may come as strings: "1001" is read as 1001, but "12x" isn't a whole
    // number and gives 0.
    const auto buckets = ReadText<Data::LeaderboardBucketsForLevel>(
        R"({"any":[null,{"startRank":"1001","endRank":"12x","startValue":5}]})");
    ASSERT_EQ(buckets.m_Any.size(), 2u);
    ASSERT_FALSE(buckets.m_Any[0]);
    EXPECT_EQ(std::pair(buckets.m_Any[1]->m_StartRank, buckets.m_Any[1]->m_EndRank), std::pair(1001, 0));
}

TEST(Replies, PicturesAreWholeAndNotTooLargeOrNone) {
    const int most = engine::Limits::pictureSide;
    engine::Texture whiteAboveBlack(most, 16, engine::Color::White());
    // Clears the first 8 rows, with 4 bytes for each pixel. Row 0 is the lowest, as the checks of
    // (0, 15) and (most - 1, 0) show, so a decoder that forgot to turn the picture over would swap
    // the colours.
    std::fill_n(whiteAboveBlack.Pixels(), most * 8 * 4, uint8_t{0});
    const Bytes jpeg = JpegOf(whiteAboveBlack), png = engine::Texture(2, most).ToPng();
    const auto picture = engine::DecodePicture(jpeg);
    ASSERT_TRUE(picture);
    ASSERT_TRUE(engine::DecodePicture(png));
    EXPECT_EQ(picture->GetPixel(0, 15), engine::Color::White());
    EXPECT_EQ(picture->GetPixel(most - 1, 0), engine::Color::Black());

    // The 40 bytes reach beyond the 12 of a PNG's closing chunk, so more than the end mark is
    // lost.
    const auto cut = [](const Bytes& file) { return Bytes(file.begin(), file.end() - 40); };
    // The last two files are whole, but one pixel beyond the limit, the JPEG in height and the PNG
    // in width. The width of `most` was accepted above, so the limit itself is still allowed.
    for (const Bytes& file : {Bytes(), Bytes{0xFF, 0xD8}, Bytes(50, 'x'), cut(jpeg), cut(png),
                              JpegOf(engine::Texture(8, most + 1)), engine::Texture(most + 1, 2).ToPng()})
        EXPECT_FALSE(engine::DecodePicture(file)) << file.size();
}

TEST(Replies, NothingButItsPictureIsUnpackedFromAPng) {
    // The header says that the picture has 64 by 64 pixels, but the rows after it are those of one with
    // `side` by `side`.
    const auto pngOf = [](int side, const Bytes& extraChunk) {
        // A PNG begins with 8 bytes of signature and a header chunk of 25: 4 for the length, 4 for
        // the type, 13 of data and 4 for the checksum.
        constexpr int HeaderEnd = 33;
        Bytes file = engine::Texture(64, 64).ToPng();
        const Bytes rows = engine::Texture(side, side).ToPng();
        file.resize(HeaderEnd);
        file.insert(file.end(), extraChunk.begin(), extraChunk.end());
        file.insert(file.end(), rows.begin() + HeaderEnd, rows.end());
        return file;
    };
    // The decoder would fail at this chunk if it looked at it.
    EXPECT_TRUE(engine::DecodePicture(pngOf(64, {0, 0, 0, 0, 'B', 'O', 'M', 'B', 0, 0, 0, 0})));
    // Rows for 256 by 256 pixels hold far more than the header's 64 by 64 allow, and must be
    // refused rather than unpacked.
    EXPECT_FALSE(engine::DecodePicture(pngOf(256, {})));
}

TEST(Replies, PreviewsTakeTheTokenOnlyToTheServiceAndOutliveNoRecord) {
    WebService service, foreign(WebService::Role::Foreign);
    const std::string token = service.SignIn("Ada").token;
    // Asks twice in a row on purpose. The second call must not start another download, which the
    // count of one request at the foreign service confirms.
    const auto load = [](const std::string& address) {
        const auto item = std::make_shared<Data::Item>();
        item->payload = item->preview.payload = address;
        item->LoadPreviewImageAsync();
        item->LoadPreviewImageAsync();
        return item;
    };
    const Bytes png = engine::Texture(4, 2, engine::Color::White()).ToPng();
    const auto near = load(service.Store(png)), far = load(foreign.Store(png));
    const auto damaged = load(service.StoreAt("/damaged", "no picture")), local = load("file:///etc/passwd");
    load(service.StoreAt("/forgotten", ""));  // this record is gone before its picture arrives

    const auto entry = std::make_shared<Data::GalleryItem>();
    int ended = 0;
    entry->videoPreview = service.Store(JpegOf(engine::Texture(8, 8)));
    entry->EventPreviewLoaded.Add([&] { ended++; });
    entry->AsyncLoadPreviewTexture();
    service.Settle();

    EXPECT_TRUE(near->m_PreviewTexture);
    EXPECT_TRUE(far->m_PreviewTexture);
    EXPECT_TRUE(entry->previewTexture);
    EXPECT_EQ(near->m_PreviewData, png);
    EXPECT_TRUE(damaged->LoadPreviewFailed());
    EXPECT_TRUE(local->LoadPreviewFailed());
    EXPECT_EQ(service.Last("/files/1").authorization, "Bearer " + token);
    ASSERT_EQ(foreign.Count(""), 1);
    EXPECT_EQ(foreign.Last("").authorization, std::nullopt);  // the token is for the game's own service alone

    // A failed reload also ends the loading: the flag is cleared and the event fires a second
    // time, so listeners don't wait forever. The picture from before is dropped.
    service.AnswerNext("", {500});
    entry->AsyncLoadPreviewTexture();
    service.Settle();
    EXPECT_FALSE(entry->previewTexture);
    EXPECT_FALSE(entry->loadingPreviewTexture);
    EXPECT_EQ(ended, 2);

    // A downloaded level shows its stored picture at once, and keeps it when no newer one can be loaded.
    local->id = "7";
    // The record's own address can't be loaded, so what it shows from here on can only be the
    // stored picture.
    PersistentWorkshopItems::Create(local, png, png);
    local->LoadPreviewImageAsync();
    ASSERT_TRUE(local->m_PreviewTexture);
    EXPECT_TRUE(local->m_PreviewLoading);
    EXPECT_EQ(local->m_PreviewTexture->GetPixel(3, 1), engine::Color::White());
    service.Settle();
    EXPECT_FALSE(local->LoadPreviewFailed());

    Bytes spoilt = png;
    // Counted from the end, 12 bytes are the closing chunk and 4 the checksum of the chunk before
    // it, so byte 20 lies in that chunk's data.
    spoilt[spoilt.size() - 20]++;  // the end of the compressed rows
    // Without this, the picture from the earlier load would still be there and hide that the
    // stored one is refused.
    local->m_PreviewTexture = nullptr;
    PersistentWorkshopItems::Create(local, spoilt, png);
    local->LoadPreviewImageAsync();
    EXPECT_FALSE(local->m_PreviewTexture);
}

}  // namespace
