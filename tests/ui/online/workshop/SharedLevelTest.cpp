/*
 * Plays the workshop through the game's own windows, against a web service that runs inside the
 * test. A test puts levels into `items` or submits one, opens them from the grid, and then checks
 * the windows, the stored files and the requests that the service received. Windows and service
 * share one process, so every step has to settle before the next one looks. Held or prepared
 * replies decide what arrives late, damaged or not at all. The chapters of a story build on each
 * other: windows, files and levels of one are the start of the next.
 */
#include "bridge/edges/BridgeEdges.h"
#include "engine/core/Time.h"
#include "engine/platform/Window.h"
#include "engine/render/Texture.h"
#include "engine/text/TextMarkup.h"
#include "engine/ui/Image.h"
#include "engine/ui/InterfaceCheck.h"
#include "engine/ui/Label.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/controls/TextField.h"
#include "foundation/GameManager.h"
#include "game/build/GameStateBuild.h"
#include "online/workshop/PersistentWorkshopCampaigns.h"
#include "online/workshop/PersistentWorkshopItems.h"
#include "online/workshop/WorkshopFollowing.h"
#include "online/workshop/WorkshopPreview.h"
#include "progress/Profile.h"
#include "tests/Story.h"
#include "tests/online/service/CampaignRoutes.h"
#include "tests/ui/online/workshop/SharingLevels.h"
#include "ui/build/dialogs/Panel_LevelInfo.h"
#include "ui/build/results/Panel_LevelComplete.h"
#include "ui/menus/main/Panel_MainMenuNew.h"
#include "ui/online/campaigns/Panel_WorkshopCampaign.h"
#include "ui/online/campaigns/WorkshopCampaignSlotGrid.h"
#include "ui/online/gallery/Panel_Gallery.h"
#include "ui/online/workshop/Panel_Workshop.h"
#include "ui/online/workshop/Panel_WorkshopBrowse.h"
#include "ui/online/workshop/Panel_WorkshopItem.h"
#include "ui/online/workshop/Panel_WorkshopUpdateItem.h"
#include "ui/online/workshop/WorkshopSlotGrid.h"

using namespace engine;

namespace {

// How a level gets from one player's editor to others, who find, play, rate and follow it in the workshop.
class SharedLevel : public SharingLevels {
  protected:
    static Panel_WorkshopItem& View() { return *Ui().m_WorkshopItemPanel; }
    // The grid shows the newest level first, so in an unfiltered list index 0 is the level that
    // was added last.
    static WorkshopSlotGrid& Grid() { return *Ui().m_Workshop->m_WorkshopBrowsePanel->m_WorkshopSlotGrid; }

    // The service comes first, because its replies open and fill windows, which then need to
    // settle themselves.
    void Wait() {
        service.Settle();
        Settle();
    }
    // Works from a running level as well as from the menu. The workshop is opened directly and not
    // by a button of the main menu, so the menu has to be hidden by hand.
    void OpenLevelsTab() {
        if (State() != GameState::MAIN_MENU) GoTo(GameState::MAIN_MENU);
        SetShown(*Ui().m_MainMenuNew, false);
        Ui().m_Workshop->Open();
        Wait();
        Click("Workshop/LevelsTabButton");
        Wait();
    }
    // A tile is hit by its position on the screen, so it has to be in view and uncovered. A failed
    // ASSERT leaves only this helper, and the test that called it goes on.
    static void OpenTile(int index) {
        const WorkshopItemSlot* tile = Grid().GetSlotForIndex(index);
        ASSERT_TRUE(tile);
        Driver::MoveTo(tile->m_RawImage->GetElement().PixelRect().Center());
        Driver::Press();
        Driver::Release();
        Settle();
        ASSERT_TRUE(View().IsActiveAndEnabled());
    }
    // Also waits for the service. Where a test needs the moment before that, it calls Click
    // instead.
    void Use(const std::string& button) {
        Click("WorkshopItemPanel/" + button);
        Wait();
    }
    // Aims 20 pixels from the left end of the line, whatever the length of the name. The two
    // frames let the game notice the pointer before a test reads the tooltip or presses.
    static void PointAtAuthor() {
        const Rect line = View().m_CreatedByName->GetElement().PixelRect();
        Driver::MoveTo({line.x + 20.0f, line.Center().y});
        Driver::RunFrames(2);
    }

    // Six pieces of road over the gap of 12 m, with a wooden truss above them.
    static void BuildTruss() {
        Driver::PressKey(DigitKey(1));
        // Starts at x = 0, 2, 4, 6, 8 and 10. Multiples of two are exact in a float, so no
        // rounding adds a seventh piece.
        for (float x = 0.0f; x < 12.0f; x += 2.0f) Drag({x, 5.0f}, {x + 2.0f, 5.0f});
        Driver::PressKey(DigitKey(2));
        // Each pass adds one triangle. At x = 2 its sides go from (2, 5) up to (3, 6.5) and down
        // to (4, 5), and a bar joins its top to the one before at (1, 6.5). The first triangle has
        // none before it, so there are twelve sides and five bars.
        for (float x = 0.0f; x < 12.0f; x += 2.0f) {
            Drag({x, 5.0f}, {x + 1.0f, 6.5f});
            Drag({x + 1.0f, 6.5f}, {x + 2.0f, 5.0f});
            if (x > 0.0f) Drag({x - 1.0f, 6.5f}, {x + 1.0f, 6.5f});
        }
    }
    // Needs the level's view to be open, and a level with the gap that BuildTruss spans. Leaves
    // the window with the result open.
    void PlayAndPass() {
        Use("PlayButton");
        ASSERT_EQ(State(), GameState::BUILD);
        EXPECT_EQ(GameManager::GetGameMode(), GameMode::WORKSHOP);
        EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), 0) << "the author's own bridge must not be in the level";
        // Pressed only while the info window is open, as the key would otherwise go to the build
        // screen.
        if (Ui().m_LevelInfoWorkshop->IsActiveAndEnabled()) Driver::PressKey(KeyCode::Escape);
        Settle();
        BuildTruss();
        Click("TopBar/SimButton");
        // The limit makes a bridge that never gets its vehicle across fail here instead of running
        // on forever.
        ASSERT_TRUE(RunUntil([] { return Ui().m_LevelComplete->IsActiveAndEnabled(); }, 30.0));
        Wait();
    }
};

TEST_F(SharedLevel, FromOnePlayersEditorToAnothersHands) {
    Story story;
    CHAPTER(story, "A player publishes a level.");
    // A level is sent only after its bridge has passed a run, so it gets a vehicle and a truss
    // before the dialog opens.
    Place("Vehicles/Vespa");
    Click("SandboxCreateVehicles/CancelButton");
    Click("TopBar/BuildButton");
    BuildTruss();
    Click("TopBar/EditButton");
    OpenSubmission();
    // The ampersand and the tag have to survive the form, the search and the view as plain text.
    Write("WorkshopSubmit/TitleInputField", "Scooter & <b>gorge");
    Write("WorkshopSubmit/DescriptionInputField", "Mind the gap");
    Click("SubmitButton");
    Settle();
    // Submitting asks about the budget first. The test run starts once that is confirmed.
    Click("ConfirmBudgetPanel/OKButton");
    WaitForTestRun();
    service.Settle();
    ExpectStatus("UI_STATUS_SUBMIT_WORKSHOP_SUCCESS");
    // Kept to the end of the story, so that later checks read what the service holds by then.
    const ItemRoutes::Item* level = items.Find(WorkshopSubmit::m_Id);
    ASSERT_TRUE(level);
    // Gives the unfiltered list a second level, in front of Ada's, which the search has to leave
    // out.
    items.Add(service.AccountOf("<b>Cy"), "Something newer");

    CHAPTER(story, "Another player, on another device, finds it.");
    // The folder changes before Profile and Workshop start again, so neither of them begins with
    // what Ada's device has stored. The new profile needs its tutorials skipped once more.
    SetPersistentFolder(PersistentPath("second_player"));
    Profile::Init();
    LevelViewer::SkipTutorials();
    Workshop::Init();
    const WebService::Account& bo = service.SignIn("Bo");
    OpenLevelsTab();
    EXPECT_EQ(Grid().NumActiveSlots(), 2);
    // A piece from the middle of "Scooter & <b>gorge" that ends inside the tag. A search that
    // dropped markup or cut the text at the ampersand would not find exactly this one level.
    Write("LevelsTab/SearchInputField", "r & <b");
    Click("LevelsTab/SearchForButton");
    Wait();
    EXPECT_EQ(Grid().NumActiveSlots(), 1);
    OpenTile(0);
    EXPECT_TRUE(Shows("Scooter & <b>gorge"));
    EXPECT_TRUE(Shows("by Ada"));
    EXPECT_TRUE(Shows("Mind the gap"));
    EXPECT_TRUE(View().m_RawImage->m_Texture);
    // Both players live in one process, so these bytes are still the picture made for Ada's
    // upload.
    EXPECT_EQ(View().m_Item->m_PreviewData, WorkshopPreview::m_PreviewBytes);

    CHAPTER(story, "The other player passes it.");
    PlayAndPass();
    EXPECT_NE(Workshop::GetStatusOfSolvedLevel(level->id), CampaignLevelStatus::NONE);

    CHAPTER(story, "The other player endorses it and follows its author.");
    Click("LevelComplete/ExitButton");
    Wait();
    // The search is still in force after the return from the level. Without it, the newer level
    // would be on tile 0.
    OpenTile(0);
    Use("EndorseButton");
    Use("FollowButton");
    Use("CancelButton");
    EXPECT_TRUE(items.followedBy[bo.id].contains(level->owner->id));
    // Lets the time pass after which the game sends endorsements, without playing all of it.
    const float scale = Time::Scale();
    // Stops scaled time, so that the world stands still while the clock runs on. The scale is put
    // back before anything else runs.
    Time::SetScale(0.0f);
    // Ten steps of 0.1 s make a second, and one more passes the mark. An interval of 60 s, for
    // example, would take 601 steps, or 60.1 s.
    for (int i = 0; i <= 10 * Workshop::SYNC_ENDORSEMENTS_INTERVAL_SECONDS; i++) Time::BeginFrame(0.1);
    Time::SetScale(scale);
    service.Settle();
    EXPECT_EQ(level->endorsers, Published::Users{bo.id});
    // Bo counts as a subscriber although no step of the story asked for it by name.
    EXPECT_EQ(level->subscribers, Published::Users{bo.id});

    CHAPTER(story, "Without a connection, the downloaded level can still be played.");
    Click("Workshop/CancelButton");
    Settle();
    service.SignOut();
    // Being signed out would still leave a service that answers. These replies stand for the lost
    // connection, in a number that the rest of the story doesn't use up.
    service.AnswerNext("", {503}, 1000);
    Workshop::Init();
    OpenLevelsTab();
    // The downloaded level, and the classic ones that ship with the game.
    EXPECT_EQ(Grid().NumActiveSlots(), 1 + 21);
    // The downloaded level comes first, so slot 1 holds a classic one. Those can be neither
    // endorsed nor followed.
    EXPECT_FALSE(IsShown(*Grid().m_Slots[1]->m_EndorseButton));
    OpenTile(1);
    EXPECT_FALSE(IsShown(*View().m_EndorseButton) || IsShown(*View().m_FollowButton));
    Use("CancelButton");
    OpenTile(0);
    EXPECT_EQ(View().m_Item->id, level->id);
    EXPECT_TRUE(View().m_RawImage->m_Texture);
    // Requests still fail here, so the level has to come from the file on the device.
    PlayAndPass();
}

TEST_F(SharedLevel, IsDownloadedOnlyWhenNeededAndStoredUnderItsOwnName) {
    Story story;
    CHAPTER(story, "A damaged download is reported and not stored.");
    const WebService::Account& bo = service.AccountOf("Bo");
    // "Slow" comes first and so ends up on tile 1, with "Quick" on tile 0. It isn't const, because
    // a later chapter makes it newer.
    ItemRoutes::Item& slow = items.Add(bo, "Slow", PayloadOf("3-04"), Texture(4, 4).ToPng());
    const ItemRoutes::Item& quick = items.Add(bo, "Quick", PayloadOf("2-01"));
    // Cuts an address down to its path, which is what the service matches requests by. Without
    // "/files/" in it, substr would throw.
    const auto fileOf = [](const std::string& address) { return address.substr(address.find("/files/")); };
    const std::string slowFile = fileOf(slow.payload);
    // Held from before the list opens until the end of the next chapter, so that "Slow" gets
    // stored while its picture is still missing.
    service.Hold(fileOf(slow.preview));
    OpenLevelsTab();
    OpenTile(0);
    // The view stays open after each warning, so every round also shows that the button works
    // again after a failure.
    for (const WebService::Reply& garbage : WebService::Garbage()) {
        service.AnswerNext("/files/", garbage);
        Use("PlayButton");
        ExpectWarning(Localize::Get("WARN_WORKSHOP_DOWNLOAD_FAIL"));
    }
    // A damaged file on the device would be taken for the level at the next start.
    EXPECT_FALSE(PersistentWorkshopItems::Exists(quick.id));
    // Files are fetched without the player's token.
    EXPECT_EQ(service.Last("/files/").authorization, std::nullopt);
    Use("CancelButton");

    CHAPTER(story, "A level that arrives late doesn't start, but is stored.");
    // The player starts "Slow", closes its window while the file is on its way, and starts "Quick" by a
    // double click on the picture. When the file of "Slow" arrives, it is stored and changes nothing else.
    service.Hold(slowFile);
    OpenTile(1);
    Use("PlayButton");
    // An empty reason would mean that the button can be pressed. While the file is on its way, a
    // second start has to be impossible.
    EXPECT_NE(Driver::GetClickFailureReason("WorkshopItemPanel/PlayButton"), "");
    Driver::PressKey(KeyCode::Escape);
    Settle();
    OpenTile(0);
    Use("ImageButton");
    EXPECT_EQ(State(), GameState::MAIN_MENU);
    // The single click above started nothing. This one and the next follow each other without a
    // wait, which makes them a double click.
    Click("WorkshopItemPanel/ImageButton");
    Use("ImageButton");
    // "Quick" is already being built by now, so the checks below show that the late file neither
    // replaces it nor opens a window.
    service.Release(slowFile);
    Wait();
    EXPECT_EQ(State(), GameState::BUILD);
    EXPECT_EQ(WorkshopSubmit::m_Id, quick.id);
    EXPECT_FALSE(View().IsActiveAndEnabled());
    EXPECT_FALSE(Ui().m_Workshop->IsActiveAndEnabled());
    EXPECT_EQ(PersistentWorkshopItems::Get(slow.id)->payloadData, PayloadOf("3-04"));
    // "Slow" was stored without its picture, which now has to be added to the entry that is
    // already there.
    service.Release(fileOf(slow.preview));
    Wait();
    EXPECT_EQ(PersistentWorkshopItems::Get(slow.id)->previewData, Texture(4, 4).ToPng());

    CHAPTER(story, "An unchanged level starts from the device, an updated one is downloaded again.");
    // The number is both the step by which the level gets newer and the count of downloads
    // expected: 0 leaves it unchanged and fetches nothing, 1 makes it newer and fetches it once.
    for (const int newDownloads : {0, 1}) {
        slow.lastUpdate += newDownloads;
        OpenLevelsTab();
        Write("LevelsTab/FindByIdInputField", slow.id);
        Click("LevelsTab/FindByIdButton");
        Wait();
        // The file was already fetched in the chapter before, so only the difference counts.
        const int before = service.Count(slowFile);
        Use("PlayButton");
        EXPECT_EQ(service.Count(slowFile) - before, newDownloads);
        EXPECT_EQ(State(), GameState::BUILD);
        EXPECT_EQ(WorkshopSubmit::m_Id, slow.id);
    }
}

TEST_F(SharedLevel, ItsViewTellsAllOfItAndLeadsOn) {
    Story story;
    CHAPTER(story, "The view shows the level's details.");
    // Added before Bo's level, so that one is on tile 0, "Filler 11" on tile 1 and "Filler 0" on
    // tile 12.
    for (int i = 0; i < 12; i++) items.Add(service.AccountOf("<b>Cy"), "Filler " + std::to_string(i));
    // Two hundred wide letters put the layout under strain for CheckInterface below.
    ItemRoutes::Item& level = items.Add(service.AccountOf("Bo"), std::string(200, 'W'), PayloadOf("2-01"));
    // Holds a backslash and an n, not a line break. The view turns them into one but shows the
    // color tag as text.
    level.description = "One\\n<color=red>Two";
    level.metadata = {{"budget", "Unlimited"}, {"resources", "Wood, Steel, Hydraulic, Rope, Cable, Spring"}};
    level.subscribers = {"a", "b", "c"};
    level.solvers = {"a"};
    OpenLevelsTab();
    OpenTile(0);
    // One solver among three subscribers gives "1 / 3".
    for (const char* text : {"One\n<color=red>Two", "Unlimited budget", "1 / 3", "Downloads: 3"})
        EXPECT_TRUE(Shows(text)) << text;
    EXPECT_EQ(CheckInterface(), Lines{});
    Localize::SwitchToLanguage(Language::JAPANESE);
    // The view is closed and opened again, so that it fills in its texts in the new language.
    Driver::PressKey(KeyCode::Escape);
    Wait();
    OpenTile(0);
    EXPECT_EQ(View().m_Resources->Text(), "木材、鋼鉄、ピストン、ロープ、ケーブル、バネ");
    Localize::SwitchToLanguage(Language::ENGLISH);
    // Ada is signed in and the level is Bo's, so she gets no buttons to change or delete it.
    EXPECT_FALSE(IsShown(*View().m_EditButton));
    EXPECT_FALSE(IsShown(*View().m_TrashButton));
    // Needed in the last chapter, when the view has moved on to other levels.
    const Workshop::Item shown = View().m_Item;
    Use("CopyToClipboardButton");
    EXPECT_EQ(engine::Window::ClipboardText(), level.id);

    CHAPTER(story, "The view leads to the level's replays and back.");
    service.TakeLines();
    // The two presses cancel each other out, so nothing about following may be sent, not even on
    // leaving the view.
    Use("FollowButton");
    Use("FollowButton");
    service.AnswerNext("gallery/", {200, R"({"data":[]})"});
    Use("GalleryButton");
    EXPECT_EQ(service.Count("follow"), 0);
    EXPECT_TRUE(Ui().m_Gallery->IsActiveAndEnabled());
    EXPECT_FALSE(Ui().m_Workshop->IsActiveAndEnabled());
    Driver::PressKey(KeyCode::Escape);
    Wait();
    EXPECT_EQ(Driver::GetClickFailureReason("WorkshopItemPanel/PlayButton"), "");

    CHAPTER(story, "The hidden icon and arrows work.");
    // The icon tells how difficult the level is. This edition hides it and the arrows.
    SetShown(*View().m_WinRateIcon, true);
    Driver::RunFrames();
    Driver::MoveTo(View().m_WinRateIcon->GetElement().PixelRect().Center());
    Driver::RunFrames(2);
    const std::string howHard = Workshop::GetTooltipForWinRate(1.0f / 3.0f);
    EXPECT_TRUE(Shows(howHard));
    Driver::MoveTo({});
    // Twenty frames of 0.1 s give the tooltip two seconds to vanish after the pointer has left.
    Driver::RunFrames(20, 0.1);
    EXPECT_FALSE(Shows(howHard));
    SetButtonsShown(true, {View().m_NextButton, View().m_PrevButton});
    // The view is at the first level, so going back has to leave it there and not jump to the last
    // one.
    Use("PrevButton");
    EXPECT_EQ(View().m_Item->id, level.id);
    // Twelve steps lead from tile 0 to tile 12, the last of the thirteen levels.
    for (int i = 0; i < 12; i++) Driver::PressKey(KeyCode::RightArrow);
    Wait();
    EXPECT_EQ(View().m_Item->title, "Filler 0");
    Use("PrevButton");
    EXPECT_EQ(View().m_Item->title, "Filler 1");

    CHAPTER(story, "The author's name leads to his other levels.");
    PointAtAuthor();
    // The name contains a tag, which the tooltip has to show as text.
    EXPECT_TRUE(Shows("More levels by " + EscapeMarkup("<b>Cy")));
    Driver::Press();
    Driver::Release();
    Wait();
    EXPECT_FALSE(View().IsActiveAndEnabled());
    EXPECT_GT(service.Count("only_owned_by_user_id=" + service.AccountOf("<b>Cy").id), 0);

    CHAPTER(story, "A level that is started while the gallery is open closes all windows.");
    OpenTile(0);
    service.AnswerNext("gallery/", {200, R"({"data":[]})"});
    Use("GalleryButton");
    // The gallery has closed the workshop's windows, so the view is put over it by a direct call.
    View().Open(nullptr, View().m_Slot, shown, 0, 1);
    Settle();
    Use("PlayButton");
    EXPECT_EQ(State(), GameState::BUILD);
    EXPECT_FALSE(View().IsActiveAndEnabled());
    EXPECT_FALSE(Ui().m_Gallery->IsActiveAndEnabled());
    EXPECT_FALSE(Ui().m_Workshop->IsActiveAndEnabled());
}

TEST_F(SharedLevel, PlayedFromACampaignItCountsForThatOne) {
    const WebService::Account& bo = service.AccountOf("Bo");
    const std::string shared = items.Add(bo, "Shared", PayloadOf("2-01")).id;
    const std::string other = items.Add(bo, "Other").id;
    CampaignRoutes& campaigns = service.GetRoutes<CampaignRoutes>();
    // "Shared" is second here but first in "Tour", so its number in the title later tells which
    // campaign it was started from.
    const std::string unplayed = campaigns.Add(bo, "Unplayed", {other, shared}).id;
    const std::string tour = campaigns.Add(bo, "Tour", {shared, other}).id;
    OpenLevelsTab();
    Click("Workshop/CampaignTabButton");
    Wait();
    // "Unplayed" has the same level and is stored on the device. Still, only "Tour" counts as played.
    PersistentWorkshopCampaigns::Create(
        Ui().m_Workshop->m_WorkshopCampaignPanel->m_WorkshopCampaignSlotGrid->m_Slots.at(1)->m_Campaign);

    // "Tour" was added last and is the one on show. Closing the level's view first has to lead
    // back to the workshop and not out of it.
    Click("WorkshopCampaignItemPanel/InfoButton");
    Settle();
    Driver::PressKey(KeyCode::Escape);
    Settle();
    EXPECT_FALSE(View().IsActiveAndEnabled());
    EXPECT_TRUE(Ui().m_Workshop->IsActiveAndEnabled());
    Click("WorkshopCampaignItemPanel/InfoButton");
    Settle();
    // Drops the sounds made so far, among them that of closing the view, so that the count below
    // covers only the start of the level.
    TakeSounds();
    Use("PlayButton");
    EXPECT_EQ(State(), GameState::BUILD);
    EXPECT_FALSE(View().IsActiveAndEnabled());
    EXPECT_FALSE(Ui().m_Workshop->IsActiveAndEnabled());
    EXPECT_EQ(std::ranges::count(TakeSounds(), "ui_menu_cancel"), 0);
    EXPECT_EQ(GameManager::GetLevelTitle(), "1: Shared");
    // The test stored only "Unplayed", so starting the level has to store "Tour" as well.
    EXPECT_NE(PersistentWorkshopCampaigns::Get(tour)->m_LastPlayed, 0);
    EXPECT_EQ(PersistentWorkshopCampaigns::Get(unplayed)->m_LastPlayed, 0);
}

TEST_F(SharedLevel, ItsAuthorMayRewordAndDeleteIt) {
    Story story;
    CHAPTER(story, "Without a change or a title, nothing is sent.");
    // "Third" follows them and is on tile 0, with "Second" on tile 1.
    for (const char* title : {"First", "Second"}) items.Add(service.AccountOf("Ada"), title);
    const ItemRoutes::Item& level = items.Add(service.AccountOf("Ada"), "Third");
    // Returns only the requests that this press caused. A held reply doesn't matter, as its
    // request is listed all the same.
    const auto update = [&] {
        service.TakeLines();
        Click("UpdateButton");
        Wait();
        return service.TakeLines();
    };
    const std::string set = "POST /v1/item/" + level.id + "/set/";
    OpenLevelsTab();
    OpenTile(0);
    Use("EditButton");
    EXPECT_EQ(update(), Lines{});
    ExpectWarning(Localize::Get("WARN_WORKSHOP_UPDATE_SKIPPED"));

    // A title of nothing but spaces counts as missing.
    Write("WorkshopUpdateItemPanel/TitleInputField", " ");
    EXPECT_EQ(update(), Lines{});
    ExpectWarning(Localize::Get("WARN_WORKSHOP_NO_TITLE"));

    CHAPTER(story, "Only what couldn't be changed is sent again.");
    Write("WorkshopUpdateItemPanel/TitleInputField", " Best ");
    Write("WorkshopUpdateItemPanel/DescriptionInputField", "So far");
    // The status says success, but the body doesn't confirm the change, so this counts as a
    // failure. The title went through and must not be sent again.
    service.AnswerNext("description", {200, "{}"});
    EXPECT_EQ(update(), (Lines{set + "title", set + "description"}));
    ExpectWarning(Localize::Get("WARN_WORKSHOP_UPDATE_DESC_FAIL"));
    TakeSounds();
    EXPECT_EQ(update(), Lines{set + "description"});
    EXPECT_EQ(std::ranges::count(TakeSounds(), "ui_window_close"), 1);
    EXPECT_EQ(level.title + "|" + level.description, "Best|So far");
    EXPECT_EQ(Driver::TextOf("WorkshopItemPanel/Title"), "Best");
    // The last update sent nothing but the description, so view and tile show the new title
    // without fetching the list again.
    EXPECT_EQ(Grid().GetSlotForIndex(0)->m_NameText->Text(), "Best");

    CHAPTER(story, "The answer to an update arrives when the dialog is already open for another level.");
    Use("EditButton");
    Write("WorkshopUpdateItemPanel/TitleInputField", "Better");
    // Keeps the answer for "Third" back until the dialog is open for "Second". It then has to
    // reach the tile of "Third" and leave the text field alone.
    service.Hold("title");
    EXPECT_EQ(update(), Lines{set + "title"});
    Click("WorkshopUpdateItemPanel/CancelButton");
    Settle();
    Use("CancelButton");
    OpenTile(1);
    Use("EditButton");
    service.Release("title");
    Wait();
    EXPECT_EQ(Grid().GetSlotForIndex(0)->m_Item->title, "Better");
    EXPECT_EQ(View().m_WorkshopUpdateItemPanel->m_TitleInputField->Text(), "Second");
    Click("WorkshopUpdateItemPanel/CancelButton");
    Settle();
    Use("CancelButton");
    OpenTile(0);

    CHAPTER(story, "The service refuses to delete the level.");
    Use("TrashButton");
    PointAtAuthor();
    Driver::Press();
    Driver::Release();
    EXPECT_EQ(service.Count("only_owned"), 0) << "the question covers the author's name";
    // After a refusal the level has to stay in the list, as the service still has it.
    service.AnswerNext("DELETE", {500});
    Click("PopUpMessage/OkButton");
    Wait();
    ExpectStatus("UI_STATUS_DELETE_WORKSHOP_ITEM_FAILED");
    EXPECT_EQ(Grid().NumActiveSlots(), 3);

    CHAPTER(story, "The level is deleted.");
    OpenTile(0);
    Use("TrashButton");
    Click("PopUpMessage/OkButton");
    Wait();
    ExpectStatus("UI_STATUS_DELETE_WORKSHOP_ITEM_SUCCESS");
    // The level has to be gone from the service as well as from the list, and its view may not
    // stay open.
    EXPECT_EQ(items.items.size(), 2u);
    EXPECT_EQ(Grid().NumActiveSlots(), 2);
    EXPECT_FALSE(View().IsActiveAndEnabled());
}

}  // namespace
