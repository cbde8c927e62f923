#include <algorithm>

#include "bridge/Bridge.h"
#include "bridge/BridgeSave.h"
#include "engine/core/Time.h"
#include "engine/net/Http.h"
#include "foundation/ByteSerializer.h"
#include "foundation/GameManager.h"
#include "foundation/Localize.h"
#include "foundation/utils/Utils.h"
#include "game/WebFeatures.h"
#include "input/Bindings.h"
#include "online/client/ResponseData.h"
#include "online/workshop/Workshop.h"
#include "progress/Campaign.h"
#include "progress/CampaignLevel.h"
#include "progress/Profile.h"
#include "records/level/SandboxLayoutData.h"
#include "streaming/KeloTwitch.h"
#include "streaming/KeloTwitchBans.h"
#include "streaming/PolygonData.h"
#include "tests/streaming/LiveStream.h"
#include "ui/GameUI.h"
#include "ui/popups/PopUpWarning.h"
#include "ui/streaming/Panel_KeloTwitchMain.h"

using namespace engine;

namespace {

class StreamSession : public LiveStream {
  protected:
    struct PushedLevel {
        SandboxLayoutData layout;
        std::string title, description;
    };

    // Reads the level as the web page for viewers would.
    PushedLevel ReadPushedLevel() const {
        size_t offset = 0;
        PushedLevel level{SandboxLayoutData(stream.level, offset), "", ""};
        Kelo::PortToJS::PolygonData::DeserializeAllPolygons(stream.level, offset);
        level.title = ByteSerializer::DeserializeString(stream.level, offset);
        level.description = ByteSerializer::DeserializeString(stream.level, offset);
        EXPECT_EQ(offset, stream.level.size());
        return level;
    }
    static void ExpectWarning(const char* key) {
        EXPECT_TRUE(PopUpWarning::IsActive());
        EXPECT_EQ(TakeLogged(Localize::Get(key) + "\n"), 1) << key;
        Driver::RunSeconds(0.5);
        EXPECT_EQ(Driver::Click("PopUpWarning/OkButton"), "");
        Driver::RunSeconds(0.5);
    }
};

TEST_F(StreamSession, SendsNothingUntilItHasStartedAndTellsWhenStartOrStopFail) {
    Profile::m_TwitchAutoPlay = true;
    Suggest("Ada", Road("Ada"));
    Pull();
    EXPECT_EQ(State(), GameState::BUILD);
    EXPECT_FALSE(KeloTwitch::SessionIsActiveWithUnviewedSuggestions());
    KeloTwitch::OnEnterMainMenuState();
    KeloTwitch::m_LastLoadedSuggestion = KeloTwitchSuggestions::GetOldestSuggestion();
    KeloTwitch::SetStatusForLastLoadedSuggestion(KeloTwitchSuggestionStatus::PASSED,
                                                 KeloTwitch::m_LastLoadedSuggestion->m_BridgeHash);
    service.Settle();
    EXPECT_EQ(service.TakeLines(), Names());

    KeloTwitch::AuthorizeWithKey("a wrong one");
    KeloTwitch::StartStream();
    EXPECT_TRUE(KeloTwitch::m_StreamStarting);
    service.Settle();
    EXPECT_FALSE(KeloTwitch::m_StreamStarting);
    EXPECT_FALSE(KeloTwitch::m_StreamStarted);
    ExpectWarning("WARN_FAILED_SESSION_START");

    KeloTwitch::AuthorizeWithKey(StreamRoutes::Key);
    KeloTwitch::StartStream();
    KeloTwitch::DeAuthorize();
    service.Settle();
    EXPECT_FALSE(KeloTwitch::m_StreamStarted);
    EXPECT_FALSE(stream.isLive);

    GoLive();
    service.AnswerNext("stream/stop", {500});
    KeloTwitch::StopStream();
    EXPECT_FALSE(KeloTwitch::m_StreamStarted);
    service.Settle();
    ExpectWarning("WARN_FAILED_STREAM_STOP");
    service.TakeLines();
    Pass(5.5f);
    EXPECT_EQ(service.TakeLines(), Names());

    stream.levelHash.clear();
    GoLive();  // sends the level again, as the service has lost it

    // The streamer starts again before the service has stopped the first stream.
    service.Hold("stream/stop");
    KeloTwitch::StopStream();
    KeloTwitch::StartStream();
    Pass(1.0f);
    service.Release("stream/stop");
    Pass(1.0f);
    EXPECT_TRUE(KeloTwitch::m_StreamStarted);
    EXPECT_TRUE(stream.isLive);
    WebFeatures::Stop();
    service.Settle();
    EXPECT_FALSE(stream.isLive);
    EXPECT_FALSE(GameUI::m_Instance->m_KeloTwitchMain->IsActiveAndEnabled());
    service.TakeLines();
    Pass(10.0f);
    EXPECT_EQ(service.TakeLines(), Names());
}

// Failed requests are repeated, and only the fifth failure in a row is shown.
TEST_F(StreamSession, OptionsGoOutWhenTheyChangeAndAreRetriedFourTimesInSilence) {
    const auto sent = [&] { return service.Count("set/options"); };
    const std::string defaults =
        "enabled=1&submissions_cooldown=5&subscribers_only=0&chat_bot_enabled=0&moderated=0&chat_bot_"
        "interval=30";
    GoLive();
    EXPECT_EQ(service.Last("set/options").body, defaults);
    KeloTwitch::StopStream();
    stream.canUseBits = true;
    KeloTwitch::StartStream();
    Pass(5.0f);
    EXPECT_EQ(service.Last("set/options").body, defaults + "&bits_enabled=0&bits_only=0");
    EXPECT_GT(service.Count("moderators/refresh"), 0);

    int before = sent();
    Profile::m_TwitchAllowSuggestions = false;
    Profile::m_TwitchViewerCooldownSeconds = 42;
    Profile::m_TwitchBitsMandatory = true;
    const int pulls = service.Count("consume");
    Pass(4.0f);
    EXPECT_EQ(sent(), before + 1);
    EXPECT_EQ(service.Last("set/options").body,
              "enabled=0&submissions_cooldown=42&subscribers_only=0&chat_bot_enabled=0&moderated=0&"
              "chat_bot_interval=30&bits_enabled=0&bits_only=1");
    EXPECT_EQ(service.Count("consume"), pulls);

    // A success in between starts the count again, so 4 failures are silent.
    for (const int failures : {4, 5}) {
        before = sent();
        service.AnswerNext("set/options", {503}, failures);
        Profile::m_TwitchModerated = !Profile::m_TwitchModerated;
        Pass(10.0f);
        EXPECT_EQ(sent(), before + 5);
        EXPECT_EQ(PopUpWarning::IsActive(), failures == 5);
    }
    ExpectWarning("WARN_FAILED_STREAM_ENABLE");
}

TEST_F(StreamSession, TheLevelIsPushedWhenTheViewersDontHaveIt) {
    const auto pushes = [&] { return service.Count("stream/push"); };
    OpenLevel("1-02");
    GoLive();
    const WebService::File file = service.Last("stream/push").files.at("payload");
    EXPECT_EQ(file.filename + " " + file.contentType, "file.zip zip");
    PushedLevel level = ReadPushedLevel();
    EXPECT_EQ(stream.levelHash, Utils::MD5HashFor(level.layout.SerializeWithoutBridgeBinary()));
    EXPECT_EQ(level.layout.m_Bridge.SerializeBinary(), BridgeSave::SerializeBinary());
    EXPECT_EQ(level.title, GameManager::GetLevelTitle());
    EXPECT_EQ(level.description, Bindings::ReplaceTags(Campaign::m_CurrentLevel->GetLocalizedDescription()));
    Pull();
    EXPECT_EQ(pushes(), 1);

    const std::string levelHash = stream.levelHash;
    // A changed bridge is sent as well. The first attempt fails.
    BridgeSaveData bridge = BridgeSave::Serialize();
    AddJoint(bridge, "new", bridge.m_Anchors[0].m_Pos.x + 1.0f, bridge.m_Anchors[0].m_Pos.y + 1.0f);
    AddEdge(bridge, "new", bridge.m_Anchors[0].m_Guid, BridgeMaterialType::WOOD);
    Bridge::ClearAndLoad(bridge);
    service.AnswerNext("stream/push", {500});
    Pass(5.0f);
    EXPECT_EQ(pushes(), 3);
    EXPECT_EQ(stream.levelHash, levelHash);
    EXPECT_EQ(ReadPushedLevel().layout.m_Bridge.m_BridgeEdges.size(), bridge.m_BridgeEdges.size());

    KeloTwitch::OnEnterMainMenuState();
    ASSERT_TRUE(service.SettleUntil([&] { return stream.levelHash == "mainMenu"; }));
    EXPECT_EQ(stream.level, Bytes());
    Pull();
    EXPECT_EQ(stream.levelHash, levelHash);

    GameManager::SetGameMode(GameMode::WORKSHOP);
    Workshop::m_LastPlayedWorkshopItem = std::make_shared<ResponseData::Item>();
    Workshop::m_LastPlayedWorkshopItem->title = "Ab";
    // Texts in files have 65,535 bytes at most. The last letter would be cut in half, so it is left out.
    Workshop::m_LastPlayedWorkshopItem->description = std::string(65534, 'a') + "ö and on";
    Pull();
    level = ReadPushedLevel();
    EXPECT_EQ(level.title, "Ab");
    EXPECT_TRUE(level.description == std::string(65534, 'a'));
}

// If the service doesn't answer a request for new bridges, the next one waits for 10 seconds.
TEST_F(StreamSession, PullsWaitForEachOtherForTenSecondsAndTakeWhatIsForThisLevel) {
    GoLive();
    Pull();
    service.Hold("consume");
    const int before = service.Count("consume");
    Pass(10.0f);
    EXPECT_EQ(service.Count("consume"), before + 1);
    ASSERT_TRUE(PassUntil([&] { return service.Count("consume") > before + 1; }, 3.0f));
    service.Release("consume");

    const Bytes bridge = Road("any").SerializeBinary();
    // The first bridge is for another level. The second one is for this level, whose hash may have capital
    // letters.
    stream.Submit("Late", bridge, 5).levelHash = "another level";
    std::string& hash = stream.Submit("Loud", bridge).levelHash;
    for (char& digit : hash) digit = static_cast<char>(std::toupper(digit));
    TakeSounds();
    Pull();
    EXPECT_EQ(ShownRows(), Names({"Loud"}));
    EXPECT_EQ(TakeSounds(), Names());

    stream.Submit("Loud", bridge, 100);
    Pull();
    ASSERT_EQ(ShownRows(), Names({"Loud"}));
    EXPECT_EQ(KeloTwitchSuggestions::GetHighestUnviewedBitCount(), 100);
    EXPECT_EQ(TakeSounds(), Names({"ui_twitch_bits"}));
    EXPECT_TRUE(KeloTwitch::SessionIsActiveWithUnviewedSuggestions());

    // The service sends each bridge in two answers. The second one does nothing, not even after the streamer
    // has discarded the bridge.
    KeloTwitchSuggestions::DeleteAll();
    const int downloads = service.Count("/files/");
    Pull();
    EXPECT_EQ(ShownRows(), Names());
    EXPECT_EQ(TakeSounds(), Names());
    EXPECT_EQ(service.Count("/files/"), downloads);

    // Bridges without an id are always new, and so are all in another stream.
    for (const char* viewer : {"Ada", "Bo"}) stream.Submit(viewer, bridge).id.clear();
    Pull();
    EXPECT_EQ(ShownRows().size(), 2u);
    KeloTwitch::StopStream();
    stream.levelHash.clear();
    GoLive();
    stream.Submit("Cy", bridge).id = "s1";
    Pull();
    EXPECT_EQ(ShownRows().size(), 3u);
}

// Only a few bridges are downloaded at the same time. If the service is away, they wait after the first try.
TEST_F(StreamSession, BridgesOfManyViewersComeAFewAtATime) {
    GoLive();
    const Bytes bridge = Road("any").SerializeBinary();
    for (int i = 0; i < 50; i++) stream.Submit("Viewer" + std::to_string(i), bridge);
    service.Hold("/files/");
    Pull();
    const auto downloads = [] {
        return std::ranges::count_if(Http::RunningUrls(), [](const std::string& url) {
            return url.find("/files/") != std::string::npos;
        });
    };
    EXPECT_GT(downloads(), 0);
    EXPECT_LE(downloads(), 8);

    const auto requests = [&] { return service.Count("/files/"); };
    service.AnswerNext("", {503}, 1000);
    service.Release("/files/");
    Pass(12.0f);
    EXPECT_EQ(requests(), 50);
    service.EndMishaps();
    service.AnswerNext("/files/", {200, "half of it", "", true}, 1000);
    Pass(12.0f);
    EXPECT_LE(requests(), 90);

    // After the end of the stream, only those arrive that are on their way.
    service.EndMishaps();
    service.Hold("/files/");
    Pull();
    const int before = requests();
    KeloTwitch::StopStream();
    service.Release("/files/");
    Pass(12.0f);
    EXPECT_EQ(requests(), before);
    EXPECT_LE(ShownRows().size(), 8u);

    stream.levelHash.clear();
    GoLive();
    Pull();
    EXPECT_EQ(ShownRows().size(), 50u);
}

TEST_F(StreamSession, NewBridgesDontWaitForThoseThatFailOrHang) {
    GoLive();
    service.Hold("/hangs");
    service.AnswerNext("/fails", {503}, 1000);
    for (int i = 0; i < 5; i++) {
        stream.SubmitAddress("Hung", service.Address("/hangs"));
        stream.SubmitAddress("Failed", service.Address("/fails"));
    }
    stream.SubmitAddress("Late", service.Address("/fails/late")).levelHash = "another level";
    Pull();
    stream.Submit("New", Road("any").SerializeBinary());
    Pull();
    EXPECT_EQ(ShownRows(), Names({"New"}));

    // Those that have failed are tried again for five minutes.
    const auto tries = [&] { return service.Count("/fails"); };
    int before = tries();
    Pass(6.0f);
    EXPECT_GT(tries(), before);
    EXPECT_EQ(service.Count("/late"), 1);
    Time::SetMaxFrameTime(300.0f);
    Driver::RunFrames(1, 300.0);
    Time::SetMaxFrameTime(0.1f);
    Pass(6.0f);
    before = tries();
    Pass(6.0f);
    EXPECT_EQ(tries(), before);
}

// Muting a viewer also hides the bridges of that viewer.
TEST_F(StreamSession, BansAreSharedWithTheService) {
    stream.banned = {"id/Bo"};
    GoLive();
    for (const char* viewer : {"Ada", "Bo", "Cy"}) Suggest(viewer, Road(viewer));
    ASSERT_TRUE(PassUntil([] { return ShownRows() == Names({"Cy", "Ada"}); }, 6.0f));
    KeloTwitchBans::BanPlayer("Bo", "id/Bo");
    KeloTwitchBans::BanPlayer("Cy", "id/Cy");
    Suggest("Cy", Truss("Cy"));
    service.Settle();
    EXPECT_EQ(service.Count("stream/user/"), 1);
    EXPECT_EQ(service.Last("stream/user/").target, "/stream/v1/streamer/stream/user/id%2FCy/ban");
    EXPECT_EQ(ShownRows(), Names({"Ada"}));

    ASSERT_EQ(Driver::Click("KeloTwitchMain/BanListButton"), "");
    ASSERT_EQ(Driver::Click("BanListPanel/RemoveButton"), "");  // removes the newest entry
    service.Settle();
    EXPECT_EQ(stream.banned, std::set<std::string>{"id/Bo"});
    EXPECT_EQ(ShownRows(), Names({"Cy", "Cy", "Ada"}));

    service.AnswerNext("flush", {500});
    KeloTwitchBans::RemoveAllBans();
    Pass(0.5f);
    EXPECT_EQ(KeloTwitchBans::m_Bans.size(), 1u);
    ASSERT_EQ(Driver::Click("Status/OK"), "");
    KeloTwitchBans::RemoveAllBans();
    Pass(0.5f);
    EXPECT_TRUE(KeloTwitchBans::m_Bans.empty());
    EXPECT_TRUE(stream.banned.empty());
    EXPECT_EQ(ShownRows(), Names({"Cy", "Cy", "Bo", "Ada"}));
    EXPECT_NE(Driver::GetClickFailureReason("BanListPanel/RemoveButton"), "");
    EXPECT_EQ(Driver::GetClickFailureReason("KeloTwitchMain/BanListButton"), "");
}

// Once the service has named a muted viewer, that viewer stays muted even if later lists leave the name out.
TEST_F(StreamSession, WhomTheServiceHasBannedStaysMutedUntilTheStreamerLiftsIt) {
    const auto muted = [] {
        std::set<std::string> names;
        for (const auto& [id, ban] : KeloTwitchBans::m_Bans) names.insert(ban->m_Username);
        return names;
    };
    using Muted = std::set<std::string>;
    stream.banned = {"id/Ada", "id/Bo"};
    GoLive();
    ASSERT_TRUE(PassUntil([&] { return muted() == Muted({"Ada", "Bo"}); }, 6.0f));
    for (const std::set<std::string>& later : {std::set<std::string>{"id/Ada"}, {}}) {
        stream.banned = later;
        Pass(6.0f);
        EXPECT_EQ(muted(), Muted({"Ada", "Bo"}));
    }
    KeloTwitchBans::UnBanPlayer("id/Bo");
    service.Settle();

    // The list that is being downloaded is older than the streamer's decision, and must not undo it.
    service.AnswerNext("users/banned", WebService::Reply{200, R"([{"id":"id/Ada","username":"Ada"}])"});
    service.Hold("users/banned");
    Pass(5.5f);
    KeloTwitchBans::UnBanPlayer("id/Ada");
    service.Settle();
    service.Release("users/banned");
    service.Settle();
    EXPECT_EQ(muted(), Muted());

    // A decision that doesn't reach the service is sent again. If there are several, only the last one
    // counts.
    service.AnswerNext("user/id%2FCy/ban", {503});
    KeloTwitchBans::BanPlayer("Cy", "id/Cy");
    service.Hold("user/id%2FDee/ban");
    KeloTwitchBans::BanPlayer("Dee", "id/Dee");
    KeloTwitchBans::UnBanPlayer("id/Dee");
    Pass(1.0f);
    service.Release("user/id%2FDee/ban");
    Pass(11.0f);
    EXPECT_EQ(muted(), Muted({"Cy"}));
    EXPECT_EQ(stream.banned, Muted({"id/Cy"}));
}

}  // namespace
