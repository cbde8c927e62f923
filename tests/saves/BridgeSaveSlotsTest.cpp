/*
 * Checks how finished bridges are kept in slots, one directory per level, by calling the static
 * functions of BridgeSaveSlots and then looking at the files, the list and a fake cloud. Helpers
 * of the fixture build a slot around an empty bridge, save it and turn the list into one line of
 * text that is easy to compare. The list, m_SlotMetaData, is static: a save updates it, and
 * RefreshSlotsMetaData fills it anew for one directory. Tests with a cloud sign in before they ask
 * it for something, and let it settle before they look at answers that don't come at once.
 */
#include "saves/slots/BridgeSaveSlots.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/core/Time.h"
#include "foundation/GameManager.h"
#include "level/Sandbox.h"
#include "online/workshop/Workshop.h"
#include "progress/Campaign.h"
#include "records/bridge/BridgeSaveData.h"
#include "tests/online/FakeGameServices.h"
#include "tests/progress/PlayerFiles.h"

namespace {

class SaveSlots : public testing::Test {
  protected:
    using Slots = BridgeSaveSlots;

    // The file's name is made from both texts, so "L" and "Arch" give "L~Arch.slot". The bridge is
    // empty but properly serialized, because a slot has to be readable to count as undamaged.
    static BridgeSaveSlotData Slot(const std::string& directory, const std::string& name, int budget) {
        BridgeSaveSlotData slot = Slots::Create(Slots::GenerateNewSlotFilename(directory, name), name);
        slot.m_Budget = budget;
        slot.m_Bridge = BridgeSaveData().SerializeBinary();
        return slot;
    }
    static bool Save(const std::string& directory, const std::string& name, int budget = 100) {
        return Slots::Save(directory, Slot(directory, name, budget));
    }
    // Refreshes before it reads, so the text shows what the files and the cloud hold and not what
    // earlier saves left in the list. One slot gives, for example, "Arch 100;".
    static std::string Listed(const std::string& directory) {
        Slots::RefreshSlotsMetaData(directory);
        std::string text;
        for (const auto& [filename, entry] : Slots::m_SlotMetaData)
            text += entry.m_DisplayName + " " + std::to_string(entry.m_Budget) + ";";
        return text;
    }
    // Searches the whole temporary folder and not just SaveSlots, so that a file which escaped
    // into a folder next to it would be noticed as well.
    static std::vector<std::string> AllFiles() {
        return engine::ListFilesRecursive(testing::TempDir(), ".slot");
    }
};

TEST_F(SaveSlots, EachLevelHasItsDirectory) {
    // Static, because Campaign keeps the pointer after this test has ended.
    static CampaignLevel level;
    level.m_Filename = "Level 12.layout";
    Campaign::m_CurrentLevel = &level;
    // Outside of the campaign, the name of the level or the id of the workshop item is used. Capitals of ids
    // are marked, because some file systems ignore case.
    Sandbox::m_CurrentLayoutName = "My v1.2";
    // The extension and the space are dropped from "Level 12.layout". Letters keep their case
    // here, unlike in the id below.
    EXPECT_EQ(Slots::GetDirectoryForSaveSlot(), "Level12");
    GameManager::SetGameMode(GameMode::WORKSHOP);
    EXPECT_EQ(Slots::GetDirectoryForSaveSlot(), "Myv1.2");
    // Once there is a workshop item, its id goes before the name of the layout, which is still
    // set.
    Workshop::m_LastPlayedWorkshopItem = std::make_shared<ResponseData::Item>();
    Workshop::m_LastPlayedWorkshopItem->id = "aBc";
    EXPECT_EQ(Slots::GetDirectoryForSaveSlot(), "a_Bc");
    EXPECT_EQ(
        Slots::GetSlotPathAndFilename("1-01", Slots::GetReservedSlotFilename("1-01", ReservedSlot::AUTOSAVE)),
        engine::PersistentPath("SaveSlots/1-01/1-01~AutoSave.slot"));
}

// The first three names contain nothing that is allowed. From the others, slashes are removed.
TEST_F(SaveSlots, NoNameLeadsOutOfTheFolder) {
    EXPECT_FALSE(Save("..", "a"));
    EXPECT_FALSE(Save(".", "a"));
    EXPECT_FALSE(Save("/", "a"));
    EXPECT_TRUE(Save("../up", "../../a"));
    EXPECT_TRUE(Save("", "unnamed"));
    // "../up" becomes "..up" and "../../a" becomes "....a": the dots stay, but without slashes
    // they are just part of a name. An empty directory is accepted and leaves a file name that
    // begins with "~".
    EXPECT_EQ(AllFiles(), (std::vector<std::string>{"player/SaveSlots/..up/..up~....a.slot",
                                                    "player/SaveSlots/~unnamed.slot"}));
    EXPECT_TRUE(Slots::LoadSlot("", "~unnamed.slot"));
    // If the slash counted, this path would lead from "..up" back to the other slot. Both files
    // have to be there afterwards.
    Slots::DeleteFile("..up", "../~unnamed.slot");
    EXPECT_EQ(AllFiles().size(), 2u);
}

// The cloud only lists a description for each file, so that has to contain what the game's list shows.
TEST_F(SaveSlots, CloudDescriptionsHoldBudgetAndName) {
    // A budget that is no number, or too large for an int as 99999999999 is, becomes
    // UNKNOWN_BUDGET, but the name is still found behind the first space. Spaces at the end of a
    // name go and those inside stay.
    const std::tuple<const char*, int, const char*> cases[] = {
        {"$1234 Arch", 1234, "Arch"},
        {"$-5 Two  gaps  ", -5, "Two  gaps"},
        {"$abc Arch", Slots::UNKNOWN_BUDGET, "Arch"},
        {"$99999999999", Slots::UNKNOWN_BUDGET, ""},
        {"", Slots::UNKNOWN_BUDGET, ""},
    };
    for (const auto& [description, budget, name] : cases) {
        EXPECT_EQ(Slots::ParseBudgetFromCloudDescription(description), budget) << description;
        EXPECT_EQ(Slots::ParseDisplayNameFromCloudDescription(description), name);
    }
}

TEST_F(SaveSlots, ASlotComesBackWholeOrNotAtAll) {
    BridgeSaveSlotData slot = Slot("L", "LowestBudgetNoBreaks", 900);
    // Some slots have names that the game shows in the player's language.
    slot.m_UsingUnlimitedBudget = true;
    ASSERT_TRUE(Slots::Save("L", slot));
    ASSERT_TRUE(Save("L", "LowestBudget", 700));
    // Load returns what is stored, byte for byte. LoadSlot, used below, puts the translated name
    // in place of "LowestBudgetNoBreaks".
    EXPECT_EQ(Slots::Load(Slots::GetSlotPathAndFilename("L", slot.m_SlotFilename))->SerializeBinary(),
              slot.SerializeBinary());
    EXPECT_EQ(Slots::LoadSlot("L", slot.m_SlotFilename)->m_DisplayName, "Cheapest unbroken bridge");
    // With true, just the slot without breaks counts. With false, the cheaper of the two does: 700
    // against 900 here, and 600 against 700 for "N" below. A level without such slots gives -1.
    EXPECT_EQ(Slots::GetScoreForBudgetSlot("L", true), 900);
    EXPECT_EQ(Slots::GetScoreForBudgetSlot("L", false), 700);
    EXPECT_EQ(Slots::GetScoreForBudgetSlot("M", false), -1);
    // A killed game couldn't delete the bridge with breaks, although the other one is cheaper.
    ASSERT_TRUE(Save("N", "LowestBudget", 700));
    ASSERT_TRUE(Save("N", "LowestBudgetNoBreaks", 600));
    EXPECT_EQ(Slots::GetScoreForBudgetSlot("N", false), 600);

    const std::string whole = PlayerFiles::Read("SaveSlots/L/L~LowestBudget.slot");
    // Nothing at all, a file that lacks its last byte, and 99 bytes that are all zeros or all
    // ones. None of them may stop the refresh, which also has to read the intact slot next to it.
    for (const std::string& damaged :
         {std::string(), whole.substr(0, whole.size() - 1), std::string(99, '\0'), std::string(99, '\xff')}) {
        PlayerFiles::Write("SaveSlots/L/L~LowestBudget.slot", damaged);
        Slots::RefreshSlotsMetaData("L");
        // A damaged file stays in the list with a mark, and its budget is unknown.
        EXPECT_TRUE(Slots::m_SlotMetaData["L~LowestBudget.slot"].m_IsDamaged);
        EXPECT_FALSE(Slots::m_SlotMetaData["L~LowestBudgetNoBreaks.slot"].m_IsDamaged);
        EXPECT_EQ(Slots::GetBudgetForReservedSlot("L", ReservedSlot::BUDGET), Slots::UNKNOWN_BUDGET);
    }
}

TEST_F(SaveSlots, ADamagedOneIsKeptBeforeAnotherTakesItsName) {
    // Covers a slot that the game fills by itself and one that the player named.
    for (const char* name : {"AutoSave", "mine"}) {
        const std::string file = std::string("SaveSlots/L/L~") + name + ".slot";
        // The second round damages the file that the first round's save has just written. An empty
        // file is also worth keeping, and since ".damaged" is taken by then, it gets ".damaged2".
        for (const char* damaged : {"first", ""}) {
            PlayerFiles::Write(file, damaged);
            EXPECT_TRUE(Save("L", name));
        }
        EXPECT_EQ(PlayerFiles::Read(file + ".damaged"), "first");
        EXPECT_EQ(PlayerFiles::Read(file + ".damaged2"), "");
    }
}

TEST_F(SaveSlots, AFileThatWasRenamedByHandIsLoadedAndDeletedByItsNewName) {
    ASSERT_TRUE(Save("L", "Arch"));
    const std::string odd = "Arch: 2nd <try>.slot";
    std::filesystem::rename(engine::PersistentPath("SaveSlots/L/L~Arch.slot"),
                            engine::PersistentPath("SaveSlots/L/" + odd));
    EXPECT_EQ(Listed("L"), "Arch 100;");
    // The key in the list is the name on the disk, while "Arch" comes from inside the file.
    // Loading and deleting must use the key as it is, since a name generated from "Arch" would
    // lead to a file that is gone.
    EXPECT_EQ(Slots::m_SlotMetaData.begin()->first, odd);
    EXPECT_TRUE(Slots::LoadSlot("L", odd));
    EXPECT_TRUE(Slots::DeleteFile("L", odd));
    EXPECT_EQ(Listed("L"), "");
    EXPECT_TRUE(AllFiles().empty());
}

TEST_F(SaveSlots, AFailedSaveChangesNeitherFileNorList) {
    ASSERT_TRUE(Save("L", "Arch", 100));
    bool saved = true;
    {
        const PlayerFiles::FullDisk full;
        // The first save has to fail for the second to be tried. If either succeeds, the test
        // fails.
        saved = Save("L", "Arch", 200) || Save("L", "New");
    }
    EXPECT_FALSE(saved);
    // Looked at before Listed refreshes, which would replace a wrong entry with what the file
    // says.
    EXPECT_EQ(Slots::m_SlotMetaData.size(), 1u);
    EXPECT_EQ(Slots::GetBudgetFromMetaData("L~Arch.slot"), 100);
    EXPECT_EQ(Listed("L"), "Arch 100;");
}

TEST_F(SaveSlots, TheListHoldsTheLevelsOwnSlotsFromBothPlaces) {
    ASSERT_TRUE(Save("v1.2", "a", 1));
    // "a" is newer here, "b" in the cloud, and "c" exists only there. The others belong to levels with
    // similar names.
    ASSERT_TRUE(Save("v1.2", "b", 2));
    FakeGameServices cloud;
    // Twice the present time is later than that of a file written now, and the 1 below is earlier.
    const int64_t later = engine::Time::UtcTicks() * 2;
    // "v1.2" is also the beginning of "v1.25" and "v1.2_Challenge", and "v1.2~2~e.slot" even
    // begins with "v1.2~". Comparing beginnings is therefore not enough. The files have no bytes,
    // as the list needs just their descriptions.
    cloud.files = {{"v1.2~a.slot", {{}, "$10 Older", 1}}, {"v1.2~b.slot", {{}, "$20 Newer", later}},
                   {"v1.2~c.slot", {{}, "$30 Far"}},      {"v1.25~d.slot", {{}, "$1 Other"}},
                   {"v1.2~2~e.slot", {{}, "$1 Other"}},   {"v1.2_Challenge~f.slot", {{}, "$1 Other"}}};
    cloud.SignIn();
    EXPECT_EQ(Listed("v1.2"), "a 1;Newer 20;Far 30;");
    ASSERT_TRUE(Save("v1.2", "g", 1234));
    cloud.Settle();
    EXPECT_EQ(cloud.files["v1.2~g.slot"].description, "$1234 g");
}

// The player can choose another slot before the first one has arrived.
TEST_F(SaveSlots, OnlyTheLastRequestToTheCloudIsAnswered) {
    FakeGameServices cloud;
    // The third file is too short to be a slot, so its request is answered with null.
    cloud.files = {{"L~a.slot", {Slot("L", "a", 1).SerializeBinary()}},
                   {"L~b.slot", {Slot("L", "b", 2).SerializeBinary()}},
                   {"L~c.slot", {{1, 2}}}};
    cloud.SignIn();
    std::string answers;
    const auto ask = [&](const std::string& name) {
        Slots::LoadSlotFromCloudAsync("L~" + name + ".slot",
                                      [&answers, name](const BridgeSaveSlotData* slot) {
                                          answers += name + "=" + (slot ? slot->m_DisplayName : "none") + ";";
                                      });
    };
    // This request is dropped without an answer, not even null, when the next one is made.
    ask("a");
    ask("b");
    cloud.Settle();
    // The answer has to come within this call, because the request for "c" would otherwise replace
    // it.
    ask("b");  // already downloaded
    ask("c");
    cloud.Settle();
    EXPECT_EQ(answers, "b=b;b=b;c=none;");
}

// The name of the level contains "AutoSave", which must not confuse the search.
TEST_F(SaveSlots, AResetDeletesOnlyWhatTheGameSavedByItself) {
    FakeGameServices cloud;
    cloud.answersAtOnce = true;
    cloud.SignIn();
    for (const char* name : {"AutoSave", "LowestBudget", "LowestBudgetNoBreaks", "mine"})
        ASSERT_TRUE(Save("MyAutoSavetest", name));
    cloud.Settle();
    // Has to remove the three slots from the list, the cloud and the disk, which are checked in
    // this order. "MyAutoSavetest~mine.slot" stays, although it contains "AutoSave" too.
    Slots::DeleteAllReservedSlotSaves();
    EXPECT_EQ(Slots::m_SlotMetaData.size(), 1u);
    EXPECT_EQ(cloud.files.size(), 1u);
    EXPECT_EQ(Listed("MyAutoSavetest"), "mine 100;");
}

}  // namespace
