/*
 * Plays a user at the workshop window against a fake web service and checks what the window shows
 * and which requests it sends. Clicks, keys and direct calls on the panels go in; tile titles,
 * footer text and recorded request lines come out. The service can hold a reply back, release it
 * later or answer with a given failure, which is how late, outdated and broken replies are staged.
 * Each test is one long story: pages, filters and published levels carry over from step to step,
 * and reading the recorded requests uses them up, so moving a step changes what later ones see.
 */
#include "engine/core/Time.h"
#include "engine/platform/Screen.h"
#include "engine/render/Texture.h"
#include "engine/ui/Image.h"
#include "engine/ui/Interface.h"
#include "engine/ui/InterfaceCheck.h"
#include "engine/ui/Label.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/controls/DropDown.h"
#include "engine/ui/controls/Slider.h"
#include "engine/ui/controls/TextField.h"
#include "engine/ui/controls/Toggle.h"
#include "foundation/utils/Utils.h"
#include "game/WebFeatures.h"
#include "input/PointerEvents.h"
#include "online/campaigns/CampaignWorkshop.h"
#include "online/client/TnManager.h"
#include "online/workshop/PersistentWorkshopCampaigns.h"
#include "online/workshop/PersistentWorkshopItems.h"
#include "online/workshop/Workshop.h"
#include "progress/Profile.h"
#include "saves/slots/BridgeSaveSlots.h"
#include "tests/Story.h"
#include "tests/online/service/ItemRoutes.h"
#include "tests/ui/menus/Menus.h"
#include "ui/build/dialogs/Panel_LevelInfo.h"
#include "ui/menus/main/Panel_MainMenuNew.h"
#include "ui/online/campaigns/Panel_WorkshopCampaignItem.h"
#include "ui/online/common/EmptyListMessage.h"
#include "ui/online/common/PageFooter.h"
#include "ui/online/workshop/Panel_Workshop.h"
#include "ui/online/workshop/Panel_WorkshopBrowse.h"
#include "ui/online/workshop/Panel_WorkshopFeatured.h"
#include "ui/online/workshop/Panel_WorkshopItem.h"
#include "ui/online/workshop/Panel_WorkshopSearch.h"
#include "ui/online/workshop/WorkshopSlotGrid.h"
#include "ui/online/workshop/WorkshopTag.h"

namespace {

// Panel_Workshop, the workshop's window, with its tabs, its search and its pages of levels.
class WorkshopWindow : public Menus {
  protected:
    using Reason = EmptyListMessage::Reason;

    static Panel_Workshop& Window() { return *Ui().m_Workshop; }
    static WorkshopSlotGrid& Grid() { return *Window().m_WorkshopBrowsePanel->m_WorkshopSlotGrid; }
    static Panel_WorkshopSearch& SideBar() { return *Window().m_WorkshopBrowsePanel->m_WorkshopSearchPanel; }
    // The message has to be visible as well as carry the reason, since a hidden message may still
    // hold the reason from earlier. The default grid is looked up anew at each call.
    static bool Says(Reason reason, const WorkshopSlotGrid& grid = Grid()) {
        return grid.m_ZeroItemsMessage->IsActiveAndEnabled() &&
               grid.m_ZeroItemsMessage->GetReason() == reason;
    }
    // The first and the last tile, and how many there are: "L40 .. L29 (12)".
    static std::string Tiles(const WorkshopSlotGrid& grid = Grid()) {
        const auto tiles = grid.m_ContentGrid->GetAllBelow<WorkshopItemSlot>();
        if (tiles.empty()) return "";
        return tiles.front()->m_NameText->Text() + " .. " + tiles.back()->m_NameText->Text() + " (" +
               std::to_string(tiles.size()) + ")";
    }
    // The page and the number of pages: "1/4". Empty while the footer is hidden.
    static std::string Footer() {
        const PageFooter& footer = *Grid().m_Footer;
        return footer.IsActiveAndEnabled()
                   ? footer.m_PageNumInputField->Text() + "/" + footer.m_NumPagesText->Text()
                   : "";
    }

    // Levels are added in rising order, so the newest has the highest number and comes first when
    // sorted by most recent. Counting starts at 1 to match the service's ids on an empty service:
    // "L3" gets "i3".
    void Publish(int count) {
        for (int i = 1; i <= count; i++) routes.Add(service.AccountOf("Bo"), "L" + std::to_string(i));
    }
    // The window's own opening is settled first and the service's replies after it, so the tiles
    // can be checked as soon as this returns.
    void Open() {
        Ui().m_MainMenuNew->Close(false);
        Window().Open();
        Settle();
        service.Settle();
    }
    // Signing in comes before opening, so the window starts online. The requests made up to then
    // are dropped, and the next look at the searches begins with those of the levels tab.
    void OpenLevelsOnline() {
        service.SignIn("Ada");
        Open();
        service.TakeLines();
        Press("LevelsTabButton");
    }
    // Click returns an empty string on success and otherwise a text, which the failure prints
    // along with the path. Replies that aren't held back have arrived when this returns.
    void Press(const std::string& path) {
        EXPECT_EQ(engine::Driver::Click("Workshop/" + path), "") << path;
        service.Settle();
    }
    // The old text is cleared directly, then the field is clicked by its object's name to give it
    // the focus, and Return submits what was typed.
    void Enter(engine::TextField& field, const std::string& text) {
        field.SetText("");
        Press(field.Object().name);
        engine::Driver::Type(text);
        engine::Driver::PressKey(KeyCode::Return);
        service.Settle();
    }
    // The queries of all searches since the last call, without the parts that most of them share.
    Names TakeSearches() {
        Names queries;
        // Other requests are skipped but used up as well. A default search for page 2 shrinks to
        // "page=2". Sort order and timeframe are cut as one piece, so if either differs from the
        // default, both stay in the result.
        for (std::string line : service.TakeLines()) {
            if (!line.starts_with("GET /v1/items/search?")) continue;
            for (const std::string_view usual :
                 {"GET /v1/items/search?", "&per_page=12", "&order_by=MOST_RECENT&timeframe=ALL"})
                if (const size_t place = line.find(usual); place != line.npos)
                    line.erase(place, usual.size());
            queries.push_back(line);
        }
        return queries;
    }
    // Page 2 is fetched ahead after page 1, so the first query is the one that the last action
    // caused. The rest are discarded, and an empty string means that nothing was searched.
    std::string TakeFirstSearch() {
        service.Settle();
        const Names searches = TakeSearches();
        return searches.empty() ? "" : searches.front();
    }

    WebService service;
    // Bound to the routes inside the service, which therefore has to be declared before this
    // member.
    ItemRoutes& routes = service.GetRoutes<ItemRoutes>();
};

TEST_F(WorkshopWindow, OfflineItListsTheDownloadsAndFollowsTheConnection) {
    Story story;
    CHAPTER(story, "Offline and without downloads, the window says so.");
    Open();
    EXPECT_EQ(Window().m_CurrentTab, WorkshopTab::LEVELS);
    EXPECT_TRUE(Window().m_OfflineText->IsActive());
    EXPECT_TRUE(Says(Reason::Offline));
    EXPECT_FALSE(SideBar().IsActiveAndEnabled());
    TakeSounds();
    PressKey(KeyCode::Escape);
    EXPECT_EQ(OpenPanels(), Names{"MainMenuNew"});
    EXPECT_EQ(TakeSoundsButHovers(), Names{"ui_menu_cancel"});

    CHAPTER(story, "Offline, the window lists the downloads.");
    // Downloads from "d10" to "d79", of which those from "d40" on have been played, the last one most
    // recently. "WC.1" is a weekly challenge, and not listed here.
    for (int i = 10; i <= 80; i++) {
        // Title and id are the same here, so the tiles show directly which downloads were picked.
        // The last value is the time of playing, with 0 for those that were not played.
        const auto item = std::make_shared<ResponseData::Item>();
        item->title = item->id = i == 80 ? "WC.1" : "d" + std::to_string(i);
        PersistentWorkshopItems::m_Items.Put({item, {}, {}, i >= 40 ? i : 0});
    }
    Open();
    EXPECT_EQ(Tiles(), "d79 .. d29 (60)");  // 60 at most: the 40 that were played, then "d10" to "d29"
    EXPECT_EQ(Footer(), "");
    EXPECT_TRUE(Grid().m_Slots[0]->m_DownloadedIcon->IsActive());
    EXPECT_EQ(TakeSearches(), Names{});

    Press("FeaturedTabButton");
    const Panel_WorkshopFeatured& featured = *Window().m_WorkshopFeaturedPanel;
    EXPECT_TRUE(Says(Reason::Offline, *featured.m_PopularSlotGrid));
    EXPECT_EQ(Tiles(*featured.m_MostRecentlyPlayedSlotGrid), "d79 .. d75 (5)");
    Press("ClassicCampaignsLinkButton");
    EXPECT_EQ(Window().m_CurrentTab, WorkshopTab::CLASSIC_CAMPAIGNS);
    Press("LevelsTabButton");
    EXPECT_EQ(Tiles(), "d79 .. d29 (60)");

    CHAPTER(story, "Online, it lists the workshop's levels, too.");
    Publish(2);
    // The window stays open while the player signs in, and it has to swap the downloads for the
    // service's levels by itself.
    service.SignIn("Ada");
    EXPECT_EQ(Tiles(), "L2 .. L1 (2)");
    EXPECT_TRUE(SideBar().IsActiveAndEnabled());
    EXPECT_FALSE(Window().m_OfflineText->IsActive());
    TakeSearches();
    // Which levels were played last is known from the downloads, so this order is served without a
    // request. It lists just the 40 that were played, "d79" down to "d40".
    SideBar().m_SortByDropdown->SetValue(static_cast<int>(WorkshopSortBy::MOST_RECENTLY_PLAYED));
    EXPECT_EQ(TakeFirstSearch(), "");
    EXPECT_EQ(Tiles(), "d79 .. d40 (40)");
    EXPECT_FALSE(SideBar().m_DownloadedToggle->IsInteractable());
    // Slot 0 is "d79", so slot 20 is "d59" and the next level is "d58".
    Grid().SelectSlot(Grid().m_Slots[20]);  // beyond the 12 tiles of a page from the service
    Window().m_WorkshopItemPanel->m_NextButton->Object().SetActive(true);
    Settle();
    PressKey(KeyCode::RightArrow);
    EXPECT_EQ(TextOf("WorkshopItemPanel/Title"), "d58");
    PressKey(KeyCode::Escape);

    CHAPTER(story, "The connection is lost during a search.");
    // The reply to a search from before the connection was lost must not replace the list of downloads.
    service.Hold("search");
    SideBar().m_SortByDropdown->SetValue(0);
    service.Settle();
    // Set while the reply is still held, so that the reply arrives at a window that has already
    // gone offline.
    TnManager::m_ForceOffline = true;
    service.Release("search");
    service.Settle();
    EXPECT_EQ(Tiles(), "d79 .. d29 (60)");
    EXPECT_FALSE(SideBar().IsActiveAndEnabled());
}

TEST_F(WorkshopWindow, TurnsPagesThatWereFetchedAhead) {
    Story story;
    CHAPTER(story, "The featured levels can be endorsed.");
    Publish(40);
    // Two endorsements put L3 ahead of the rest, which follow by age: L3, L40, L39, L38, L37.
    routes.Find("i3")->endorsers = {"u7", "u8"};
    routes.Find("i3")->payload = routes.Find("i3")->preview =
        service.Store(engine::Texture(4, 4, engine::Color::White()).ToPng());
    service.SignIn("Ada");
    Open();
    EXPECT_EQ(TakeSearches(), Names{"page=1&per_page=5&order_by=MOST_ENDORSED&timeframe=THIS_WEEK"});
    const WorkshopSlotGrid& popular = *Window().m_WorkshopFeaturedPanel->m_PopularSlotGrid;
    ASSERT_EQ(Tiles(popular), "L3 .. L37 (5)");
    EXPECT_TRUE(popular.m_Slots[0]->m_RawImage->m_Texture);
    EXPECT_EQ(TextOf("PopularSlotGrid/CreatedByText"), "by Bo");
    // The first press adds the player to the two endorsers and the second takes the endorsement
    // back, so the count goes from 3 to 2.
    for (const char* count : {"3", "2"}) {
        Press("PopularSlotGrid/EndorseButton");
        EXPECT_EQ(TextOf("PopularSlotGrid/EndorsementsText"), count);
        EXPECT_EQ(Workshop::IsItemEndorsed("i3"), *count == '3');
    }

    CHAPTER(story, "The second page comes late, and the third not at all.");
    // Held before the tab is opened, because showing page 1 already asks for page 2. Page 1 has to
    // appear without waiting for it: 40 levels at 12 a page make 4 pages, the first from L40 to
    // L29.
    service.Hold("?page=2");
    Press("LevelsTabButton");
    EXPECT_EQ(Tiles() + Footer(), "L40 .. L29 (12)1/4");
    EXPECT_EQ(engine::CheckInterface(), Names{});
    Press("NextPageButton");
    EXPECT_TRUE(Grid().IsLoadingScreenShown());
    // Coming back to the tab during the wait must neither search again nor forget the step to page
    // 2. The queries below list each page once.
    Press("LevelsTabButton");
    // The failure has to be in place before page 2 is released, since the arrival of page 2 sets
    // off the request for page 3.
    service.AnswerNext("?page=3", {500});
    service.Release("?page=2");
    service.Settle();
    EXPECT_EQ(TakeSearches(), (Names{"page=1", "page=2", "page=3"}));
    EXPECT_EQ(Tiles() + Footer(), "L28 .. L17 (12)2/4");  // although the third page couldn't be fetched

    CHAPTER(story, "The missing page is fetched again only when it is needed.");
    // A level's window was to open on page 3, which never came. It must not open on the next list instead.
    service.AnswerNext("?page=3", {500});
    Grid().PageForwardAndLoadSlotIndex(0);
    service.Settle();
    Press("SearchForButton");
    EXPECT_FALSE(Window().m_WorkshopItemPanel->IsActiveAndEnabled());
    // The new search stands on page 1 with page 2 at hand. Stepping to page 2 asks for page 3
    // ahead, which fails once more, so the next step finds it missing and has to fetch it.
    service.AnswerNext("?page=3", {500});
    Press("NextPageButton");
    TakeSearches();

    CHAPTER(story, "A page is chosen by its number.");
    PressKey(KeyCode::RightArrow);
    service.Settle();
    EXPECT_EQ(TakeSearches(), (Names{"page=3", "page=4"}));
    // A number past the end is cut to the last page, text that is no number leaves the page as it
    // was, and 0 is raised to 1 despite the space before it.
    const std::pair<const char*, const char*> typed[] = {
        {"99", "L4 .. L1 (4)4/4"}, {"x", "L4 .. L1 (4)4/4"}, {" 0", "L40 .. L29 (12)1/4"}};
    for (const auto& [text, shown] : typed) {
        Enter(*Grid().m_Footer->m_PageNumInputField, text);
        EXPECT_EQ(Tiles() + Footer(), shown);
    }
    // Pages 1 to 4 were at hand already. Showing page 4 asks for the one after it, and that is not
    // repeated for the second entry.
    EXPECT_EQ(TakeSearches(), Names{"page=5"});
    TakeSounds();
    Grid().OnPreviousPage();
    EXPECT_EQ(TakeSoundsButHovers(), Names{"ui_error"});

    CHAPTER(story, "A level's window opens on the next page.");
    // Index 0 on page 2 is the 13th of the 40 levels, L28.
    Grid().PageForwardAndLoadSlotIndex(0);
    Settle();
    EXPECT_EQ(TextOf("WorkshopItemPanel/Title"), "L28");
    EXPECT_EQ(Footer(), "");
    PressKey(KeyCode::Escape);

    CHAPTER(story, "A level is found by its id.");
    // The spaces around the id are dropped. The list shrinks to the one level found, and its
    // window opens without a click on the tile.
    Enter(*SideBar().m_FindByIdInputField, " i7 ");
    Settle();
    EXPECT_EQ(Tiles(), "L7 .. L7 (1)");
    EXPECT_EQ(TextOf("WorkshopItemPanel/Title"), "L7");
    PressKey(KeyCode::Escape);
    Press("SearchForButton");
    EXPECT_EQ(Tiles() + Footer(), "L40 .. L29 (12)1/4");
    Press("NextPageButton");
    EXPECT_EQ(Tiles() + Footer(), "L28 .. L17 (12)2/4");

    CHAPTER(story, "A deleted level leaves its page.");
    // The level is taken out of the page that is already held, so 12 tiles become 11. The gap is
    // not filled from page 3, and turning back and forth sends no new search.
    Grid().HandleLevelDeletion("i28");
    Settle();
    EXPECT_EQ(TextOf("WorkshopItemPanel/Title"), "L27");
    PressKey(KeyCode::Escape);
    Press("PreviousPageButton");
    Press("NextPageButton");
    EXPECT_EQ(Tiles(), "L27 .. L17 (11)");
    EXPECT_EQ(TakeSearches(), (Names{"page=1", "page=2", "page=3"}));  // all since the last press on "Search"

    CHAPTER(story, "A failed download is reported.");
    Window().m_WorkshopBrowsePanel->UpdateContentGrid();
    EXPECT_FLOAT_EQ(Grid().m_ContentGrid->Get<engine::Element>()->Size().x, 780.0f);
    Grid().DownloadFailed(503);
    EXPECT_EQ(TakeLogged("Failed to download workshop item: 503"), 1);
    EXPECT_EQ(OpenPanels().back(), "PopUpWarning");
}

TEST_F(WorkshopWindow, ShowsWhatHasHappenedSinceItWasLastSeen) {
    // Published by the signed-in player behind the window's back, so a new title can show up only
    // after a fresh search. Opening the window, "Search" and "Reset" each have to make one.
    const auto publish = [this](const char* title) { routes.Add(service.AccountOf("Ada"), title); };
    Publish(2);
    OpenLevelsOnline();
    publish("Mine");
    PressKey(KeyCode::Escape);
    Open();
    EXPECT_EQ(Tiles(), "Mine .. L1 (3)");
    publish("Searched");
    Press("SearchForButton");
    EXPECT_EQ(Tiles(), "Searched .. L1 (4)");
    publish("Reset");
    Press("ResetSearchOptionsButton");
    EXPECT_EQ(Tiles(), "Reset .. L1 (5)");

    publish("Later");
    routes.Find("i1")->endorsers = {"u7"};
    const auto comeBackToTheTab = [this] {
        Press("MyCampaignsTabButton");
        Press("LevelsTabButton");
        return Tiles();
    };
    EXPECT_EQ(comeBackToTheTab(), "Reset .. L1 (5)");
    // A page is kept for 300 s.
    engine::Time::SetMaxFrameTime(1000.0f);
    engine::Driver::RunFrames(1, 301.0);
    engine::Time::SetMaxFrameTime(0.1f);
    EXPECT_EQ(comeBackToTheTab(), "Later .. L1 (6)");
    Press("FeaturedTabButton");
    // L1 leads through its one endorsement. Later, Reset, Searched and Mine follow by age, and L2
    // no longer fits among the five.
    EXPECT_EQ(Tiles(*Window().m_WorkshopFeaturedPanel->m_PopularSlotGrid), "L1 .. Mine (5)");
    Press("LevelsTabButton");

    // The player's solved levels count, whether or not the service has heard of them.
    Workshop::AddToSolvedLevelIds("i6", CampaignLevelStatus::PASS);
    Press("LevelsTab/UnsolvedByMeToggle");
    EXPECT_EQ(Tiles(), "Reset .. L1 (5)");

    // "i5" is "Reset", the first tile under the current filter. With one endorser to begin with,
    // it goes to 2 and back to 1. Searching again after each press checks that the service has the
    // same count as the tile.
    routes.Find("i5")->endorsers = {"u7"};
    Press("SearchForButton");
    for (const char* count : {"2", "1"}) {
        Press("LevelsTab/EndorseButton");
        EXPECT_EQ(TextOf("LevelsTab/EndorsementsText"), count);
        Press("SearchForButton");
        EXPECT_EQ(TextOf("LevelsTab/EndorsementsText"), count);
    }

    // The reply to a search that arrives after the window was closed is outdated when the window opens again.
    service.Hold("search");
    Press("SearchForButton");
    PressKey(KeyCode::Escape);
    service.Release("search");
    service.Settle();
    publish("Unseen");
    Open();
    // Seven levels exist by now, but the filter for unsolved ones survives closing the window and
    // still hides "Later".
    EXPECT_EQ(Tiles(), "Unseen .. L1 (6)");

    // So is a second page from before the first one was searched again: the new level pushes another one from
    // the first page to the second.
    Publish(12);
    service.Hold("?page=2");
    Press("SearchForButton");
    service.Hold("?page=1");
    Press("SearchForButton");
    // This page 2 belongs to the search before. It would hold six levels, from "Unseen" to L1, and
    // must not be kept for the search that is still waiting for its first page.
    service.Release("?page=2");
    service.Settle();
    // Published before page 1 is released, and expected on it: the service answers a held request
    // with what it knows at the release.
    publish("Newest");
    service.Release("?page=1");
    service.Settle();
    EXPECT_EQ(Tiles(), "Newest .. L2 (12)");
    Press("NextPageButton");
    // Of the 19 unsolved levels the first page takes "Newest" and L12 to L2. That leaves the newer
    // L1, then Unseen, Reset, Searched, Mine and the older L2 and L1.
    EXPECT_EQ(Tiles(), "L1 .. L1 (7)");
}

TEST_F(WorkshopWindow, ThePauseMenuLeadsToTheCampaignOfALevelThatWasStartedElsewhere) {
    WebFeatures::Start();
    Publish(13);
    const auto file = Utils::ZipPayload(*engine::ReadFile(engine::ContentPath("Levels/1-01.layout")));
    const auto level = std::make_shared<ResponseData::Item>();
    // The download gets the id that the service gave to the published level, so both count as the
    // same level. Signing in here also makes Ada its author.
    level->id = routes.Add(service.SignIn("Ada"), "Creek", file).id;
    level->title = "Creek";
    const auto tour = std::make_shared<ResponseData::Campaign>();
    tour->id = "c1";
    tour->title = "Tour";
    tour->items = {level};
    PersistentWorkshopItems::Create(level, {}, file);
    PersistentWorkshopCampaigns::Create(tour);

    const Panel_WorkshopCampaignItem& view = *Window().m_WorkshopCampaignItemPanel;
    // Leaves a running level by way of the pause menu. The level's information may or may not be
    // open at the start, and it has to go first or Escape would not reach the pause menu. Returns
    // the name of the campaign shown, or an empty string if the campaign's view is not open.
    const auto leaveTheLevel = [&] {
        Settle();
        if (CanClick("LevelInfoWorkshop/Cancel")) Click("LevelInfoWorkshop/Cancel");
        PressKey(KeyCode::Escape);
        Click("PauseMenu/Workshop");
        service.Settle();
        return view.IsActiveAndEnabled() ? view.m_CampaignName->Text() : "";
    };

    // Started from elsewhere, such as the gallery, before the workshop's window was ever open.
    Ui().m_MainMenuNew->Close(false);
    ASSERT_TRUE(Workshop::PlayLevel(level));
    EXPECT_EQ(leaveTheLevel(), "Tour");
    EXPECT_TRUE(Window().m_FeaturedTab->IsActive());

    Press("LevelsTabButton");
    // The first tile is "Creek", which was published last.
    Press("LevelsTab/BodyButton");
    Settle();
    EXPECT_EQ(engine::Driver::Click("WorkshopItemPanel/PlayButton"), "");
    service.Settle();
    Settle();
    // The level was started on its own and not as part of a campaign. The pause menu still has to
    // find "Tour", because that campaign contains the level.
    ASSERT_FALSE(CampaignWorkshop::m_CampaignData);
    EXPECT_EQ(leaveTheLevel(), "Tour");
    // The list of 14 levels lies under the campaign's view with its two pages. The key must not
    // turn the page there.
    PressKey(KeyCode::RightArrow);
    EXPECT_EQ(Footer(), "1/2");

    PressKey(KeyCode::Escape);
    EXPECT_FALSE(Window().IsActiveAndEnabled());
    Open();
    EXPECT_FALSE(view.IsActiveAndEnabled());
}

TEST_F(WorkshopWindow, OverALevelItCoversTheBarsAndTheNextLevelTakesOverCleanly) {
    WebFeatures::Start();
    const auto file = Utils::ZipPayload(*engine::ReadFile(engine::ContentPath("Levels/1-02.layout")));
    const auto store = [&](const char* id) {
        const auto level = std::make_shared<ResponseData::Item>();
        level->id = level->title = id;
        level->autoplay = true;  // levels for autoplay come with a bridge
        PersistentWorkshopItems::Create(level, {}, file);
        return level;
    };
    Ui().m_MainMenuNew->Close(false);
    ASSERT_TRUE(Workshop::PlayLevel(store("first")));
    Settle();
    // Read while "first" is being played and used again after "second" has started, so the last
    // check looks into the directory of the level that was left.
    const std::string slots = BridgeSaveSlots::GetDirectoryForSaveSlot();
    ASSERT_TRUE(Ui().m_LevelInfoWorkshop->IsActiveAndEnabled());
    ASSERT_TRUE(BridgeSaveSlots::GetSlotFileInfos(slots).empty());

    Open();
    // Where the button for starting the run is.
    const Vector2 besideTheWindow = engine::Screen::Size() - Vector2(12.0f, 30.0f);
    // The window covers the game's bars, so a click beside its contents must land on the window
    // and not start the run.
    EXPECT_EQ(engine::HitTest(besideTheWindow).front(), &Window().Object());
    ASSERT_TRUE(Workshop::PlayLevel(store("second")));
    Settle();
    EXPECT_FALSE(Ui().m_LevelInfoWorkshop->IsActiveAndEnabled());
    // Starting another level over a running one has to save the bridge of the first, which had no
    // slots before, as its autosave.
    EXPECT_EQ(BridgeSaveSlots::GetSlotFileInfos(slots),
              Names{BridgeSaveSlots::GetReservedSlotFilename(slots, ReservedSlot::AUTOSAVE)});
}

TEST_F(WorkshopWindow, SearchesAsTheSideBarSays) {
    Story story;
    CHAPTER(story, "The second page of the last search arrives in the middle of the next one.");
    Publish(30);
    service.Hold("?page=2");
    OpenLevelsOnline();
    Panel_WorkshopSearch& bar = SideBar();
    TakeSearches();

    Enter(*bar.m_SearchInputField, " l ");
    // Without an "l" in its title, this level drops out of the search. Page 1 then ends at L19 and
    // page 2 runs from L17 to L6, whereas page 2 of the old, unfiltered search would begin with
    // "Renamed".
    routes.Find("i18")->title = "Renamed";
    service.Release("?page=2");
    service.Settle();
    EXPECT_EQ(TakeSearches(), (Names{"page=1&query=l", "page=2&query=l"}));
    Press("NextPageButton");
    EXPECT_EQ(Tiles(), "L17 .. L6 (12)");
    TakeSearches();

    CHAPTER(story, "Toggles become parts of the search.");
    // Changing the text alone searches nothing. The "x" joins the query with the next toggle.
    bar.m_SearchInputField->SetText("x");
    EXPECT_EQ(TakeFirstSearch(), "");
    // The presses build on one another. "Downloaded" blocks its opposite, so the second press does
    // nothing, while excluding autoplay replaces asking for it alone.
    const std::pair<const char*, const char*> presses[] = {
        {"DownloadedToggle", "page=1&query=x&only_downloaded=1"},
        {"UndownloadedToggle", ""},
        {"AutoPlayOnlyToggle", "page=1&query=x&only_autoplay=1&only_downloaded=1"},
        {"ExcludeAutoPlayToggle", "page=1&query=x&exclude_autoplay=1&only_downloaded=1"},
    };
    // The result of the click is ignored on purpose, as one of these toggles can't be clicked at
    // that point.
    for (const auto& [control, search] : presses) {
        (void)engine::Driver::Click(std::string("LevelsTab/") + control);
        EXPECT_EQ(TakeFirstSearch(), search) << control;
    }
    EXPECT_TRUE(Says(Reason::Empty));
    EXPECT_TRUE(Profile::m_ExcludeAutoPlay);
    EXPECT_FALSE(Profile::m_AutoPlayOnly);
    Press("ResetSearchOptionsButton");
    EXPECT_EQ(TakeFirstSearch(), "page=1");
    EXPECT_TRUE(bar.m_UndownloadedToggle->IsInteractable());

    CHAPTER(story, "The slider searches when it is let go.");
    // A level that nobody has solved is unsolved by the player too, so the wider toggle is
    // switched on along with this one and locked.
    bar.m_UnsolvedByAnyoneToggle->SetOn(true);
    EXPECT_TRUE(bar.m_UnsolvedByMeToggle->IsOn());
    EXPECT_FALSE(bar.m_UnsolvedByMeToggle->IsInteractable());
    bar.m_UnsolvedByAnyoneToggle->SetOn(false);
    // The toggles were changed in one go, and the first query sent has just the final state,
    // without a trace of the one that was on in between.
    bar.m_WinRateToggle->SetOn(true);
    EXPECT_EQ(TakeFirstSearch(), "page=1&win_rate_range=25,42");
    // Nothing is searched until the player lets go of the slider.
    engine::Driver::MoveTo({1.0f, 1.0f});
    engine::Driver::Press();
    bar.m_WinRateSlider->SetValue(0.0f);
    EXPECT_EQ(TakeFirstSearch(), "");
    engine::Driver::Release();
    EXPECT_EQ(TakeFirstSearch(), "page=1&win_rate_range=75,100");
    bar.m_WinRateToggle->SetOn(false);

    CHAPTER(story, "The search is limited to an author and a time.");
    // The second author has to replace the first in the query and not be added to it.
    for (const std::string id : {"u1", "u2"}) {
        bar.FilterByUser({id, "<b>Bo"});
        EXPECT_EQ(TakeFirstSearch(), "page=1&only_owned_by_user_id=" + id);
    }
    // Names come from other players, so a tag in one is shown as plain text and not applied as
    // formatting.
    EXPECT_EQ(TextOf("LevelsTab/CreatedByDropdown/Caption"), "<b>Bo");
    EXPECT_FALSE(bar.m_CreatedByDropdown->Caption()->m_HasMarkup);
    EXPECT_FALSE(bar.m_TimeframeDropdown->IsInteractable());
    // Going back to the community drops the author from the query. The three changes lead to one
    // query with all of them, and sorting by something other than most recent unlocks the
    // timeframe.
    bar.SetCreatedByFilter(WorkshopCreatedBy::COMMUNITY);
    bar.SetSortFilter(WorkshopSortBy::MOST_SUBSCRIBED);
    bar.SetTimeframeFilter(WorkshopTimeframe::PAST_YEAR);
    EXPECT_EQ(TakeFirstSearch(), "page=1&order_by=MOST_SUBSCRIBED&timeframe=THIS_YEAR");
    EXPECT_TRUE(bar.m_TimeframeDropdown->IsInteractable());
    EXPECT_EQ(Profile::m_WorkshopItemsSortBy, WorkshopSortBy::MOST_SUBSCRIBED);
    EXPECT_EQ(Profile::m_WorkshopCampaignsSortBy, WorkshopSortBy::MOST_RECENT);

    CHAPTER(story, "Damaged replies do no harm.");
    Enter(*bar.m_FindByIdInputField, "nobody's");
    EXPECT_TRUE(Says(Reason::Empty));
    int round = 0;
    for (const WebService::Reply& reply : WebService::Garbage()) {
        service.AnswerNext("search", reply);
        bar.m_SearchInputField->SetText(std::to_string(round++));
        Press("SearchForButton");
        EXPECT_FALSE(Grid().IsLoadingScreenShown()) << round;
        // Exactly one of the two must hold: either the failure is reported or there are levels to
        // see. An empty grid without a message fails, and so does a message over tiles.
        EXPECT_NE(Says(Reason::Failed), Grid().NumActiveSlots() > 0) << round;
    }
    Press("SearchForButton");
    // The service still works after the damaged replies. Among L1 to L30 the text matches L27, L17
    // and L7.
    EXPECT_EQ(Tiles(), "L27 .. L7 (3)");  // the text of the last search was "7"

    CHAPTER(story, "An endless reply is cut off.");
    // One empty entry and 500 more make 501 in a single reply, of which 100 are shown.
    std::string endless = R"({"data":[{})";
    for (int i = 0; i < 500; i++) endless += ",{}";
    service.AnswerNext("search", {200, endless + "]}"});
    Press("ResetSearchOptionsButton");
    EXPECT_EQ(Grid().NumActiveSlots(), 100);

    CHAPTER(story, "A tag tells its name.");
    // WorkshopTag, a toggle with the name of a tag, made by hand as no panel has one.
    auto& tick = engine::SceneObject::Copy(bar.m_DownloadedToggle->Object(), &Ui().Object());
    tick.name = "WorkshopTag";
    tick.Add<PointerEvents>();
    tick.Add<WorkshopTag>([&](WorkshopTag& tag) {
            tag.m_Toggle = tick.Get<engine::Toggle>();
            tag.m_Text = tick.GetBelow<engine::Label>();
        })
        .SetText("hydraulics");
    TakeSounds();
    Click("WorkshopTag");
    EXPECT_EQ(TextOf("WorkshopTag"), "hydraulics");
    EXPECT_EQ(TakeSoundsButHovers(), Names{"ui_settings_toggle"});
}

}  // namespace
