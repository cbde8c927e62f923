/*
 * Checks that a level comes out the same whatever the player did before entering it. Both tests
 * drive the booted game into a level, let it settle, and flatten what can be observed into a map
 * from names to texts, so that two entries can be compared value by value. The first test crosses
 * the ways into a level with half-finished activities. The second enters one level out of many
 * situations, and finally checks that an earlier level still has its bridge. The order of enter,
 * settle and take the picture matters, because a picture taken too early would catch the game in
 * motion.
 */
#include "foundation/Lives.h"

#include "bridge/Bridge.h"
#include "bridge/Budget.h"
#include "bridge/edges/BridgeEdges.h"
#include "foundation/utils/Utils.h"
#include "game/GameManager.h"
#include "game/build/GameToolMode.h"
#include "level/Sandbox.h"
#include "level/SandboxItems.h"
#include "level/SandboxSettings.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/editor/SandboxUndo.h"
#include "online/workshop/PersistentWorkshopItems.h"
#include "online/workshop/Workshop.h"
#include "progress/Campaign.h"
#include "progress/CampaignTutorial.h"
#include "progress/CampaignWorlds.h"
#include "progress/Profile.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/SandboxLayout.h"
#include "tests/game/Game.h"
#include "tests/game/StaticFields.h"
#include "ui/GameUI.h"
#include "ui/menus/campaign/Panel_Campaign.h"
#include "view/CameraInterpolate.h"
#include "view/Cameras.h"

namespace Driver = engine::Driver;

namespace {

using Picture = std::map<std::string, std::string>;

class Lives : public GameNotStarted {
  protected:
    void SetUp() override {
        WriteProfileOfReturningPlayer();
        Boot();
        Workshop::Init();
        Profile::m_SeenHydraulicsTutorial = true;
    }

    // Counts from 1, so 1 gives the first level. For 0 the index wraps round to the largest
    // size_t, and at() throws, as it does past the end.
    static const CampaignLevel* Level(size_t number) { return CampaignWorlds::m_AllLevels.at(number - 1); }

    // The right state isn't enough: another switch may be pending or the camera still travelling,
    // and the picture would then depend on the moment. A failed wait returns from this function
    // only, so the caller goes on, with the test marked as failed.
    static void Settle(GameState state) {
        const auto isThere = [&] {
            return State() == state && GameStateManager::GetPendingState() == GameState::INVALID &&
                   !CameraInterpolate::IsActive();
        };
        ASSERT_TRUE(RunUntil(isThere));
        Driver::RunFrames(60);
    }

    // All that the game knows and shows of a level that has just been entered.
    static Picture TakePicture() {
        Picture picture = SmallStaticFields();
        // Where the camera has travelled last, and how many runs there were, says nothing of the level.
        std::erase_if(picture, [](const auto& field) {
            return field.first.starts_with("CameraInterpolate::") ||
                   field.first == "KeloTwitchAutoPlay::m_Count";
        });
        // A place that has the same name as a static field replaces that field's value in the
        // picture.
        LifeField::VisitAll(
            [&](const std::string& place, const std::string& value) { picture[place] = value; });
        // A hash keeps the picture small. It tells that something in the level's record differs,
        // but not what.
        picture["the level's record"] =
            Utils::MD5HashFor(SandboxLayout::SerializeToProxies()->SerializeBinary());
        picture["the view"] =
            ValueText(Cameras::View().Position()) + " at " + std::to_string(Cameras::GetOrthographicSize());
        picture["the texts"] = ValueText(Driver::ShownTexts());
        return picture;
    }
};

// The functions are plain pointers, so the lambdas for them can't capture anything and use only
// statics and globals. The state in leadsTo is what Settle waits for after the call.
struct Way {
    const char* name;
    GameState leadsTo;
    void (*take)();
};

// The state in endsIn selects the reference: a way taken after this mess is compared with the same
// way taken from that state without the mess.
struct Mess {
    const char* name;
    GameState endsIn;
    void (*make)();
};

}  // namespace

// Each way into a level, after all that players leave half-done, gives what it gave before any of that.
TEST_F(Lives, ALevelOwesNothingToWhatCameBefore) {
    // Static, so that the lambdas can use it without a capture. There has to be at least one item,
    // or begin() has nothing to point to.
    static const auto classic = PersistentWorkshopItems::m_Items.All().begin()->second.definition;
    const Way ways[] = {
        {"the campaign", GameState::BUILD,
         [] {
             GoTo(GameState::MAIN_MENU);
             Hub().m_Campaign->Open(Level(2)->m_Id);
             Driver::RunFrames(60);
             EXPECT_EQ(Driver::Click("Campaign/PlayButton"), "");
         }},
        {"the next level", GameState::BUILD,
         [] {
             // Set by hand, so that the next level doesn't depend on which one the mess before has
             // left as the current one.
             Campaign::m_CurrentLevel = Level(1);
             GameManager::SetGameMode(GameMode::CAMPAIGN);
             ASSERT_TRUE(Campaign::LoadNextLevel());
         }},
        {"a tutorial", GameState::BUILD, [] { CampaignTutorial::Load(TutorialType::Basic); }},
        {"the workshop", GameState::BUILD, [] { ASSERT_TRUE(Workshop::PlayLevel(classic)); }},
        {"the workshop, to edit", GameState::SANDBOX, [] { Workshop::EditLevel(classic); }},
        {"an own level", GameState::SANDBOX,
         [] {
             GameManager::SetGameMode(GameMode::SANDBOX);
             GoTo(GameState::SANDBOX);
             Sandbox::LoadLayout("Mine.layout", "Mine");
         }},
    };
    const Mess messes[] = {
        {"a rewarded run that goes on", GameState::SIM,
         [] {
             ASSERT_TRUE(Campaign::LoadLevel(Level(4), {.unlimitedBudget = true, .unlimitedMaterial = true}));
             GameManager::SetGameMode(GameMode::CAMPAIGN);
             GoTo(GameState::BUILD);
             // Makes sure that the reward is in force. Otherwise this mess would leave nothing
             // behind that could leak into the next level.
             EXPECT_EQ(Budget::m_CashBudget, Budget::UNLIMITED_CASH_BUDGET);
             StartRun();
         }},
        {"a failed run", GameState::SIM,
         [] {
             OpenLevelWithBridge("WeakBridge");
             EXPECT_EQ(TryBridge(), Outcome::Failed);
         }},
        {"a tool in the hand", GameState::BUILD,
         [] {
             OpenLevelWithBridge("FirstBridge");
             GameToolMode::SetMode(GameToolModeType::ERASE);
         }},
        {"a level in the middle of being edited", GameState::SANDBOX,
         [] {
             OpenLevel("FirstBridge");
             GoTo(GameState::SANDBOX);
             Sandbox::StartNewSandbox("Western");
             // From here on, budget, settings, selection and undo are each touched, so that every
             // one of them has something to leave behind.
             Budget::m_CashBudget = 5;
             Budget::m_AllowWood = false;
             SandboxSettings::m_HydraulicControllerEnabled = SandboxSettings::m_Unbreakable = true;
             SandboxSelectionSet::SelectItem(SandboxItems::m_Items.front());
             SandboxUndo::SnapShot();
         }},
        {"half a tutorial", GameState::BUILD,
         [] {
             OpenLevel("FirstBridge");
             CampaignTutorial::Load(TutorialType::Hydraulics);
             // Lets the tutorial get under way, so that the next way interrupts it in the middle
             // and not while it is still being entered.
             Settle(GameState::BUILD);
         }},
        {"a level that can't be loaded", GameState::BUILD,
         [] {
             OpenLevel("FirstBridge");
             // Static, so that a pointer to it would stay valid after the lambda has returned. As
             // the load fails, the game stays in the BUILD state of the level opened before.
             static CampaignLevel lost;
             lost.m_Filename = "Lost.layout";
             EXPECT_FALSE(Campaign::LoadLevel(&lost, {.unlimitedBudget = true}));
         }},
    };
    const auto pictureOf = [](const Way& way) {
        way.take();
        Settle(way.leadsTo);
        return TakePicture();
    };
    ASSERT_TRUE(SandboxLayout::Save("Mine.layout", "Mine"));
    // The addresses of the elements of ways are part of the keys, so that array must stay in place
    // as long as this map is used.
    std::map<std::pair<const Way*, GameState>, Picture> fresh;
    // The state that a way starts from may itself influence the picture, so each way gets a
    // reference for each state in which a mess can end: 3 states and 6 ways make 18 pictures. A
    // mess with another endsIn needs its state added here, or it would find an empty reference and
    // at() would throw.
    for (const GameState from : {GameState::SIM, GameState::BUILD, GameState::SANDBOX})
        for (const Way& way : ways) {
            OpenLevel("FirstBridge");
            GoTo(from);
            fresh[{&way, from}] = pictureOf(way);
        }
    for (const Mess& mess : messes)
        for (const Way& way : ways) {
            SCOPED_TRACE(std::string(way.name) + " after " + mess.name);
            mess.make();
            const Picture& expected = fresh[{&way, mess.endsIn}];
            for (const auto& [name, value] : pictureOf(way)) EXPECT_EQ(value, expected.at(name)) << name;
        }
}

// Whatever it interrupts, the new level is the same, and the bridge of the former one is kept.
TEST_F(Lives, ALevelInterruptsAnything) {
    const CampaignLevel* built = Level(2);
    // Puts the bridge from the level's own record into the game, after the switch to BUILD. This
    // is the bridge that the end of the test looks for.
    const auto build = [&] {
        Bridge::Clear();
        ASSERT_TRUE(Campaign::LoadLevel(built));
        GameManager::SetGameMode(GameMode::CAMPAIGN);
        GoTo(GameState::BUILD);
        Bridge::ClearAndLoad(Sandbox::m_CurrentLayoutData->m_Bridge);
    };
    const auto pause = [] {
        for (int i = 0; i < 2 && !GameManager::IsPaused(); i++) {  // the level's card closes first
            Driver::Strike(engine::KeyCode::Escape);
            Driver::RunFrames(30);
        }
        EXPECT_TRUE(GameManager::IsPaused());
    };
    // Unlike the ways above, some of these capture local variables, so they need std::function.
    // The first entry supplies the reference for all others, and the trace shows the index: 3, for
    // example, is the paused level.
    const std::function<void()> interrupted[] = {
        [] { GoTo(GameState::MAIN_MENU); },
        [&] { Hub().m_Campaign->Open(built->m_Id); },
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
    Picture expected;
    for (size_t i = 0; i < std::size(interrupted); i++) {
        SCOPED_TRACE(i);
        interrupted[i]();
        GameManager::LeaveLevel();
        ASSERT_TRUE(Campaign::LoadLevel(Level(5)));
        GameManager::SetGameMode(GameMode::CAMPAIGN);
        // The switch may still be pending when this returns, so Settle has to follow before the
        // picture is taken.
        GameStateManager::SwitchToState(GameState::BUILD);
        Settle(GameState::BUILD);
        const Picture picture = TakePicture();
        if (i == 0) expected = picture;
        for (const auto& [name, value] : picture) EXPECT_EQ(value, expected.at(name)) << name;
    }
    // The test doesn't load a bridge itself this time, as build does, so LoadLevel has to bring
    // back the edges.
    ASSERT_TRUE(Campaign::LoadLevel(built));
    EXPECT_FALSE(BridgeEdges::m_Edges.empty());
}
