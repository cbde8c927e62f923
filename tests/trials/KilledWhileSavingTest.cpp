#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <chrono>
#include <csignal>
#include <cstring>
#include <filesystem>
#include <iterator>
#include <new>

#include "dev/LevelViewer.h"
#include "engine/core/AsyncSave.h"
#include "engine/core/Log.h"
#include "online/campaigns/CampaignLayout.h"
#include "online/rankings/LeaderBoards.h"
#include "online/workshop/PersistentWorkshopItems.h"
#include "online/workshop/Workshop.h"
#include "progress/Campaign.h"
#include "progress/Profile.h"
#include "records/bridge/BridgeSaveData.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/SandboxLayout.h"
#include "saves/slots/BridgeSaveSlots.h"
#include "tests/game/Game.h"
#include "tests/trials/Trial.h"

using engine::AsyncSave;
using engine::Bytes;

namespace {

// Not the first level, for which a new player's game saves a slot by itself.
constexpr const char* Level = "1-02";
constexpr int Damaged = -1;  // read from a file that is damaged

// Each save writes a number, and the lengths of the file's texts and lists follow from that number. So a file
// that mixes two saves is noticed.
size_t LengthOf(int number) {
    return static_cast<size_t>(number) * 7919 % 40000;
}

std::string TextOf(int number) {
    return std::to_string(number) + std::string(LengthOf(number) % 500, '.');
}

Bytes BytesOf(int number) {
    return Bytes(LengthOf(number), static_cast<uint8_t>(number));
}

Bytes BridgeOf(int number) {
    BridgeSaveData bridge;
    bridge.m_BridgeJoints.resize(LengthOf(number) % 900);
    return bridge.SerializeBinary();
}

int NumberOf(const std::string& text) {
    const int number = std::atoi(text.c_str());
    return text == TextOf(number) ? number : Damaged;
}

int NumberIf(bool isWhole, int number) {
    return isWhole ? number : Damaged;
}

// A kind of file that the game keeps. `read` returns the number that was saved, 0 without a file, or Damaged.
struct KindOfFile {
    const char* name;
    AsyncSave (*save)(int number);
    int (*read)();
    AsyncSave (*erase)() = nullptr;  // null if the game never deletes such a file
};

AsyncSave SaveProfile(int number) {
    Profile::m_TwitchUsername = TextOf(number);
    Profile::m_OpenedWeeklyChallengeItemIds.clear();
    for (size_t i = LengthOf(number) % 300; i > 0; i--)
        Profile::m_OpenedWeeklyChallengeItemIds.insert(std::to_string(i));
    return Profile::Save();
}

int ReadProfile() {
    if (Profile::m_TwitchUsername.empty()) return 0;
    const int number = NumberOf(Profile::m_TwitchUsername);
    return NumberIf(Profile::m_OpenedWeeklyChallengeItemIds.size() == LengthOf(number) % 300, number);
}

// Levels never leave the progress, so this list can only grow.
size_t LevelsIn(int number) {
    return static_cast<size_t>(std::min(number, 90));
}

AsyncSave SaveProgress(int number) {
    CampaignLevelStates& levels = Campaign::m_CampaignProgress.m_State;
    for (size_t i = LevelsIn(number); i > 0; i--)
        levels["trial" + std::to_string(i)].m_ElapsedSeconds = static_cast<float>(number);
    return Profile::SaveCampaignProgress();
}

int ReadProgress() {
    CampaignLevelStates levels = Campaign::m_CampaignProgress.m_State;
    std::erase_if(levels, [](const auto& level) { return !level.first.starts_with("trial"); });
    if (levels.empty()) return 0;  // nothing is saved yet, although the game has opened the first level
    const float seconds = levels.begin()->second.m_ElapsedSeconds;
    const int number = static_cast<int>(seconds);
    const bool agree = std::ranges::all_of(
        levels, [&](const auto& level) { return level.second.m_ElapsedSeconds == seconds; });
    return NumberIf(agree && levels.size() == LevelsIn(number), number);
}

AsyncSave SaveScores(int number) {
    LeaderBoards::m_CachedBestScores.clear();
    for (size_t i = LengthOf(number) % 90; i > 0; i--) LeaderBoards::m_CachedBestScores[std::to_string(i)];
    LeaderBoards::m_CachedBestUnbrokenScores = {{TextOf(number), {}}};
    return Profile::SaveLeaderboardsProgress();
}

int ReadScores() {
    if (!Profile::LoadLeaderboardsProgress()) return 0;
    const int number = NumberOf(LeaderBoards::m_CachedBestUnbrokenScores.begin()->first);
    return NumberIf(LeaderBoards::m_CachedBestScores.size() == LengthOf(number) % 90, number);
}

template <ReservedSlot Slot>
AsyncSave SaveSlot(int number) {
    const std::string name = BridgeSaveSlots::GetReservedSlotFilename(Level, Slot);
    BridgeSaveSlotData slot = BridgeSaveSlots::Create(name, TextOf(number));
    slot.m_Budget = number;
    slot.m_Bridge = BridgeOf(number);
    slot.m_Thumb = BytesOf(number + 1);
    return BridgeSaveSlots::Save(Level, slot);
}

template <ReservedSlot Slot>
AsyncSave EraseSlot() {
    return BridgeSaveSlots::DeleteFile(Level, BridgeSaveSlots::GetReservedSlotFilename(Level, Slot));
}

template <ReservedSlot Slot>
int ReadSlot() {
    const std::string name = BridgeSaveSlots::GetReservedSlotFilename(Level, Slot);
    const auto slot = BridgeSaveSlots::Load(BridgeSaveSlots::GetSlotPathAndFilename(Level, name));
    if (!slot) return 0;
    const int number = slot->m_Budget;
    return NumberIf(NumberOf(slot->m_DisplayName) == number && slot->m_Bridge == BridgeOf(number) &&
                        slot->m_Thumb == BytesOf(number + 1),
                    number);
}

AsyncSave SaveLayout(int number) {
    SandboxLayoutData level;
    level.m_Version = SandboxLayout::CURRENT_VERSION;
    level.m_Rocks.resize(LengthOf(number) % 900);
    level.m_Workshop.m_Title = TextOf(number);
    return SandboxLayout::Write("Mine.layout", level.SerializeBinary());
}

AsyncSave EraseLayout() {
    return SandboxLayout::Delete("Mine.layout", "Mine");
}

int ReadLayout() {
    if (SandboxLayout::GetLayoutFileInfos().empty()) return 0;
    const auto level = SandboxLayout::Load(SandboxLayout::GetSavePath(), "Mine");
    if (!level) return Damaged;
    const int number = NumberOf(level->m_Workshop.m_Title);
    return NumberIf(level->m_Rocks.size() == LengthOf(number) % 900, number);
}

AsyncSave SaveCampaign(int number) {
    CampaignLayoutData campaign;
    campaign.m_Filename = "Mine";
    campaign.m_Title = TextOf(number);
    campaign.m_ItemIds.resize(LengthOf(number) % 300, "level");
    return CampaignLayout::Write(campaign);
}

int ReadCampaign() {
    const auto campaign = CampaignLayout::Load(CampaignLayout::GetSavePath(), "Mine");
    if (!campaign) return 0;
    const int number = NumberOf(campaign->m_Title);
    return NumberIf(campaign->m_ItemIds.size() == LengthOf(number) % 300, number);
}

// A level from the workshop.
AsyncSave SaveDownload(int number) {
    PersistentWorkshopItem download{std::make_shared<ResponseData::Item>(), BytesOf(number), {}};
    download.definition->id = "download";
    download.definition->scoreCount = number;
    return PersistentWorkshopItems::Save(PersistentWorkshopItems::m_Items.Put(std::move(download)));
}

AsyncSave EraseDownload() {
    return PersistentWorkshopItems::Delete("download");
}

int ReadDownload() {
    const PersistentWorkshopItem* download = PersistentWorkshopItems::Get("download");
    if (!download) return 0;
    const int number = download->definition->scoreCount;
    return NumberIf(download->payloadData == BytesOf(number), number);
}

constexpr KindOfFile Kinds[] = {
    {"profile", SaveProfile, ReadProfile},
    {"progress", SaveProgress, ReadProgress},
    {"scores", SaveScores, ReadScores},
    {"autosave", SaveSlot<ReservedSlot::AUTOSAVE>, ReadSlot<ReservedSlot::AUTOSAVE>,
     EraseSlot<ReservedSlot::AUTOSAVE>},
    {"cheapest bridge", SaveSlot<ReservedSlot::BUDGET>, ReadSlot<ReservedSlot::BUDGET>,
     EraseSlot<ReservedSlot::BUDGET>},
    {"level", SaveLayout, ReadLayout, EraseLayout},
    {"campaign", SaveCampaign, ReadCampaign},
    {"download", SaveDownload, ReadDownload, EraseDownload},
};

// The number in each kind of file.
using Numbers = std::array<int, std::size(Kinds)>;

// Lies in memory that the test shares with the game, and so is still there after the game was killed.
struct SharedState {
    struct Save {
        size_t kind;
        int number;  // 0 if the file is deleted
    };

    std::atomic<bool> isSaving;
    Numbers before;  // at the start of the game
    int lastNumber;
    Save saves[5000];                 // since then
    std::atomic<size_t> begun, done;  // how many of these saves were begun, and called done
    char fault[1000];

    [[noreturn]] void End(std::string why) {
        for (const engine::LogLine& line : engine::TakeLog())
            if (line.level != engine::LogLevel::Info) why += "\n" + line.text;
        std::strncpy(fault, why.c_str(), sizeof fault - 1);
        _exit(1);
    }
};

// The files have to be as they were after one of the saves. No save before that one may be missing, none
// after it may be there, and all that were called done have to be among them.
void CheckFiles(SharedState& shared) {
    Workshop::Init();
    Numbers found, expected = shared.before;
    std::ranges::transform(Kinds, found.begin(), [](const KindOfFile& kind) { return kind.read(); });
    bool isFound = shared.done == 0 && found == expected;
    for (size_t i = 0; i < shared.begun && !isFound; i++) {
        expected[shared.saves[i].kind] = shared.saves[i].number;
        isFound = i + 1 >= shared.done && found == expected;
    }
    std::string state =
        "After " + std::to_string(shared.done) + " of " + std::to_string(shared.begun) + " saves:";
    for (size_t i = 0; i < std::size(Kinds); i++)
        state += std::string(" ") + Kinds[i].name + " " + std::to_string(found[i]) + ", not " +
                 std::to_string(expected[i]);
    if (!isFound) shared.End(state);
    shared.before = found;
    shared.begun = shared.done = 0;
}

std::vector<std::filesystem::path> Leftovers() {
    std::vector<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(engine::PersistentPath("")))
        if (entry.path().extension() == ".unfinished") files.push_back(entry.path());
    return files;
}

// Interrupted saves must leave nothing behind, neither in the game's lists nor as files.
void CheckLists(SharedState& shared) {
    const auto expect = [&](const char* list, size_t count, size_t max) {
        if (count > max) shared.End(std::to_string(count) + " entries in the list of " + list);
    };
    SandboxLayout::RefreshSlotMetaData();
    BridgeSaveSlots::RefreshSlotsMetaData(Level);
    const auto& downloads = PersistentWorkshopItems::m_Items.All();
    // Leaves out the levels that ship with the game.
    const auto isOwn = [](const auto& item) { return !item.second.m_Subscribed; };
    expect("levels", SandboxLayout::m_SlotMetaData.size(), 1);
    expect("slots", BridgeSaveSlots::m_SlotMetaData.size(), 2);
    expect("slots' folders", engine::ListFolders(BridgeSaveSlots::GetSavePath()).size(), 1);
    expect("campaigns",
           engine::ListFiles(CampaignLayout::GetSavePath(), CampaignLayout::SAVE_EXTENSION).size(), 1);
    expect("downloads", static_cast<size_t>(std::ranges::count_if(downloads, isOwn)), 1);
    expect("all files", engine::ListFilesRecursive(engine::PersistentPath("")).size(), std::size(Kinds));
    expect("leftovers", Leftovers().size(), 0);
}

[[noreturn]] void Play(SharedState& shared) {
    engine::SetLogPrinted(false);
    if (!LevelViewer::Boot()) shared.End("The game doesn't start");
    CheckFiles(shared);
    CheckLists(shared);
    const auto isInfo = [](const engine::LogLine& line) { return line.level == engine::LogLevel::Info; };
    const auto log = engine::TakeLog();
    const auto warning = std::ranges::find_if_not(log, isInfo);
    if (warning != log.end()) shared.End(warning->text);
    AsyncSave::SetBlockingSeconds(0.0);  // the game itself never waits for a save
    shared.isSaving = true;
    Numbers now = shared.before;
    engine::Random random(static_cast<uint32_t>(shared.lastNumber));
    while (shared.begun < std::size(shared.saves)) {
        const size_t i = random.Below(std::size(Kinds));
        const bool isErased = Kinds[i].erase && now[i] != 0 && random.Below(3) == 0;
        shared.saves[shared.begun] = {i, now[i] = isErased ? 0 : ++shared.lastNumber};
        const size_t count = ++shared.begun;
        (isErased ? Kinds[i].erase() : Kinds[i].save(now[i])).Then([&shared, i, count](bool isWritten) {
            if (!isWritten) shared.End(std::string("No ") + Kinds[i].name + " was written");
            shared.done = count;
        });
        // Up to ten files are under way at a time.
        do AsyncSave::RunCallbacks();
        while (shared.begun - shared.done >= 10);
    }
    for (;;) pause();
}

}  // namespace

// A few kills here; tools/kill_while_saving does a thousand.
TEST(KilledWhileSaving, TheNextStartFindsEveryFileWhole) {
    const auto memory =
        mmap(nullptr, sizeof(SharedState), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    ASSERT_NE(memory, MAP_FAILED);
    SharedState& shared = *new (memory) SharedState();
    engine::Random random(Trial::Setting("TRIAL_SEED", 1));
    for (uint32_t kills = Trial::Setting("TRIAL_CASES", 3); kills > 0; kills--) {
        shared.isSaving = false;
        const pid_t game = fork();
        if (game == 0) Play(shared);
        // The game also writes files while it starts, so one of ten is killed at that time.
        const size_t patience = random.Below(10) == 0 ? random.Below(1000) : 100000;
        for (size_t waited = 0; waited < patience && !shared.isSaving && !shared.fault[0]; waited++)
            usleep(1000);
        usleep(static_cast<useconds_t>(random.Below(30000)));
        kill(game, SIGKILL);
        int status = 0;
        waitpid(game, &status, 0);
        // The game deletes only leftovers that are too old to belong to a running game.
        // So these are made an hour older.
        for (const std::filesystem::path& file : Leftovers())
            last_write_time(file, std::filesystem::file_time_type::clock::now() - std::chrono::hours(1));
        ASSERT_STREQ(shared.fault, "") << kills << " kills before the end";
        ASSERT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL) << "The game ended by itself";
    }
}
