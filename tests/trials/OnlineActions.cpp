/*
 * Plays one signed-in player who clicks through the online windows, against a service whose tables
 * the test can read. SetUp fills these tables with levels, campaigns, gallery entries and scores
 * before any action runs. The actions let time pass after their clicks, so that replies can
 * arrive, and give up quietly where a click fails. The checks then compare the windows and the
 * local downloads with the service's own tables.
 */
#include "tests/trials/OnlineActions.h"

#include "bridge/Bridge.h"
#include "dev/LevelViewer.h"
#include "engine/render/Texture.h"
#include "engine/ui/Label.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/TextField.h"
#include "foundation/GameManager.h"
#include "foundation/Localize.h"
#include "foundation/utils/Utils.h"
#include "online/campaigns/CampaignWorkshop.h"
#include "online/campaigns/ClassicCampaigns.h"
#include "online/rankings/WeeklyChallenges.h"
#include "online/workshop/PersistentWorkshopItems.h"
#include "online/workshop/Workshop.h"
#include "online/workshop/WorkshopSubmit.h"
#include "progress/CampaignWorlds.h"
#include "records/level/SandboxLayoutData.h"
#include "sim/GameStateSim.h"
#include "tests/online/rankings/FixedDate.h"
#include "tests/online/service/SubmitRoutes.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/menus/ActivePanels.h"
#include "ui/menus/main/Panel_MainMenuNew.h"
#include "ui/online/campaigns/Panel_WorkshopCampaignItem.h"
#include "ui/online/gallery/GallerySlot.h"
#include "ui/online/gallery/Panel_Gallery.h"
#include "ui/online/rankings/LeaderboardSlot.h"
#include "ui/online/rankings/Panel_LeaderboardExtended.h"
#include "ui/online/rankings/Panel_Leaderboards.h"
#include "ui/online/rankings/Panel_WeeklyChallenges.h"
#include "ui/online/workshop/Panel_Workshop.h"
#include "ui/online/workshop/Panel_WorkshopBrowse.h"
#include "ui/online/workshop/Panel_WorkshopSubmit.h"
#include "ui/online/workshop/WorkshopItemSlot.h"
#include "ui/online/workshop/WorkshopSlotGrid.h"
#include "ui/popups/Panel_Status.h"

namespace Driver = engine::Driver;

namespace {

constexpr const char* Level = "2-01";  // a level with a bridge that holds
constexpr int Week = 20;               // of the challenges, on the date that SetUp sets

const std::string& RankedLevel(size_t number) {
    return CampaignWorlds::m_AllLevels.at(number)->m_Id;
}

// The main menu alone doesn't count as a window; otherwise CloseWindows would report a failure
// whenever the menu is on top and blocks the keys.
bool HasWindowOpen() {
    return ActivePanels::AnyBlocksKeys() &&
           !ActivePanels::IsTopPanel(GameUI::m_Instance->m_MainMenuNew->Object());
}

}  // namespace

void OnlineActions::SetUp() {
    using namespace std::chrono_literals;
    LiveStream::SetUp();
    service.GetRoutes<SubmitRoutes>();
    player = &service.SignIn("Ada");
    // The same payload serves all the levels added here and the weekly challenge. PassLevel later
    // runs the bridge inside it and expects it to pass, so the level can't be swapped for one
    // without a sound bridge.
    m_Payload = Utils::ZipPayload(LevelViewer::Find(Level)->SerializeBinary());
    m_Picture = engine::Texture(16, 9, engine::Color::White()).ToPng();
    for (const char* author : {"Bo", "Cy", "Dee"}) {
        const WebService::Account& account = service.AccountOf(author);
        const std::string id =
            levels.Add(account, std::string("Level of ") + author, m_Payload, m_Picture).id;
        campaigns.Add(account, std::string("Campaign of ") + author, {id});
        gallery.Add({.ownerId = account.id, .levelId = RankedLevel(1)});
    }
    // Forty entries of her own are more than the fifteen slots that the gallery check reads, so
    // there are further ones to page to and delete.
    for (int i = 0; i < 40; i++) gallery.Add({.ownerId = player->id, .levelId = RankedLevel(0)});
    for (const size_t level : {0, 1}) rankings.AddCrowd(RankedLevel(level), 20, 5000, 200);
    // The date has to stand before WeeklyChallenges::Init, so that the challenge of this week is
    // the newest one when the game looks.
    SetDate(2021y / 1 / 13, 10h);
    rankings.AddChallenge(Week, m_Payload, m_Picture);
    // The id ends in the number of Week and is used again in ExpectWindowsShowTheNewest, so all
    // three have to change together.
    rankings.AddCrowd("WC.c20", 20, 5000, 200);
    WeeklyChallenges::Init();
    service.Settle();
}

// Driver::Click gives back an empty text if it worked. The wait follows in either case.
bool OnlineActions::Click(const std::string& path) {
    const bool isClicked = Driver::Click(path).empty();
    Pass(0.7f);
    return isClicked;
}

// If a window says that a level was published, the service has to know it.
void OnlineActions::CheckStatus() {
    const Panel_Status& status = *Ui().m_Status;
    if (!status.IsActiveAndEnabled() ||
        status.m_Text->Text() != Localize::Get("UI_STATUS_SUBMIT_WORKSHOP_SUCCESS"))
        return;
    const std::string& title = WorkshopSubmit::m_Title;
    // Exactly one: a level that got lost and one that was added twice both fail.
    EXPECT_EQ(std::ranges::count(levels.items, title, &ItemRoutes::Item::title), 1)
        << "published, but not in the workshop: " << title;
}

// Tries Escape up to twelve times, which is 8.4 seconds in all. CheckStatus goes before each
// press, because Escape may close the very window that it reads.
bool OnlineActions::CloseWindows() {
    for (int i = 0; i < 12 && HasWindowOpen(); i++) {
        CheckStatus();
        Driver::PressKey(engine::KeyCode::Escape);
        Pass(0.7f);
    }
    return !HasWindowOpen();
}

void OnlineActions::OpenMenu() {
    if (State() != GameState::MAIN_MENU) GoTo(GameState::MAIN_MENU);
    Pass(0.7f);
}

void OnlineActions::OpenWorkshop(const std::string& tab) {
    OpenMenu();
    // Calls the button's event directly, so this works even if something covers the button. The
    // tab is clicked for real: "Levels" becomes Workshop/LevelsTabButton.
    Ui().m_MainMenuNew->m_CommunityButton.m_Button->m_OnClick.Invoke();
    Pass(0.7f);
    Click("Workshop/" + tab + "TabButton");
}

void OnlineActions::SubmitLevel(const std::string& title) {
    // The button is made visible by force, and a frame has to run before the click can find it.
    SetShown(*Ui().m_TopBar->m_SandboxWorkshopButton, true);
    Driver::RunFrames();
    if (!Click("TopBar/SandboxWorkshopButton")) return;
    Ui().m_WorkshopSubmit->m_TitleInputField->SetText(title);
    Click("WorkshopSubmit/SubmitButton");
    Click("PopUpTwoChoices/ChoiceA");
    // Waits up to 60 seconds for the flag to drop, so that the caller doesn't go on in the middle
    // of the simulation.
    EXPECT_TRUE(PassUntil([] { return !WorkshopSubmit::m_RanSimulation; }, 60.0f));
}

void OnlineActions::PublishLevel() {
    LevelViewer::Open("", LevelViewer::Find(Level), true);
    GoTo(GameState::SANDBOX);
    // The number rises even if nothing gets published, so titles never repeat, and a later check
    // has to accept a title without a level.
    SubmitLevel("Ada's " + std::to_string(++m_NumTitles));
}

// The second submission keeps the title. If it added a level instead of updating the first,
// ExpectLevelsWerePublishedOnce would count two.
void OnlineActions::PublishAndUpdateLevel() {
    PublishLevel();
    Pass(4.0f);
    // A damaged reply may have given the level an id that the service doesn't know.
    if (CloseWindows() && levels.Find(WorkshopSubmit::m_Id)) SubmitLevel(WorkshopSubmit::m_Title);
}

void OnlineActions::PlayCampaignLevel(engine::Random& random) {
    OpenLevel(random.Below(2) ? "1-02" : "1-01");
    SendScore(random);
}

// This edition shows no rankings at the end of a run, and so doesn't send the score by itself.
void OnlineActions::SendScore(engine::Random& random) {
    // Scores lie between 4000 and 8999.
    GameStateSim::UploadScoreToLeaderboards(4000 + static_cast<int>(random.Below(5000)),
                                            random.Below(2) == 0);
}

void OnlineActions::LookThroughGallery(engine::Random& random) {
    OpenMenu();
    Ui().m_MainMenuNew->m_GalleryButton.m_Button->m_OnClick.Invoke();
    Pass(1.0f);
    // Turns zero to three times.
    for (size_t turn = random.Below(4); turn > 0; turn--) {
        Driver::PressKey(engine::KeyCode::RightArrow);
        Pass(0.3f);
    }
    // Each click is tried only if the one before it worked, so OK is not pressed unless the
    // deletion was asked for.
    if (random.Below(2) && Click("Slot3") && Click("GalleryVideo/TrashButton"))
        Click("PopUpMessage/OkButton");
}

void OnlineActions::ShowWeeklyChallenge() {
    OpenMenu();
    Ui().m_MainMenuNew->Close(true);
    Ui().m_WeeklyChallenges->Open(WeeklyChallenges::GetNewestWeeklyChallenge());
    Pass(1.0f);
}

void OnlineActions::PlayWeeklyChallenge(engine::Random& random) {
    ShowWeeklyChallenge();
    // A click that works isn't enough: the level may still fail to arrive, and PassLevel needs the
    // game to be in the build state.
    if (!Click("WeeklyChallenges/PlayButton") || State() != GameState::BUILD) return;
    PassLevel();
    SendScore(random);
}

void OnlineActions::PlayWorkshopLevel(engine::Random& random) {
    OpenWorkshop("Levels");
    if (!Click("LevelsTab/BodyButton")) return;
    // Only her own levels have this button.
    if (random.Below(4) == 0 && Click("WorkshopItemPanel/TrashButton")) {
        Click("PopUpMessage/OkButton");
        return;
    }
    // The results of these clicks are dropped, as each may fail without harm to the next. The
    // state afterwards tells whether the level was opened.
    for (const char* button : {"EndorseButton", "FollowButton", "PlayButton"})
        Click(std::string("WorkshopItemPanel/") + button);
    if (State() == GameState::BUILD) PassLevel();
}

void OnlineActions::PlayCampaign(engine::Random& random) {
    OpenWorkshop("Campaign");
    // Zero to two steps, as SetUp adds three campaigns.
    for (size_t step = random.Below(3); step > 0; step--) Driver::PressKey(engine::KeyCode::DownArrow);
    Click("WorkshopCampaignItemPanel/EndorseButton");
    Click("WorkshopCampaignItemPanel/DownloadButton");
    if (Click("WorkshopCampaignItemPanel/PlayButton") && State() == GameState::BUILD) PassLevel();
}

// Needs the build state and a last played item. It doesn't build anything: it loads the bridge
// saved in the item's layout, runs it and goes back, and by then the level has to count as solved.
void OnlineActions::PassLevel() {
    CloseWindows();
    Bridge::ClearAndLoad(PersistentWorkshopItems::LoadLayout(*Workshop::m_LastPlayedWorkshopItem)->m_Bridge);
    EXPECT_EQ(TryBridge(), Outcome::Passed);
    GoTo(GameState::BUILD);
    EXPECT_NE(Workshop::GetStatusOfSolvedLevel(Workshop::m_LastPlayedWorkshopItem->id),
              CampaignLevelStatus::NONE);
}

void OnlineActions::ExpectLevelsWerePublishedOnce() {
    for (int i = 1; i <= m_NumTitles; i++) {
        const std::string title = "Ada's " + std::to_string(i);
        // Zero is fine too, since a submission may have failed or the level may have been deleted
        // since.
        EXPECT_LE(std::ranges::count(levels.items, title, &ItemRoutes::Item::title), 1)
            << "published twice: " << title;
    }
}

// Compares optionals, so having no row is right only if the service has no score of hers either. A
// row with 4200 passes against a best of 4200, and no row against 4200 fails.
void OnlineActions::ExpectOwnScoreOn(LeaderboardPanel& board, const std::string& levelId) {
    const LeaderboardSlot* row = board.Slots().GetSlotWithOwnerId(player->id);
    EXPECT_EQ(row ? std::optional(row->m_Budget) : std::nullopt, rankings.BestOf(levelId, player->id));
}

void OnlineActions::ExpectScoresStand() {
    OpenMenu();
    Ui().m_MainMenuNew->Close(true);
    for (const size_t level : {0, 1}) {
        Ui().m_Leaderboards->Open(RankedLevel(level));
        // Gives the board time to load before its row is read.
        Pass(12.0f);
        ExpectOwnScoreOn(*Ui().m_Leaderboards->m_LeaderboardExtended, RankedLevel(level));
    }
    EXPECT_TRUE(CloseWindows());
}

// Checks both directions: a level stored here must have her as a subscriber, and one that isn't
// stored must not.
void OnlineActions::ExpectDownloadsAreCounted() {
    for (const ItemRoutes::Item& level : levels.items)
        EXPECT_EQ(level.subscribers.contains(player->id), PersistentWorkshopItems::Exists(level.id))
            << level.id;
}

// Puts new entries straight into the service, past the game. A window that still shows a list from
// an earlier visit therefore fails.
void OnlineActions::ExpectWindowsShowTheNewest(const std::string& title) {
    const WebService::Account& bo = service.AccountOf("Bo");
    const std::string id = levels.Add(bo, title, m_Payload, m_Picture).id;
    campaigns.Add(bo, "Tour " + title, {id});
    const std::string replay = gallery.Add({.ownerId = bo.id, .itemId = id, .itemTitle = title}).id;

    OpenWorkshop("Levels");
    Pass(1.0f);
    const auto& tiles = Ui().m_Workshop->m_WorkshopBrowsePanel->m_WorkshopSlotGrid->m_Slots;
    // The grid shows twelve tiles at most: 5 levels give 5 tiles, 14 give 12.
    EXPECT_EQ(tiles.size(), std::min<size_t>(levels.items.size(), 12));
    // New levels are added at the end, so going backwards matches tiles that start with the
    // newest.
    auto level = levels.items.rbegin();
    for (const auto& tile : tiles) {
        EXPECT_EQ(tile->m_NameText->Text(), level->title);
        EXPECT_EQ(tile->m_EndorsementsText->Text(), std::to_string(level->endorsers.size())) << level->title;
        EXPECT_TRUE(tile->m_RawImage->m_Texture) << level->title << " has no picture";
        level++;
    }
    Click("Workshop/CampaignTabButton");
    Pass(1.0f);
    EXPECT_TRUE(Shows("Tour " + title));
    // Playing has to become possible through this download, which is why the button is tested only
    // after the wait.
    Click("WorkshopCampaignItemPanel/DownloadButton");
    Pass(1.0f);
    EXPECT_TRUE(CanClick("WorkshopCampaignItemPanel/PlayButton"));
    EXPECT_TRUE(Ui().m_Workshop->m_WorkshopCampaignItemPanel->m_RawImage->m_Texture);
    EXPECT_TRUE(CloseWindows());

    OpenMenu();
    Ui().m_MainMenuNew->m_GalleryButton.m_Button->m_OnClick.Invoke();
    Pass(12.0f);
    for (int i = 0; i < 15; i++) {
        const GallerySlot& tile = *Ui().m_Gallery->GetSlotForIndex(i);
        // ASSERT, because the next line reads through the gallery item. If a slot is empty, the
        // rest of this check is skipped.
        ASSERT_TRUE(tile.IsActiveAndEnabled() && tile.GalleryItem());
        EXPECT_EQ(tile.GalleryItem()->id, gallery.entries[static_cast<size_t>(i)].id);
        EXPECT_TRUE(tile.PreviewTexture());
    }
    EXPECT_TRUE(CloseWindows());

    ShowWeeklyChallenge();
    Pass(5.0f);
    // Makes sure that the board is on show before her row on it is compared.
    EXPECT_TRUE(Ui().m_WeeklyChallenges->IsLeaderboardShowing());
    ExpectOwnScoreOn(*Ui().m_WeeklyChallenges->m_LeaderboardExtended, "WC.c20");
    EXPECT_TRUE(Ui().m_WeeklyChallenges->Item()->m_PreviewTexture);
    EXPECT_TRUE(CloseWindows());
}
