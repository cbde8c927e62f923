/*
 * Checks what becomes of progress, bridges and sandbox levels when the disk is full: the player is
 * warned once, the data waits in memory, and it is written when there is room again. The fixture
 * passes a level while nothing can be written. Each test then frees the disk and lets a save or
 * the end of the game write the rest.
 */
#include "saves/SaveRetryQueue.h"

#include <optional>

#include "bridge/edges/BridgeEdges.h"
#include "engine/platform/Window.h"
#include "foundation/Localize.h"
#include "level/Sandbox.h"
#include "progress/Campaign.h"
#include "progress/Profile.h"
#include "saves/SandboxLayout.h"
#include "saves/slots/BridgeSaveSlots.h"
#include "tests/game/Game.h"
#include "tests/progress/PlayerFiles.h"
#include "ui/popups/PopUpWarning.h"

namespace Driver = engine::Driver;

namespace {

// A level is passed while the disk is full, so its result and bridge can't be saved.
class FullDisk : public GameNotStarted {
  protected:
    static constexpr const char* Progress = "Profiles/DefaultProfileProgress";
    static constexpr const char* Bridge = "SaveSlots/1-02/1-02~AutoSave.slot";

    void SetUp() override {
        WriteProfileOfReturningPlayer();
        Boot();
        // The disk fills up only now, because the profile above has to be written and read first.
        full.emplace();
        OpenLevelWithBridge("1-02");
        EXPECT_EQ(TryBridge(), Outcome::Passed);
        Driver::RunSeconds(3.0);  // until the result is shown
    }
    // Takes one warning and closes it, so that the next call can see the following one. Returns an
    // empty text if none is shown after two frames.
    static std::string TakeWarning() {
        Driver::RunFrames(2);
        if (!PopUpWarning::IsActive()) return "";
        const std::string text = Driver::TextOf("PopUpWarning/Message");
        EXPECT_EQ(Driver::Click("PopUpWarning/OkButton"), "");
        return text;
    }

    // Exists as long as the disk is full: reset makes room, emplace fills it again.
    std::optional<PlayerFiles::FullDisk> full;
};

}  // namespace

TEST_F(FullDisk, ThePlayerIsToldOnceAndAllIsSavedWithTheNextSave) {
    EXPECT_EQ(TakeWarning(), Localize::Get("WARN_NOT_SAVED_YET") + "\n" + Localize::Get("WHY_STORAGE_FULL"));
    GoTo(GameState::BUILD);
    const int edges = BridgeEdges::GetNumActiveEdges();
    // This save fails as well, but the player already knows, so no second warning may follow.
    EXPECT_FALSE(Profile::Save());
    EXPECT_EQ(TakeWarning(), "");

    // What couldn't be saved is kept in memory, and the game reads it from there.
    ASSERT_TRUE(Campaign::LoadLevel(Campaign::m_CurrentLevel));
    EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), edges);
    // Read gives "missing" for a file that doesn't exist, so this checks both files at once.
    EXPECT_EQ(PlayerFiles::Read(Progress) + PlayerFiles::Read(Bridge), "missingmissing");

    full.reset();
    EXPECT_TRUE(Profile::Save());
    EXPECT_EQ(TakeWarning(), Localize::Get("UI_SAVED_AGAIN"));
    EXPECT_NE(PlayerFiles::Read(Progress).find("UNDER_BUDGET"), std::string::npos);
    EXPECT_NE(PlayerFiles::Read(Bridge), "missing");
}

// The game keeps a copy of a level that the player hasn't saved yet.
TEST_F(FullDisk, ThePlayerIsAlsoToldThatHisChangesToALevelArentKept) {
    full.reset();
    EXPECT_TRUE(Profile::Save());
    // Closes the warnings left from SetUp and this save, or the checks below would take them for
    // new ones.
    while (!TakeWarning().empty()) {
    }
    OpenLevel("FirstBridge");
    GoTo(GameState::SANDBOX);
    Sandbox::m_UnsavedChanges = true;
    full.emplace();
    // The test doesn't ask for a save here. The game has to try to write its copy by itself within
    // this time.
    Driver::RunSeconds(15.0);
    EXPECT_EQ(TakeWarning(), Localize::Get("WARN_NOT_SAVED_YET") + "\n" + Localize::Get("WHY_STORAGE_FULL"));
    EXPECT_EQ(TakeWarning(), "");
    full.reset();
    EXPECT_TRUE(Profile::Save());
    EXPECT_EQ(TakeWarning(), Localize::Get("UI_SAVED_AGAIN"));
    EXPECT_EQ(SandboxLayout::GetLayoutFileInfos().size(), 1u);
}

TEST_F(FullDisk, ThatHasRoomAgainGetsAllWhenTheGameEnds) {
    full.reset();
    // Room on the disk alone writes nothing. The file has to come from the interrupt, as no save
    // is called here.
    EXPECT_EQ(PlayerFiles::Read(Progress), "missing");
    engine::Window::ReportInterrupt();
    EXPECT_NE(PlayerFiles::Read(Progress), "missing");
}
