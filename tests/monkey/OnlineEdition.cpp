#include "tests/monkey/OnlineEdition.h"

#include "engine/content/FieldValues.h"
#include "engine/scene/SceneObject.h"
#include "foundation/utils/Utils.h"
#include "online/rankings/LeaderBoards.h"
#include "online/rankings/WeeklyChallenges.h"
#include "online/workshop/Workshop.h"
#include "progress/CampaignWorlds.h"
#include "progress/Profile.h"
#include "streaming/KeloTwitch.h"
#include "streaming/KeloTwitchAutoPlay.h"
#include "tests/online/service/CampaignRoutes.h"
#include "tests/online/service/GalleryRoutes.h"
#include "tests/online/service/RankingRoutes.h"
#include "tests/online/service/StreamRoutes.h"
#include "tests/online/service/SubmitRoutes.h"
#include "ui/build/GameUI.h"
#include "ui/menus/main/Panel_MainMenuFeaturedLevel.h"
#include "ui/menus/main/Panel_MainMenuNew.h"

class OnlineUpdates : public engine::Component {
    FIELDS(OnlineUpdates)
    void Update() override {
        Workshop::UpdateManual();
        LeaderBoards::UpdateManual();
        WeeklyChallenges::UpdateManual();
        KeloTwitch::UpdateManual();
        KeloTwitchAutoPlay::UpdateManual();
    }
};
FIELDS_OF(OnlineUpdates)

OnlineEdition::OnlineEdition(uint32_t seed) : m_Dice(seed) {
    m_Service.Area<StreamRoutes>();
    m_Service.Area<SubmitRoutes>();
    m_Player = &m_Service.SignIn("Ada");
    FillWorkshop();
    FillGallery();
    FillRankings();
    Workshop::Init();
    WeeklyChallenges::Init();
    KeloTwitch::Init(Profile::m_TwitchAuthorPanelPos, Profile::m_TwitchStreamerWindowPos,
                     Profile::m_TwitchStreamerWindowHeight, Profile::m_TwitchStreamerWindowCollapsed);
    OpenDoors();
    m_Service.Settle();
    if (const auto challenge = WeeklyChallenges::GetNewestWeeklyChallenge())
        GameUI::m_Instance->m_MainMenuNew->m_FeaturedLevelPanel->Init(challenge->id);
    KeloTwitch::AuthorizeWithKey(StreamRoutes::Key);
    engine::SceneObject& updates = engine::SceneObject::Make("OnlineUpdates");
    updates.KeepAcrossScenes();
    updates.Add<OnlineUpdates>();
}

void OnlineEdition::FillWorkshop() {
    auto& levels = m_Service.Area<ItemRoutes>();
    auto& campaigns = m_Service.Area<CampaignRoutes>();
    const WebService::Account& bob = m_Service.AccountOf("<b>Bob</b>");
    std::vector<std::string> ids;
    for (const char* name : {"1-01", "1-02", "2-01", "3-03", "5-04", "FirstBridge", "Everything"}) {
        const engine::Bytes layout =
            engine::ReadFile(engine::ShippedPath("Levels/" + std::string(name) + ".layout")).value();
        ids.push_back(levels.Add(ids.size() % 2 ? bob : *m_Player, name, Utils::ZipPayload(layout)).id);
    }
    campaigns.Add(bob, "Three bridges", {ids[0], ids[1], ids[2]});
    campaigns.Add(*m_Player, "My own", {ids[3], ids[5], "gone"});
}

void OnlineEdition::FillGallery() {
    auto& gallery = m_Service.Area<GalleryRoutes>();
    for (int i = 0; i < 40; i++) {
        const CampaignLevel& level = *CampaignWorlds::m_AllLevels[static_cast<size_t>(i % 5)];
        gallery.Add({.ownerId = i % 3 ? "u2" : m_Player->id, .levelId = level.m_Id});
    }
}

void OnlineEdition::FillRankings() {
    auto& rankings = m_Service.Area<RankingRoutes>();
    for (int i = 0; i < 5; i++)
        rankings.AddCrowd(CampaignWorlds::m_AllLevels[static_cast<size_t>(i)]->m_Id, 50, 1000, 100, 2);
    const engine::Bytes layout = engine::ReadFile(engine::ShippedPath("Levels/1-03.layout")).value();
    for (const int week : {1, 2}) rankings.AddChallenge(week, Utils::ZipPayload(layout), {});
}

void OnlineEdition::OpenDoors() {
    const std::pair<const char*, const char*> doors[] = {
        {"MainMenuNew", "GalleryButton"},     {"MainMenuNew", "CommunityButton"},
        {"MainMenuNew", "Leaderboards"},      {"MainMenuNew", "TwitchButton"},
        {"TopBar", "SandboxWorkshopButton"},  {"Campaign", "MyRankingsButton"},
        {"Campaign", "LeaderboardsButton"},   {"Campaign", "LeaderboardsUnbreakingButton"},
        {"MainMenuNew", "FeaturedLevelPanel"}};
    for (const auto& [panel, door] : doors)
        if (engine::SceneObject* window = GameUI::m_Instance->Object().FindBelow(panel))
            if (engine::SceneObject* button = window->FindBelow(door)) button->SetActive(true);
}

void OnlineEdition::Serve() {
    if (m_Dice.Below(200) == 0) {
        const std::vector<WebService::Reply> garbage = WebService::Garbage();
        m_Service.AnswerNext("", garbage[m_Dice.Below(garbage.size())]);
    }
    if (m_Dice.Below(400) == 0) m_Service.Hold("");
    if (m_Dice.Below(30) == 0) m_Service.Release("");
    WebService::ServeAll();
}
