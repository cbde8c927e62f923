/*
 * Takes the game into a level in one of six ways, waits until it is at rest, and records its
 * observable state as named texts that tests can compare. PictureAfter ties the steps together:
 * the way's function starts the entry, Settle waits for the state that the way names, and only
 * then is the picture taken. SetUp has to come first, since the ways rely on a booted game, on
 * workshop items and on the saved layout that one of them loads.
 */
#include "tests/game/WaysIn.h"

#include "engine/content/Content.h"
#include "engine/core/Json.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/controls/Button.h"
#include "foundation/GameManager.h"
#include "foundation/Lives.h"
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

void WaysIn::SetUp() {
    WriteProfileOfReturningPlayer();
    Boot();
    Workshop::Init();
    Profile::m_SeenHydraulicsTutorial = true;
    ASSERT_TRUE(SandboxLayout::Save("Mine.layout", "Mine"));
}

const CampaignLevel* WaysIn::Level(size_t number) {
    return CampaignWorlds::m_AllLevels.at(number - 1);
}

const std::vector<WaysIn::Way>& WaysIn::All() {
    // Both statics are set up in the first call and then kept for the whole program, so that call
    // needs at least one workshop item. Being static also lets the lambdas use the item without a
    // capture.
    static const auto classic = PersistentWorkshopItems::m_Items.All().begin()->second.definition;
    static const std::vector<Way> ways = {
        {"the campaign", GameState::BUILD,
         [] {
             GoTo(GameState::MAIN_MENU);
             GameManager::m_ChallengeModeEnabled = false;  // the menu's campaign button also does this
             Hub().m_Campaign->Open(Level(2)->m_Id);
             Driver::RunFrames(60);
             Hub().m_Campaign->m_PlayButton->m_OnClick.Invoke();
         }},
        {"the next level", GameState::BUILD,
         [] {
             // Set by hand, so that the result doesn't depend on which level was current before.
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
    return ways;
}

// A matching state can still be about to change, so a pending switch and a moving camera count as
// not settled.
void WaysIn::Settle(GameState state) {
    const auto isThere = [&] {
        return State() == state && GameStateManager::GetPendingState() == GameState::INVALID &&
               !CameraInterpolate::IsActive();
    };
    ASSERT_TRUE(RunUntil(isThere));
    Driver::MoveTo({640.0f, 600.0f});  // a place where no tool tip appears
    Driver::RunFrames(60);
}

// If Settle fails, a picture is taken all the same, but the test is already marked as failed.
WaysIn::Picture WaysIn::PictureAfter(const Way& way) {
    way.take();
    Settle(way.leadsTo);
    return TakePicture();
}

WaysIn::Picture WaysIn::TakePicture() {
    Picture picture = SmallStaticFields();
    // Left out: where the camera moved last, and how many runs a stream has had. Neither belongs to the
    // level.
    std::erase_if(picture, [](const auto& field) {
        return field.first.starts_with("CameraInterpolate::") || field.first == "KeloTwitchAutoPlay::m_Count";
    });
    LifeField::VisitAll([&](const std::string& place, const std::string& value) { picture[place] = value; });
    const auto level = SandboxLayout::SerializeToProxies();
    // The full text, not a hash, so that a failed comparison shows which part of the level
    // differs.
    picture["the level's record"] =
        engine::RecordToJson(SandboxLayoutData::StaticType(), level.get()).ToText(1);
    picture["the view"] =
        ValueText(Cameras::View().Position()) + " at " + std::to_string(Cameras::GetOrthographicSize());
    picture["the texts"] = ValueText(Driver::ShownTexts());
    return picture;
}
