/*
 * Checks the workshop's campaign tabs against a simulated service, from searching and downloading
 * to playing, endorsing and deleting. A test adds campaigns and levels to the service, opens a
 * tab, and compares the tiles, the view of the selected campaign and the stored copies with what
 * the service was asked for. Answers can be held back, replaced by errors or garbage, or cut off
 * by signing out, and service.Settle lets outstanding ones arrive before the next check.
 * CampaignWorkshop and the persistent stores are shared state, so later steps of a test build on
 * what earlier ones left there.
 */
#include "bridge/edges/BridgeEdges.h"
#include "engine/core/DateText.h"
#include "engine/core/Time.h"
#include "engine/platform/Window.h"
#include "engine/ui/RawImage.h"
#include "foundation/GameManager.h"
#include "online/campaigns/CampaignLayout.h"
#include "online/campaigns/CampaignWorkshop.h"
#include "online/campaigns/ClassicCampaigns.h"
#include "online/campaigns/WorkshopCampaign.h"
#include "online/workshop/PersistentWorkshopCampaigns.h"
#include "online/workshop/PersistentWorkshopItems.h"
#include "tests/ui/online/campaigns/CampaignWindows.h"
#include "ui/online/common/EmptyListMessage.h"
#include "ui/online/common/PageFooter.h"
#include "ui/online/workshop/Panel_WorkshopSearch.h"

namespace {

using engine::KeyCode;

// The workshop's tab of campaigns: lists of levels that players have put together and published.
class CampaignBrowser : public CampaignWindows {
  protected:
    static Panel_WorkshopSearch& Search() { return *Window().m_WorkshopCampaignPanel->m_WorkshopSearchPanel; }
    // The campaign's data stays set after the view has been closed, so the view itself has to tell
    // whether anything is shown.
    static std::string ShownId() {
        return View().IsActiveAndEnabled() ? CampaignWorkshop::m_CampaignData->id : "";
    }

    void PressWithShift(KeyCode key) {
        // Shift stays down until the frames after the key have run. With it, the arrows move among
        // the campaigns; without it, they turn pages or move among the levels.
        engine::Input::ReportKey(KeyCode::LeftShift, true);
        PressKey(key);
        engine::Input::ReportKey(KeyCode::LeftShift, false);
    }
    // Runs frames of one minute each. Longer frames than 0.1 s are cut off otherwise.
    void PassMinutes(int minutes) {
        // The limit is global and has to be put back, or later frames could be longer than the
        // rest of the tests expects. With 0 minutes no frame runs, and just the service settles.
        engine::Time::SetMaxFrameTime(60.0f);
        engine::Driver::RunFrames(minutes, 60.0);
        engine::Time::SetMaxFrameTime(0.1f);
        service.Settle();
    }
};

TEST_F(CampaignBrowser, PagesSearchesAndFindsById) {
    OpenTab("Campaign");
    EXPECT_TRUE(Shows(Localize::Get("UI_WORKSHOP_NO_CAMPAIGNS")));
    EXPECT_EQ(ShownId(), "");

    // Ids follow the order of adding, so "Tour 19" is "c19". The list shows the newest first.
    for (int i = 1; i <= 20; i++) campaigns.Add(*ada, "Tour " + std::to_string(i), {"i1", "i2"});
    campaigns.Find("c19")->itemIds.clear();
    service.TakeLines();
    // Page 2 stays unanswered until Release, which gives the test a moment in which the page has
    // been turned but has no campaigns yet.
    service.Hold("page=2");
    OpenTab("Campaign");
    // Page 1 covers "c20" down to "c11", ten campaigns, less the one without levels.
    EXPECT_EQ(Tiles().size(), 9u);
    // Ten on a page. When the last page is full, the game expects another one after it.
    EXPECT_EQ(Grid().m_Footer->m_NumPagesText->Text(), "3");
    EXPECT_EQ(ShownId(), "c20");
    PressWithShift(KeyCode::DownArrow);
    EXPECT_EQ(ShownId(), "c18");  // "c19" has no levels, and is left out

    TakeSounds();
    PressKey(KeyCode::RightArrow);
    EXPECT_EQ(TakeSounds(), Texts{"ui_menu_select"});
    EXPECT_EQ(ShownId(), "");
    service.Release("");
    service.Settle();
    EXPECT_EQ(ShownId(), "c10");
    // Going up from the first campaign of page 2 turns back to page 1 and selects its first,
    // "c20", not its last, "c11".
    PressWithShift(KeyCode::UpArrow);
    EXPECT_EQ(ShownId(), "c20");
    const auto page = [](const std::string& number) {
        return "GET /v1/campaigns/search?page=" + number + "&per_page=10&order_by=MOST_RECENT&timeframe=ALL";
    };
    // Page 1 is there once, so turning back to it needs no new request. Page 3 is asked for
    // although the test doesn't turn to it.
    EXPECT_EQ(service.TakeLines(), (Texts{page("1"), page("2"), page("3")}));

    // The Return that ends the typing in the search field must not also play the selected level.
    Click("WorkshopCampaignItemPanel/DownloadButton");
    Write("CampaignTab/SearchInputField", "tour 7");
    PressKey(KeyCode::Return);
    // The download has made the selected campaign playable. If Return had started its level, the
    // window would be closed by now.
    ASSERT_TRUE(IsShown(Window()));
    EXPECT_EQ(Tiles(), Texts{"Tour 7"});

    // The explicit std::pair gives the list its element type, which the plain braces after it
    // can't do. A campaign without levels and an id that the service doesn't have both leave the
    // view closed.
    for (const auto& [id, shown] : {std::pair("c3", "c3"), {"c19", ""}, {"../x", ""}}) {
        Search().FindById(id);
        service.Settle();
        EXPECT_EQ(ShownId(), shown);
    }
    // An id that leads nowhere counts as an empty result, not as a failed connection.
    EXPECT_EQ(Grid().m_ZeroItemsMessage->GetReason(), EmptyListMessage::Reason::Empty);
    // Both reads are under way before either is answered, and each callback has to get the
    // campaign that it asked for.
    Texts answers;
    for (const std::string id : {"c1", "c2"})
        WorkshopCampaign::ReadAsync(
            id, [&answers, id](const auto& read, long) { answers.push_back(id + "=" + read->id); });
    WorkshopCampaign::ReadAsync("c1", nullptr);  // the callback may be missing
    WorkshopCampaign::SubscribeCampaignAsync("c1", nullptr);
    service.Settle();
    EXPECT_EQ(answers, (Texts{"c1=c1", "c2=c2"}));

    campaigns.Add(*ada, "Endless", Texts(500, "i1"));
    Search().FindById("c21");
    service.Settle();
    EXPECT_EQ(View().m_FileLoader->NumSlots(), 100);  // of 500 levels in the service's answer

    // An answer that makes no sense brings no campaigns.
    for (const WebService::Reply& reply : WebService::Garbage()) {
        // The prepared answer is used up by the next search. The caches are cleared because a
        // remembered page would keep that search from reaching the service.
        service.AnswerNext("campaigns/search", reply);
        WorkshopCaches::ClearAll();
        OpenTab("Campaign");
        EXPECT_TRUE(IsShown(*Grid().m_ZeroItemsMessage));
    }
}

TEST_F(CampaignBrowser, FailedDownloadsWarnAndTheRestIsFetchedLater) {
    campaigns.Add(*ada, "Tour", {"i1", "i2", "i3"});
    levels.Find("i1")->metadata = {{"budget", "$4,200"}, {"resources", "Wood, Steel"}};
    OpenTab("Campaign");
    EXPECT_TRUE(Shows("$4,200"));
    EXPECT_TRUE(View().m_RoadIcon->IsActive());
    EXPECT_TRUE(View().m_SteelIcon->IsActive());
    EXPECT_FALSE(View().m_RopeIcon->IsActive());
    // Up from the first level, "i1", wraps around to the last of the three. No budget or resources
    // were set for "i3", so the materials are hidden.
    PressKey(KeyCode::UpArrow);
    EXPECT_EQ(View().GetSelectedItem()->id, "i3");
    EXPECT_FALSE(View().m_Materials->IsActive());
    // Return tries to play "i3", which hasn't been downloaded. The failure ends up in the log and
    // the window stays open.
    PressKey(KeyCode::Return);
    EXPECT_EQ(TakeLogged("Failed to load Bay"), 1);

    // The payload is a full address. Without the service's own part at the front, the remaining
    // path picks out the download of "i2" alone.
    const std::string second = levels.Find("i2")->payload.substr(service.Address("").size());
    // An empty file, a file that is no level, and an error. The levels before it are kept.
    for (const WebService::Reply& reply : {WebService::Reply{200, ""}, {200, "no level"}, {404}}) {
        service.AnswerNext(second, reply);
        Click("WorkshopCampaignItemPanel/DownloadButton");
        ExpectWarning(Localize::Get("WARN_WORKSHOP_DOWNLOAD_FAIL"));
        EXPECT_TRUE(PersistentWorkshopItems::Exists("i1"));
        EXPECT_FALSE(PersistentWorkshopItems::Exists("i2"));
        EXPECT_FALSE(PersistentWorkshopItems::Exists("i3"));
    }
    // Set by hand, as if the player were in the middle of this campaign. The level after "i1" is
    // "i2", which isn't stored, so there is an error sound instead of a level.
    Workshop::m_LastPlayedCampaign = CampaignWorkshop::m_CampaignData;
    TakeSounds();
    CampaignWorkshop::LoadNextLevel("i1");
    EXPECT_EQ(TakeSounds(), Texts{"ui_error"});
    // No answer is prepared this time, so the missing levels arrive and the tile is marked as
    // downloaded.
    Click("WorkshopCampaignItemPanel/DownloadButton");
    EXPECT_TRUE(Grid().m_Slots[0]->m_DownloadedIcon->IsActive());

    // The first two clicks are at least 0.6 s apart, too slow for a double click. The third
    // follows the second at once, and the pair plays the level.
    const FileSlot& first = *View().m_FileLoader->m_Slots[0];
    ClickOn(first);
    engine::Driver::RunFrames(6, 0.1);
    ClickOn(first);
    EXPECT_TRUE(IsShown(Window()));
    ClickOn(first);
    EXPECT_FALSE(IsShown(Window()));
    EXPECT_EQ(GameManager::GetLevelTitle(), "1: Creek");
}

TEST_F(CampaignBrowser, AStoredCampaignFollowsItsAuthorAndIsThereOffline) {
    campaigns.Add(*ada, "Unplayed", {"i2", "i1"});
    // The reference is to the service's own record, so a change to it further down acts like an
    // edit by the author, unknown to the stored copy.
    CampaignRoutes::Campaign& tour = campaigns.Add(*ada, "Tour", {"i1", "i2"});
    OpenTab("Campaign");
    ClickOn(*Grid().m_Slots.at(1), "/BodyButton");
    ClickOn(*Grid().m_Slots[0], "/BodyButton");
    Click("WorkshopCampaignItemPanel/DownloadButton");
    // The play button appears in the same place, and must not get a double click.
    engine::Driver::RunSeconds(0.5);
    Click("WorkshopCampaignItemPanel/PlayButton");
    // "Unplayed", which was selected before, has "Creek" as its second level.
    EXPECT_EQ(GameManager::GetLevelTitle(), "1: Creek");
    GoTo(GameState::BUILD);
    OpenTab("Campaign");
    Click("WorkshopCampaignItemPanel/InfoButton");
    engine::Driver::RunFrames(4, 0.1);
    Click("WorkshopItemPanel/PlayButton");
    EXPECT_EQ(GameManager::GetLevelTitle(), "1: Creek");  // the same from the level's own window
    GoTo(GameState::BUILD);

    tour.itemIds.push_back("i3");
    levels.Find("i1")->lastUpdate++;
    OpenTab("Campaign");
    // This order lists what was played on this device, so "Unplayed" is missing.
    Search().SetSortFilter(WorkshopSortBy::MOST_RECENTLY_PLAYED);
    service.Settle();
    EXPECT_EQ(Tiles(), Texts{"Tour"});
    // The copy was saved a moment ago and is still fresh enough, so selecting it doesn't ask the
    // service.
    EXPECT_EQ(service.Count("campaign/c2/read"), 0);
    // Saved 45 minutes ago, the campaign is old enough to be read from the service again, once.
    PersistentWorkshopCampaigns::Get("c2")->m_LastSaved -= 45 * 60 * engine::TicksPerSecond;
    // The first click reads the campaign and renews its time of saving, so the second finds it
    // fresh again.
    for (int i = 0; i < 2; i++) ClickOn(*Grid().m_Slots[0], "/BodyButton");
    EXPECT_EQ(service.Count("campaign/c2/read"), 1);
    // The level was updated along with its campaign: the service's count went up by one above, and
    // the stored copy now has it, too.
    EXPECT_EQ(PersistentWorkshopItems::GetItem("i1")->lastUpdate, 2);

    // Starts the workshop anew without a connection, so what follows has to come from the stored
    // copies.
    Workshop::Init();
    service.SignOut();
    service.Settle();
    EXPECT_FALSE(Search().IsActiveAndEnabled());
    EXPECT_EQ(Tiles().at(0), "Tour");
    EXPECT_EQ(std::ranges::count(Tiles(), "Unplayed"), 1);
    // The third level is the one that the author added later. The refresh has therefore reached
    // the stored copy, and not just the view.
    EXPECT_EQ(View().m_FileLoader->NumSlots(), 3);
    EXPECT_TRUE(IsShown(*View().m_PlayButton));

    // A level was started on another tab, with no campaign selected.
    // The way back to the workshop still shows one.
    OpenTab("Levels");
    CampaignWorkshop::m_CampaignData = nullptr;
    ASSERT_TRUE(Workshop::PlayLevel(PersistentWorkshopItems::GetItem("i2")));
    // PlayLevel was called directly and not through the window, so the test hides the window
    // itself.
    SetShown(Window(), false);
    GoTo(GameState::BUILD);
    ReturnToWorkshop();
    engine::Driver::RunFrames(4, 0.1);
    EXPECT_EQ(NamesOf(View().m_FileLoader->m_Slots), (Texts{"1: Arch: Twin Towers", "2: Creek"}));
    Click("WorkshopCampaignItemPanel/CancelButton");
    EXPECT_EQ(ShownId(), "");

    for (int i = 0; i < 60; i++) {
        // The campaign is copied as a whole, so that each copy can have its own id and the
        // original keeps its own.
        const auto copy = std::make_shared<ResponseData::Campaign>(*CampaignWorkshop::m_CampaignData);
        copy->id = "copy" + std::to_string(i);
        PersistentWorkshopCampaigns::Create(copy);
    }
    OpenTab("Campaign");
    // With the 60 copies, more campaigns are stored than the list shows: it ends at 60. "Tour",
    // which has been played, still comes first.
    EXPECT_EQ(Tiles().size(), 60u);
    EXPECT_EQ(Tiles().at(0), "Tour");
}

TEST_F(CampaignBrowser, EndorsementsAndDownloadsReachTheServiceLaterAndAnOwnerCanDelete) {
    // This refers to the service's record, so its endorsers show what has really arrived there,
    // not what the window displays.
    const CampaignRoutes::Campaign& bens = campaigns.Add(service.AccountOf("Ben"), "Ben's", {"i1"});
    campaigns.Add(*ada, "Ada's", {"i1"});
    OpenTab("Campaign");
    // The newest campaign, "c2", is selected on opening, and it is Ada's own. Deleting it has to
    // remove both the service's record and the stored copy.
    Click("WorkshopCampaignItemPanel/TrashButton");
    Click("PopUpMessage/OkButton");
    ExpectStatus("UI_STATUS_DELETE_CAMPAIGN_SUCCESS");
    EXPECT_FALSE(campaigns.Find("c2"));
    EXPECT_FALSE(PersistentWorkshopCampaigns::Exists("c2"));
    ASSERT_EQ(Tiles(), Texts{"Ben's"});

    Click("WorkshopCampaignItemPanel/CopyToClipboardButton");
    EXPECT_EQ(engine::Window::ClipboardText(), "c1");
    Click("CampaignSlot/EndorseButton");
    // The number goes up at once, before the service has heard of the endorsement.
    EXPECT_EQ(View().m_EndorsementsText->Text(), "1");
    // Endorsements are sent to the service once a minute.
    PassMinutes(0);
    EXPECT_TRUE(bens.endorsers.empty());
    // Several sending times pass in these four minutes, but an endorsement that has been delivered
    // isn't sent again.
    for (int i = 0; i < 2; i++) PassMinutes(2);
    EXPECT_EQ(service.Count("c1/endorse"), 1);
    EXPECT_TRUE(bens.endorsers.contains(ada->id));
    // A second press takes the endorsement back, and that reaches the service with the same delay.
    Click("WorkshopCampaignItemPanel/EndorseButton");
    PassMinutes(2);
    EXPECT_TRUE(bens.endorsers.empty());
    EXPECT_TRUE(PersistentWorkshopCampaigns::Get("c1")->m_Subscribed);

    campaigns.Add(service.AccountOf("Ben"), "New", {"i1"});
    Click("CampaignTab/SearchForButton");
    EXPECT_EQ(Tiles(), (Texts{"New", "Ben's"}));
}

TEST_F(CampaignBrowser, ClassicCampaignsComeWithTheGame) {
    const auto& shipped = ClassicCampaigns::Instance().m_Campaigns;
    // The ids must agree in order as well as in number, since the two lists are compared pair by
    // pair.
    EXPECT_TRUE(std::ranges::equal(shipped, CampaignWorkshop::m_ClassicCampaignIDs, {},
                                   &ClassicCampaigns::Campaign::m_Id));
    for (const auto& campaign : shipped) {
        const auto& items = PersistentWorkshopCampaigns::Get(campaign.m_Id)->definition->items;
        // A level that couldn't be added would be missing here, even if all the others load.
        EXPECT_EQ(items.size(), campaign.m_Levels.size());
        for (const auto& item : items) {
            EXPECT_TRUE(PersistentWorkshopItems::LoadLayout(*item)) << item->id;
            EXPECT_FALSE(PersistentWorkshopItems::Get(item->id)->previewData.empty()) << item->id;
        }
    }

    const ClassicCampaigns sample{{{"5VlRA",
                                    "CLASSIC_ODDS_AND_ENDS",
                                    "CLASSIC_ODDS_AND_ENDS_DESC",
                                    {{"first", "1-02", "UI_YES", "UI_NO"}}}}};
    // The stored campaign with this id goes first, so that what the tab shows below comes from the
    // sample.
    PersistentWorkshopCampaigns::Delete("5VlRA");
    sample.AddLevels();
    sample.AddCampaigns();

    // The player leaves the tab "Campaign" before its answer arrives, which then must not change the new tab.
    campaigns.Add(*ada, "Late", {"i1"});
    service.Hold("campaigns/search");
    OpenTab("Campaign");
    OpenTab("ClassicCampaigns");
    service.Release("");
    service.Settle();
    EXPECT_EQ(Tiles().at(0), "Odds and Ends");
    EXPECT_TRUE(Shows("by Tarnwick"));
    EXPECT_TRUE(View().m_RawImage->m_Texture);
    EXPECT_TRUE(View().m_LevelBudget->Text().starts_with("$"));
    EXPECT_TRUE(View().m_WoodIcon->IsActive());
    EXPECT_FALSE(View().m_SteelIcon->IsActive());
    // Searching, ids and endorsements belong to campaigns on the service, so a classic one hides
    // them in its tile and in its view.
    EXPECT_FALSE(Search().IsActiveAndEnabled());
    EXPECT_FALSE(View().m_LevelIDText->IsActiveAndEnabled());
    EXPECT_FALSE(Grid().m_Slots[0]->m_EndorseButton->IsActiveAndEnabled());
    EXPECT_FALSE(View().m_EndorseButton->IsActiveAndEnabled());
    // No download comes before this click, because the levels were stored when the sample was
    // added.
    Click("WorkshopCampaignItemPanel/PlayButton");
    EXPECT_TRUE(CampaignWorkshop::IsPlayingAClassicCampaignLevel());
    GoTo(GameState::BUILD);
    EXPECT_TRUE(BridgeEdges::m_Edges.empty()) << "the author's own bridge must not be in the level";

    Localize::SwitchToLanguage(Language::GERMAN);
    // Stored levels hold a finished title, not its key, so the change of language has to write the
    // titles again.
    GameUI::OnLanguageChanged();
    const ClassicCampaigns::Level& level = shipped.at(0).m_Levels.at(0);
    EXPECT_EQ(PersistentWorkshopItems::GetItem(level.m_Id)->title, Localize::Get(level.m_Title));
    OpenTab("ClassicCampaigns");
    EXPECT_EQ(Tiles().at(0), "Dies und das");
}

// The same windows without a service, as players get the game.
class CampaignsAsShipped : public CampaignWindows {
    // Replaces the whole setup of the base class, so that nothing but the game itself is started.
    void SetUp() override { Boot(); }
};

TEST_F(CampaignsAsShipped, EveryTabSaysThatItIsOfflineAndAFileKeepsItsLevels) {
    for (const char* tab : {"Campaign", "ClassicCampaigns", "MyCampaigns"}) {
        OpenTab(tab);
        EXPECT_TRUE(Shows(Localize::Get("UI_WEB_OFFLINE"))) << tab;
    }
    // Without a service, nothing can be found out about these levels. Saving has to write back the
    // ids from the file, not just the levels that it could list.
    const Texts ids = {"a", "b", "c"};
    ASSERT_TRUE(CampaignLayout::Save("Tour", "c1", "Tour", "", "", ids));
    engine::Driver::RunSeconds(0.5);  // so that two clicks on the tab don't make a double click
    OpenTab("MyCampaigns");
    EXPECT_TRUE(Shows(Localize::Get("UI_WORKSHOP_CAMPAIGN_LEVELS_KEPT_HINT")));
    Click("SubmitToWorkshopButton");
    ExpectStatus("UI_STATUS_SUBMIT_WORKSHOP_FAILED");
    Click("MyCampaignsTab/SaveButton");
    EXPECT_EQ(CampaignLayout::Load(CampaignLayout::GetSavePath(), "Tour")->m_ItemIds, ids);
    PressKey(KeyCode::Escape);
    engine::Driver::RunFrames(4, 0.1);
    EXPECT_FALSE(IsShown(Window()));
}

}  // namespace
