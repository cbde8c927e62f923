#include <sys/syscall.h>
#include <unistd.h>

#include <condition_variable>
#include <mutex>

#include "engine/core/Saving.h"
#include "foundation/Localize.h"
#include "level/Sandbox.h"
#include "progress/Profile.h"
#include "saves/SandboxLayout.h"
#include "tests/game/Game.h"
#include "tests/progress/PlayerFiles.h"

namespace Driver = engine::Driver;

namespace {

// While it lives, no file reaches the disk. Whoever waited for one would wait until its patience is over.
class BusyDisk {
  public:
    BusyDisk() { Set(true); }
    ~BusyDisk() { Set(false); }

    static void Pass() {
        std::unique_lock lock(mutex);
        hasWaitedInVain |= !changed.wait_for(lock, std::chrono::seconds(60), [] { return !isBusy; });
    }
    static bool HasAnyoneWaited() {
        std::lock_guard lock(mutex);
        return hasWaitedInVain;
    }

  private:
    static void Set(bool busy) {
        std::lock_guard lock(mutex);
        isBusy = busy;
        changed.notify_all();
    }

    static inline std::mutex mutex;
    static inline std::condition_variable changed;
    static inline bool isBusy = false, hasWaitedInVain = false;
};

class ABusyDisk : public Game {
  protected:
    void SetUp() override {
        Game::SetUp();
        disk.emplace();
    }
    void TearDown() override { EXPECT_FALSE(BusyDisk::HasAnyoneWaited()); }

    std::optional<BusyDisk> disk;
};

}  // namespace

// In place of the system's.
extern "C" int fsync(int file) {
    BusyDisk::Pass();
    return static_cast<int>(syscall(SYS_fsync, file));
}

TEST_F(ABusyDisk, HoldsUpNothingThatThePlayerDoes) {
    for (int round = 0; round < 2; round++) {
        OpenLevelWithBridge("1-02");
        EXPECT_EQ(TryBridge(), Outcome::Passed);
        Driver::RunSeconds(3.0);  // until the result is shown
        StopRun();
        Profile::Save();  // as every switch does
        GoTo(GameState::MAIN_MENU);
    }
    disk.reset();
    EXPECT_NE(PlayerFiles::Read("Profiles/DefaultProfileProgress").find("UNDER_BUDGET"), std::string::npos);
}

TEST_F(ABusyDisk, LetsASaveBeCalledDoneOnceItIs) {
    OpenLevel("FirstBridge");
    GoTo(GameState::SANDBOX);
    Sandbox::m_UnsavedChanges = true;
    Sandbox::Save("Mine.layout", "Mine");
    Driver::RunFrames(5);
    const std::string words = Localize::Get("UI_SAVING_LEVEL", "Mine");
    EXPECT_FALSE(Shows(words));
    EXPECT_TRUE(Sandbox::m_UnsavedChanges);
    EXPECT_TRUE(
        SandboxLayout::Load(SandboxLayout::GetSavePath(), "Mine"));  // whoever reads it meanwhile has it

    disk.reset();
    engine::Saving::WaitForAll();
    Driver::RunFrames(2);
    EXPECT_TRUE(Shows(words));
    EXPECT_FALSE(Sandbox::m_UnsavedChanges);
}

TEST_F(ABusyDisk, DeletesWhatIsNotWantedAnyMoreAfterWritingIt) {
    OpenLevel("FirstBridge");
    GoTo(GameState::SANDBOX);
    Sandbox::m_UnsavedChanges = true;
    Driver::RunSeconds(6.0);  // until the game keeps a copy
    EXPECT_EQ(SandboxLayout::GetLayoutFileInfos().size(), 1u);
    Sandbox::LoseUnsavedChanges();
    EXPECT_EQ(SandboxLayout::GetLayoutFileInfos().size(), 0u);

    disk.reset();
    engine::Saving::WaitForAll();
    EXPECT_EQ(engine::ListFiles(SandboxLayout::GetSavePath()).size(), 0u);
}
