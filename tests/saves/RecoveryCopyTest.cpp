/*
 * Checks the copy of the bridge that the game writes while the player builds, and that a start
 * after a sudden end brings it back. The game is played in child processes that are killed, so
 * that just their files are left, and then started again with the same files. Bridges are rows of
 * pieces, and their number tells which state was loaded. Other tests check when the copy must lose
 * against a newer bridge and when it has to be deleted.
 */
#include "saves/RecoveryCopy.h"

#include <csignal>

#include "bridge/Bridge.h"
#include "bridge/BridgeSave.h"
#include "engine/core/Random.h"
#include "foundation/Localize.h"
#include "progress/Campaign.h"
#include "progress/CampaignWorlds.h"
#include "progress/Profile.h"
#include "records/bridge/BridgeSaveData.h"
#include "tests/game/Game.h"
#include "tests/progress/PlayerFiles.h"
#include "tests/trials/Trial.h"
#include "ui/popups/PopUpWarning.h"

namespace {

constexpr const char* Copy = "SaveSlots/1-01/1-01.building";

// The game isn't started by the fixture, because the child processes have to play and die before
// the test itself calls Boot.
class RecoveryCopies : public GameNotStarted {
  protected:
    // A row of pieces that begins at the left bank.
    static BridgeSaveData Row(int numPieces) {
        BridgeSaveData bridge;
        std::string last = "left";
        for (int i = 0; i < numPieces; i++) {
            BridgeJointProxy& joint = bridge.m_BridgeJoints.emplace_back();
            joint.m_Guid = "joint" + std::to_string(i);
            joint.m_Pos = {static_cast<float>(i) + 1.0f, 6.0f, 0.0f};
            BridgeEdgeProxy& edge = bridge.m_BridgeEdges.emplace_back();
            edge.m_Guid = "edge" + std::to_string(i);
            edge.m_Material = BridgeMaterialType::WOOD;
            // exchange returns the end of the piece before and stores the new one. The first piece
            // thus goes from "left" to "joint0", the second from "joint0" to "joint1".
            edge.m_NodeA_Guid = std::exchange(last, joint.m_Guid);
            edge.m_NodeB_Guid = joint.m_Guid;
        }
        return bridge;
    }
    // Counts what is really built at the moment, by serializing it.
    static int PiecesOnScreen() { return static_cast<int>(BridgeSave::Serialize().m_BridgeEdges.size()); }
    // Plays in a process of its own, which is killed without warning at the end.
    static void PlayUntilKilled(const std::function<void()>& play) {
        const auto playAll = [&] {
            Boot();
            play();
            // This signal can't be caught, so no destructor or exit handler gets the chance to
            // save something.
            std::raise(SIGKILL);
        };
        // EXPECT_EXIT runs its statement in a child process. Nothing that it changes in memory
        // reaches the test.
        EXPECT_EXIT(playAll(), testing::KilledBySignal(SIGKILL), "");
    }
    // Six seconds are enough for a copy to be written, and one second is not.
    static void BuildFor(double seconds, int numPieces) {
        Bridge::ClearAndLoad(Row(numPieces));
        engine::Driver::RunSeconds(seconds);
    }
    static bool DismissRecoveryMessage() {
        // Asked before the clicks below close the message. Click returns an empty text if it
        // worked, so the loop ends when no warning is left or one can't be closed.
        const bool isShown = Shows(Localize::Get("UI_BRIDGE_RECOVERED"));
        while (PopUpWarning::IsActive() && engine::Driver::Click("PopUpWarning/OkButton").empty())
            engine::Driver::RunSeconds(1.0);
        return isShown;
    }
    // PlayerFiles::Read returns "missing" for a file that doesn't exist.
    static bool HasCopy() { return PlayerFiles::Read(Copy) != "missing"; }
    static void OpenFirstLevel() {
        ASSERT_TRUE(Campaign::LoadLevel(CampaignWorlds::m_AllLevels[0]));
        GoTo(GameState::BUILD);
        engine::Driver::RunSeconds(1.0);
    }
};

TEST_F(RecoveryCopies, AKilledGamesBridgeIsThereAgainAndThePlayerIsToldOnce) {
    PlayUntilKilled([] { BuildFor(6.0, 3); });
    PlayUntilKilled([] {
        EXPECT_EQ(PiecesOnScreen(), 3);
        BuildFor(6.0, 5);
        BuildFor(1.0, 1);  // too short for another copy
    });
    Boot();
    engine::Driver::RunSeconds(1.0);
    EXPECT_EQ(PiecesOnScreen(), 5);
    EXPECT_TRUE(DismissRecoveryMessage());

    GoTo(GameState::MAIN_MENU);
    EXPECT_FALSE(HasCopy()) << "the bridge is in the autosave slot now";
    OpenFirstLevel();
    EXPECT_EQ(PiecesOnScreen(), 5);
    EXPECT_FALSE(DismissRecoveryMessage());
}

// Behind the ocean the clocks show an earlier hour than when the bridge was autosaved.
TEST_F(RecoveryCopies, WhatWasBuiltAfterAJourneyIsNewer) {
    // In TZ, the sign is the opposite of the usual one: "Tokyo-9" is 9 hours ahead of UTC and
    // "Honolulu+10" 10 hours behind. The child processes inherit the zone.
    const auto travelTo = [](const char* zone) {
        setenv("TZ", zone, 1);
        tzset();
    };
    travelTo("Tokyo-9");
    PlayUntilKilled([] {
        BuildFor(1.0, 3);
        GoTo(GameState::MAIN_MENU);
        // Without this, the process could be killed before the autosave is on the disk.
        engine::AsyncSave::WaitForAll();
    });
    travelTo("Honolulu+10");
    PlayUntilKilled([] {
        EXPECT_EQ(PiecesOnScreen(), 3);
        BuildFor(6.0, 5);
    });
    Boot();
    // By local time, the copy with five pieces would seem about 19 hours older than the autosave,
    // and three would come back.
    EXPECT_EQ(PiecesOnScreen(), 5);
}

TEST_F(RecoveryCopies, TheListOfLevelsOpensWhereTheGameWasKilled) {
    PlayUntilKilled([] {
        Profile::m_PlayedTutorial = true;  // so that the next start doesn't lead to the first level
        ASSERT_TRUE(Campaign::LoadLevel(CampaignWorlds::m_AllLevels[2]));
        GoTo(GameState::BUILD);
        BuildFor(6.0, 2);
    });
    Boot();
    EXPECT_EQ(Profile::m_LastLoadedCampaignLevelId, CampaignWorlds::m_AllLevels[2]->m_Id);
}

// The player builds a piece a second. TRIAL_CASES kills the game more often.
TEST_F(RecoveryCopies, NoMomentToDieCostsMoreThanSomeSeconds) {
    engine::Random random(Trial::Setting("TRIAL_SEED", 1));
    for (uint32_t kills = Trial::Setting("TRIAL_CASES", 2); kills > 0; kills--) {
        const int seconds = 1 + static_cast<int>(random.Below(20));
        PlayUntilKilled([&] {
            // The number of pieces equals the seconds played, so the difference shows how many
            // seconds were lost. After 15 seconds, 9 to 15 pieces are accepted.
            for (int i = 1; i <= seconds; i++) BuildFor(1.0, i);
        });
        PlayUntilKilled([&] {
            // Ending by itself instead of being killed makes EXPECT_EXIT fail, and the exit code
            // tells how many pieces there were.
            if (PiecesOnScreen() < seconds - 6 || PiecesOnScreen() > seconds) std::_Exit(PiecesOnScreen());
        });
        // The next round may play for a shorter time and must not find this round's bridge.
        std::filesystem::remove(engine::PersistentPath(Copy));
    }
}

TEST_F(RecoveryCopies, ABridgeThatWaitsForRoomOnTheDiskIsNewerThanItsCopy) {
    Boot();
    BuildFor(6.0, 3);
    EXPECT_TRUE(HasCopy());
    const PlayerFiles::FullDisk full;
    BuildFor(1.0, 5);
    GoTo(GameState::MAIN_MENU);
    engine::Driver::RunSeconds(1.0);
    // The five pieces couldn't be written, so the copy with three is still the best that the disk
    // has. Within the running game, the waiting bridge goes before it.
    EXPECT_TRUE(HasCopy());
    OpenFirstLevel();
    EXPECT_EQ(PiecesOnScreen(), 5);
}

TEST_F(RecoveryCopies, WhatIsNewerOrDeletedOnPurposeIsNotReplaced) {
    PlayUntilKilled([] { BuildFor(6.0, 3); });
    const std::string copy = engine::PersistentPath(Copy), old = copy + ".old";
    std::filesystem::copy_file(copy, old);
    const auto written = std::filesystem::last_write_time(copy);
    Boot();
    Bridge::ClearAndLoad(Row(5));
    GoTo(GameState::MAIN_MENU);
    engine::AsyncSave::WaitForAll();
    std::filesystem::rename(old, copy);  // as if the game had been killed before it could delete the copy
    // copy_file gave the file the time of copying. Its real time is put back, so that it is older
    // than the autosave with five pieces.
    std::filesystem::last_write_time(copy, written);
    OpenFirstLevel();
    EXPECT_EQ(PiecesOnScreen(), 5);

    BuildFor(6.0, 2);
    EXPECT_TRUE(HasCopy());
    // An empty bridge is a decision of the player too, so leaving the level must not keep the
    // copy.
    Bridge::ClearAndLoad({});
    GoTo(GameState::MAIN_MENU);
    EXPECT_FALSE(HasCopy()) << "the player has deleted the bridge himself";

    OpenFirstLevel();
    BuildFor(6.0, 2);
    EXPECT_TRUE(HasCopy());
    Campaign::ResetProgress();
    EXPECT_FALSE(HasCopy()) << "who begins anew begins without bridges";
}

}  // namespace
