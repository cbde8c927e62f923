/*
 * Plays a returning player who saves and loads bridges through the real windows, with simulated
 * keys and clicks, and checks what ends up in the slots and in the level. Every test boots the
 * game with Begin; where slots are needed beforehand, Slot and Keep store them without the
 * windows. The bridge, its cost and the profile are global state. Slot records the bridge as it
 * stands at that moment, so the order of Slot and ClearBridge decides what a slot holds.
 */
#include <regex>

#include "bridge/Bridge.h"
#include "bridge/BridgeSave.h"
#include "bridge/Budget.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/math/Numbers.h"
#include "engine/platform/Device.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextMarkup.h"
#include "engine/ui/Element.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Toggle.h"
#include "foundation/Localize.h"
#include "foundation/utils/UtilsFormat.h"
#include "level/Sandbox.h"
#include "online/platform/GooglePlayServicesCloudSave.h"
#include "progress/Profile.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/slots/BridgeSaveSlots.h"
#include "tests/game/Game.h"
#include "tests/online/FakeGameServices.h"
#include "ui/GameUI.h"
#include "ui/build/dialogs/Panel_LoadBridge.h"
#include "ui/build/dialogs/Panel_SaveBridge.h"
#include "ui/menus/ActivePanels.h"
#include "ui/menus/Panel_FileLoader.h"
#include "ui/popups/Panel_Status.h"
#include "ui/popups/PopUpWarning.h"
#include "ui/popups/PopupInputField.h"

using namespace engine;
using Names = std::vector<std::string>;

// The windows in which players save and load bridges (F7 and F8), in the first level of the campaign.
class SlotDialogs : public GameNotStarted {
  protected:
    static constexpr KeyCode SaveKey = FunctionKey(7), LoadKey = FunctionKey(8);

    // Boots the game, so anything the boot should already find has to be set up before this call,
    // as the tests with the phone and with the cloud do.
    static void Begin() {
        WriteProfileOfReturningPlayer();
        Boot();
        OpenLevelWithBridge("1-01");
    }
    static Panel_LoadBridge& Load() { return *GameUI::m_Instance->m_LoadBridge; }
    static Panel_SaveBridge& Save() { return *GameUI::m_Instance->m_SaveBridge; }
    // Also used with Escape and Return, for the sake of the wait: 0.6 seconds let windows finish
    // opening or closing. The sounds made until then are dropped, so a later TakeSounds tells only
    // of what came after.
    static void Open(KeyCode key) {
        Driver::PressKey(key);
        Driver::RunSeconds(0.6);
        TakeSounds();
    }

    // A slot with the bridge that stands in the level now.
    // `ticks` is its date, by which the list can be sorted.
    static BridgeSaveSlotData Slot(const std::string& file, const std::string& name, int64_t ticks = 1) {
        BridgeSaveSlotData slot = BridgeSaveSlots::Create("1-01~" + file + ".slot", name);
        BridgeSaveSlots::StoreCurrentBridge(slot);
        slot.m_LastWriteTimeTicks = ticks;
        return slot;
    }
    static void Keep(const BridgeSaveSlotData& slot) { ASSERT_TRUE(BridgeSaveSlots::Save("1-01", slot)); }

    static Names Rows(const FileListDialog& dialog) {
        Names names;
        for (const FileSlot* row : dialog.m_FileLoader->Object().GetAllBelow<FileSlot>())
            names.push_back(row->m_DisplayName->Text());
        return names;
    }
    static std::string Selected() { return Load().GetSelectedSlot()->m_DisplayName->Text(); }
    // The index counts from 0 and includes the game's own slots. No wait is added after the click,
    // so two calls in a row for the same row act as a double click and load the bridge.
    static void ClickRow(const FileListDialog& dialog, int index) {
        Driver::MoveTo(dialog.m_FileLoader->FindSlotByIndex(index)->GetTransform().Position().XY());
        Driver::Press();
        Driver::Release();
    }
    static void ClearBridge() {
        ASSERT_EQ(Driver::Click("TopBar/TrashButton"), "");
        if (!ActivePanels::None()) {
            ASSERT_EQ(Driver::Click("PopUpMessage/OkButton"), "");
        }
        Driver::RunFrames();
        ASSERT_EQ(Budget::m_BridgeCost, 0.0f);
    }
};

TEST_F(SlotDialogs, ABridgeIsSavedClearedAndLoadedAgain) {
    Begin();
    const Bytes bridge = BridgeSave::SerializeBinary();
    const float cost = Budget::m_BridgeCost;
    ASSERT_GT(cost, 0.0f);

    Open(SaveKey);
    EXPECT_FALSE(Save().IsActiveAndEnabled()) << "with no saved bridge yet, only a name is asked for";
    Driver::Type("My ../truss");  // must not become a path
    EXPECT_EQ(Driver::Click("PopUpInputField/OkButton"), "");
    EXPECT_TRUE(ActivePanels::None());
    EXPECT_TRUE(Shows("Saved: My ../truss"));
    const Names files = BridgeSaveSlots::GetSlotFileInfos("1-01");
    ASSERT_EQ(files.size(), 1u);
    // The file has a random name, whatever the player has typed.
    EXPECT_TRUE(
        std::regex_match(files[0], std::regex(R"(1-01~[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}\.slot)")));

    ClearBridge();
    Open(LoadKey);
    EXPECT_EQ(Rows(Load()), Names{"My ../truss"});
    EXPECT_EQ(Driver::TextOf("LoadBridge/Budget"), Utils::FormatCash(RoundToInt(cost)));
    // An empty bridge is no loss, so loading over it asks nothing and closes the window at once.
    EXPECT_EQ(Driver::Click("LoadBridge/LoadButton"), "");
    EXPECT_TRUE(ActivePanels::None());
    EXPECT_EQ(BridgeSave::SerializeBinary(), bridge);
    EXPECT_EQ(Budget::m_BridgeCost, cost);
}

TEST_F(SlotDialogs, OverwritingIsConfirmedAndAFailureIsTold) {
    Begin();
    Keep(Slot("AutoSave", ""));
    Keep(Slot("a", "<b>Old"));  // the markup in this name has to be shown as it is
    ClearBridge();
    const auto costOfSlot = [] { return BridgeSaveSlots::LoadSlot("1-01", "1-01~a.slot")->m_Budget; };

    Open(SaveKey);
    // AutoSave was kept too, but isn't offered here as a slot to save over. The entry for a new
    // save comes first and is the one selected, which is why nothing can be deleted yet.
    EXPECT_EQ(Rows(Save()), (Names{"[New save]", "<b>Old"}));
    EXPECT_NE(Driver::GetClickFailureReason("SaveBridge/DeleteButton"), "");
    Driver::PressKey(KeyCode::DownArrow);
    Driver::PressKey(KeyCode::Return);
    EXPECT_EQ(ReadMarkup(Driver::TextOf("PopUpMessage/Message"), Color::White(), false).plain,
              "Save over “<b>Old”?");
    EXPECT_EQ(Driver::Click("PopUpMessage/CancelButton"), "");
    // The stored bridge costs something and the level's bridge is empty now, so the cost tells
    // which of them the slot holds: above 0 after Cancel, 0 after OK.
    EXPECT_GT(costOfSlot(), 0);
    EXPECT_EQ(Driver::Click("SaveBridge/SaveButton"), "");
    EXPECT_EQ(Driver::Click("PopUpMessage/OkButton"), "");
    EXPECT_EQ(costOfSlot(), 0);
    EXPECT_TRUE(ActivePanels::None());

    Open(SaveKey);
    Driver::PressKey(KeyCode::Return);
    // A file in the place of the folder makes saving fail.
    const std::string folder = JoinPath(BridgeSaveSlots::GetSavePath(), "1-01");
    ASSERT_TRUE(DeleteFolder(folder));
    ASSERT_TRUE(WriteTextFile(folder, "in the way"));
    SetLogPrinted(false);
    EXPECT_EQ(Driver::Click("PopUpInputField/OkButton"), "");
    EXPECT_TRUE(PopUpWarning::IsActive());
    EXPECT_FALSE(Save().IsActiveAndEnabled());
    TakeLog();
}

TEST_F(SlotDialogs, LoadingAsksBeforeABridgeIsLostThatIsInNoSlot) {
    Begin();
    Keep(Slot("a", "Old"));
    const Bytes saved = BridgeSave::SerializeBinary();
    BridgeEdges::m_Edges.back()->ForceDisable();
    const Bytes changed = BridgeSave::SerializeBinary();
    Open(LoadKey);
    // Clicks Load, checks the question and gives the answer. The first check shows that neither
    // opening the list nor an earlier Cancel has touched the bridge.
    const auto load = [&](const char* question, const std::string& answer) {
        EXPECT_EQ(BridgeSave::SerializeBinary(), changed);
        EXPECT_EQ(Driver::Click("LoadBridge/LoadButton"), "");
        EXPECT_EQ(Driver::TextOf("PopUpMessage/Message"), Localize::Get(question));
        EXPECT_EQ(Driver::Click("PopUpMessage/" + answer), "");
    };
    load("POPUP_LOAD_BRIDGE_LOSS", "CancelButton");
    Driver::PressKey(KeyCode::Escape);
    Keep(Slot("AutoSave", ""));  // the next run overwrites this slot, so the bridge isn't safe there
    Open(LoadKey);
    ClickRow(Load(), 1);
    load("POPUP_LOAD_BRIDGE_AUTOSAVE_LOSS", "OkButton");
    EXPECT_EQ(BridgeSave::SerializeBinary(), saved);

    // The bridge is in a slot now, so nothing is asked. The first slot is AutoSave, with the changed bridge.
    Open(LoadKey);
    EXPECT_EQ(Driver::Click("LoadBridge/LoadButton"), "");
    EXPECT_TRUE(ActivePanels::None());
    EXPECT_EQ(BridgeSave::SerializeBinary(), changed);
}

TEST_F(SlotDialogs, OnePressOfAKeyAnswersOneWindow) {
    Begin();
    Keep(Slot("a", "Old"));
    Open(SaveKey);
    // Return opens the question for a name, and Escape closes only that question.
    Driver::PressKey(KeyCode::Return);
    ASSERT_TRUE(PopupInputField::IsActive());
    Open(KeyCode::Escape);
    EXPECT_TRUE(Save().IsActiveAndEnabled());
    EXPECT_FALSE(PopupInputField::IsActive());
    Driver::PressKey(KeyCode::Return);
    Open(KeyCode::Return);
    EXPECT_TRUE(ActivePanels::None());
    // The kept slot and exactly one new one, so the presses of Return have saved once.
    EXPECT_EQ(BridgeSaveSlots::GetSlotFileInfos("1-01").size(), 2u);

    ClearBridge();
    Open(LoadKey);
    Driver::PressKey(KeyCode::Escape);
    Open(KeyCode::Return);  // the list is still closing, and must not load anything
    EXPECT_TRUE(ActivePanels::None());
    EXPECT_EQ(Budget::m_BridgeCost, 0.0f);
}

// On a phone, other controls keep away from "Delete", also while the autosave hides it.
TEST_F(SlotDialogs, NothingMovesWhenAnotherBridgeIsChosen) {
    Device::SetPhone(true);
    Begin();
    Keep(Slot("AutoSave", ""));
    Keep(Slot("1", "Beam"));
    Open(LoadKey);
    const Element& toggle = *Load().m_SortByDateToggle->Object().Get<Element>();
    const Vector2 place = toggle.PixelRect().Center();
    ClickRow(Load(), 1);
    Driver::RunFrames(2);
    EXPECT_EQ(Selected(), "Beam");
    EXPECT_EQ(toggle.PixelRect().Center(), place);
}

TEST_F(SlotDialogs, TheGamesOwnSlotsStandFirstInEitherOrder) {
    Begin();
    // Stored in the reverse of the expected order, so that the order of writing can't be what puts
    // them right.
    for (const char* file : {"LowestBudgetNoBreaks", "LowestBudget", "AutoSave"}) Keep(Slot(file, ""));
    // Names and dates are chosen to give different orders: newest first is Beam, Arch, Cable, and
    // by name it is Arch, Beam, Cable.
    Keep(Slot("1", "Beam", 300));
    Keep(Slot("2", "Cable", 100));
    Keep(Slot("3", "Arch", 200));
    const auto below = [](Names own) {
        own.insert(own.begin(), {Localize::Get("UI_AUTO_SAVE"), Localize::Get("UI_LOWEST_BUDGET"),
                                 Localize::Get("UI_LOWEST_BUDGET_NO_BREAKS")});
        return own;
    };
    Profile::m_SortBridgeSavesByDate = true;
    Open(LoadKey);
    EXPECT_EQ(Rows(Load()), below({"Beam", "Arch", "Cable"}));
    EXPECT_NE(Driver::GetClickFailureReason("LoadBridge/DeleteButton"), "") << "AutoSave can't be deleted";

    // Row 4 is Arch: three own slots, then Beam at 3. Sorting anew doesn't keep this choice but
    // selects the first row, AutoSave.
    ClickRow(Load(), 4);
    EXPECT_EQ(Driver::Click("LoadBridge/SortByDateToggle"), "");
    EXPECT_FALSE(Profile::m_SortBridgeSavesByDate);
    EXPECT_EQ(Rows(Load()), below({"Arch", "Beam", "Cable"}));
    EXPECT_EQ(Selected(), Localize::Get("UI_AUTO_SAVE"));

    // Row 5 is now Cable, the last one. After it is deleted, the selection moves to the row before
    // it.
    ClickRow(Load(), 5);
    EXPECT_EQ(Driver::Click("LoadBridge/DeleteButton"), "");
    EXPECT_EQ(Driver::Click("PopUpMessage/OkButton"), "");
    EXPECT_EQ(Rows(Load()), below({"Arch", "Beam"}));
    EXPECT_EQ(Selected(), "Beam");

    // Two quick clicks load a bridge only when both are on the same row.
    Driver::RunSeconds(0.6);
    ClickRow(Load(), 4);
    ClickRow(Load(), 3);
    EXPECT_TRUE(Load().IsActiveAndEnabled());
    ClickRow(Load(), 3);
    EXPECT_FALSE(Load().IsActiveAndEnabled());
}

TEST_F(SlotDialogs, KeysMoveTheSelectionAndKeepItInSight) {
    Begin();
    Open(LoadKey);
    Driver::PressKey(KeyCode::Return);
    Driver::PressKey(KeyCode::DownArrow);
    EXPECT_EQ(TakeSounds(), Names{"ui_error"});
    EXPECT_EQ(Driver::TextOf("LoadBridge/NoSavesText"), Localize::Get("UI_NO_SAVED_BRIDGES"));
    Open(KeyCode::Escape);
    EXPECT_TRUE(ActivePanels::None());

    // Twelve bridges, "a" being the newest. The list shows eight rows at a time.
    for (char name = 'a'; name <= 'l'; name++) Keep(Slot({name}, {name}, 'z' - name));
    // The dates run from 25 for "a" down to 14 for "l", so the order by date and the order by name
    // are the same, and the profile's setting doesn't matter.
    Open(LoadKey);
    const auto rowsScrolled = [] {
        return Load().m_FileLoader->m_Content->Get<Element>()->Position().y / FileListDialog::SLOT_HEIGHT;
    };
    // Seven steps lead from row 0 to row 7, the last of the eight in sight, so nothing scrolls
    // yet.
    for (int i = 0; i < 7; i++) Driver::PressKey(LetterKey('S'));
    EXPECT_EQ(rowsScrolled(), 0.0f);
    // A held key moves once and, after a pause, repeats. By 0.35 seconds it has made one step, to
    // row 8, which needs a scroll of one row.
    Input::ReportKey(KeyCode::DownArrow, true);
    Driver::RunSeconds(0.35);
    EXPECT_EQ(Selected(), "i");
    EXPECT_EQ(rowsScrolled(), 1.0f);
    // Long enough for the repeats to reach row 11, the last one: 11 - 7 = 4 rows are scrolled. A
    // further repeat there sounds the error.
    Driver::RunSeconds(0.5);
    Input::ReportKey(KeyCode::DownArrow, false);
    EXPECT_EQ(Selected(), "l");
    EXPECT_EQ(rowsScrolled(), 4.0f);
    EXPECT_EQ(TakeSounds().back(), "ui_error");
    // From row 11 to row 3. The view stays at 4 until the selection would leave it at the top, so
    // the last step alone scrolls it to 3.
    for (int i = 0; i < 8; i++) Driver::PressKey(KeyCode::UpArrow);
    EXPECT_EQ(rowsScrolled(), 3.0f);

    Open(KeyCode::Escape);
    Open(LoadKey);
    EXPECT_EQ(rowsScrolled(), 0.0f);
}

TEST_F(SlotDialogs, ABridgeFromTheCloudIsWaitedForAndAnOldOneComesWithAWarning) {
    FakeGameServices cloud;
    cloud.answersAtOnce = true;
    Begin();
    // A bridge of an older version of the physics, built with unlimited money.
    BridgeSaveSlotData slot = Slot("far", "From the phone");
    slot.m_PhysicsVersion--;
    slot.m_UsingUnlimitedBudget = true;
    // Written after the two changes above, since the bytes are made here. The slot goes only to
    // the cloud and not through Keep, so it has to be downloaded.
    cloud.files[slot.m_SlotFilename] = {
        slot.SerializeBinary(), BridgeSaveSlots::EncodeDescriptionForCloudSaves(1, slot.m_DisplayName)};
    cloud.SignIn();
    // From here on answers wait for Settle, which gives the test time to see the status window.
    cloud.answersAtOnce = false;
    // The slots are known, but not downloaded yet. The level allows almost no money.
    for (auto& [name, save] : GooglePlayServicesCloudSave::m_TrackedSaveGameMetaData) save.m_Bytes = {};
    const auto poorLevel = std::make_shared<SandboxLayoutData>(*Sandbox::m_CurrentLayoutData);
    poorLevel->m_Budget.m_CashBudget = 1;
    Sandbox::m_CurrentLayoutData = poorLevel;
    ClearBridge();

    Open(LoadKey);
    Driver::PressKey(KeyCode::Return);
    EXPECT_TRUE(GameUI::m_Instance->m_Status->IsActiveAndEnabled());
    cloud.Settle();
    EXPECT_FALSE(GameUI::m_Instance->m_Status->IsActiveAndEnabled());
    // The bridge arrives whole although the level allows only 1: unlimited money is switched on
    // for it, as it was when the bridge was built.
    EXPECT_EQ(BridgeSave::SerializeBinary(), slot.m_Bridge);
    EXPECT_TRUE(Budget::m_UsingForcedUnlimitedBudget);
    EXPECT_TRUE(PopUpWarning::IsActive());
}
