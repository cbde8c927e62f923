/*
 * Feeds damaged data to the parts of the game that take it from a service, a stream's viewers,
 * cached sign-in files or media files. The replies are changed by a hook in the test's web service
 * while panels are opened and clicked; suggestions and tokens go through the fixture of a live
 * stream. Pictures and videos skip the game and go straight to the decoders. Refusing the data is
 * fine in all of these, but what has been accepted must be usable afterwards.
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

// Leaves about a third of the replies whole, as many requests are made only after an earlier one
// was answered well. A body that parses as JSON is damaged as a tree first, so that wrong values
// arrive in readable text; then any body, pictures included, has its raw text damaged.
void MutateReply(WebService::Reply& reply, Fuzzer& fuzzer) {
    if (fuzzer.random.Below(3) == 0) return;
    std::string error;
    const Json tree = Json::Parse(reply.body, error);
    if (error.empty()) reply.body = fuzzer.Mutate(tree, Fuzzer::Types::Any).ToText();
    reply.body = fuzzer.Mutate(reply.body);
}

// Looks through the workshop, the rankings and the gallery while the service's replies are damaged. The game
// must not crash or log an error.
class FuzzedReplies : public Menus {
  protected:
    void SetUp() override {
        Menus::SetUp();
        Workshop::Init();
        const auto& ada = service.SignIn("Ada");
        const Bytes level = Utils::ZipPayload(*engine::ReadFile(engine::ContentPath("Levels/1-01.layout")));
        const Bytes picture = *engine::ReadFile(engine::ContentPath("LevelThumbnails/1-01.png"));
        for (const char* title : {"Creek", "Arch", "Bay"}) levels.Add(ada, title, level, picture);
        // The campaign refers to its levels by id, so the three are added before it.
        campaigns.Add(ada, "Journey", {"i1", "i2", "i3"});
        rankings.AddCrowd(LevelId(), 1200, 1000, 1);
        rankings.AddChallenge(1, level, picture);
        // The crowd's scores and these gallery entries belong to the same level that the visits
        // open, so the panels have something to show.
        for (int i = 0; i < 3; i++) gallery.Add({.ownerId = ada.id, .levelId = LevelId()});
    }

    static const std::string& LevelId() { return World(1).m_Levels[0].m_Id; }

    // Clicks if there is something to click: a damaged reply may have left the widget out.
    void Try(std::string_view path) {
        static_cast<void>(engine::Driver::Click(path));
        // Lets the answers to the click arrive before the next step, which may need a widget that
        // they create.
        Settle();
        service.Settle();
    }

    void VisitWorkshop() {
        // Without this, answers kept from an earlier case could be shown and no reply would be
        // there to damage.
        WorkshopCaches::ClearAll();
        Ui().m_Workshop->Open();
        for (const char* tab : {"Featured", "Campaign", "Levels"}) {
            Try(std::string("Workshop/") + tab + "TabButton");
            Try("Workshop/ImageButton");
            Try("WorkshopItemPanel/PlayButton");
            // The play button may have started a level, which leaves the main menu. The visit then
            // returns to the menu and ends, without trying the remaining tabs or closing the
            // panel.
            if (State() == GameState::MAIN_MENU) continue;
            GoTo(GameState::MAIN_MENU);
            return;
        }
        Ui().m_Workshop->Close(false);
    }

    void VisitRankings() {
        LeaderboardBuckets::DownloadAsync();
        WeeklyChallenges::Init();
        LeaderBoards::DownloadLeaderboard(LevelId());
        Ui().m_Leaderboards->Open(LevelId());
        // The condition is never true, so this runs until everything is answered.
        static_cast<void>(service.SettleUntil([] { return LeaderBoards::UpdateManual(), false; }));
        Ui().m_Leaderboards->Close();
        // Week 1 is the challenge that SetUp added.
        Ui().m_WeeklyChallenges->Open(WeeklyChallenges::GetWeeklyChallengeByWeek(1));
        static_cast<void>(service.SettleUntil([] { return LeaderBoards::UpdateManual(), false; }));
        Ui().m_WeeklyChallenges->Close();
    }

    void VisitGallery() {
        Gallery::ClearCache();
        Ui().m_Gallery->Open();
        Settle();
        service.Settle();
        Try("Gallery/ThumbnailButton");
        Ui().m_Gallery->Close();
    }

    // Must stay above the references below: members are initialized in the order of their
    // declaration, and the routes are fetched from the service.
    WebService service;
    ItemRoutes& levels = service.GetRoutes<ItemRoutes>();
    CampaignRoutes& campaigns = service.GetRoutes<CampaignRoutes>();
    RankingRoutes& rankings = service.GetRoutes<RankingRoutes>();
    GalleryRoutes& gallery = service.GetRoutes<GalleryRoutes>();
};

TEST_F(FuzzedReplies, Replies) {
    Trial::PlayCases([this](Fuzzer& fuzzer) {
        // The hook refers to this case's fuzzer, so it must not outlive the case. It is set after
        // SetUp, which therefore gets whole replies.
        service.changeReply = [&](WebService::Reply& reply) { MutateReply(reply, fuzzer); };
        switch (fuzzer.random.Below(3)) {
            case 0:
                VisitWorkshop();
                break;
            case 1:
                VisitRankings();
                break;
            default:
                VisitGallery();
        }
        // Cleared before settling, so that requests still open are answered undamaged and don't
        // reach into the next case.
        service.changeReply = {};
        Settle();
        service.Settle();
    });
}

// Damages the bridges that a stream's viewers suggest, and the files that keep a player signed in.
class FuzzedSuggestions : public LiveStream {};

TEST_F(FuzzedSuggestions, Suggestions) {
    GoLive();
    Trial::PlayCases([this](Fuzzer& fuzzer) {
        service.Serve();  // or the stream would end after a minute
        // Only the fields are damaged here, not the bytes. A suggestion that was turned down ends
        // the case.
        const auto suggestion = Suggest("Mallory", fuzzer.MutateRecord(Truss("good")));
        if (!suggestion) return;
        engine::Driver::RunFrames();
        // Once a suggestion is accepted, the player must be able to open and load it, so these
        // clicks have to work: an empty text means success.
        EXPECT_EQ(engine::Driver::Click("KeloTwitchMain/NotificationsButton"), "");
        engine::Driver::RunFrames(5);
        EXPECT_EQ(engine::Driver::Click("KeloTwitchBridge/LoadBridgeButton"), "");
        StartRun();
        engine::Driver::RunFrames(15, 0.1);
        StopRun();
    });
}

TEST_F(FuzzedSuggestions, Tokens) {
    Trial::PlayCases([this](Fuzzer& fuzzer) {
        service.SignOut();
        TnManager& client = *TnManager::m_Instance;
        auto& provider =
            engine::SceneObject::Make("Provider", &client.Object()).Add<AuthenticationProvider>();
        // The files hold two different secrets: the account's token for the game's service, and
        // the stream's key. The comparison below is between pointers, which works because name is
        // a copy of the same constant.
        for (const char* name : {TnManager::CACHED_TOKEN_FILENAME, KeloTwitch::CACHED_TOKEN_FILENAME}) {
            const Json token(name == TnManager::CACHED_TOKEN_FILENAME ? service.AccountOf("Ada").token
                                                                      : StreamRoutes::Key);
            ASSERT_TRUE(engine::WriteTextFile(
                engine::PersistentPath(name),
                fuzzer.Mutate(fuzzer.random.Below(2) ? fuzzer.Mutate(token, Fuzzer::Types::Any).AsText()
                                                     : token.AsText())));
        }
        // Drops what the previous case authorized, so that the check below reflects the key loaded
        // now.
        KeloTwitch::DeAuthorize();
        KeloTwitch::LoadCachedKey();
        if (KeloTwitch::m_Authorized) KeloTwitch::StartStream();
        service.Settle();
        if (KeloTwitch::m_StreamStarted) KeloTwitch::StopStream();
        // If the damaged token didn't sign the player in, a good one must still do so. Either way,
        // the last bootstrap request has to come from Ada.
        if (client.m_State != TnManager::State::Ready) provider.Authenticated(service.AccountOf("Ada").token);
        service.Settle();
        EXPECT_EQ(service.Last("bootstrap").user, &service.AccountOf("Ada"));
    });
}

// Corrects the checksums of a damaged PNG.
// Otherwise a decoder stops at the first wrong one, and the rest isn't tested.
void MendChecksums(Bytes& png) {
    // Reads four bytes with the highest first: 0, 0, 1, 2 give 258. A first byte of 128 or more
    // makes the int negative, so the caller converts to uint32_t before widening to size_t.
    const auto number = [](uint8_t* at) { return at[0] << 24 | at[1] << 16 | at[2] << 8 | at[3]; };
    // After 8 bytes, the file consists of parts: 4 bytes with the length of the data, 4 with its type, the
    // data, and 4 with the checksum.
    for (size_t at = 8; at + 12 <= png.size();) {
        const size_t length = static_cast<uint32_t>(number(&png[at]));
        // The loop condition keeps this subtraction from wrapping. A length that reaches past the
        // end leaves no way to find the next part, so the rest stays as it is.
        if (length > png.size() - at - 12) return;
        // The checksum covers the type and the data but not the length. For a part at 8 with 13
        // bytes of data, that is the 17 bytes from 12 to 28.
        const auto sum = static_cast<uint32_t>(crc32(0, &png[at + 4], static_cast<uInt>(length + 4)));
        at += length + 12;
        // Since at already points to the next part, the checksum is the four bytes before it,
        // filled from the last and lowest byte backwards. In the example, at is 33 and bytes 32
        // down to 29 are written.
        for (size_t i = 0; i < 4; i++) png[at - 1 - i] = static_cast<uint8_t>(sum >> (8 * i));
    }
}

TEST(FuzzedMedia, Pictures) {
    const auto large =
        engine::Texture::FromPng(*engine::ReadFile(engine::ContentPath("LevelThumbnails/1-01.png")));
    // In a small file, the damage often meets the header.
    engine::Texture small(17, 9, engine::Color::White());
    // Two pictures in four encodings each make eight files.
    std::vector<Bytes> files;
    for (const engine::Texture* picture : {large.get(), &small})
        for (const Bytes& file :
             {picture->ToPng(), picture->ToSmallPng(), JpegOf(*picture), JpegOf(*picture, true)})
            files.push_back(file);
    Trial::PlayCases([&](Fuzzer& fuzzer) {
        for (int i = 0; i < 100; i++) {
            Bytes file = fuzzer.Mutate(files[fuzzer.random.Below(files.size())]);
            // The other half keep their wrong checksums, to test that path too. JPEGs also go
            // through here; the function doesn't check the format and just follows whatever
            // lengths it finds.
            if (fuzzer.random.Below(2) == 0) MendChecksums(file);
            engine::DecodePicture(file);
        }
    });
}

TEST(FuzzedMedia, Videos) {
    Trial::PlayCases([](Fuzzer& fuzzer) {
        const char* names[] = {"dawn.mp4", "dawn.webm", "meadow.webm"};
        // The path is relative, so the tests must run from the folder that contains tests. If the
        // file is missing, value() throws.
        const Bytes file =
            engine::ReadFile(std::string("tests/engine/net/") + names[fuzzer.random.Below(3)]).value();
        std::string whyNot;
        const auto video = engine::Video::Open(fuzzer.Mutate(file), whyNot);
        if (!video) return;
        // The positions are drawn at random, so frames are asked for out of order, backwards as
        // well as forwards.
        for (int i = 0; i < 5; i++)
            video->Draw(video->FrameAt(video->Length() * fuzzer.random.Next()), 64, 36,
                        fuzzer.random.Below(2) == 0);
    });
}

}  // namespace
