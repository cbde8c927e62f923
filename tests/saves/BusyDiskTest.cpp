/*
 * Holds back the writing of files and checks that the game goes on meanwhile, and that it sees its
 * saves as if they were already on the disk. For this, fsync is replaced for the whole test
 * program by a function that waits as long as a BusyDisk exists. The fixtures start the game first
 * and then make the disk busy. A test acts and looks while nothing can be written, calls
 * FinishWriting and looks again at what may change only then, such as messages and lists. Two
 * tests without a game do the same with random saves and deletions.
 */
#include <sys/syscall.h>
#include <unistd.h>

#include <condition_variable>
#include <map>
#include <mutex>

#include "bridge/Budget.h"
#include "engine/core/AsyncSave.h"
#include "engine/core/Random.h"
#include "foundation/FileErrors.h"
#include "foundation/Localize.h"
#include "level/Sandbox.h"
#include "online/campaigns/CampaignLayout.h"
#include "progress/Campaign.h"
#include "progress/Profile.h"
#include "saves/SandboxLayout.h"
#include "saves/SaveRetryQueue.h"
#include "saves/slots/BridgeSaveSlots.h"
#include "tests/game/Game.h"
#include "tests/progress/PlayerFiles.h"
#include "tests/trials/Trial.h"
#include "tests/ui/online/campaigns/CampaignWindows.h"
#include "ui/GameUI.h"
#include "ui/menus/Panel_FileLoader.h"
#include "ui/sandbox/files/Panel_LoadSandboxLayout.h"

namespace Driver = engine::Driver;

namespace {

// As long as this object exists, no write to the disk ends. If the game waits for one, the wait ends after 60
// seconds and is remembered as a fault.
class BusyDisk {
  public:
    // The state is static because fsync, a plain function called from the thread that writes, has
    // to reach it. There can be just one busy disk at a time.
    BusyDisk() { Set(true); }
    ~BusyDisk() { Set(false); }

    static void Pass() {
        std::unique_lock lock(mutex);
        // Returns at once if the disk isn't busy. If the game's own thread waited for a write, it
        // couldn't get to the line that frees the disk, so the time limit turns a test that would
        // hang into one that fails. With |=, later waits that end well don't hide the fault.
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
        // More than one thread may be waiting in Pass, so all are woken.
        changed.notify_all();
    }

    static inline std::mutex mutex;
    static inline std::condition_variable changed;
    static inline bool isBusy = false, hasWaitedInVain = false;
};

// Adds the busy disk to any fixture, whether it starts just the game or also the windows for
// campaigns.
template <class Fixture>
class WithABusyDisk : public Fixture {
  protected:
    void SetUp() override {
        // The game starts with a disk that works, since the disk becomes busy just afterwards.
        Fixture::SetUp();
        disk.emplace();
    }
    void TearDown() override { EXPECT_FALSE(BusyDisk::HasAnyoneWaited()); }
    void FinishWriting() {
        // Has to come before WaitForAll, which would otherwise wait for writes that can't end. The
        // frames afterwards let the game react to the finished saves, for example with a message.
        disk.reset();
        engine::AsyncSave::WaitForAll();
        Driver::RunFrames(2);
    }

    // A member of this class is destroyed before the destructor of Fixture runs, so a test that
    // ends with a busy disk still lets the writes go on by then.
    std::optional<BusyDisk> disk;
};

using ABusyDisk = WithABusyDisk<Game>;
using ABusyDiskOnline = WithABusyDisk<CampaignWindows>;

// All that the game can find out about the files below a folder.
std::string AllAnswers(const std::string& folder, const std::vector<std::string>& files) {
    std::string text;
    for (const std::string& file : files) {
        const std::string path = engine::JoinPath(folder, file);
        // The time is part of the text, so a save that still waits must already report the time
        // that its file will have later.
        text += file + (engine::FileExists(path) ? " exists, " : " is missing, ") +
                engine::ReadTextFile(path).value_or("unreadable") + ", of " +
                std::to_string(engine::LastWriteTicks(path)) + "\n";
    }
    // Asks for the folder itself and those below it, with and without an extension. A folder that
    // a waiting save will create has to be there already.
    for (const char* inner : {"", "a", "b", "b/c"}) {
        const std::string path = engine::JoinPath(folder, inner);
        text += std::string(inner) + (engine::FolderExists(path) ? " holds" : " is missing");
        for (const std::string& name : engine::ListFiles(path)) text += " " + name;
        for (const std::string& name : engine::ListFiles(path, ".x")) text += " x:" + name;
        for (const std::string& name : engine::ListFolders(path)) text += " " + name + "/";
        text += "\n";
    }
    for (const std::string& name : engine::ListFilesRecursive(folder)) text += name + " ";
    return text;
}

}  // namespace

// Replaces the system's function, which waits until a file has reached the disk.
extern "C" int fsync(int file) {
    BusyDisk::Pass();
    // Calls the kernel directly, because a call of fsync would end up in this function again.
    return static_cast<int>(syscall(SYS_fsync, file));
}

// Saving must not stop the game, even on a phone with slow storage.
TEST_F(ABusyDisk, HoldsUpNothingThatThePlayerDoes) {
    // The second round saves to files that the first one is still writing.
    for (int round = 0; round < 2; round++) {
        OpenLevelWithBridge("1-02");
        EXPECT_EQ(TryBridge(), Outcome::Passed);
        Driver::RunSeconds(3.0);  // until the result is shown
        StopRun();
        Profile::Save();  // each change of a setting also saves
        GoTo(GameState::MAIN_MENU);
    }
    // Up to here no write could end, so both rounds were played with their saves still waiting.
    disk.reset();
    EXPECT_NE(PlayerFiles::Read("Profiles/DefaultProfileProgress").find("UNDER_BUDGET"), std::string::npos);
}

TEST_F(ABusyDisk, LetsASaveBeCalledDoneOnceItIs) {
    OpenLevel("FirstBridge");
    GoTo(GameState::SANDBOX);
    // Set by hand, so that the test can see when the save clears it.
    Sandbox::m_UnsavedChanges = true;
    Sandbox::Save("Mine.layout", "Mine");
    // Some frames pass so that a message that comes too early would be visible.
    Driver::RunFrames(5);
    const std::string words = Localize::Get("UI_SAVING_LEVEL", "Mine");
    EXPECT_FALSE(Shows(words));
    EXPECT_TRUE(Sandbox::m_UnsavedChanges);
    EXPECT_TRUE(
        // reading the level meanwhile already gives the new one
        SandboxLayout::Load(SandboxLayout::GetSavePath(), "Mine"));

    FinishWriting();
    EXPECT_TRUE(Shows(words));
    EXPECT_FALSE(Sandbox::m_UnsavedChanges);
    // The writing thread looks at the old file before it replaces it. Meanwhile, the game goes on.
    disk.emplace();
    // The result is kept and asked for just at the end, because turning it into a bool needs the
    // outcome of the write. The game has left the sandbox by then.
    const engine::AsyncSave again = Sandbox::Save("Mine.layout", "Mine");
    GoTo(GameState::BUILD);
    FinishWriting();
    EXPECT_TRUE(again);
}

TEST_F(ABusyDisk, DeletesWhatIsNotWantedAnyMoreAfterWritingIt) {
    OpenLevel("FirstBridge");
    GoTo(GameState::SANDBOX);
    Sandbox::m_UnsavedChanges = true;
    Driver::RunSeconds(6.0);  // until the game keeps a copy
    // The copy is listed although it isn't on the disk yet, and the deletion below takes it from
    // the list just as quickly.
    EXPECT_EQ(SandboxLayout::GetLayoutFileInfos().size(), 1u);
    Sandbox::DiscardUnsavedChanges();
    EXPECT_EQ(SandboxLayout::GetLayoutFileInfos().size(), 0u);

    disk.reset();
    engine::AsyncSave::WaitForAll();
    // The write was begun before the deletion. If they were carried out in another order, the copy
    // would be left behind.
    EXPECT_EQ(engine::ListFiles(SandboxLayout::GetSavePath()).size(), 0u);
}

TEST_F(ABusyDisk, LetsNobodyOpenWhatIsBeingDeleted) {
    OpenLevel("FirstBridge");
    GoTo(GameState::SANDBOX);
    // The first half of this test needs a disk that works.
    FinishWriting();
    ASSERT_TRUE(Sandbox::Save("Mine.layout", "Mine"));
    const Panel_LoadSandboxLayout& dialog = *Ui().m_LoadSandboxLayout;
    Ui().m_LoadSandboxLayout->Object().SetActive(true);
    Driver::RunSeconds(1.0);
    const auto deleteSelected = [] {
        EXPECT_EQ(Driver::Click("LoadSandboxLayout/DeleteButton"), "");
        EXPECT_EQ(Driver::Click("PopUpMessage/OkButton"), "");
        Driver::RunFrames();
    };
    // It comes back if that fails, as it does for a folder.
    const std::string path = SandboxLayout::GetLocalPath("Mine");
    // Puts a folder in the place of the file, so that deleting the file fails.
    ASSERT_TRUE(engine::DeleteFile(path) && engine::CreateFolder(path));
    deleteSelected();
    // The player is warned, and the level can be selected again.
    EXPECT_EQ(Driver::Click("PopUpWarning/OkButton"), "");
    EXPECT_TRUE(dialog.GetSelectedSlot());

    disk.emplace();
    ASSERT_TRUE(engine::DeleteFolder(path));
    deleteSelected();
    EXPECT_FALSE(dialog.GetSelectedSlot());
    // The row stays until the deletion is finished, but it isn't selected any more, and opening
    // the level by its name is refused with the reason.
    EXPECT_EQ(dialog.m_FileLoader->NumSlots(), 1);
    Sandbox::LoadLayout("Mine.layout", "Mine");
    EXPECT_EQ(Driver::TextOf("PopUpWarning/Message"),
              Localize::Get("WARN_OPEN_FAILED", "Mine") + "\n" + Localize::Get("WHY_DELETED"));
    FinishWriting();
    EXPECT_EQ(dialog.m_FileLoader->NumSlots(), 0);
}

// Saves and deletes at random. Everything has to look the same before and after it is written.
TEST(FilesBeingSaved, CanBeReadAndListedAsIfTheyWereWritten) {
    // Chosen so that "b" holds a file as well as a folder, and so that each folder can lose its
    // last file or appear with its first.
    const std::vector<std::string> files = {"1.x", "2.y", "a/1.x", "a/2.y", "b/1.x", "b/c/1.x"};
    const std::string folder = engine::JoinPath(testing::TempDir(), "busy");
    ASSERT_TRUE(engine::CreateFolder(folder));
    // The seed is fixed unless the setting changes it, so a failure can be repeated.
    engine::Random random(Trial::Setting("TRIAL_SEED", 1));
    for (uint32_t round = Trial::Setting("TRIAL_CASES", 50); round > 0; round--) {
        std::optional<BusyDisk> disk(std::in_place);
        // Up to five per round, often for the same file, of which the last has to win. Files stay
        // from round to round, so there are also old ones to replace and delete.
        for (size_t saves = random.Below(6); saves > 0; saves--) {
            const std::string text = std::to_string(random.Below(1000));
            const bool isDeletion = random.Below(3) == 0;
            engine::AsyncSave::Begin(
                engine::JoinPath(folder, files[random.Below(files.size())]),
                isDeletion ? nullptr : std::make_shared<const engine::Bytes>(text.begin(), text.end()));
        }
        const std::string meanwhile = AllAnswers(folder, files);
        disk.reset();
        engine::AsyncSave::WaitForAll();
        ASSERT_EQ(AllAnswers(folder, files), meanwhile);
    }
}

// The disk gets stuck, gets full and recovers at random.
TEST(FilesOfTheGame, HoldWhatWasSavedLastWhateverTheDiskDoes) {
    const std::vector<std::string> names = {"1.x", "2.x", "3.x"};
    const std::string folder = engine::JoinPath(testing::TempDir(), "moody");
    engine::Random random(Trial::Setting("TRIAL_SEED", 1));
    std::optional<BusyDisk> busy;
    std::optional<PlayerFiles::FullDisk> full;
    // What the files must hold, kept up to date by each step below.
    std::map<std::string, std::string> saved;
    // Takes the functions for reading and listing, so that the same comparison works for the queue
    // during the test and for the plain files at its end. The result of reading can be ignored:
    // bytes that stay empty differ from each saved text.
    const auto found = [&](engine::FileResult (*read)(const std::string&, engine::Bytes&), auto list) {
        std::map<std::string, std::string> files;
        for (const std::string& name : list(folder, ".x")) {
            engine::Bytes bytes;
            read(engine::JoinPath(folder, name), bytes);
            files[name] = std::string(bytes.begin(), bytes.end());
        }
        return files;
    };
    for (uint32_t step = Trial::Setting("TRIAL_CASES", 500); step > 0; step--) {
        const std::string& name = names[random.Below(names.size())];
        // The number of the step makes each text different, so an older save can't pass for the
        // latest one.
        const std::string path = engine::JoinPath(folder, name), text = "save number " + std::to_string(step);
        // Saving in the default branch gets three of the nine numbers, 6 to 8, and each other
        // action one.
        switch (random.Below(9)) {
            case 0:
                // emplace returns a reference and reset nothing, so the cast gives both branches
                // the same type.
                busy ? busy.reset() : void(busy.emplace());
                break;
            case 1:
                full ? full.reset() : void(full.emplace());
                break;
            case 2:
                SaveRetryQueue::RetryAll();
                break;
            case 3:
                usleep(200);  // lets the thread that writes go on
                break;
            case 4:
                SaveRetryQueue::Delete(path);
                saved.erase(name);
                break;
            case 5:  // the player saves it himself
                // Needs the outcome at once, so it isn't tried with a busy disk. If it fails, the
                // save before it still has to be found.
                if (!busy && SaveRetryQueue::WriteWithoutRetry(path, {text.begin(), text.end()}))
                    saved[name] = text;
                break;
            default:
                // Counts as saved even if the disk is full, because the queue has to keep the
                // bytes and return them until they can be written.
                SaveRetryQueue::Write(path, {text.begin(), text.end()});
                saved[name] = text;
        }
        ASSERT_EQ(found(SaveRetryQueue::ReadFile, SaveRetryQueue::ListFiles), saved) << step;
        engine::AsyncSave::RunCallbacks();
        // Callbacks of writes that have ended run in between, and they must not change what is
        // found.
        ASSERT_EQ(found(SaveRetryQueue::ReadFile, SaveRetryQueue::ListFiles), saved) << step;
    }
    busy.reset();
    full.reset();
    // Waits before the retry, so that the writes still under way have succeeded or failed by then.
    // The second wait is for the retried ones, after which the disk alone is asked.
    engine::AsyncSave::WaitForAll();
    SaveRetryQueue::RetryAll();
    engine::AsyncSave::WaitForAll();
    EXPECT_EQ(found(engine::ReadFile, engine::ListFiles), saved);
}

TEST_F(ABusyDisk, CostsNoRecordThatABetterBridgeReplaces) {
    using Slots = BridgeSaveSlots;
    // Gives 0 if there is no bridge in the slot.
    const auto costIn = [](ReservedSlot slot) {
        const auto bridge = Slots::LoadSlot("1-02", Slots::GetReservedSlotFilename("1-02", slot));
        return bridge ? bridge->m_Budget : 0;
    };
    FinishWriting();
    OpenLevelWithBridge("1-02");
    Budget::m_BridgeCost = 3000.0f;
    ASSERT_TRUE(Slots::SaveReserved("1-02", ReservedSlot::BUDGET));
    Budget::m_BridgeCost = 2000.0f;
    disk.emplace();
    Campaign::UpdateBudgetSaves(0);
    EXPECT_EQ(costIn(ReservedSlot::BUDGET_PERFECTION), 2000);
    // The dearer bridge has to stay until the cheaper one is written. If it went earlier and the
    // write failed, the player would have neither.
    EXPECT_EQ(costIn(ReservedSlot::BUDGET), 3000);
    FinishWriting();
    EXPECT_EQ(costIn(ReservedSlot::BUDGET_PERFECTION), 2000);
    EXPECT_EQ(costIn(ReservedSlot::BUDGET), 0);
}

TEST_F(ABusyDisk, LetsAResetBeCalledDoneOnceItIs) {
    FinishWriting();
    OpenLevelWithBridge("1-02");
    EXPECT_EQ(TryBridge(), Outcome::Passed);
    StopRun();
    disk.emplace();
    std::string news;
    Campaign::ResetProgress().Then([&](bool isWritten) { news = isWritten ? "done" : "failed"; });
    Driver::RunFrames(5);
    // There is no news while the disk is busy, although the slots have already vanished from the
    // list.
    EXPECT_EQ(news, "");
    EXPECT_TRUE(BridgeSaveSlots::GetSlotFileInfos("1-02").empty());
    FinishWriting();
    EXPECT_EQ(news, "done");
    EXPECT_EQ(PlayerFiles::Read("Profiles/DefaultProfileProgress").find("UNDER_BUDGET"), std::string::npos);
    EXPECT_TRUE(engine::ListFilesRecursive(BridgeSaveSlots::GetSavePath()).empty());
}

TEST_F(ABusyDiskOnline, PutsACampaignIntoTheListOnceItIsWritten) {
    OpenTab("MyCampaigns");
    Click("MyCampaignsTab/CreateButton");
    Write("MyCampaignsTab/TitleInputField", "Tour");
    // The second click comes while the first save is still waiting. It has to find the campaign
    // that the first one made and not begin another.
    for (int i = 0; i < 2; i++) Click("MyCampaignsTab/SaveButton");
    const auto& rows = Mine().m_FileLoader->m_Slots;
    EXPECT_TRUE(rows.empty());
    EXPECT_FALSE(IsShown(*Editor().m_SubmitToWorkshopButton));
    const std::string folder = CampaignLayout::GetSavePath();
    // The waiting file is already found here and can be loaded, whereas the window shows it just
    // after it is written.
    const Texts files = engine::ListFiles(folder, ".campaign");
    ASSERT_EQ(files.size(), 1u) << "the second click saves the same campaign";
    EXPECT_EQ(CampaignLayout::Load(folder, files[0])->m_Title, "Tour");

    FinishWriting();
    EXPECT_EQ(NamesOf(rows), Texts{"Tour"});
    EXPECT_TRUE(IsShown(*Editor().m_SubmitToWorkshopButton));
    EXPECT_EQ(engine::ListFiles(folder, ".campaign"), files);

    const PlayerFiles::FullDisk full;
    Click("MyCampaignsTab/SaveButton");
    // The simulated full disk makes writes fail with EFBIG, so the warning has to describe that
    // error.
    ExpectWarning(FileErrors::DescribeFailedSave("Tour", {EFBIG}));
}
