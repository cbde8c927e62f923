/*
 * Plays through saving, opening, replacing, deleting and leaving levels in the editor, and checks
 * after each path which files exist, which level is open and whether it counts as unsaved. The
 * LayoutDialogs fixture starts in a new level and opens both windows by key; SaveAs and AddRock
 * build the situations, and Rows reads a window's list. The flag Sandbox::m_UnsavedChanges ties
 * the tests together, as it decides whether a question is asked and whether the game keeps a copy
 * of its own. The last test starts at the main menu instead, because its files must exist before
 * the editor opens.
 */
#include <filesystem>

#include "bridge/edges/BridgeEdges.h"
#include "engine/content/Content.h"
#include "engine/core/Files.h"
#include "engine/net/Http.h"
#include "engine/platform/Window.h"
#include "engine/text/Texts.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "foundation/GameManager.h"
#include "foundation/Localize.h"
#include "level/SandboxItems.h"
#include "level/objects/Rocks.h"
#include "level/ramps/Ramp.h"
#include "level/ramps/SplineControlPoint.h"
#include "online/client/ResponseData.h"
#include "progress/Campaign.h"
#include "progress/Profile.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/RecoveryCopy.h"
#include "saves/SandboxLayout.h"
#include "sim/checkpoints/VehicleStopTrigger.h"
#include "sim/checkpoints/VehicleStopTriggers.h"
#include "streaming/KeloTwitch.h"
#include "tests/online/FakeGameServices.h"
#include "tests/ui/sandbox/InTheEditor.h"
#include "ui/menus/ActivePanels.h"
#include "ui/menus/FileSlot.h"
#include "ui/menus/Panel_FileLoader.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/sandbox/files/Panel_LoadSandboxLayout.h"
#include "ui/sandbox/files/Panel_SaveSandboxLayout.h"

using namespace engine;
using Names = std::vector<std::string>;

namespace {

// The windows in which levels of the editor are saved and
// opened (F7 and F8), and what happens to unsaved work.
class LayoutDialogs : public InTheEditor {
  protected:
    static Panel_LoadSandboxLayout& OpenLoad() { return Open(FunctionKey(8), *Ui().m_LoadSandboxLayout); }
    static Panel_SaveSandboxLayout& OpenSave() { return Open(FunctionKey(7), *Ui().m_SaveSandboxLayout); }
    // Hands back the dialog with its own type, so a caller can go straight on to its slots or
    // buttons. Settling first matters, as the window needs some time to come to rest.
    template <class Dialog>
    static Dialog& Open(KeyCode key, Dialog& dialog) {
        Driver::PressKey(key);
        Settle();
        EXPECT_TRUE(dialog.IsActiveAndEnabled());
        return dialog;
    }
    static void SaveAs(const std::string& name) {
        // Opens the window as well as counting its rows. One press per row is always enough to
        // reach the top, wherever the selection starts, and one press too many does no harm there.
        const size_t rows = Rows(OpenSave()).size();
        // Up to "[New level]"; the open level's own row is selected at first.
        for (size_t i = 0; i < rows; i++) Driver::PressKey(KeyCode::UpArrow);
        Click("SaveSandboxLayout/SaveButton");
        Driver::Type(name);
        // Ends with the name confirmed and checks nothing. If the name is taken, the question
        // about replacing the level is still open and the caller has to answer it.
        Driver::PressKey(KeyCode::Return);
    }
    static void AddRock() {
        Place("Objects/Rock");
        // Closes the tray of objects again, so that it isn't in the way of the next window.
        Click("SandboxCreateObjects/CancelButton");
    }
    // The names stand in the order shown, so comparing them also checks the sorting.
    static Names Rows(const FileListDialog& dialog) {
        Names names;
        for (const FileSlot* slot : dialog.m_FileLoader->m_Slots)
            names.push_back(slot->m_DisplayName->Text());
        return names;
    }
};

TEST_F(LayoutDialogs, NoLevelIsReplacedOrLeftWithoutAQuestion) {
    // The number of rocks tells which level is open. A name can't lead out of the folder.
    SaveAs("1 Empty");
    AddRock();
    SaveAs("../Rock");
    EXPECT_EQ(SandboxLayout::GetLayoutFileInfos().size(), 2u);
    // Takes the name that the game really gave, since "../Rock" can't be used as typed. That name
    // is needed again below to find the file.
    const std::string rock = Sandbox::m_CurrentLayoutName;
    EXPECT_FALSE(Sandbox::m_UnsavedChanges);

    AddRock();
    SaveAs("1 Empty");
    EXPECT_TRUE(Shows(Localize::Get("POPUP_OVERWRITE_SLOT", "1 Empty")));
    Click("PopUpMessage/CancelButton");
    // Saying no leads back to the window for saving, with all files still listed. The newest level
    // comes first here, as the list is still sorted by date.
    EXPECT_EQ(Rows(*Ui().m_SaveSandboxLayout), (Names{"[New level]", rock, "1 Empty"}));
    Driver::PressKey(KeyCode::Escape);
    Settle();

    // Sorted by name, the rows no longer depend on when the files were written, and the arrow keys
    // below rely on a fixed order.
    Profile::m_SortSandboxLayoutsByDate = false;
    OpenLoad();
    Driver::PressKey(KeyCode::DownArrow);
    Driver::PressKey(KeyCode::Return);
    EXPECT_TRUE(Shows(Localize::Get("POPUP_EXIT_SANDBOX_LOSE_CHANGES")));
    Click("PopUpMessage/CancelButton");
    // The open level still has both its rocks after the refusal. Only the second attempt,
    // confirmed with OK, loads the empty level and its count of 0.
    EXPECT_EQ(Rocks::m_Rocks.size(), 2u);
    Click("LoadSandboxLayout/LoadButton");
    Click("PopUpMessage/OkButton");
    Settle();
    EXPECT_EQ(Rocks::m_Rocks.size(), 0u);
    EXPECT_EQ(Sandbox::m_CurrentLayoutName, "1 Empty");
    // The history must not reach back into the level that was open before.
    EXPECT_FALSE(SandboxUndo::CanUndo());

    OpenSave();
    // The selection starts on the open level "1 Empty", so one row up is the other file. After the
    // answer it holds the empty level, where it had one rock before.
    Driver::PressKey(KeyCode::UpArrow);
    Driver::PressKey(KeyCode::Return);
    Click("PopUpMessage/OkButton");
    EXPECT_TRUE(SandboxLayout::Load(SandboxLayout::GetSavePath(), rock)->m_Rocks.empty());
}

TEST_F(LayoutDialogs, ANewLevelWarnsOnlyOfWhatWouldBeLost) {
    // Cancels every time, so the same level can be asked about again. The texts are compared in
    // full, since the second one must lack the warning entirely.
    const auto question = [] {
        Click("TopBar/TrashButton");
        const std::string asked = Driver::TextOf("PopUpMessage/Message");
        Click("PopUpMessage/CancelButton");
        return asked;
    };
    AddRock();
    EXPECT_EQ(question(), "Start a new level?\nUnsaved changes to this one will be lost.");
    SaveAs("Mine");
    EXPECT_EQ(question(), "Start a new level?");
}

TEST_F(LayoutDialogs, SavingAgainOffersTheOpenLevelAndNamesTheKeyThatDoesItAtOnce) {
    SaveAs("Mine");
    SaveAs("Another");
    Click("TopBar/SandboxSettingsButton");  // an open panel must not be in the window's way
    OpenSave();
    EXPECT_EQ(Driver::TextOf("SaveSandboxLayout/KeyHint"),
              "Once your level has a name, F6 saves it right away.");
    // No arrow key comes before this, so the question about "Another" proves that the open level's
    // row was selected from the start.
    Driver::PressKey(KeyCode::Return);
    EXPECT_TRUE(Shows(Localize::Get("POPUP_OVERWRITE_SLOT", "Another")));
    Driver::PressKey(KeyCode::Return);  // the preselected answer is the harmless one
    EXPECT_TRUE(ActivePanels::IsTopPanel(Ui().m_SaveSandboxLayout->Object()));
}

TEST_F(LayoutDialogs, LevelsCanBeSavedAndLoadedBesideThePanelsOfOneObject) {
    SaveAs("Mine");
    const std::pair<const char*, const char*> panels[] = {
        {"Vehicles/Van", "SandboxEditVehicle/ButtonPhysics"},
        {"Objects/Ramp", "SandboxEditRamp/ButtonEditSpline"},
        {"Objects/CustomShape", "SandboxEditCustomShape/EditShape"}};
    // Each round ends by loading "Mine" again, which removes the placed object. The next one
    // therefore starts from the saved level, with the question about lost changes certain to
    // appear.
    for (const auto& [tile, button] : panels) {
        Place(tile, Vector2(6.0f, 9.0f));
        Push(button);
        OpenSave();
        Driver::PressKey(KeyCode::Escape);
        Settle();
        OpenLoad();
        Click("LoadSandboxLayout/LoadButton");
        Click("PopUpMessage/OkButton");
        Settle();
        // A panel that survived the load would belong to an object that is gone, so none may be
        // left open.
        EXPECT_TRUE(ActivePanels::None()) << button;
        EXPECT_FALSE(SandboxUndo::CanUndo()) << button;
    }
}

TEST_F(LayoutDialogs, EveryChangeOfTheBridgeIsUnsavedWork) {
    SaveAs("Mine");
    GoTo(GameState::BUILD);
    const auto clear = [] {
        Click("TrashButton");
        Click("PopUpMessage/OkButton");
    };
    // The order matters: the first entry builds a road, the second needs an undone step to redo,
    // and the third needs a bridge to clear.
    const std::function<void()> changes[] = {[] { Drag({0.0f, 5.0f}, {2.0f, 5.0f}); }, Redo, clear};
    for (const auto& change : changes) {
        change();
        EXPECT_TRUE(Sandbox::m_UnsavedChanges) << &change - changes;
        // The entries are told apart by their address in the array, so only the first is undone.
        if (&change == changes) Undo();  // so that the next change can be a redo
    }
}

// The flag can't simply stay up after the first edit. It has to go down when undo arrives at the
// saved state and up again on redo, for the bridge as well as for objects of the level.
TEST_F(LayoutDialogs, WhoeverGoesBackToTheSavedLevelHasNoChanges) {
    Place("Vehicles/Van");
    GoTo(GameState::BUILD);
    Drag({0.0f, 5.0f}, {2.0f, 5.0f});
    SaveAs("Mine");
    // Checks the flag and also what it leads to. Without changes the click on the button loads the
    // level at once, so there is no question to cancel and no window to close.
    const auto expectChanges = [](bool areThere) {
        EXPECT_EQ(Sandbox::m_UnsavedChanges, areThere);
        OpenLoad();
        Click("LoadSandboxLayout/LoadButton");
        EXPECT_EQ(Shows(Localize::Get("POPUP_EXIT_SANDBOX_LOSE_CHANGES")), areThere);
        if (!areThere) return Settle();
        Click("PopUpMessage/CancelButton");
        Driver::PressKey(KeyCode::Escape);
        Settle();
    };
    Drag({2.0f, 5.0f}, {4.0f, 5.0f});
    Undo();
    EXPECT_FALSE(Sandbox::m_UnsavedChanges);
    GoTo(GameState::SANDBOX);
    ZoomOut();
    expectChanges(false);  // nothing is asked, and the level is loaded
    ZoomOut();
    // Read after the load, so that it belongs to the level now open. The offset of 0.5 upwards
    // gives a point at which the flag can be grabbed.
    const Vector2 flag = PositionOf(*VehicleStopTriggers::m_Triggers[0]) + Vector2(0.0f, 0.5f);
    Drag(flag, flag + Vector2(1.0f, 0.0f));
    expectChanges(true);
    Undo();
    EXPECT_FALSE(Sandbox::m_UnsavedChanges);
    Redo();
    expectChanges(true);
    Undo();
    expectChanges(false);
}

TEST_F(LayoutDialogs, WhoClearsHisBridgeToPlayHisLevelFindsItInTheSavedOne) {
    GoTo(GameState::BUILD);
    Drag({0.0f, 5.0f}, {2.0f, 5.0f});
    // Leaves the question open, so each use must be followed by an answer. The two sentences are
    // looked up as one text, which only appears if the promise about the saved bridge is made.
    const auto isComforted = [] {
        Click("TrashButton");
        return Shows(Localize::Get("POPUP_CLEAR_CONFIRM") + "\n" +
                     Localize::Get("UI_SAVED_LEVEL_KEEPS_BRIDGE"));
    };
    EXPECT_FALSE(isComforted()) << "the bridge isn't saved yet, so nothing may promise that it is";
    Click("PopUpMessage/CancelButton");
    SaveAs("Mine");
    EXPECT_TRUE(isComforted());
    Click("PopUpMessage/OkButton");
    EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), 0);
    OpenLoad();
    // Clearing the bridge was a change, so loading asks first; the OK below answers that.
    Driver::PressKey(KeyCode::Return);
    Click("PopUpMessage/OkButton");
    Settle();
    // The one road built at the start is back, so the promise made by the question was kept.
    EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), 1);
}

TEST_F(LayoutDialogs, LookingAroundWithATremblingHandIsNoChange) {
    Place("Vehicles/Van");
    Place("Objects/CustomShape");  // lands in the middle of the screen, off the grid
    Click("SandboxCreateObjects/CancelButton");
    Place("Objects/Rock", Vector2(9.0f, 1.0f));
    // Kept for later, when its control points are clicked. The pointer stays usable because no
    // level is loaded in this test.
    const auto* ramp = Place("Objects/Ramp", Vector2(-4.0f, 9.0f))->Object().Get<Ramp>();
    GoTo(GameState::BUILD);
    Drag({0.0f, 5.0f}, {2.0f, 5.0f});
    GoTo(GameState::SANDBOX);
    SaveAs("Mine");

    // A click during which the pointer moves by a few pixels.
    const auto click = [](Vector2 point) {
        PointAt(point);
        Driver::Press();
        Driver::MoveTo(OnScreen(point) + Vector2(2.0f, 1.0f));
        Driver::RunFrames();
        Driver::Release();
        Driver::RunFrames(2);
    };
    // Here Steps() is the length of the whole history, so it is compared with itself at the end
    // and not with 0.
    const size_t steps = Steps();
    for (const SandboxItem* item : SandboxItems::m_Items) {
        // A shape that lies off the grid is the hard case: if such a click counted as a drag,
        // snapping would move it much further than the hand did.
        click(PositionOf(*item) + Vector2(0.0f, 0.2f));
        EXPECT_FALSE(Sandbox::m_UnsavedChanges) << item->Object().name;
    }
    Selection::ForceSelection(ramp->Object().Get<SandboxItem>());
    Driver::RunFrames(2);
    Push("SandboxEditRamp/ButtonEditSpline");
    click(PositionOf(*ramp->m_ControlPoints.front()));
    EXPECT_EQ(Steps(), steps);
    // The run moves things, and going back must restore them without that counting as work of the
    // player. Both visits to the build mode also click the free end of the road.
    for (const GameState state : {GameState::BUILD, GameState::SIM, GameState::BUILD, GameState::SANDBOX}) {
        GoTo(state);
        if (state == GameState::BUILD) click({2.0f, 5.0f});
        EXPECT_FALSE(Sandbox::m_UnsavedChanges) << static_cast<int>(state);
    }
}

TEST_F(LayoutDialogs, AGameThatIsKilledLosesAFewSecondsAndTheCopyExplainsItself) {
    // The file is looked for by its exact name, as the copy is named after the level with this
    // addition.
    const std::string name = "Mine (unsaved)", file = SandboxLayout::GetLocalPath(name);
    SaveAs("Mine");
    AddRock();
    // After some seconds, the game has kept a copy of the unsaved level.
    Driver::RunFrames(70, 0.1);
    const auto kept = ReadFile(file);
    ASSERT_TRUE(kept);
    EXPECT_EQ(Rows(OpenLoad()), Names{"Mine"}) << "the open level's own copy is of no use to the player";
    Driver::PressKey(KeyCode::Escape);
    Settle();
    AddRock();
    Driver::PressKey(FunctionKey(6));
    EXPECT_FALSE(FileExists(file));
    // Takes the level back to one rock, which is what the first copy held. It differs from the
    // saved level with two rocks, so a copy has to be written once more.
    Undo();
    Driver::RunFrames(70, 0.1);
    EXPECT_TRUE(FileExists(file)) << "what had been copied before the save is unsaved again";
    // Saves the level with one rock and takes the copy away, so that the bytes kept earlier can
    // play the part of a leftover.
    Driver::PressKey(FunctionKey(6));
    EXPECT_FALSE(FileExists(file));

    ASSERT_TRUE(WriteFile(file, *kept));  // a killed game leaves the copy behind
    Profile::m_SortSandboxLayoutsByDate = false;
    EXPECT_EQ(Rows(OpenLoad()), (Names{"Mine", name}));
    Driver::PressKey(KeyCode::DownArrow);
    EXPECT_TRUE(Shows(Localize::Get("UI_UNSAVED_LEVEL_HINT")));
    // No question comes up, because the open level was saved just before.
    Driver::PressKey(KeyCode::Return);
    Settle();
    EXPECT_EQ(Rocks::m_Rocks.size(), 1u);

    // In a level opened from a copy, this key opens the window instead of saving at once, and
    // Return then leads to the question about "Mine".
    Driver::PressKey(FunctionKey(6));
    Settle();
    Driver::PressKey(KeyCode::Return);
    EXPECT_TRUE(Shows(Localize::Get("POPUP_OVERWRITE_SLOT", "Mine")))
        << "the saved level may be newer than the copy";
    Click("PopUpMessage/OkButton");
    // Once the work is saved under its real name, the copy has served its purpose and must be
    // gone.
    EXPECT_EQ(SandboxLayout::GetLayoutFileInfos(), Names{"Mine.layout"});
}

TEST_F(LayoutDialogs, RecoveredWorkIsOfferedFirstAndKeepsTheNameOfItsLevel) {
    SaveAs("Mine");
    AddRock();
    Driver::RunFrames(70, 0.1);
    const auto kept = ReadFile(SandboxLayout::GetLocalPath("Mine (unsaved)"));
    ASSERT_TRUE(kept);
    // Saves the level and thereby removes the game's copy. Each copy written below is then newer
    // than "Mine", which is what gets it offered first.
    Driver::PressKey(FunctionKey(6));
    Profile::m_SortSandboxLayoutsByDate = false;
    const std::string language = Texts::Language();
    // A copy may have been named while the game ran in another language. The name is built in each
    // one and the language is set back before the window opens, so the game has to recognise names
    // foreign to its current language. The " 2" at the end must not hinder that either.
    for (const std::string& earlier : Texts::Languages()) {
        Texts::SetLanguage(earlier);
        const std::string name = Localize::Get("UI_UNSAVED_LEVEL", "Mine") + " 2";
        Texts::SetLanguage(language);
        ASSERT_TRUE(WriteFile(SandboxLayout::GetLocalPath(name), *kept));
        EXPECT_EQ(OpenLoad().GetSelectedSlot()->m_DisplayName->Text(), name);
        EXPECT_EQ(RecoveryCopy::OriginalName(name), "Mine");
        Driver::PressKey(KeyCode::Escape);
        Settle();
        std::filesystem::remove(SandboxLayout::GetLocalPath(name));
    }
    const std::string copy = SandboxLayout::GetLocalPath("Mine (unsaved) 2");
    ASSERT_TRUE(WriteFile(copy, *kept));
    const auto written = std::filesystem::last_write_time(copy);
    // One hour earlier, the copy is older than the saved level, and the offer must go to "Mine".
    // Setting the old time again below reverses that.
    std::filesystem::last_write_time(copy, written - std::chrono::hours(1));
    EXPECT_EQ(OpenLoad().GetSelectedSlot()->m_DisplayName->Text(), "Mine") << "saved after the copy was made";
    Driver::PressKey(KeyCode::Escape);
    Settle();
    std::filesystem::last_write_time(copy, written);
    OpenLoad();
    Driver::PressKey(KeyCode::Return);
    Settle();

    // Now that it is open, the player deletes the copy and goes on building.
    EXPECT_EQ(OpenLoad().GetSelectedSlot()->m_DisplayName->Text(), "Mine");
    Driver::PressKey(KeyCode::DownArrow);
    Click("LoadSandboxLayout/DeleteButton");
    Click("PopUpMessage/OkButton");
    Driver::PressKey(KeyCode::Escape);
    Settle();
    AddRock();
    Driver::RunFrames(70, 0.1);
    // The new copy is named after "Mine", without the " 2" and without a second "(unsaved)",
    // although the level was opened from a copy.
    EXPECT_EQ(SandboxLayout::GetLayoutFileInfos(), (Names{"Mine (unsaved).layout", "Mine.layout"}));
}

TEST_F(LayoutDialogs, ALevelThatThePlayerCallsUnsavedIsHisOwn) {
    SaveAs("Mine");
    AddRock();
    Driver::RunFrames(70, 0.1);
    SaveAs("Mine (unsaved)");  // in the place of the game's own copy
    EXPECT_EQ(SandboxLayout::GetLayoutFileInfos(), (Names{"Mine (unsaved).layout", "Mine.layout"}));
    Profile::m_SortSandboxLayoutsByDate = false;
    OpenLoad();
    Driver::PressKey(KeyCode::DownArrow);
    // The name alone can't make a level one of the game's copies, or a player's own choice of name
    // would bring up the hint.
    EXPECT_FALSE(Shows(Localize::Get("UI_UNSAVED_LEVEL_HINT")));
    Driver::PressKey(KeyCode::Return);
    Settle();
    AddRock();
    Driver::PressKey(FunctionKey(6));
    EXPECT_FALSE(Sandbox::m_UnsavedChanges) << "F6 saves the level under the name that the player gave it";
}

TEST_F(LayoutDialogs, BothWaysToTheMainMenuAskFirst) {
    // Refuses to leave each time and then checks that the refusal hasn't cost the level its
    // unsaved state, so the next way out has to ask again.
    const auto leaveAndThinkAgain = [](const std::string& button) {
        Click(button);
        EXPECT_TRUE(Shows(Localize::Get("POPUP_EXIT_SANDBOX_LOSE_CHANGES"))) << button;
        Click("PopUpMessage/CancelButton");
        EXPECT_TRUE(Sandbox::m_UnsavedChanges);
    };
    Place("Vehicles/Van");
    Click("TopBar/MainMenuButton");
    Settle();
    leaveAndThinkAgain("PauseMenu/MainMenu");
    Click("PauseMenu/Resume");
    Settle();

    GoTo(GameState::SIM);
    // The van has no bridge and the run has to fail before the button can be clicked. Each round
    // lasts 0.7 seconds, so the wait ends after 21 seconds at the latest; if the button is still
    // missing, the click below reports it.
    for (int i = 0; i < 30 && !Driver::GetClickFailureReason("LevelFailed/ExitButton").empty(); i++) Settle();
    leaveAndThinkAgain("LevelFailed/ExitButton");
}

TEST_F(LayoutDialogs, ALevelWhoseFileIsDeletedIsUnsavedAndQuittingSaysSo) {
    SaveAs("Mine");
    OpenLoad();
    Driver::PressKey(KeyCode::DownArrow);
    Click("LoadSandboxLayout/DeleteButton");
    Click("PopUpMessage/OkButton");
    // The level itself is still open, but no file holds it any more. That alone makes it unsaved
    // work, without any edit.
    EXPECT_TRUE(SandboxLayout::GetLayoutFileInfos().empty());
    engine::Window::Quit();
    Driver::RunFrames();
    // The request to quit is held back until the question is answered.
    EXPECT_FALSE(engine::Window::IsEnding());
    EXPECT_TRUE(Shows(Localize::Get("POPUP_EXIT_SANDBOX_LOSE_CHANGES")));
    Color accent;
    ASSERT_TRUE(FindStyleColor("accent", accent));
    // The highlighted button must be the one that keeps the level, so a hasty answer loses
    // nothing.
    EXPECT_EQ(Ui().Object().FindBelow("PopUpMessage")->FindBelow("CancelButton")->Get<Image>()->m_Color,
              accent);
}

TEST_F(LayoutDialogs, AStreamerIsAskedBeforeQuittingToo) {
    AddRock();
    KeloTwitch::m_StreamStarted = true;
    engine::Window::Quit();
    Settle();
    // The stream goes on as long as the question is open; ending it earlier would make the answer
    // pointless.
    EXPECT_TRUE(KeloTwitch::m_StreamStarted);
    // A single OK is enough, although there is both a stream and unsaved work to ask about.
    Click("PopUpMessage/OkButton");
    EXPECT_TRUE(engine::Window::IsEnding());
    EXPECT_EQ(SandboxLayout::GetLayoutFileInfos(), Names())
        << "the player has given the level up, so no copy may be kept";
}

TEST_F(LayoutDialogs, AFailureKeepsTheLevelItsNameAndItsChanges) {
    SaveAs("Good");
    // Three bytes are no level, so the file is listed but can't be loaded. Sorted by name, "Bad"
    // comes before "Good" and is the row that Return opens.
    ASSERT_TRUE(SandboxLayout::Write("Bad.layout", Bytes{1, 2, 3}));
    Profile::m_SortSandboxLayoutsByDate = false;
    OpenLoad();
    Driver::PressKey(KeyCode::Return);
    Settle();
    // The name may change only after a load has succeeded, or the next save would go to the broken
    // file.
    EXPECT_EQ(Sandbox::m_CurrentLayoutName, "Good");
    Click("PopUpWarning/OkButton");

    AddRock();
    // A folder of that name makes saving fail.
    std::filesystem::create_directories(SandboxLayout::GetLocalPath("Blocked") + "/by a folder");
    SaveAs("Blocked");
    EXPECT_TRUE(
        Driver::TextOf("PopUpWarning/Message").starts_with(Localize::Get("WARN_SAVE_FAILED", "Blocked")));
    // A failed save must not lower the flag or take over the new name, as the rock exists nowhere
    // but in the open level.
    EXPECT_TRUE(Sandbox::m_UnsavedChanges);
    EXPECT_EQ(Sandbox::m_CurrentLayoutName, "Good");
    TakeLogged("Blocked");
}

TEST_F(LayoutDialogs, DeletingRemovesBothCopiesAndNothingElse) {
    FakeGameServices cloud;
    cloud.answersAtOnce = true;
    // A file in the cloud whose name leads out of the folder.
    cloud.files["foreign.layout"] = {Bytes{1}, "../Profile"};
    cloud.SignIn();
    // This is where the name from the cloud would lead if it were simply added to the folder's
    // path.
    const std::string outside = SandboxLayout::GetSavePath() + "/../Profile.layout";
    // The same text as the row for a new level, so that row has to be known by its place and not
    // by its words.
    SaveAs("[New level]");
    SaveAs("Mine");
    cloud.Settle();
    ASSERT_TRUE(WriteFile(outside, Bytes{1}));

    // Deletes whichever row is selected. The next row must become selected by itself, since the
    // test calls this three times without an arrow key.
    const auto deleteFirst = [&](const std::string& dialog) {
        Click(dialog + "/DeleteButton");
        Click("PopUpMessage/OkButton");
        cloud.Settle();
    };
    OpenSave();
    for (int i = 0; i < 3; i++) Driver::PressKey(KeyCode::UpArrow);
    EXPECT_FALSE(Ui().m_SaveSandboxLayout->m_DeleteButton->m_IsInteractable)
        << "the first row is for a new level, and can't be deleted";
    Driver::PressKey(KeyCode::DownArrow);
    EXPECT_TRUE(Ui().m_SaveSandboxLayout->m_DeleteButton->m_IsInteractable);
    Driver::PressKey(KeyCode::Escape);
    Settle();

    // Two levels saved here and the one from the cloud; the row for a new level exists only in the
    // window for saving.
    ASSERT_EQ(Rows(OpenLoad()).size(), 3u);
    for (int i = 0; i < 3; i++) deleteFirst("LoadSandboxLayout");
    EXPECT_TRUE(Shows("No Sandbox Levels Found"));
    EXPECT_EQ(SandboxLayout::GetLayoutFileInfos(), Names());
    EXPECT_EQ(
        std::ranges::count_if(cloud.files, [](const auto& file) { return file.first.ends_with(".layout"); }),
        0);
    // The file outside the folder has survived, although a listed level bore a name that points to
    // it.
    EXPECT_TRUE(FileExists(outside));
}

TEST_F(LayoutDialogs, TheWorkshopsTabListsWhatHasArrived) {
    SaveAs("Mine");
    Profile::m_SortSandboxLayoutsByDate = false;
    Panel_LoadSandboxLayout& dialog = OpenLoad();
    Click("WorkshopTabButton");
    EXPECT_TRUE(Shows("No Sandbox Levels Uploaded"));
    EXPECT_TRUE(Shows("The levels you saved are under “Saved”."));
    EXPECT_NE(Driver::GetClickFailureReason("LoadSandboxLayout/DeleteButton"), "");

    ResponseData::ItemList page;
    // Announces a second page that never arrives, so the rows of the first must be shown without
    // waiting for it.
    page.meta.emplace().last_page = 2;
    for (const char* title : {"Old", "Recent"}) {
        auto& item = *page.data.emplace_back(std::make_shared<ResponseData::Item>());
        item.title = title;
        // The size after adding serves as the time: "Old" gets 1 and "Recent" gets 2. Sorted by
        // name "Old" comes first, and sorted by date "Recent" does.
        item.lastUpdate = static_cast<int>(page.data.size());
    }
    dialog.DownloadListComplete(1, page);
    Driver::RunFrames(2);  // the second page can't be loaded
    EXPECT_EQ(Rows(dialog), (Names{"Old", "Recent"}));
    Click("LoadSandboxLayout/SortByDateToggle");
    EXPECT_EQ(Rows(dialog), (Names{"Recent", "Old"}));
    Click("LoadSandboxLayout/LoadButton");
    EXPECT_TRUE(Shows(Localize::Get("WARN_WORKSHOP_DOWNLOAD_FAIL")));
    Driver::PressKey(KeyCode::Escape);

    Click("LocalTabButton");
    // The list arrives when the player has gone to the other tab.
    dialog.DownloadListComplete(1, page);
    // A late answer may be kept, but it must not replace the rows of the tab that is open now.
    EXPECT_EQ(Rows(dialog), Names{"Mine"});
    Click("WorkshopTabButton");
    Driver::PressKey(KeyCode::Escape);
    Settle();
    EXPECT_EQ(Rows(OpenLoad()), Names{"Mine"}) << "the window must not open again on a tab without levels";
}

TEST_F(GameNotStarted, AnEmptyEditorSaysOnceWhereTheWorkOfAKilledGameIs) {
    WriteProfileOfReturningPlayer();
    Boot();
    auto level = SandboxLayout::Load(Campaign::GetLevelsPath(), "FirstBridge.layout")->SerializeBinary();
    // The game ends its own copies of unsaved levels with this text.
    constexpr std::string_view Mark = "copy kept by the game";
    // Turns an ordinary level into one of the game's copies; the name by itself would not be
    // enough.
    level.insert(level.end(), Mark.begin(), Mark.end());
    const std::string name = "Mine (unsaved)";
    // No level has been saved in this test, so the folder has to be made before files are written
    // into it.
    ASSERT_TRUE(CreateFolder(SandboxLayout::GetSavePath()));
    ASSERT_TRUE(WriteFile(SandboxLayout::GetLocalPath(name), level));
    // A copy from an earlier crash comes first in the list, but isn't what the player misses now.
    const std::string old = SandboxLayout::GetLocalPath("Canyon (unsaved)");
    // By name "Canyon" stands before "Mine", and the time set below makes it one hour older. The
    // message must go by the time and name "Mine (unsaved)".
    ASSERT_TRUE(WriteFile(old, level));
    std::filesystem::last_write_time(old,
                                     std::filesystem::file_time_type::clock::now() - std::chrono::hours(1));
    // The editor is entered twice with the same files in place, so the second visit shows that the
    // message isn't repeated.
    for (const bool isFirst : {true, false}) {
        Driver::RunSeconds(2.0);
        EXPECT_EQ(Driver::Click("MainMenuNew/SandboxButton"), "");
        Driver::RunSeconds(2.0);
        EXPECT_EQ(Shows(Localize::Get("UI_UNSAVED_LEVEL_WAITS", name)), isFirst);
        GameManager::LeaveLevel();
        GoTo(GameState::MAIN_MENU);
    }
}

}  // namespace
