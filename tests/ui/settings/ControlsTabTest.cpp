/*
 * Drives the key settings with simulated clicks and key presses, and judges the result by the
 * texts in the rows, by whether the game's grid reacts to a key, and by the bindings themselves. A
 * test boots the game, opens the tab, and captures a key by clicking in an action's row and
 * striking the key. If the key is taken, a pop-up asks, and the test must answer it before going
 * on. New keys reach the game once the window is left with OK, so checks of the grid come after
 * leaving.
 */
#include <regex>

#include "bridge/edges/BridgeEdges.h"
#include "engine/text/Texts.h"
#include "engine/ui/InterfaceCheck.h"
#include "engine/ui/controls/Button.h"
#include "input/Bindings.h"
#include "tests/ui/settings/SettingsWindow.h"
#include "ui/build/help/Panel_Tip.h"
#include "ui/menus/ActivePanels.h"
#include "ui/settings/Panel_PopUpBinding.h"
#include "ui/settings/Panel_SettingsControls.h"

using namespace engine;

namespace {

// The settings' tab in which players choose keys for the actions.
class ControlsTab : public SettingsWindow {
  protected:
    static void OpenInLevel() {
        BootIntoLevel();
        Open("Controls");
    }
    // The row is scrolled into view first, and a frame is run so that the click meets the button
    // at its new place.
    static void ClickInRow(const std::string& action, const std::string& button) {
        Find<ScrollView>("ControlsPanel").ScrollTo(Find<Element>(action));
        Driver::RunFrames();
        Click(action + "/" + button);
    }
    // Clicks the button of a key, and strikes the new key.
    static void Capture(const std::string& action, KeyCode key, const std::string& button = "EditKeyButton") {
        // Returns right after the key, without waiting or answering. If the key is in use, the
        // conflict question is still open and the caller has to deal with it.
        ClickInRow(action, button);
        Driver::PressKey(key);
    }
    // The main and the second key of an action: "G, None".
    static std::string KeysOf(const std::string& action) {
        return Driver::TextOf(action + "/KeyPressDisplayName") + ", " +
               Driver::TextOf(action + "/AltKeyPressDisplayName");
    }
    // Cuts out markup tags, so that "<b>G</b>" compares equal to "G" and a change of style doesn't
    // break the expected sentences.
    static std::string PlainText(const std::string& path) {
        return std::regex_replace(Driver::TextOf(path), std::regex("<[^>]*>"), "");
    }
    static std::string Question() { return PlainText("Line1") + " " + PlainText("Line2"); }
    static bool IsBackAtTheList() { return ActivePanels::IsTopPanel(Settings().Object()); }
    // Compares the grid's state before and after the press, so it works from either state. A press
    // that counts leaves the grid switched over.
    static bool TogglesGrid(KeyCode key) {
        const bool before = Profile::m_GridEnabled;
        Driver::PressKey(key);
        return Profile::m_GridEnabled != before;
    }
};

}  // namespace

TEST_F(ControlsTab, AKeyCountsFromOkOnAndAfterARestart) {
    // The lambda becomes a plain function pointer, so it can capture nothing; that is why the
    // fixture's helpers are static. A failed expectation inside makes the child process exit with
    // 1 instead of 0, which fails the test out here.
    RunEarlierSession([] {
        OpenInLevel();
        Capture("GRID", LetterKey('K'));
        Leave("Cancel");
        EXPECT_TRUE(TogglesGrid(LetterKey('G')));
        EXPECT_FALSE(TogglesGrid(LetterKey('K')));
        // Opening the tab again shows that the cancelled K is gone from the list too, not just
        // from the game.
        Open("Controls");
        EXPECT_EQ(KeysOf("GRID"), "G, None");
        Capture("GRID", LetterKey('K'));
        Leave("OK");
        EXPECT_TRUE(TogglesGrid(LetterKey('K')));
    });
    // This process has seen nothing of the bindings above. K can come only from the files the
    // earlier session wrote.
    BootIntoLevel();
    EXPECT_TRUE(TogglesGrid(LetterKey('K')));
    EXPECT_FALSE(TogglesGrid(LetterKey('G')));
}

TEST_F(ControlsTab, AnOpenWindowNamesTheKeysThatHold) {
    Boot();
    OpenLevel("1-01");
    GameUI::ToggleLevelInfoPanel();
    Driver::RunSeconds(0.3);
    // Reads the panel's text anew at each call, so the same question can be asked before and after
    // the change.
    const auto names = [](const char* key) {
        return Driver::TextOf("LevelInfo/Description").find(key) != std::string::npos;
    };
    // Without F1 in the text at the start, the last check would pass without proving anything,
    // hence an ASSERT.
    ASSERT_TRUE(names("'F1'"));
    Open("Controls");
    Capture("GRID", KeyCode::F1);
    Leave("OK");
    // The test doesn't open the level info again, so the panel must have rewritten its text while
    // it was open.
    EXPECT_FALSE(names("'F1'"));
}

TEST_F(ControlsTab, TheCaptureWaitsForAKeyThatCanBeBound) {
    OpenInLevel();
    ClickInRow("DELETE_SELECTION", "EditKeyButton");
    EXPECT_EQ(PlainText("PromptBindingText"), "Press a key for Delete selection");
    EXPECT_EQ(PlainText("CurrentBindingText"), "Now: D or Delete");
    // Modifier keys struck alone are passed over, and the capture goes on waiting. Escape below
    // ends it and leaves both keys as they were.
    for (const KeyCode key : {KeyCode::RightShift, KeyCode::LeftControl, KeyCode::LeftAlt, KeyCode::AltGr})
        Driver::PressKey(key);
    EXPECT_FALSE(IsBackAtTheList());
    Driver::PressKey(KeyCode::Escape);
    Driver::RunSeconds(0.3);
    EXPECT_TRUE(IsBackAtTheList());
    EXPECT_EQ(KeysOf("DELETE_SELECTION"), "D, Delete");

    // Mouse buttons are counted from 0 in the code and from 1 on the screen, so Mouse6 is shown as
    // "Mouse 7".
    Capture("GRID", KeyCode::Mouse6, "EditAltKeyButton");
    EXPECT_EQ(KeysOf("GRID"), "G, Mouse 7");
}

TEST_F(ControlsTab, AFingerIsNoKeyAndDrawsWhateverTheLeftButtonDoes) {
    OpenInLevel();
    ClickInRow("DELETE_SELECTION", "EditKeyButton");
    Driver::UseFinger();
    Driver::RunSeconds(1.0);  // sooner, the tap would make a double click with the one before
    Driver::Press();
    Driver::Release();
    Driver::RunSeconds(0.3);
    // The tap ended the capture, but wasn't taken as a press of the left mouse button: both keys
    // are unchanged.
    EXPECT_TRUE(IsBackAtTheList());
    EXPECT_EQ(KeysOf("DELETE_SELECTION"), "D, Delete");

    // K now draws, and the left mouse button deletes. A finger still draws.
    Driver::UseFinger(false);
    // Drawing has to move to K first. That frees the left button, so that it can go to deleting
    // without a question about a key in use.
    Capture("DRAW_BUILD_PAN", LetterKey('K'));
    ClickInRow("DELETE_SELECTION", "EditKeyButton");
    Driver::RunSeconds(1.0);
    Driver::PressKey(KeyCode::Mouse0);
    Leave("OK");
    Driver::UseFinger();
    Drag({0.0f, 5.0f}, {2.0f, 5.0f});
    // Had the finger followed the mouse button's new action, it would have deleted, and no edge
    // would have been drawn.
    EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), 1);
}

TEST_F(ControlsTab, AKeyIsTakenOnlyWhereTheModesMeet) {
    OpenInLevel();
    // Roads are chosen while building, and runs are paused during a run, so both can have the same key.
    Capture("SELECT_ROAD", LetterKey('P'));
    EXPECT_TRUE(IsBackAtTheList());
    // Pause kept its P, and no question came up.
    EXPECT_EQ(KeysOf("PAUSE_SIM"), "P, None");

    Capture("SELECT_WOOD", LetterKey('G'));
    EXPECT_EQ(Question(), "G is already used for Grid. Use G for Wood instead of Grid?");
    // Escape turns down the question alone; the capture beneath it stays open and takes the K that
    // follows.
    Driver::PressKey(KeyCode::Escape);
    Driver::PressKey(LetterKey('K'));  // the window is still waiting for a key
    EXPECT_EQ(KeysOf("SELECT_WOOD"), "K, Keypad 2");
    EXPECT_EQ(KeysOf("GRID"), "G, None");

    // A third holder of P, again without a question. The grid conflicts with all three at once, so
    // its question names them together and one answer takes the key from them. Their second keys
    // stay, as Road's Keypad 1 shows.
    Capture("HORIZONTAL_CONSTRAINT", LetterKey('P'));
    Capture("GRID", LetterKey('P'));
    EXPECT_EQ(Question(),
              "P is already used for Road, Move only sideways and Pause. Use P for Grid instead?");
    Click("PopUpBindingConflict/OkButton");
    EXPECT_TRUE(IsBackAtTheList());
    EXPECT_EQ(KeysOf("GRID"), "P, None");
    EXPECT_EQ(KeysOf("SELECT_ROAD"), "None, Keypad 1");
    EXPECT_EQ(KeysOf("PAUSE_SIM"), "None, None");

    // Delete is already this action's second key, so the question is about moving it. Afterwards
    // the main key is Delete, the second is empty, and D is gone: "D, Delete" becomes "Delete,
    // None".
    Capture("DELETE_SELECTION", KeyCode::Delete);
    EXPECT_EQ(PlainText("Line2"), "Move Delete from “Second key” to “Main key”?");
    Click("PopUpBindingConflict/OkButton");
    EXPECT_EQ(KeysOf("DELETE_SELECTION"), "Delete, None");
}

TEST_F(ControlsTab, WhateverIsAcceptedHoldsAfterARestart) {
    OpenInLevel();
    const Panel_SettingsControls& controls = *Settings().m_ControlsPanel;
    // Whatever key the tab accepts for an action has to survive
    // the check that a profile goes through when it is read.
    for (const BindingSlot* slot : controls.m_Slots) {
        // The slot's shadow binding just tells which action it stands for. The key is set on the
        // game's own binding, because that is what the check looks at.
        Binding& binding = *Bindings::GetBinding(slot->m_ShadowBinding->m_BindingType);
        // The default main keys of all actions serve as candidates, among them the action's own.
        for (const Binding& other : Bindings::m_Bindings) {
            const KeyCode key = other.m_KeyCodeDefault;
            // Skips keys the tab would refuse or would ask about first; the rest are those it
            // accepts without a question.
            if (!Panel_PopUpBinding::IsBindableKeyCode(key) ||
                !controls.GetConflictingBindingSlots(*slot, key, PopUpBindingType::PRIMARY).empty())
                continue;
            binding.m_KeyCode = key;
            Bindings::CheckForSpecialDuplicates();  // runs whenever a profile is read
            EXPECT_EQ(binding.m_KeyCode, key) << binding.m_DisplayNameLocId << other.m_DisplayNameLocId;
            // Puts this action's keys back, so that one candidate doesn't influence the next.
            binding.SetDefaultBindings();
        }
    }

    Capture("GRID", FunctionKey(1));
    Leave("OK");
    EXPECT_TRUE(TogglesGrid(FunctionKey(1)));
    EXPECT_FALSE(GameUI::m_Instance->m_Tip->IsActiveAndEnabled()) << "F1 belongs to the grid now";
}

TEST_F(ControlsTab, ClearingAndResettingAskFirstAndWaitForOk) {
    OpenInLevel();
    // The grid has no second key, so there is nothing to ask and a warning appears. Clearing the
    // main key below brings up a question instead.
    ClickInRow("GRID", "ClearAltKeyButton");
    EXPECT_EQ(PlainText("PopUpWarning/Message"), "Grid has no key here.");
    Click("PopUpWarning/OkButton");
    ClickInRow("GRID", "ClearKeyButton");
    EXPECT_EQ(PlainText("PopUpMessage/Message"), "Stop using G for Grid?");
    Click("PopUpMessage/OkButton");
    Leave("OK");
    EXPECT_FALSE(TogglesGrid(LetterKey('G')));

    // Cancel has to come first. The grid has no key at this point, so a reset that ignored Cancel
    // would show at once; after OK, G would work either way.
    for (const std::string button : {"Cancel", "OK"}) {
        Open("Controls");
        Click("ResetToDefaults");
        Click("PopUpMessage/OkButton");
        Leave(button);
        EXPECT_EQ(TogglesGrid(LetterKey('G')), button == "OK");
    }
}

TEST_F(ControlsTab, TheWholeListCanBeReadInEveryLanguage) {
    OpenInLevel();
    GameUI::DisableHud();
    const auto& slots = Settings().m_ControlsPanel->m_Slots;
    // Makes sure that the loops below cover the complete list, and that back() isn't called on an
    // empty one. The number has to follow when rows are added or removed.
    ASSERT_EQ(slots.size(), 53u);
    EXPECT_EQ(Find<BindingSlot>("ZOOM_OUT").GetClearMessage(), "Remove Minus or Keypad - from Zoom out?");
    EXPECT_TRUE(Find<BindingSlot>("FLIP_VERTICAL").BindingsOverlap(Find<BindingSlot>("CYCLE_SIM_VIEW")));
    EXPECT_FALSE(Find<BindingSlot>("ZOOM_IN").BindingsOverlap(Find<BindingSlot>("ZOOM_OUT")));
    EXPECT_FALSE(slots.back()->m_EditKeyButton->IsInteractable());
    for (const std::string& language : Texts::Languages()) {
        Texts::SetLanguage(language);
        // The language is set directly on the texts here, not through the settings, so the rows
        // are told to write their names anew.
        for (const BindingSlot* slot : slots) slot->UpdateBindingDisplayNames();
        // Eleven positions from 1.0 down to 0.0. Counting in whole tenths meets both ends exactly,
        // which adding up 0.1 as a float might not.
        for (int tenth = 10; tenth >= 0; tenth--) {
            Find<ScrollView>("ControlsPanel").SetVerticalPosition(static_cast<float>(tenth) / 10.0f);
            Driver::RunFrames();
            // ADD_FAILURE doesn't stop the test, so one run reports the faults of all languages
            // and positions.
            for (const std::string& fault : CheckInterface()) ADD_FAILURE() << fault;
        }
    }
}
