/*
 * Checks that a newly opened level is the same whatever the game did before. The first test leaves
 * the game in some mess, enters a level in each way and compares the snapshot with one taken
 * without the mess. The second interrupts eight situations with the same level and compares all
 * snapshots with the first. Each test runs in a single started game, so that leftovers can carry
 * over from one round to the next.
 */
#include "foundation/ScopedState.h"

#include "bridge/Bridge.h"
#include "bridge/Budget.h"
#include "bridge/edges/BridgeEdges.h"
#include "foundation/GameManager.h"
#include "level/Sandbox.h"
#include "level/SandboxItems.h"
#include "level/SandboxSettings.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/editor/SandboxUndo.h"
#include "progress/Campaign.h"
#include "progress/CampaignTutorial.h"
#include "records/level/SandboxLayoutData.h"
#include "tests/game/LevelEntryPoints.h"
#include "ui/GameUI.h"
#include "ui/build/bars/Panel_BottomBar.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/menus/campaign/Panel_Campaign.h"

namespace Driver = engine::Driver;

namespace {

using LevelReset = LevelEntryPoints;

// Something that a player leaves unfinished when opening the next level.
struct Mess {
    const char* name;
    // The state in which make leaves the game. It selects the fresh snapshot to compare with, so
    // it must be right and one of SIM, BUILD and SANDBOX, for which such snapshots are taken.
    GameState endsIn;
    void (*make)();
};

}  // namespace

// Opens each level in every way after each mess, and compares the game's state with that after a fresh start.
// Finds variables that a level forgets to reset.
TEST_F(LevelReset, ALevelOwesNothingToWhatCameBefore) {
    const Mess messes[] = {
        {"a rewarded run that goes on", GameState::SIM,
         [] {
             ASSERT_TRUE(Campaign::LoadLevel(Level(4), {.unlimitedBudget = true, .unlimitedMaterial = true}));
             GameManager::SetGameMode(GameMode::CAMPAIGN);
             GoTo(GameState::BUILD);
             // Proves that the reward is in force. Without it there would be no leftover for the
             // next level to clear away.
             EXPECT_EQ(Budget::m_CashBudget, Budget::UNLIMITED_CASH_BUDGET);
             StartRun();
         }},
        {"a failed run", GameState::SIM,
         [] {
             OpenLevelWithBridge("WeakBridge");
             // TryBridge doesn't stop the run after the verdict, so the game is still in SIM.
             EXPECT_EQ(TryBridge(), Outcome::Failed);
         }},
        {"a tool in the hand", GameState::BUILD,
         [] {
             OpenLevelWithBridge("FirstBridge");
             Ui().m_BottomBar->OnErase();
             Ui().m_TopBar->OnPointOfView();
         }},
        {"a level in the middle of being edited", GameState::SANDBOX,
         [] {
             OpenLevel("FirstBridge");
             GoTo(GameState::SANDBOX);
             Sandbox::StartNewSandbox("Western");
             // From here on, settings, selection, undo and the tool bar are all changed, so that
             // each leaves something to reset.
             Budget::m_CashBudget = 5;
             Budget::m_AllowWood = false;
             SandboxSettings::m_HydraulicControllerEnabled = SandboxSettings::m_Unbreakable = true;
             SandboxSelectionSet::SelectItem(SandboxItems::m_Items.front());
             SandboxUndo::SnapShot();
             Ui().m_TopBar->OnSelectionMode();
         }},
        {"half a tutorial", GameState::BUILD,
         [] {
             OpenLevel("FirstBridge");
             CampaignTutorial::Load(TutorialType::Hydraulics);
             // The tutorial must have fully arrived, or the next level would interrupt only its
             // loading.
             Settle(GameState::BUILD);
         }},
        {"a level that can't be loaded", GameState::BUILD,
         [] {
             OpenLevel("FirstBridge");
             // Static, so that the level still exists after the lambda, should the game hold on to
             // the pointer.
             static CampaignLevel lost;
             lost.m_Filename = "Lost.layout";
             // The load fails although it asks for an unlimited budget. If that wish stayed
             // behind, the next level's snapshot would differ.
             EXPECT_FALSE(Campaign::LoadLevel(&lost, {.unlimitedBudget = true}));
         }},
    };
    // Holds a snapshot for each way and former state, 6 times 3. The address of an entry can serve
    // as key because All returns the same static list each time.
    std::map<std::pair<const EntryPoint*, GameState>, Snapshot> fresh;
    // What this leads to without a mess before. The former state counts, because some views depend on it.
    for (const GameState from : {GameState::SIM, GameState::BUILD, GameState::SANDBOX})
        for (const EntryPoint& entry : All()) {
            // The same level comes first each time, so that only the former state differs.
            OpenLevel("FirstBridge");
            GoTo(from);
            fresh[{&entry, from}] = TakeSnapshotAfter(entry);
        }
    for (const Mess& mess : messes)
        for (const EntryPoint& entry : All()) {
            SCOPED_TRACE(std::string(entry.name) + " after " + mess.name);
            mess.make();
            // A pair that wasn't recorded above would yield an empty snapshot here, and at() would
            // throw for the first name.
            const Snapshot& expected = fresh[{&entry, mess.endsIn}];
            for (const auto& [name, value] : TakeSnapshotAfter(entry))
                EXPECT_EQ(value, expected.at(name)) << name;
        }
}

// The state of a new level doesn't depend on what it interrupts. The bridge of the interrupted level is kept.
TEST_F(LevelReset, ALevelInterruptsAnything) {
    const CampaignLevel* built = Level(2);
    const auto build = [&] {
        Bridge::Clear();
        ASSERT_TRUE(Campaign::LoadLevel(built));
        GameManager::SetGameMode(GameMode::CAMPAIGN);
        GoTo(GameState::BUILD);
        // Loads the bridge that comes with the level's layout, so that there is one to be kept
        // when the level is interrupted. The last check of the test looks for its edges.
        Bridge::ClearAndLoad(Sandbox::m_CurrentLayoutData->m_Bridge);
    };
    const auto pause = [] {
        // the first Escape may only close the level's card
        for (int i = 0; i < 2 && !GameManager::IsPaused(); i++) {
            // Pressed only while the game isn't paused, since one more Escape could end the pause
            // again. Half a second of frames then lets the game react.
            Driver::PressKey(engine::KeyCode::Escape);
            Driver::RunFrames(30);
        }
        EXPECT_TRUE(GameManager::IsPaused());
    };
    // These are std::function and not plain pointers because some of them capture the helpers
    // above.
    const std::function<void()> interrupted[] = {
        [] { GoTo(GameState::MAIN_MENU); },
        [&] { Ui().m_Campaign->Open(built->m_Id); },
        build,
        [&] {
            build();
            pause();
        },
        [&] {
            build();
            StartRun();
        },
        [&] {
            build();
            StartRun();
            pause();
        },
        [] { GoTo(GameState::SANDBOX); },
        [] {
            GoTo(GameState::SANDBOX);
            StartRun();
        },
    };
    Snapshot expected;
    for (size_t i = 0; i < std::size(interrupted); i++) {
        SCOPED_TRACE(i);
        interrupted[i]();
        GameManager::LeaveLevel();
        // Another level than the one interrupted, which is the second, so that anything left of
        // that one stands out.
        ASSERT_TRUE(Campaign::LoadLevel(Level(5)));
        GameManager::SetGameMode(GameMode::CAMPAIGN);
        // Only requests the state. Settle waits until it has arrived and the camera rests.
        GameStateManager::SwitchToState(GameState::BUILD);
        Settle(GameState::BUILD);
        const Snapshot snapshot = TakeSnapshot();
        // The round from the main menu sets the standard and is compared with itself. Rounds 1 to
        // 7 are the real checks.
        if (i == 0) expected = snapshot;
        for (const auto& [name, value] : snapshot) EXPECT_EQ(value, expected.at(name)) << name;
    }
    // Nothing loads the bridge explicitly this time, so its edges can only come back with the
    // level itself.
    ASSERT_TRUE(Campaign::LoadLevel(built));
    EXPECT_FALSE(BridgeEdges::m_Edges.empty());
}
