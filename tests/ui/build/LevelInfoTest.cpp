/*
 * Drives the running game through clicks, keys and direct calls, and reads back labels, panels and
 * the profile to check how a level is described. The tests write to static fields of the budget,
 * the campaign and the profile, which the panels share with the game, so a value is set before the
 * panel that shows it opens. One pair of tests deals with the tutorial offered on closing, others
 * with materials, watermark and workshop text, and the last two with the small panel of a run and
 * of the editor. Two long tests go through all campaign and challenge levels.
 */
#include <cmath>

#include "bridge/Budget.h"
#include "engine/platform/Device.h"
#include "engine/platform/Screen.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/Texts.h"
#include "engine/ui/Element.h"
#include "engine/ui/InterfaceCheck.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/ScrollView.h"
#include "foundation/GameManager.h"
#include "foundation/Localize.h"
#include "input/Bindings.h"
#include "online/workshop/Workshop.h"
#include "progress/Campaign.h"
#include "progress/CampaignWorlds.h"
#include "progress/Profile.h"
#include "sim/checkpoints/Checkpoint.h"
#include "sim/events/EventStage.h"
#include "sim/events/EventTimeline.h"
#include "sim/events/EventUnit.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "tests/game/Game.h"
#include "ui/GameUI.h"
#include "ui/build/dialogs/Panel_LevelInfo.h"
#include "ui/build/dialogs/Panel_LevelInfoLite.h"
#include "ui/build/stages/Panel_Stages.h"
#include "ui/menus/campaign/Panel_Campaign.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/popups/PopUpWarning.h"
#include "ui/sandbox/Panel_SandboxMenu.h"
#include "ui/sandbox/Panel_SandboxResources.h"

using namespace engine;
using Names = std::vector<std::string>;

// The panels with a level's description, materials and
// stages, and the tutorial that is offered when they close.
class LevelInfo : public Game {
  protected:
    static GameUI& Ui() { return *GameUI::m_Instance; }
    // The wait gives the panel time to finish opening or closing, so that a test doesn't look at
    // it halfway.
    static void Toggle() {
        GameUI::ToggleLevelInfoPanel();
        Driver::RunSeconds(0.3);
    }
    // Closes the panel and declines the tutorial that is then offered.
    // Returns the question, or an empty text.
    static std::string CloseAndDecline() {
        Driver::PressKey(KeyCode::Return);
        Driver::RunSeconds(0.3);
        // Without a question there is no button to click and no note to wait for. The caller gets
        // an empty text to compare with.
        if (!PopUpMessage::IsActive()) return "";
        // The text is read before the click, because the click closes the question.
        const std::string offer = Driver::TextOf("PopUpMessage/Message");
        EXPECT_EQ(Driver::Click("PopUpMessage/CancelButton"), "");
        EXPECT_TRUE(RunUntil(PopUpWarning::IsActive, 0.1))
            << "a note has to tell where to find the tutorial later";
        // The note is closed as well, so that the next call of Toggle finds no message in its way.
        Driver::PressKey(KeyCode::Escape);
        return offer;
    }
};

TEST_F(LevelInfo, GreetsANewPlayerAndOffersEachTutorialOnce) {
    // Nothing here asks for the panel. It has to open by itself for a new player.
    ASSERT_TRUE(RunUntil([] { return Ui().m_LevelInfo->IsActiveAndEnabled(); }));
    Driver::RunSeconds(0.3);
    EXPECT_EQ(Driver::TextOf("LevelInfo/Heading"), GameManager::GetLevelTitle());
    // The expected text goes through the same replacement of tags, since the raw description would
    // differ wherever it holds one.
    EXPECT_EQ(Driver::TextOf("LevelInfo/Description"),
              Bindings::ReplaceTags(Campaign::m_CurrentLevel->GetLocalizedDescription()));
    EXPECT_EQ(CheckInterface(), Names{});

    // With a piston allowed, both tutorials are due. The one about the basics comes first, and the
    // other waits for a later closing.
    Budget::m_HydraulicBudget = 1;
    EXPECT_EQ(CloseAndDecline(), Localize::Get("POPUP_TUTORIAL_BASICS"));
    // The flag is cleared in memory and then loaded, so it can only become true again from what
    // the decline above has stored.
    Profile::m_PlayedTutorial = false;
    EXPECT_TRUE(Profile::Load());
    EXPECT_TRUE(Profile::m_PlayedTutorial);

    // The level's limit of pistons, and what is offered when the panel closes.
    const std::pair<int, std::string> closings[] = {
        {0, ""}, {1, Localize::Get("POPUP_TUTORIAL_HYDRAULICS")}, {1, ""}};
    // The order counts. A limit of 0 offers nothing, the first 1 brings the question about
    // hydraulics, and the second 1 shows that one decline is enough.
    for (const auto& [hydraulics, offer] : closings) {
        Budget::m_HydraulicBudget = hydraulics;
        Toggle();
        EXPECT_EQ(CloseAndDecline(), offer);
    }
}

TEST_F(LevelInfo, AsksBeforeTheRunAndNeverOverAnotherScreen) {
    ASSERT_TRUE(RunUntil([] { return Ui().m_LevelInfo->IsActiveAndEnabled(); }));
    Driver::RunSeconds(0.3);
    // The click on the simulation button leads to the question instead of a run, and the state is
    // still BUILD a full second later.
    EXPECT_EQ(Driver::Click("TopBar/SimButton"), "");
    Driver::RunSeconds(1.0);
    EXPECT_EQ(State(), GameState::BUILD);
    EXPECT_EQ(Driver::TextOf("PopUpMessage/Message"), Localize::Get("POPUP_TUTORIAL_BASICS"));

    // Cleared while the question is up, the flag makes the tutorial due once more. The last check
    // expects false, so neither the answer here nor the way to the main menu may set it.
    Profile::m_PlayedTutorial = false;
    EXPECT_EQ(Driver::Click("PopUpMessage/CancelButton"), "");
    EXPECT_TRUE(RunUntil(PopUpWarning::IsActive, 0.1));
    Driver::PressKey(KeyCode::Escape);
    Driver::RunSeconds(0.3);
    Toggle();
    GoTo(GameState::MAIN_MENU);
    EXPECT_FALSE(PopUpMessage::IsActive());
    EXPECT_FALSE(Profile::m_PlayedTutorial)
        << "leaving the level is no answer, so the tutorial is offered again";
}

TEST_F(LevelInfo, ShowsOnlyMaterialsThatCanBeUsedAndWaitsForTheCloud) {
    OpenLevel("1-01");
    // Steel has a limit but isn't allowed; rope is allowed, but its limit is 0. Neither can be used.
    Budget::m_RoadBudget = Budget::m_WoodBudget = Budget::m_SteelBudget = 3;
    Budget::m_AllowWood = Budget::m_AllowRope = true;
    Budget::m_AllowSteel = Budget::m_AllowHydraulic = Budget::m_AllowCable = Budget::m_AllowSpring = false;
    Budget::m_RopeBudget = 0;
    // While this flag is set, the Cancel button refuses clicks. It is set before the panel opens
    // and cleared further down.
    Campaign::m_AutoSaveLoadingAsync = true;
    Toggle();
    Names shown;
    // The icons are gathered from the common parent of them all, so one that should be hidden
    // would turn up in the list, and their order is compared too.
    for (const SceneObject* icon : Ui().m_LevelInfo->m_RoadIcon->Parent()->Children())
        if (icon->IsActive()) shown.push_back(icon->name);
    EXPECT_EQ(shown, (Names{"RoadIcon", "WoodIcon"}));

    // The bridge of the last visit is still being loaded, and the panel can't be closed before.
    EXPECT_NE(Driver::Click("LevelInfo/Cancel"), "");
    Campaign::m_AutoSaveLoadingAsync = false;
    // The panel gets a frame to notice that loading has ended before the button is tried again.
    Driver::RunFrames();
    EXPECT_EQ(Driver::Click("LevelInfo/Cancel"), "");

    // The panel can open again while it is still closing, as it does for the next level.
    Ui().m_LevelInfo->Open();
    // This is longer than the wait in Toggle, so a closing that went on in spite of Open would
    // have hidden the panel by now.
    Driver::RunSeconds(0.5);
    EXPECT_TRUE(Ui().m_LevelInfo->IsActiveAndEnabled());
    // The panel is open at this point, so the first press has to close it and the second to open
    // it.
    for (const bool isOn : {false, true}) {
        Driver::PressKey(LetterKey('I'));
        Driver::RunSeconds(0.5);
        EXPECT_EQ(Ui().m_LevelInfo->IsActiveAndEnabled(), isOn) << "I closes the panel and opens it again";
    }
}

TEST_F(LevelInfo, OnlyAChallengeBearsTheWatermark) {
    OpenLevel("1-01");
    // The mode stays on for both levels below, so the watermark has to follow the level's own
    // m_IsChallenge and not the mode.
    GameManager::m_ChallengeModeEnabled = true;  // a lesson can begin in the list of challenges
    for (const auto* levels : {&CampaignWorlds::m_AllLevels, &CampaignWorlds::m_AllChallengeLevels}) {
        Campaign::m_CurrentLevel = levels->front();
        // The object is switched off first, so that Open starts from a hidden panel and fills it
        // for the new level.
        Ui().m_LevelInfo->Object().SetActive(false);
        Ui().m_LevelInfo->Open();
        EXPECT_EQ(Ui().m_LevelInfo->m_ChallengeModeWaterMark->IsActive(), levels->front()->m_IsChallenge);
    }
}

TEST_F(LevelInfo, EveryLevelOfTheCampaignFitsInEveryLanguage) {
    OpenLevel("1-01");
    Panel_LevelInfo& panel = *Ui().m_LevelInfo;
    for (const bool isPhone : {false, true}) {
        Device::SetPhone(isPhone);
        // The diagonal of 1334 by 750 pixels is about 1530 pixels. On 4.7 inches that makes about
        // 326 pixels per inch, and divided by 25.4 about 12.8 per millimetre.
        Device::SetPixelsPerMillimeter(std::hypot(1334.0f, 750.0f) / 4.7f / 25.4f);
        Screen::SetSize(1334, 750);
        for (const std::string& language : Texts::Languages()) {
            Texts::SetLanguage(language);
            for (const auto* levels : {&CampaignWorlds::m_AllLevels, &CampaignWorlds::m_AllChallengeLevels}) {
                for (CampaignLevel* level : *levels) {
                    // The checks below don't name the level or the language, so the trace adds
                    // both to a failure.
                    SCOPED_TRACE(level->m_Filename + " in " + language + (isPhone ? " on a phone" : ""));
                    Campaign::m_CurrentLevel = level;
                    panel.Object().SetActive(false);
                    panel.Open();
                    // Sizes are read only after a frame, when the layout has taken in the new
                    // texts.
                    Driver::RunFrames();
                    EXPECT_EQ(CheckInterface(), Names{});
                    EXPECT_TRUE(panel.m_Title->FindFit().fits) << "the title should not end in dots";
                    EXPECT_LE(panel.m_DescriptionFrame->Content()->Size().y, panel.m_MaxDescriptionHeight)
                        << "the description should not have to be scrolled";
                }
            }
        }
    }
}

TEST_F(LevelInfo, AllThatMovesInALevelOfTheCampaignIsInSight) {
    // Both tutorials count as seen, so no question holds up the many levels that are opened below.
    Profile::m_PlayedTutorial = Profile::m_SeenHydraulicsTutorial = true;
    const Panel_Stages& stages = *Ui().m_LevelInfo->m_Stages;
    for (const auto* levels : {&CampaignWorlds::m_AllLevels, &CampaignWorlds::m_AllChallengeLevels}) {
        for (const CampaignLevel* level : *levels) {
            // Cuts the extension off at the last dot, so "1-01.abc" would give "1-01". A name
            // without a dot stays whole, because substr then takes everything.
            OpenLevel(level->m_Filename.substr(0, level->m_Filename.rfind('.')));
            Toggle();
            // The frame belongs to the parent of the stages. It is measured for each level after
            // the panel has opened, and each corner of a unit has to lie inside it.
            const Rect frame = stages.Object().Parent()->Get<Element>()->PixelRect();
            for (const EventTimeline* timeline : stages.m_CopiedTimelines)
                for (const EventStage* stage : timeline->m_Stages)
                    for (const EventUnit* unit : stage->m_Units)
                        for (const Vector2 corner : unit->m_RectTransform->Corners())
                            EXPECT_TRUE(frame.Contains(corner)) << level->m_Filename;
        }
    }
}

TEST_F(LevelInfo, ExplainsTheSignsInTheLevel) {
    const std::string goesOn = "<sprite name=\"play\"> ", order = "   # Only in this order";
    // In the second level the stop's name ends in #, and the legend explains that sign in an added
    // note. The first has no such stop and no note.
    for (const auto& [level, words] : {std::pair("5-08", goesOn + "B3 sets off again from stop B3.1"),
                                       {"5-C2", goesOn + "A sets off again from stop A.2#" + order}}) {
        OpenLevel(level);
        Toggle();
        EXPECT_EQ(Driver::TextOf("LevelInfo/Legend"), words) << level;
        // Closes the panel, so that the next Toggle opens it again and the click after the loop
        // reaches the level.
        Toggle();
    }
    // The last level's first sign also says so itself.
    ClickAt(Vehicles::m_Vehicles[0]->m_Checkpoints[0]->GetTransform().Position().XY());
    EXPECT_TRUE(Shows("A.1#: Only in this order"));
}

TEST_F(LevelInfo, AWorkshopLevelsDescriptionTakesTheRoomThatItNeeds) {
    OpenLevel("1-01");
    GameManager::SetGameMode(GameMode::WORKSHOP);
    // The test and Workshop hold the same item, so the texts written to it below are there when
    // the panel opens next.
    const auto item = Workshop::m_LastPlayedWorkshopItem = std::make_shared<ResponseData::Item>();
    const Panel_LevelInfo& panel = *Ui().m_LevelInfoWorkshop;
    // The item's description is still empty, and the panel then leaves out the whole frame for it.
    Toggle();
    EXPECT_TRUE(panel.IsActiveAndEnabled());
    EXPECT_FALSE(panel.m_DescriptionFrame->IsActiveAndEnabled());
    Toggle();

    // A hundred times 14 characters make 1,400, more than the frame can show at once. The title
    // gets the same text, so the interface check meets an overlong title too.
    for (int i = 0; i < 100; i++) item->description += "Mind the gap. ";
    item->title = item->description;
    Toggle();
    EXPECT_TRUE(panel.m_DescriptionFrame->CanScroll());
    EXPECT_EQ(CheckInterface(), Names{});
}

TEST_F(LevelInfo, ARunGetsTheSmallPanelWhoseStagesCanBeDragged) {
    OpenLevelWithBridge("1-01");
    StartRun();
    // The state of the game decides which panel this opens. In a run it is the small one, and the
    // large one stays closed.
    Toggle();
    const Panel_LevelInfoLite& panel = *Ui().m_LevelInfoLite;
    ASSERT_TRUE(panel.IsActiveAndEnabled());
    EXPECT_FALSE(Ui().m_LevelInfo->IsActiveAndEnabled());
    Panel_Stages& stages = *panel.m_Stages;
    EXPECT_TRUE(stages.m_HighlightActiveStages);

    stages.m_StageSpacingX = 1000.0f;  // wider than the window, so that the stages can be dragged
    const Vector2 grip = stages.GetTransform().Position().XY();
    // By how many pixels the stages are dragged, and where they then stand. They can't leave their left edge.
    for (const auto& [pull, place] : {std::pair(-30.0f, -30.0f), {100.0f, 0.0f}}) {
        // Each pull starts from the same grip, but the stages keep their place between the two.
        // From -30, a pull of 100 would lead to 70, and they are held at 0.
        Driver::MoveTo(grip);
        Driver::Press();
        Driver::MoveTo(grip + Vector2{pull, 0.0f});
        Driver::Release();
        EXPECT_NEAR(stages.m_RootCanvasRectTransform->Position().x, place, 0.01f);
    }
    StopRun();
    EXPECT_FALSE(panel.IsActiveAndEnabled());
}

TEST_F(LevelInfo, TheSmallPanelFindsAPlaceOfItsOwnInTheEditor) {
    OpenLevel("1-01");
    GoTo(GameState::SANDBOX);
    Toggle();
    // The resources and the small panel don't stay open together. Here the resources close the
    // panel, and the Toggle below does the reverse.
    EXPECT_EQ(Driver::Click("SandboxResourcesButton"), "");
    EXPECT_FALSE(Ui().m_LevelInfoLite->IsActiveAndEnabled());
    Toggle();
    EXPECT_FALSE(Ui().m_SandboxResources->IsActiveAndEnabled());
    ClickAt(Vehicles::m_Vehicles.at(0)->ComputeBounds().center.XY());
    Driver::RunFrames(2);
    EXPECT_TRUE(Ui().m_SandboxMenu->IsActiveAndEnabled());
    // The menu of the clicked vehicle may be open beside the panel. This click only succeeds if
    // the panel is still there and its button can be reached.
    EXPECT_EQ(Driver::Click("LevelInfoLite/Cancel"), "");
}
