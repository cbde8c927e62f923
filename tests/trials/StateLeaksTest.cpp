#include <algorithm>
#include <optional>
#include <utility>

#include "bridge/Bridge.h"
#include "engine/core/Files.h"
#include "engine/platform/Input.h"
#include "engine/platform/Screen.h"
#include "engine/platform/Window.h"
#include "foundation/GameManager.h"
#include "game/build/GameStateBuild.h"
#include "progress/Campaign.h"
#include "progress/CampaignLevelStatus.h"
#include "progress/CampaignWorlds.h"
#include "progress/Profile.h"
#include "progress/ProfileProxy.h"
#include "saves/SandboxLayout.h"
#include "saves/slots/BridgeSaveSlots.h"
#include "streaming/KeloTwitch.h"
#include "tests/game/LevelEntryPoints.h"
#include "tests/monkey/ActionPlayer.h"
#include "tests/monkey/Monkey.h"
#include "tests/monkey/OnlineEdition.h"
#include "tests/monkey/UiQuery.h"
#include "tests/trials/Trial.h"
#include "ui/GameUI.h"
#include "ui/menus/ActivePanels.h"

namespace Driver = engine::Driver;

namespace {

// Static fields that may differ: the player's choices, clocks and counters, and values that are set again
// before they are used.
bool MayFollow(std::string_view field) {
    constexpr std::string_view Fields[] = {
        "AudioMixerManager::Pitch",
        "BridgeJointPlacement::m_SelectionCircleDotsRadius",
        "BridgePreviewMaker::m_BridgeCost",
        "BridgeTrace::m_Shape",
        "Gallery::",
        "GameManager::m_SkipQuitConfirmation",
        "GameStateBuild::m_TouchCountPreviousFrame",
        "GameStateCommonInput::m_NextAllowedZoom",
        "GameStateCommonInput::m_NumTouchesLastFrame",
        // Cleared by the first frame without a pressed button.
        "GameStateCommonInput::m_PanDisabledWaitingForButtonUp",
        "GameStateCommonInput::m_RefreshClickPositionForPan",
        "GameStateManager::m_PrevGameState",
        "GameUI::m_NextAutoScrollTime",
        "KeloTwitch::",
        "KeloTwitchAutoPlay::",
        "LeaderboardBuckets::",
        "MenuSlots::m_SelectedSlotIndex",
        "Panel_WorkshopCampaign::m_ShowClassicCampaigns",
        "Profile::",
        "VehicleAudio::S_AddedPitch",
        "Workshop::m_NextSyncEndorsementsTime",
        "WorkshopCampaign::m_NextSyncEndorsementsTime",
        "WorkshopFollowing::m_NextBackEndSync",
    };
    return std::ranges::any_of(Fields, [&](std::string_view each) { return field.starts_with(each); });
}

// Plays at random all over the game, and then enters a level. All static fields and everything that shows
// have to be as if nothing had been played before. Even seeds play online.
class StateLeaks : public LevelEntryPoints {
  protected:
    void SetUp() override {
        LevelEntryPoints::SetUp();
        engine::Window::SetQuitHandler([] { return false; });  // stays in the game when the monkey quits
        if (Trial::Setting("TRIAL_SEED", 1) % 2 == 0) m_Online.emplace(1);
        for (const auto* levels : {&CampaignWorlds::m_AllLevels, &CampaignWorlds::m_AllChallengeLevels})
            for (const CampaignLevel* level : *levels)  // or the levels that are passed would open others
                Campaign::m_CampaignProgress.MarkLevelAsCompleted(
                    level->m_Id, CampaignLevelStatus::UNDER_BUDGET_NO_BREAKS);
        m_Profile = ProfileProxy::FromProfile();
        m_OwnLevel = *engine::ReadFile(OwnLevel());
        // Notes how the game is after each way into a level, before anything is played.
        for (const GameState from : {GameState::MAIN_MENU, GameState::BUILD})
            for (const EntryPoint& entry : All()) {
                OpenLevel("FirstBridge");
                GoTo(from);
                const bool isBuilding = GetReady();
                m_Fresh[{&entry, isBuilding}] = Take(entry);
            }
    }

    static std::string OwnLevel() {
        return engine::JoinPath(engine::PersistentPath(SandboxLayout::SAVE_DIRECTORY), "Mine.layout");
    }

    // Puts back what belongs to the player, and ends what he has begun. Returns whether he is still building
    // in a level, as some ways into another level begin there.
    bool GetReady() {
        engine::Input::ReleaseAll();
        engine::Screen::SetSize(1280, 720);
        Driver::MoveTo({640.0f, 600.0f});
        Driver::RunFrames(60);
        if (GameUI::m_DisableHud) GameUI::EnableHud();  // as Escape does, on any way out
        const bool isBuilding = State() == GameState::BUILD && ActivePanels::None();
        if (isBuilding)
            Bridge::Clear();  // or the bridge would be back when the same level opens again
        else
            GameManager::LeaveLevel();
        // The buttons of the main menu and the campaign menu do the same.
        GameManager::m_ChallengeModeEnabled = false;
        CampaignWorlds::ClearUnlimitedBudgetAndMaterialFlags();
        Profile::DeserializeProxy(m_Profile);
        Profile::Apply();
        GameUI::OnLanguageChanged();
        Bridge::InitSimulationSpeed();
        // Until tool tips and notices have gone.
        for (int i = 0; i < 40 || (i < 900 && Shows("Achievement earned!")); i++) {
            if (KeloTwitch::m_StreamStarted) KeloTwitch::StopStream();
            Driver::RunFrames(1, 0.1);
            if (m_Online) m_Online->Serve();
        }
        GameUI::CloseAllWindows();  // opened by replies that have arrived meanwhile
        engine::DeleteFolder(BridgeSaveSlots::GetSavePath());
        EXPECT_TRUE(engine::WriteFile(OwnLevel(), m_OwnLevel));
        return isBuilding;
    }

    // What the game knows and shows after this way into a level.
    static Snapshot Take(const EntryPoint& entry) {
        entry.take();
        Settle(entry.leadsTo);
        return TakeSnapshot();
    }

    static std::string FirstDifference(const std::string& found, const std::string& expected) {
        const auto at = std::ranges::mismatch(found, expected).in1 - found.begin();
        const auto from = static_cast<size_t>(std::max<ptrdiff_t>(at - 80, 0));
        return "found " + found.substr(from, 240) + "\nexpected " + expected.substr(from, 240);
    }

    void Play(engine::Random& random) {
        const auto seed = static_cast<uint32_t>(random.Below(1'000'000));
        Monkey monkey(seed, seed % 4 == 3);
        ActionPlayer player;
        if (m_Online) player.m_AfterFrame = [this] { m_Online->Serve(); };
        for (size_t i = 5 + random.Below(100); i > 0; i--) player.Do(monkey.NextAct());
        const EntryPoint& entry = All()[random.Below(All().size())];
        SCOPED_TRACE(std::string(entry.name) + " after " + UiQuery::Place());
        const bool isBuilding = GetReady();
        const Snapshot& expected = m_Fresh[{&entry, isBuilding}];
        for (const auto& [name, value] : Take(entry))
            if (!MayFollow(name) && value != expected.at(name))
                ADD_FAILURE() << name << ": " << FirstDifference(value, expected.at(name));
    }

    std::optional<OnlineEdition> m_Online;
    ProfileProxy m_Profile;
    engine::Bytes m_OwnLevel;
    std::map<std::pair<const EntryPoint*, bool>, Snapshot> m_Fresh;
};

TEST_F(StateLeaks, NothingFollowsThePlayerIntoALevel) {
    Trial::PlayCases([this](Fuzzer& fuzzer) { Play(fuzzer.random); });
}

}  // namespace
