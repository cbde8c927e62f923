#include "bridge/tools/clipboard/ClipboardManager.h"
#include "bridge/tools/selection/BridgeSelectionSet.h"
#include "engine/core/Time.h"
#include "engine/sound/Playlist.h"
#include "tests/AllocationCount.h"
#include "tests/ui/menus/Menus.h"

namespace Driver = engine::Driver;

namespace {

// Counts how often frames allocate memory in which nothing changes.
class FrameCost : public Menus {
  protected:
    static size_t AllocationsAtRest() {
        constexpr int Frames = 60;
        engine::Playlist::Stop();  // The music allocates memory as it goes on.
        // 6 seconds, in which windows, tool tips and cameras come to rest.
        Driver::RunFrames(Frames, 0.1);
        const size_t before = AllocationCount();
        Driver::RunFrames(Frames);
        return AllocationCount() - before;
    }
};

TEST_F(FrameCost, MenusAndEditorAllocateNothingWhileNothingChanges) {
    // Clicks from window to window, in this order.
    for (const char* way : {"MainMenuNew/CreditsButton",
                            "Credits/CancelButton",
                            "MainMenuNew/SettingsMobileButton",
                            "Settings/AudioTab",
                            "Settings/ControlsTab",
                            "Settings/OtherTab",
                            "Settings/CreditsTab",
                            "Settings/Cancel",
                            "MainMenuNew/CampaignButton",
                            "Campaign/Savanna",
                            "Campaign/AchievementsButton",
                            "Achievements/CancelButton",
                            "Campaign/PlayButton",
                            "LevelInfo/Cancel",
                            "TopBar/MainMenuButton",
                            "PauseMenu/Load",
                            "LoadBridge/Cancel",
                            "TopBar/MainMenuButton",
                            "PauseMenu/MainMenu",
                            "MainMenuNew/SandboxButton"}) {
        Click(way);
        engine::Time::SetScale(0.0f);  // The level that plays behind the main menu would allocate.
        EXPECT_EQ(AllocationsAtRest(), 0u) << way;
    }
}

TEST_F(FrameCost, BuildingAndRunningAllocateNothingWhileNothingChanges) {
    OpenLevelWithBridge("MainMenuVolcano1");
    // The bridge leads from the joint at (4, 5) along the height of 5, so (4, 6) is empty air.
    PointAt({4.0f, 6.0f});
    EXPECT_EQ(AllocationsAtRest(), 0u) << "beside the bridge";
    PointAt({4.0f, 5.0f});
    EXPECT_EQ(AllocationsAtRest(), 0u) << "on a joint";
    BridgeSelectionSet::SelectAllInRect({0.0f, 0.0f, 10.0f, 10.0f}, false);
    Driver::PressKey(engine::LetterKey('C'));
    EXPECT_TRUE(ClipboardManager::ReadyToPaste());
    EXPECT_EQ(AllocationsAtRest(), 0u) << "while a copy waits";
    Driver::PressKey(engine::KeyCode::Escape);
    EXPECT_EQ(Driver::MoveOver("TopBar/SimButton"), "");
    EXPECT_EQ(AllocationsAtRest(), 0u) << "on a button";
    EXPECT_EQ(TryBridge(), Outcome::Passed);
    EXPECT_EQ(AllocationsAtRest(), 0u) << "after a run";
}

}  // namespace
