/*
 * Gives the booted game a web service inside the test and keeps it busy while a monkey plays. The
 * constructor signs the player in, fills the service with levels, campaigns, replays and rankings,
 * starts the web features and lets the first requests settle before any reply is spoilt. From then
 * on Serve runs after each frame, where it may send a viewer's bridge, hold replies back or let
 * them go. Chance comes from the seed alone, so one more draw from m_Random changes everything
 * that follows it.
 */
#include "tests/monkey/OnlineEdition.h"

#include <iterator>
#include <utility>

#include "bridge/BridgeSave.h"
#include "engine/content/FieldValues.h"
#include "engine/core/Files.h"
#include "engine/net/Http.h"
#include "engine/render/Texture.h"
#include "engine/ui/controls/Button.h"
#include "foundation/utils/Utils.h"
#include "game/WebFeatures.h"
#include "online/client/ResponseData.h"
#include "online/rankings/WeeklyChallenges.h"
#include "progress/CampaignWorlds.h"
#include "records/level/SandboxLayoutData.h"
#include "streaming/KeloTwitch.h"
#include "tests/monkey/ActionPlayer.h"
#include "tests/online/service/CampaignRoutes.h"
#include "tests/online/service/GalleryRoutes.h"
#include "tests/online/service/RankingRoutes.h"
#include "tests/online/service/StreamRoutes.h"
#include "tests/online/service/SubmitRoutes.h"
#include "ui/GameUI.h"
#include "ui/menus/campaign/Panel_Campaign.h"
#include "ui/menus/main/Panel_MainMenuFeaturedLevel.h"
#include "ui/menus/main/Panel_MainMenuNew.h"
#include "ui/online/gallery/Panel_ShareReplay.h"
#include "ui/online/rankings/Panel_Leaderboards.h"
#include "view/AsyncCapture.h"
#include "view/Cameras.h"

// A recording of twenty grey frames, so that there is always a replay to share.
struct GreyCapture : AsyncCapture {
    FIELDS(GreyCapture)
    GreyCapture() {
        m_AsyncCaptureQualityPreset = {64, 36, 10};
        m_NumFrames = 20;
        m_Initialized = true;
    }
    // Every index gets the same frame. The pointer is good for as long as this component lives.
    const Frame* GetFrame(int /*index*/) const override { return &frame; }
    // 64 by 36 pixels with three bytes each make 6912 bytes, so this size has to follow the preset
    // above.
    Frame frame = Frame(64 * 36 * 3, 128);
};
FIELDS_OF(GreyCapture)

OnlineEdition::OnlineEdition(uint32_t seed) : m_Random(seed) {
    m_Service.GetRoutes<StreamRoutes>().canUseBits = m_Random.Below(2);
    m_Service.GetRoutes<SubmitRoutes>();
    // Has to come before the Fill methods, which add levels, campaigns and replays in this
    // player's name. The account belongs to m_Service.
    m_Player = &m_Service.SignIn("Ada");
    FillWorkshop();
    FillGallery();
    FillRankings();
    WebFeatures::Start();
    FindHiddenButtons();
    RecordReplays(seed);
    m_Service.Settle();
    // Set after Settle, so that the replies to the first requests stay whole. The lambda keeps a
    // pointer to this edition, which therefore has to stay where it is.
    m_Service.changeReply = [this](WebService::Reply& reply) {
        if (m_Luck >= 10) return;  // nine of ten frames get proper replies
        const std::vector<WebService::Reply> garbage = WebService::Garbage();
        // m_Luck is 0 to 9 here. With four kinds of garbage, a 7 would pick number 3.
        reply = garbage[m_Luck % garbage.size()];
    };
    if (const auto challenge = WeeklyChallenges::GetNewestWeeklyChallenge())
        GameUI::m_Instance->m_MainMenuNew->m_FeaturedLevelPanel->Init(challenge->id);
    KeloTwitch::AuthorizeWithKey(StreamRoutes::Key);
    // About half of the seeds begin with a running stream.
    if (m_Random.Below(2)) KeloTwitch::StartStream();
}

void OnlineEdition::FillWorkshop() {
    auto& levels = m_Service.GetRoutes<ItemRoutes>();
    auto& campaigns = m_Service.GetRoutes<CampaignRoutes>();
    const WebService::Account& bob = m_Service.AccountOf("<b>Bob</b>");
    const engine::Bytes picture = engine::Texture(64, 36).ToPng();
    std::vector<std::string> ids;
    for (const char* name : {"1-01", "1-02", "2-01", "3-03", "5-04", "FirstBridge", "Everything"}) {
        // A missing level file makes value() throw, so the setup stops here instead of going on
        // with an empty layout.
        const engine::Bytes layout =
            engine::ReadFile(engine::ContentPath("Levels/" + std::string(name) + ".layout")).value();
        // The size before the push is the level's index: even ones go to the player, odd ones to
        // Bob. So 1-01 is the player's, 1-02 is Bob's, and "Everything" with index 6 is the
        // player's again.
        ids.push_back(
            levels.Add(ids.size() % 2 ? bob : *m_Player, name, Utils::ZipPayload(layout), picture).id);
    }
    // The indices follow the list of names above, so these are 1-01, 1-02 and 2-01. A change to
    // that list changes the campaigns as well.
    campaigns.Add(bob, "Three bridges", {ids[0], ids[1], ids[2]});
    // "gone" isn't the id of any level added above, so this campaign has an entry that leads
    // nowhere.
    campaigns.Add(*m_Player, "My own", {ids[3], ids[5], "gone"});
    campaigns.Add(bob, "One bridge", {ids[5]}).winMessage = "You <b>did</b> it!";
    campaigns.Add(*m_Player, "One more", {ids[1]});
}

void OnlineEdition::FillGallery() {
    auto& gallery = m_Service.GetRoutes<GalleryRoutes>();
    // Each of the first five levels gets eight replays. Every third one, beginning with 0, is the
    // player's, which makes 14 of 40.
    for (int i = 0; i < 40; i++) {
        const CampaignLevel& level = *CampaignWorlds::m_AllLevels[static_cast<size_t>(i % 5)];
        gallery.Add({.ownerId = i % 3 ? "u2" : m_Player->id, .levelId = level.m_Id});
    }
}

void OnlineEdition::FillRankings() {
    auto& rankings = m_Service.GetRoutes<RankingRoutes>();
    for (int i = 0; i < 5; i++)
        rankings.AddCrowd(CampaignWorlds::m_AllLevels[static_cast<size_t>(i)]->m_Id, 50, 1000, 100, 2);
    const engine::Bytes layout = engine::ReadFile(engine::ContentPath("Levels/1-03.layout")).value();
    // Both weeks share one layout and differ only in their number.
    for (const int week : {1, 2}) rankings.AddChallenge(week, Utils::ZipPayload(layout), {});
}

// The ways into the online windows, which this edition hides.
void OnlineEdition::FindHiddenButtons() {
    // Each button is looked for below its own panel, as names such as "ShareButton" occur in more
    // than one. When a panel or button is renamed, the name here must follow, because the pointers
    // are used without a null check.
    const std::pair<const char*, const char*> buttons[] = {
        {"MainMenuNew", "GalleryButton"},    {"MainMenuNew", "CommunityButton"},
        {"MainMenuNew", "Leaderboards"},     {"MainMenuNew", "TwitchButton"},
        {"TopBar", "SandboxWorkshopButton"}, {"Campaign", "MyRankingsButton"},
        {"Campaign", "FooterIOS"},           {"MainMenuNew", "FeaturedLevelPanel"},
        {"LevelComplete", "ShareButton"},    {"LevelFailed", "ShareButton"}};
    for (const auto& [panel, button] : buttons)
        m_HiddenButtons.push_back(GameUI::m_Instance->Object().FindBelow(panel)->FindBelow(button));
    // Nothing leads to the rankings yet, so a button of the campaign menu does it here.
    GameUI::m_Instance->m_Campaign->m_LeaderboardsButton->m_OnClick.Add(
        [] { GameUI::m_Instance->m_Leaderboards->Open(CampaignWorlds::m_AllLevels.front()->m_Id); });
}

void OnlineEdition::RecordReplays(uint32_t seed) {
    Cameras::m_AsyncCapture = &engine::SceneObject::Make("Capture").Add<GreyCapture>();
    // Without this, the recording would go away with the scene in which it was made.
    Cameras::m_AsyncCapture->Object().KeepAcrossScenes();
    // The lambda owns a generator of its own, so the number of shared replays doesn't shift the
    // draws of m_Random. It has to be mutable, since each draw changes the generator.
    Panel_ShareReplay::m_Compressor = [random = engine::Random(seed)](const AsyncCapture&,
                                                                      const std::string& path) mutable {
        // The draw is made when the work is handed out, not when it runs, and lets about one in
        // four fail. The work returns an error text, or nullopt when the video has been copied.
        return [path, fails = random.Below(4) == 0]() -> std::optional<std::string> {
            if (fails || !engine::CopyFile("tests/engine/net/dawn.mp4", path)) return "No video";
            return std::nullopt;
        };
    };
}

// Sends a viewer's bridge for the level that the stream has announced last.
void OnlineEdition::SendBridge() {
    // Beside plain names there are some with tags, letters of several bytes and an emoji.
    constexpr const char* Viewers[] = {"Ann", "<b>Troll</b>", "ß日本語🙂", "Ben"};
    const auto solution = ActionPlayer::Solution();
    // With a solution at hand, two of three bridges are that solution. Otherwise the viewer sends
    // the bridge that stands in the game now. Without a solution nothing is drawn, as && stops
    // before it.
    const BridgeSaveData bridge =
        solution && m_Random.Below(3) ? solution->m_Bridge : BridgeSave::Serialize();
    m_Service.GetRoutes<StreamRoutes>().Submit(Viewers[m_Random.Below(std::size(Viewers))],
                                               bridge.SerializeBinary(), m_Random.Below(2) ? 100 : 0);
}

// A request that is pending but no longer running has its reply and waits to be read. With three
// pending and two running, one reply is ready.
bool OnlineEdition::HasReply() {
    return engine::Http::CountPending() > std::ssize(engine::Http::RunningUrls());
}

// Some panels hide these buttons when they first appear, so they are shown again in every frame.
void OnlineEdition::Serve() {
    for (const auto& button : m_HiddenButtons) button->SetActive(true);
    // The draw stands first, so it is made in every frame, whether a stream is live or not, and
    // later draws don't depend on that.
    if (m_Random.Below(100) == 0 && m_Service.GetRoutes<StreamRoutes>().isLive) SendBridge();
    // Has to be drawn before ServeAll, so that the replies of this frame go by the new number.
    m_Luck = m_Random.Below(100);
    // Now and then, no reply comes for a while.
    if (m_Random.Below(400) == 0) m_Service.Hold("");
    // The chance to release is far higher than the chance to hold, so a pause lasts about 30
    // frames on average. If both fall into one frame, the replies are let go at once.
    if (m_Random.Below(30) == 0) m_Service.Release("");
    WebService::ServeAll();
}
