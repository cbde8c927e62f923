/*
 * Feeds damaged data into the places where the game takes it from outside: service replies,
 * bridges suggested on a stream, cached tokens, pictures and videos. Each test gives
 * Trial::PlayCases a function that plays one case, and the random choices in it come from that
 * case's Damage object. The sources themselves stay whole; copies are hurt on their way into the
 * game, either by the service's changeReply hook or just before they are sent, written or decoded.
 * Some tests only have to get through, while those for suggestions and tokens also check that the
 * game still works afterwards.
 */
#include <zlib.h>

#include "engine/net/Video.h"
#include "engine/render/PictureFile.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "foundation/Serialize.h"
#include "foundation/utils/Utils.h"
#include "online/client/AuthenticationProvider.h"
#include "online/client/TnManager.h"
#include "online/gallery/Gallery.h"
#include "online/rankings/LeaderBoards.h"
#include "online/rankings/LeaderboardBuckets.h"
#include "online/rankings/WeeklyChallenges.h"
#include "online/workshop/Workshop.h"
#include "online/workshop/WorkshopCaches.h"
#include "records/level/SandboxLayoutData.h"
#include "streaming/KeloTwitch.h"
#include "tests/engine/render/Jpeg.h"
#include "tests/online/service/CampaignRoutes.h"
#include "tests/online/service/GalleryRoutes.h"
#include "tests/online/service/RankingRoutes.h"
#include "tests/streaming/LiveStream.h"
#include "tests/trials/Trial.h"
#include "tests/ui/menus/Menus.h"
#include "ui/online/gallery/Panel_Gallery.h"
#include "ui/online/rankings/Panel_Leaderboards.h"
#include "ui/online/rankings/Panel_WeeklyChallenges.h"
#include "ui/online/workshop/Panel_Workshop.h"

using engine::Bytes;
using engine::Json;

namespace {

// Leaves about one reply in three whole, so that a visit can get far enough for damage to meet
// later requests too. A body that parses as JSON is first hurt as a tree, which changes what it
// says but keeps its syntax. The raw text is hurt afterwards, and that may break the syntax as
// well. Other bodies get only the second step.
void HurtReply(WebService::Reply& reply, Damage& damage) {
    if (damage.dice.Below(3) == 0) return;
    std::string error;
    const Json tree = Json::Parse(reply.body, error);
    if (error.empty()) reply.body = damage.Hurt(tree, Damage::Types::Any).ToText();
    reply.body = damage.Hurt(reply.body);
}

// Looks through the workshop, the rankings and the gallery while the service's replies are damaged. The game
// must not crash or log an error.
class SpoiltReplies : public Menus {
  protected:
    // Runs while changeReply is still unset, so the service is filled and the player signed in
    // without damage. All cases of the test share these contents.
    void SetUp() override {
        Menus::SetUp();
        Workshop::Init();
        const auto& ada = service.SignIn("Ada");
        const Bytes level = Utils::ZipPayload(*engine::ReadFile(engine::ShippedPath("Levels/1-01.layout")));
        const Bytes picture = *engine::ReadFile(engine::ShippedPath("LevelThumbnails/1-01.png"));
        for (const char* title : {"Creek", "Arch", "Bay"}) levels.Add(ada, title, level, picture);
        campaigns.Add(ada, "Journey", {"i1", "i2", "i3"});
        rankings.AddCrowd(LevelId(), 1200, 1000, 1);
        rankings.AddChallenge(1, level, picture);
        for (int i = 0; i < 3; i++) gallery.Add({.ownerId = ada.id, .levelId = LevelId()});
    }

    static const std::string& LevelId() { return World(1).m_Levels[0].m_Id; }

    // Clicks if there is something to click: a damaged reply may have left the widget out.
    void Try(std::string_view path) {
        // Click returns an empty text on success and a complaint otherwise, which is dropped here
        // on purpose.
        static_cast<void>(engine::Driver::Click(path));
        Settle();
        service.Settle();
    }

    void VisitWorkshop() {
        // Without this, a later case could show what an earlier one had fetched, and no damaged
        // reply would be read.
        WorkshopCaches::ClearAll();
        Hub().m_Workshop->Open();
        for (const char* tab : {"Featured", "Campaign", "Levels"}) {
            Try(std::string("Workshop/") + tab + "TabButton");
            Try("Workshop/ImageButton");
            Try("WorkshopItemPanel/PlayButton");
            // PlayButton may have led into a level. Then the visit returns to the main menu and
            // ends there; otherwise the next tab has its turn.
            if (State() == GameState::MAIN_MENU) continue;
            GoTo(GameState::MAIN_MENU);
            return;
        }
        Hub().m_Workshop->Close(false);
    }

    void VisitRankings() {
        LeaderboardBuckets::DownloadAsync();
        WeeklyChallenges::Init();
        LeaderBoards::DownloadLeaderboard(LevelId());
        Hub().m_Leaderboards->Open(LevelId());
        // The condition is never true, so this runs until everything is answered.
        static_cast<void>(service.SettleUntil([] { return LeaderBoards::UpdateManual(), false; }));
        Hub().m_Leaderboards->Close();
        // Week 1 is the challenge added in SetUp. Its reply may have been damaged, so the panel
        // has to cope with whatever the lookup returns.
        Hub().m_WeeklyChallenges->Open(WeeklyChallenges::GetWeeklyChallengeByWeek(1));
        // The comma lets the condition call UpdateManual each time it is asked, before it yields
        // false. That keeps the rankings moving while the service settles.
        static_cast<void>(service.SettleUntil([] { return LeaderBoards::UpdateManual(), false; }));
        Hub().m_WeeklyChallenges->Close();
    }

    void VisitGallery() {
        Gallery::ClearCache();
        Hub().m_Gallery->Open();
        Settle();
        service.Settle();
        Try("Gallery/ThumbnailButton");
        Hub().m_Gallery->Close();
    }

    // Has to stay above the references, because members are initialised in this order and each
    // Area call needs the finished service.
    WebService service;
    ItemRoutes& levels = service.Area<ItemRoutes>();
    CampaignRoutes& campaigns = service.Area<CampaignRoutes>();
    RankingRoutes& rankings = service.Area<RankingRoutes>();
    GalleryRoutes& gallery = service.Area<GalleryRoutes>();
};

TEST_F(SpoiltReplies, Replies) {
    Trial::PlayCases([this](Damage& damage) {
        // The hook holds a reference to this case's damage, so it must not outlive the case.
        service.changeReply = [&](WebService::Reply& reply) { HurtReply(reply, damage); };
        switch (damage.dice.Below(3)) {
            case 0:
                VisitWorkshop();
                break;
            case 1:
                VisitRankings();
                break;
            default:
                VisitGallery();
        }
        // Taken away before settling, so that replies still under way arrive whole and the next
        // case begins with nothing pending.
        service.changeReply = {};
        Settle();
        service.Settle();
    });
}

// Damages the bridges that a stream's viewers suggest, and the files that keep a player signed in.
class SpoiltSuggestions : public LiveStream {};

TEST_F(SpoiltSuggestions, Suggestions) {
    GoLive();
    Trial::PlayCases([this](Damage& damage) {
        service.Serve();  // or the stream would end after a minute
        const auto suggestion = Suggest("Mallory", damage.HurtRecord(Truss("good")));
        // A suggestion that didn't come through ends the case. One that did has to be loadable, so
        // both clicks below must succeed.
        if (!suggestion) return;
        engine::Driver::RunFrames();
        EXPECT_EQ(engine::Driver::Click("KeloTwitchMain/NotificationsButton"), "");
        engine::Driver::RunFrames(5);
        EXPECT_EQ(engine::Driver::Click("KeloTwitchBridge/LoadBridgeButton"), "");
        // Loading alone wouldn't show whether the physics can bear the damaged bridge, so it also
        // runs for 15 long frames.
        StartRun();
        engine::Driver::RunFrames(15, 0.1);
        StopRun();
    });
}

TEST_F(SpoiltSuggestions, Tokens) {
    Trial::PlayCases([this](Damage& damage) {
        service.SignOut();
        TnManager& client = *TnManager::m_Instance;
        auto& provider =
            engine::SceneObject::Make("Provider", &client.Object()).Add<AuthenticationProvider>();
        for (const char* name : {TnManager::CACHED_TOKEN_FILENAME, KeloTwitch::CACHED_TOKEN_FILENAME}) {
            const Json token(name == TnManager::CACHED_TOKEN_FILENAME ? service.AccountOf("Ada").token
                                                                      : StreamRoutes::Key);
            // Half of the tokens are hurt twice, first as a JSON value and then as text; the
            // others only as text. Both files are written before anything below reads the cached
            // key.
            ASSERT_TRUE(engine::WriteTextFile(
                engine::PersistentPath(name),
                damage.Hurt(damage.dice.Below(2) ? damage.Hurt(token, Damage::Types::Any).AsText()
                                                 : token.AsText())));
        }
        // Clears what an earlier case may have left, so that m_Authorized depends on the key
        // loaded next.
        KeloTwitch::DeAuthorize();
        KeloTwitch::LoadCachedKey();
        if (KeloTwitch::m_Authorized) KeloTwitch::StartStream();
        service.Settle();
        if (KeloTwitch::m_StreamStarted) KeloTwitch::StopStream();
        // If the damaged token didn't get the client to Ready, a whole one is handed over. In both
        // cases the last bootstrap request has to come from the right account.
        if (client.m_State != TnManager::State::Ready) provider.Authenticated(service.AccountOf("Ada").token);
        service.Settle();
        EXPECT_EQ(service.Last("bootstrap").user, &service.AccountOf("Ada"));
    });
}

// Corrects the checksums of a damaged PNG.
// Otherwise a decoder stops at the first wrong one, and the rest isn't tested.
void MendChecksums(Bytes& png) {
    // Reads the highest byte first: 0, 0, 1, 2 gives 258. A first byte of 128 or more makes the
    // int negative, which the cast to uint32_t below undoes.
    const auto number = [](uint8_t* at) { return at[0] << 24 | at[1] << 16 | at[2] << 8 | at[3]; };
    // After 8 bytes, the file consists of parts: 4 bytes with the length of the data, 4 with its type, the
    // data, and 4 with the checksum.
    for (size_t at = 8; at + 12 <= png.size();) {
        const size_t length = static_cast<uint32_t>(number(&png[at]));
        // The loop leaves at least 12 bytes, so the subtraction can't wrap. A length that reaches
        // past the end gives no hint where the next part begins, so the mending stops.
        if (length > png.size() - at - 12) return;
        // The sum covers type and data but not the length. With 13 bytes of data at 8, it takes 17
        // bytes from 12 on, and the checksum fills 29 to 32.
        const auto sum = static_cast<uint32_t>(crc32(0, &png[at + 4], static_cast<uInt>(length + 4)));
        at += length + 12;
        // Here at is already the start of the next part, so the bytes are written backwards from
        // there, the lowest one last.
        for (size_t i = 0; i < 4; i++) png[at - 1 - i] = static_cast<uint8_t>(sum >> (8 * i));
    }
}

TEST(SpoiltMedia, Pictures) {
    const auto large =
        engine::Texture::FromPng(*engine::ReadFile(engine::ShippedPath("LevelThumbnails/1-01.png")));
    // In a small file, the damage often meets the header.
    engine::Texture small(17, 9, engine::Color::White());
    std::vector<Bytes> files;
    for (const engine::Texture* picture : {large.get(), &small})
        for (const Bytes& file :
             {picture->ToPng(), picture->ToSmallPng(), JpegOf(*picture), JpegOf(*picture, true)})
            files.push_back(file);
    Trial::PlayCases([&](Damage& damage) {
        for (int i = 0; i < 100; i++) {
            // Hurts a copy, so the eight files, two pictures in four encodings each, stay whole
            // for the next round.
            Bytes file = damage.Hurt(files[damage.dice.Below(files.size())]);
            // JPEG files may go through this too. It doesn't ask for the format, but its length
            // check keeps it within the bytes.
            if (damage.dice.Below(2) == 0) MendChecksums(file);
            // The result doesn't matter, as a damaged picture may be refused or decoded.
            engine::DecodePicture(file);
        }
    });
}

TEST(SpoiltMedia, Videos) {
    Trial::PlayCases([](Damage& damage) {
        const char* names[] = {"dawn.mp4", "dawn.webm", "meadow.webm"};
        const Bytes file =
            engine::ReadFile(std::string("tests/engine/net/") + names[damage.dice.Below(3)]).value();
        std::string whyNot;
        // Refusing the file is a fine outcome and ends the case.
        const auto video = engine::Video::Open(damage.Hurt(file), whyNot);
        if (!video) return;
        // Picks moments at random instead of playing in order, so that the decoder has to jump
        // back and forth in the damaged file.
        for (int i = 0; i < 5; i++)
            video->Draw(video->FrameAt(video->Length() * damage.dice.Next()), 64, 36,
                        damage.dice.Below(2) == 0);
    });
}

}  // namespace
