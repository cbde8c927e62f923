/*
 * Takes the player into a level by each of the listed ways and turns the state of the game into
 * text that can be compared. TakeSnapshotAfter runs the way's function, lets the game settle and
 * then collects static fields, the level's record, the view and the visible texts in one map. The
 * ways rely on SetUp, which provides the profile, the workshop's items and a saved level of the
 * player's own.
 */
#include "tests/game/LevelEntryPoints.h"

#include "engine/content/Content.h"
#include "engine/core/Json.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/controls/Button.h"
#include "foundation/GameManager.h"
#include "foundation/ScopedState.h"
#include "level/Sandbox.h"
#include "online/workshop/PersistentWorkshopItems.h"
#include "online/workshop/Workshop.h"
#include "progress/Campaign.h"
#include "progress/CampaignTutorial.h"
#include "progress/CampaignWorlds.h"
#include "progress/Profile.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/SandboxLayout.h"
#include "tests/game/StaticFields.h"
#include "ui/GameUI.h"
#include "ui/menus/campaign/Panel_Campaign.h"
#include "view/CameraInterpolate.h"
#include "view/Cameras.h"

namespace Driver = engine::Driver;

void LevelEntryPoints::SetUp() {
    // Comes before Boot, which would otherwise start the game as that of a new player.
    WriteProfileOfReturningPlayer();
    Boot();
    Workshop::Init();
    Profile::m_SeenHydraulicsTutorial = true;
    // The last way in All loads this file.
    ASSERT_TRUE(SandboxLayout::Save("Mine.layout", "Mine"));
}

const CampaignLevel* LevelEntryPoints::Level(size_t number) {
    // Level(1) is at index 0. Level(0) wraps around to a huge index, for which at() throws.
    return CampaignWorlds::m_AllLevels.at(number - 1);
}

const std::vector<LevelEntryPoints::EntryPoint>& LevelEntryPoints::All() {
    // Filled by the first call, so the workshop must be initialised by then and have at least one
    // item. Being static, it can be used by the lambdas, which have to stay free of captures to
    // fit a plain function pointer.
    static const auto classic = PersistentWorkshopItems::m_Items.All().begin()->second.definition;
    // The entries keep their addresses for the whole process, so tests may use these as keys.
    static const std::vector<EntryPoint> entries = {
        {"the campaign", GameState::BUILD,
         [] {
             GoTo(GameState::MAIN_MENU);
             GameManager::m_ChallengeModeEnabled = false;  // the menu's campaign button also does this
             Ui().m_Campaign->Open(Level(2)->m_Id);
             Driver::RunFrames(60);
             Ui().m_Campaign->m_PlayButton->m_OnClick.Invoke();
         }},
        {"the next level", GameState::BUILD,
         [] {
             // Starts from the first level, whatever was played before, so that the next one is
             // the same each time.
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
             GameUI::CloseAllWindows();  // such as a warning about the level before
             Sandbox::LoadLayout("Mine.layout", "Mine");
         }},
    };
    return entries;
}

void LevelEntryPoints::Settle(GameState state) {
    // The state alone isn't enough. If the game was in BUILD already and a switch is still
    // pending, State() would match before anything has happened.
    const auto isThere = [&] {
        return State() == state && GameStateManager::GetPendingState() == GameState::INVALID &&
               !CameraInterpolate::IsActive();
    };
    ASSERT_TRUE(RunUntil(isThere));
    // The fixed spot also keeps whatever lies under the pointer from differing between snapshots.
    Driver::MoveTo({640.0f, 600.0f});  // a place where no tool tip appears
    Driver::RunFrames(60);
}

LevelEntryPoints::Snapshot LevelEntryPoints::TakeSnapshotAfter(const EntryPoint& entry) {
    entry.take();
    Settle(entry.leadsTo);
    return TakeSnapshot();
}

LevelEntryPoints::Snapshot LevelEntryPoints::TakeSnapshot() {
    Snapshot snapshot = SmallStaticFields();
    // Left out: where the camera moved last, and how many runs a stream has had. Neither belongs to the
    // level.
    std::erase_if(snapshot, [](const auto& field) {
        return field.first.starts_with("CameraInterpolate::") || field.first == "KeloTwitchAutoPlay::m_Count";
    });
    // Added after the static fields, so a value with the same name replaces the one collected
    // above.
    ScopedField::VisitAll(
        [&](const std::string& location, const std::string& value) { snapshot[location] = value; });
    const auto level = SandboxLayout::SerializeToProxies();
    // Written as JSON, so a difference anywhere in the level shows up as text.
    snapshot["the level's record"] =
        engine::RecordToJson(SandboxLayoutData::StaticType(), level.get()).ToText(1);
    snapshot["the view"] = ValueText(Cameras::MainTransform().Position()) + " at " +
                           std::to_string(Cameras::GetOrthographicSize());
    snapshot["the texts"] = ValueText(Driver::ShownTexts());
    return snapshot;
}
