/*
 * Opens the campaign panel at a chosen level, drives it with simulated clicks and keys, and reads
 * back what the player would see and hear: texts, icons, the selected level, sounds and open
 * windows. Progress is faked first, because it decides which worlds, challenges and rewards the
 * panel offers. Level ids join the world, a letter and the number, so 3m11 is the eleventh level
 * of world 3 and 2c1 the first challenge of world 2. Some tests go on into the level itself, to
 * check what the panel has handed over to the budget and to the tutorials.
 */
#include "bridge/BridgeCheat.h"
#include "bridge/Budget.h"
#include "engine/content/Content.h"
#include "engine/platform/Device.h"
#include "engine/platform/Screen.h"
#include "engine/platform/Window.h"
#include "engine/render/Texture.h"
#include "engine/text/Texts.h"
#include "engine/ui/Element.h"
#include "engine/ui/Image.h"
#include "engine/ui/InterfaceCheck.h"
#include "engine/ui/Picture.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/controls/Toggle.h"
#include "progress/CampaignTutorial.h"
#include "saves/slots/BridgeSaveSlots.h"
#include "tests/ui/menus/Menus.h"
#include "ui/build/help/Panel_Tip.h"
#include "ui/build/help/Tips.h"
#include "ui/menus/Panel_FileLoader.h"
#include "ui/menus/campaign/FileSlotCampaign.h"
#include "ui/menus/campaign/Panel_Campaign.h"
#include "ui/menus/campaign/Panel_CampaignTabButton.h"
#include "ui/menus/campaign/Panel_ReplayTutorial.h"
#include "ui/menus/main/Panel_MainMenuNew.h"

using namespace engine;

namespace {

// Panel_Campaign: the tabs of the worlds, the list of levels, and the card of the selected one.
class CampaignMenu : public Menus {
  protected:
    static Panel_Campaign& Menu() { return *Ui().m_Campaign; }
    // The mode has to be set before the panel opens, since the panel may turn it off again when
    // the challenges asked for are locked. Sounds made on the way are thrown away, so that a later
    // TakeSounds returns only what the test itself caused.
    static void Open(const std::string& levelId, bool challenges = false) {
        Ui().m_MainMenuNew->Close(true);
        GameManager::m_ChallengeModeEnabled = challenges;
        Menu().Open(levelId);
        Settle();
        TakeSounds();
    }
    // Gives "none" when nothing is selected, so that a comparison fails with a readable message
    // instead of reading through a null pointer.
    static std::string Chosen() {
        return Menu().GetSelectedLevel() ? Menu().GetSelectedLevel()->m_Id : "none";
    }
    static std::string After(KeyCode key) {
        Driver::PressKey(key);
        return Chosen();
    }
    // Takes the number that the player sees, from 1, while the slots count from 0: Row(11) is slot
    // 10.
    static FileSlot& Row(int number) { return *Menu().m_FileLoader->FindSlotByIndex(number - 1); }
    static Rect PlaceOfRow(int number) { return Row(number).Object().Get<Element>()->PixelRect(); }
    // Looks up the place of the row anew for each click, and doesn't settle afterwards, so a test
    // decides with RunSeconds how far apart two clicks are.
    static void ClickRow(int number) {
        Driver::MoveTo(PlaceOfRow(number).Center());
        Driver::Press();
        Driver::Release();
    }
};

TEST_F(CampaignMenu, OpensOnALevelAndShowsWhatWasEarned) {
    EarnAllMarks({1});
    // Index 10 is level 3m11. Each level has three marks to earn, and this grade brings two of
    // them.
    FakeCampaign::Complete({World(3).m_Levels[10]}, Grade::UNDER_BUDGET);
    Open("3m11");
    EXPECT_EQ(TextOf("Campaign/WorldName"), "Golden Savanna");
    EXPECT_EQ(TextOf("Campaign/LevelName"), "3-11 Hot Feet");
    EXPECT_TRUE(TextOf("Campaign/LevelBudget").starts_with("Budget: $"));
    EXPECT_TRUE(Menu().m_RoadIcon->IsActive());
    EXPECT_FALSE(Menu().m_HydraulicIcon->IsActive());
    EXPECT_TRUE(Row(11).m_UnderBudgetIcon->IsActive());
    EXPECT_FALSE(Row(11).m_UnderBudgetNoBreaksIcon->IsActive());
    // The eleventh row is far down the list, so the list must have scrolled until the middle of
    // the row lies inside its frame.
    EXPECT_TRUE(Menu().m_FileLoader->Object().Get<Element>()->Contains(PlaceOfRow(11).Center()));
    EXPECT_EQ(TextOf("Campaign/PineMountains/ProgressText"), "100% done");
    EXPECT_EQ(TextOf("Campaign/Western/ProgressText"), "0% done");
    EXPECT_EQ(TextOf("Campaign/Savanna/ProgressText"), "5.6% done");  // 2 of the 36 marks in its 12 levels
    const auto fill = [](int world) { return Menu().m_TabButtons[world - 1]->m_ProgressBar->m_Fill; };
    EXPECT_EQ(fill(1), 1.0f);
    EXPECT_EQ(fill(2), 0.0f);
    // The tolerance accepts the exact share, 2 / 36 = 0.0556, as well as the rounded 0.056.
    EXPECT_NEAR(fill(3), 0.056f, 0.001f);
    EXPECT_TRUE(Menu().m_Legend->IsActive());

    // A click beside the menu closes it.
    Driver::MoveTo({4, 4});
    Driver::Press();
    Driver::Release();
    Settle();
    EXPECT_EQ(OpenPanels(), Names{"MainMenuNew"});
    // Without an id the panel picks the level itself. It comes back to world 3, but to its first
    // level and not to 3m11, where it was open before.
    Open("");
    EXPECT_EQ(Chosen(), "3m1");
}

TEST_F(CampaignMenu, AfterAResetAChallengeLeadsBackToTheLevels) {
    EarnAllMarks({1, 2});
    Open("2c1", true);
    // The panel is still open in challenge mode here. Opening it again must notice that world 2
    // has lost its marks, leave the mode, and take the first normal level of the same world.
    Campaign::ResetProgress();
    Open("2c1", true);
    EXPECT_FALSE(GameManager::m_ChallengeModeEnabled);
    EXPECT_EQ(Chosen(), "2m1");
}

TEST_F(CampaignMenu, KeysGoRoundTheWorldsThatAreOpen) {
    Open("1m1");
    EXPECT_FALSE(CanClick("Campaign/Steampunk"));
    EXPECT_FALSE(CanClick("Campaign/ChallengesToggle"));
    // Up from the very first level wraps round to the last one that is open. World 6 is locked, so
    // that is 5m12.
    EXPECT_EQ(After(KeyCode::UpArrow), "5m12");
    EXPECT_EQ(After(LetterKey('W')), "5m11");
    // Tab goes to the start of the next open world instead of the next level. After world 5 that
    // is world 1 again.
    EXPECT_EQ(After(KeyCode::Tab), "1m1");
    EXPECT_EQ(After(LetterKey('S')), "1m2");
    // One sound for each of the four keys above, and none for opening the panel.
    EXPECT_EQ(TakeSounds(), Names(4, "ui_menu_select"));

    EarnAllMarks({2});
    Open("", true);
    EXPECT_EQ(Chosen(), "2c1");
    // World 2 is the only one with open challenges, so the keys go round within its four.
    EXPECT_EQ(After(KeyCode::UpArrow), "2c4");
    // The panel isn't opened again after this, so the new marks have to count at the next key.
    // Down from 2c4 then skips world 3, whose marks are missing, and lands on 4c1.
    EarnAllMarks({4});
    EXPECT_EQ(After(KeyCode::DownArrow), "4c1");

    // Together with worlds 2 and 4 from above, all of the first five are now complete, which opens
    // world 6.
    EarnAllMarks({1, 3, 5});
    Open("5m12");
    EXPECT_TRUE(CanClick("Campaign/Steampunk"));
    EXPECT_EQ(After(KeyCode::DownArrow), "6m1");
    EarnAllMarks({6});
    // Even with all its marks, world 6 is passed over in challenge mode: the step after 5c4 leads
    // to 1c1.
    Open("5c4", true);
    EXPECT_EQ(After(KeyCode::DownArrow), "1c1");
    Campaign::m_CampaignProgress.Reset();
    // Asks for a level whose world has just been locked again, which has to end at the first level
    // of the campaign.
    Open("6m1");
    EXPECT_EQ(Chosen(), "1m1");
}

TEST_F(CampaignMenu, AHeldKeyWaitsAndThenRepeats) {
    Open("1m1");
    // Reports only that the key goes down, so it counts as held during all the frames below.
    Input::ReportKey(KeyCode::DownArrow, true);
    // One step in the first 0.4 s, then twelve in the next second.
    Driver::RunFrames(10, 0.04);
    EXPECT_EQ(Chosen(), "1m2");
    Driver::RunFrames(25, 0.04);
    // Twelve steps from 1m2: ten reach 1m12, the eleventh 2m1 and the twelfth 2m2. Repeating thus
    // runs on across the border between worlds.
    EXPECT_EQ(Chosen(), "2m2");
}

TEST_F(CampaignMenu, ChallengesAreLockedWorldByWorld) {
    // One level under budget isn't enough to open the challenges of its world; the marks of the
    // whole world are needed.
    FakeCampaign::Complete({World(2).m_Levels[0]}, Grade::UNDER_BUDGET);
    Open("2m3");
    EXPECT_TRUE(Menu().m_LockedChallengesNote->IsActive())
        << "players have to learn that there are challenges";
    EarnAllMarks({2});
    Open("2m3");
    EXPECT_FALSE(Menu().m_LockedChallengesNote->IsActive());
    Click("Campaign/ChallengesToggle");
    // Switching keeps the number of the level, from 2m3 to 2c3.
    EXPECT_EQ(Chosen(), "2c3");
    EXPECT_TRUE(Menu().m_ChallengeModeWaterMark->IsActive());
    EXPECT_TRUE(Menu().m_LockedWorldsNote->IsActive())
        << "the note says what opens the challenges of the other worlds";
    EXPECT_EQ(TextOf("Campaign/Volcano/ProgressText"), "Marks missing");
    // The tab of a locked world still takes the click, but answers with the error sound and leaves
    // the selection alone.
    Click("Campaign/Volcano");
    EXPECT_EQ(Chosen(), "2c3");
    EXPECT_EQ(TakeSounds(), (Names{"ui_settings_toggle", "ui_error"}));

    Open("2m5");
    EXPECT_FALSE(Menu().m_LockedWorldsNote->IsActive());
    Click("Campaign/ChallengesToggle");
    EXPECT_EQ(Chosen(), "2c1") << "a world has four challenges, so there is none for its fifth level";
}

TEST_F(CampaignMenu, OnlyAQuickSecondClickPlays) {
    Open("1m1");
    ClickRow(3);
    // Half a second is too long for a double click. The second click finds the row already
    // selected, so it neither plays the level nor makes another sound.
    Driver::RunSeconds(0.5);
    ClickRow(3);
    EXPECT_EQ(TakeSounds(), Names{"ui_menu_select"});
    // Follows at once on a click on row 3. Two quick clicks on different rows must only select, so
    // the game stays in the menu.
    ClickRow(4);
    EXPECT_EQ(State(), GameState::MAIN_MENU);
    Driver::RunSeconds(0.4);
    ClickRow(4);
    // Driver::Click returns an empty text when the click got through, so anything else means that
    // the button was out of reach, as it must be by now.
    EXPECT_NE(Driver::Click("Campaign/CancelButton"), "") << "the list is still there while the level opens";
    Settle();
    EXPECT_EQ(State(), GameState::BUILD);
    EXPECT_EQ(Campaign::GetCurrentLevelId(), "1m4");
    EXPECT_EQ(OpenPanels(), Names{"LevelInfo"});
}

TEST_F(CampaignMenu, WhoeverLeavesItTwiceDoesntQuitTheGame) {
    for (const Vector2 size : {Vector2(1280.0f, 720.0f), Vector2(2400.0f, 1080.0f)}) {
        Screen::SetSize(static_cast<int>(size.x), static_cast<int>(size.y));
        Settle();
        Click("MainMenuNew/CampaignButton");
        Click("Campaign/CancelButton");
        // The second click hits whatever the main menu has in
        // that place, which must not be the button that quits.
        Driver::Press();
        Driver::Release();
        Settle();
        EXPECT_EQ(OpenPanels(), Names{"MainMenuNew"}) << size.x;
        EXPECT_FALSE(engine::Window::IsEnding()) << size.x;
    }
}

TEST_F(CampaignMenu, RewardsAreEarnedByGradeAndLastForOnePlay) {
    // Index 1 is level 1m2. Staying under budget earns unlimited budget only; unlimited material
    // takes the better grade used in the next test.
    FakeCampaign::Complete({World(1).m_Levels[1]}, Grade::UNDER_BUDGET);
    Open("1m1");
    EXPECT_FALSE(CanClick("Campaign/UnlimitedBudgetToggle"));
    After(KeyCode::DownArrow);
    EXPECT_FALSE(CanClick("Campaign/UnlimitedMaterialToggle"));
    Click("Campaign/UnlimitedBudgetToggle");
    // Leaves the level and comes back, since the choice has to survive a look at another level.
    After(KeyCode::UpArrow);
    After(KeyCode::DownArrow);
    EXPECT_TRUE(Menu().m_UnlimitedBudgetToggle->IsOn());
    PressKey(KeyCode::KeypadEnter);
    EXPECT_TRUE(BridgeCheat::m_ForceUnlimitedBudget);
    EXPECT_FALSE(BridgeCheat::m_ForceUnlimitedMaterial);
    // The reward holds for building, not for the editor.
    for (const GameState state : {GameState::BUILD, GameState::SANDBOX, GameState::BUILD}) {
        GoTo(state);
        EXPECT_EQ(Budget::m_CashBudget == Budget::UNLIMITED_CASH_BUDGET, state == GameState::BUILD);
    }
    // The reward belongs to the level that it was chosen for.
    ASSERT_TRUE(Campaign::LoadNextLevel());
    EXPECT_FALSE(Budget::m_UsingForcedUnlimitedBudget);
    ASSERT_TRUE(Campaign::LoadPreviousLevel());
    EXPECT_TRUE(Budget::m_UsingForcedUnlimitedBudget);
    // Opening the panel again ends the play that the reward was chosen for, so both the cheat and
    // its toggle have to be off.
    Open("1m2");
    EXPECT_FALSE(BridgeCheat::m_ForceUnlimitedBudget);
    EXPECT_FALSE(Menu().m_UnlimitedBudgetToggle->IsOn());
}

TEST_F(CampaignMenu, BothRewardsLeaveRoomForPlayInEveryLanguage) {
    FakeCampaign::Complete({World(1).m_Levels[0]}, Grade::UNDER_BUDGET_NO_BREAKS);
    Open("1m1");
    // The right edge in pixels of a part of the panel, found by its name.
    const auto rightOf = [](const char* name) {
        return Menu().Object().FindBelow(name)->Get<Element>()->PixelRect().Max().x;
    };
    for (const auto& [width, height] : {std::pair(1280, 720), {2400, 1080}, {1334, 750}}) {
        Screen::SetSize(width, height);
        Device::SetPhone(width == 1334);
        for (const std::string& language : Texts::Languages()) {
            Texts::SetLanguage(language);
            GameUI::OnLanguageChanged();
            Settle();
            // With both reward toggles beside it, the play button must still end flush with the
            // card, however long the words of the language are.
            EXPECT_NEAR(rightOf("PlayButton"), rightOf("LevelCard"), 1.0f) << language;
            for (const std::string& fault : CheckInterface()) ADD_FAILURE() << language << " " << fault;
        }
    }
    // The next level has no rewards yet.
    const float edge = rightOf("CancelButton");
    After(KeyCode::DownArrow);
    EXPECT_EQ(rightOf("CancelButton"), edge);
}

TEST_F(CampaignMenu, ALevelWithoutItsFilesShowsItsWorldAndSaysSoWhenPlayed) {
    World(2).m_Levels[0].m_Filename = "Lost.layout";
    Open("2m1");
    EXPECT_GT(TakeLogged("Failed to read thumbnail from LevelThumbnails/Lost"), 0);
    // The picture of the world's own tab stands in for the missing one. World 2 has index 1.
    EXPECT_EQ(Menu().m_PreloadedImage->m_Picture, Menu().m_TabButtons[1]->m_FallbackThumbnail);
    EXPECT_EQ(TextOf("Campaign/LevelBudget"), "");
    EXPECT_FALSE(Menu().m_RoadIcon->IsActive());
    Click("Campaign/PlayButton");
    EXPECT_EQ(TextOf("PopUpWarning/Message"), "Failed to load 2-01 Hot Feet");
    EXPECT_EQ(OpenPanels(), (Names{"Campaign", "PopUpWarning"}));
}

TEST_F(CampaignMenu, CanShowThePictureOfTheLastBridge) {
    Open("1m1");
    Menu().ShowAutoSavePreview(World(1).m_Levels[0]);
    EXPECT_FALSE(Menu().m_RawImage->IsActiveAndEnabled());
    auto slot =
        BridgeSaveSlots::Create(BridgeSaveSlots::GetReservedSlotFilename("1-01", ReservedSlot::AUTOSAVE), "");
    // The unusual width of 16 pixels shows below that the picture really came from this slot.
    slot.m_Thumb = Texture(16, 9, Color::White()).ToPng();
    ASSERT_TRUE(BridgeSaveSlots::Save("1-01", slot));
    Menu().ShowAutoSavePreview(World(1).m_Levels[0]);
    ASSERT_TRUE(Menu().m_RawImage->IsActiveAndEnabled());
    EXPECT_EQ(Menu().m_RawImage->m_Texture->Width(), 16);
}

TEST_F(CampaignMenu, APlainRowReportsHoverAndClick) {
    SceneObject& object = *MakeFromTemplate("panels/menus/level_row", &Ui().Object());
    object.name = "Plain";
    // Switched off until the new component has its parts, so that it never becomes active with
    // empty fields.
    object.SetActive(false);
    const FileSlot& parts = *object.Get<FileSlot>();
    auto& row = object.Add<FileSlotCampaign>();
    row.m_FileSlotButton = parts.m_FileSlotButton;
    row.m_SelectedHighlight = parts.m_SelectedHighlight;
    row.m_PointerEvents = parts.m_PointerEvents;
    object.SetActive(true);
    Names heard;
    row.EnableHighlightOnHover();
    row.SetOnHoverChangeCallback(
        [&](FileSlotCampaign&, bool isOver) { heard.push_back(isOver ? "in" : "out"); });
    row.SetOnClickedCallback([&](FileSlotCampaign&) { heard.push_back("click"); });
    // An empty callback must not replace the one set above: "click" is still expected once in the
    // list.
    row.SetOnClickedCallback({});
    Click("Plain");
    Driver::MoveTo({4, 4});
    EXPECT_EQ(heard, (Names{"in", "click", "out"}));
}

TEST_F(CampaignMenu, TheChoiceOfTutorialsRemembersWhereItCameFrom) {
    Open("2m2");
    Click("Campaign/ReplayTutorialButton");
    EXPECT_EQ(TextOf("ReplayTutorial/HydraulicButton"), "2: Hydraulics");
    PressKey(KeyCode::Escape);
    EXPECT_EQ(OpenPanels(), Names{"Campaign"});
    Click("Campaign/ReplayTutorialButton");
    PressKey(DigitKey(1));
    EXPECT_FALSE(Ui().m_ReplayTutorial->IsActiveAndEnabled());
    EXPECT_TRUE(CampaignTutorial::IsRunning());
    // Started from the campaign, a tutorial has no level to return to.
    EXPECT_EQ(CampaignTutorial::GetLevelToLoadOnComplete(), nullptr);

    Open("2m2");
    Click("Campaign/PlayButton");
    const Tip& tip = *Tips::GetTipAt(0);
    // Opened from a tip, the window has to keep both ways back: cancelling shows the tip again,
    // and finishing a tutorial loads 2m2, the level being played.
    Ui().m_ReplayTutorial->OpenFromTip(&tip);
    Click("ReplayTutorial/CancelButton");
    EXPECT_TRUE(Ui().m_Tip->IsActiveAndEnabled());
    Ui().m_ReplayTutorial->OpenFromTip(&tip);
    PressKey(DigitKey(2));
    EXPECT_EQ(CampaignTutorial::GetLevelToLoadOnComplete(), &World(2).m_Levels[1]);
}

}  // namespace
