/*
 * Tests where saves are kept, how scenes are loaded and what an event's record looks like. The
 * tests need no fixture: each sets the global state it depends on, such as the persistent folder,
 * HOME or the event sink, and then calls the game's static functions. Scene loading advances only
 * with frames, so that test runs them itself between its checks.
 */
#include <gtest/gtest.h>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/platform/Driver.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneLoading.h"
#include "foundation/GamePersistentPath.h"
#include "game/CustomEvents.h"
#include "game/GameLoad.h"
#include "game/Version.h"

using namespace engine;

namespace {

// Creates the folder up to the last slash, then the file: "a/b/c" makes the folder "a/b". The path
// must contain a slash, otherwise the folder would take the file's own name.
void Put(const std::string& path, std::string_view text) {
    ASSERT_TRUE(CreateFolder(path.substr(0, path.rfind('/'))));
    ASSERT_TRUE(WriteTextFile(path, text));
}

TEST(GamePersistentPath, TakesTheGamesOwnFolderWhereItCan) {
    const std::string root = testing::TempDir();
    // The placeholder folder in this path is exchanged for the game's own two, while the "files"
    // after it stays.
    SetPersistentFolder(root + "com.Company.ProductName/files");
    GamePersistentPath::Init();
    EXPECT_EQ(GamePersistentPath::GetPersistentDataDirectory(), root + "Tarnwick/Zorvane 2 Mobile/files");
    EXPECT_TRUE(FolderExists(root + "Tarnwick/Zorvane 2 Mobile/files/Profiles"));

    // A file can't contain folders, so the game's own folder can't be created below it and Init
    // has to stay with the folder it was given.
    Put(root + "blocked/Tarnwick", "a file where the folder would be");
    SetPersistentFolder(root + "blocked/com.Company.ProductName");
    GamePersistentPath::Init();
    EXPECT_EQ(GamePersistentPath::GetPersistentDataDirectory(), root + "blocked/com.Company.ProductName");
}

TEST(GamePersistentPath, BringsOldSavesOverAndOverwritesNone) {
    // Points the home folder at the test's own, since the old saves are looked for in Documents
    // below it.
    setenv("HOME", testing::TempDir().c_str(), 1);
    const std::string old = testing::TempDir() + "Documents/Tarnwick/Zorvane 2 Mobile/";
    for (const char* file : {"Profiles/Mine", "Sandbox/a.layout", "SaveSlots/level1/b.slot"})
        Put(old + file, "old");
    // Only this file exists in both places, with different texts, so it shows which one wins. The
    // loser stays in the old folder, while the other two files move and leave no empty folders
    // behind.
    Put(PersistentPath("Profiles/Mine"), "new");
    GamePersistentPath::MaybeRelocateSaveData();
    EXPECT_EQ(ReadTextFile(PersistentPath("Profiles/Mine")), "new");
    EXPECT_EQ(ReadTextFile(PersistentPath("Sandbox/a.layout")), "old");
    EXPECT_EQ(ReadTextFile(PersistentPath("SaveSlots/level1/b.slot")), "old");
    EXPECT_EQ(ListFilesRecursive(old), std::vector<std::string>{"Profiles/Mine"});
    EXPECT_FALSE(FolderExists(old + "Sandbox"));
}

TEST(GameLoad, ScenesComeAndGoOneAtATime) {
    GameLoad::LoadSceneAsync("viewers/boxes");
    GameLoad::LoadSceneAsync("tests/arc_ball");
    // The second request is refused, not queued.
    EXPECT_EQ(TakeLog().at(0).text, "Tried to load tests/arc_ball but load already in progress");
    // Until activation is allowed, progress stops at 0.9 however many frames run, and none of the
    // scene's objects can be found.
    GameLoad::m_LoadSceneAsyncOperation->mayActivate = false;
    Driver::RunFrames(20);
    EXPECT_EQ(GameLoad::m_LoadSceneAsyncOperation->progress, 0.9f);
    EXPECT_FALSE(Scene::FindObject("Crossing/Car"));

    GameLoad::m_LoadSceneAsyncOperation->mayActivate = true;
    Driver::RunFrames();
    EXPECT_FALSE(GameLoad::LoadSceneAsyncInProgress());
    // The number of roots with one scene is the measure for the rest: adding a scene raises it at
    // once, unloading brings it back after a frame.
    const size_t alone = Scene::Current().Roots().size();
    GameLoad::LoadSceneAdditive("tests/arc_ball");
    EXPECT_GT(Scene::Current().Roots().size(), alone);
    GameLoad::UnloadSceneAsync("tests/arc_ball");
    Driver::RunFrames();
    EXPECT_EQ(Scene::Current().Roots().size(), alone);
    EXPECT_TRUE(Scene::FindObject("Crossing/Car"));
}

TEST(CustomEvents, NameTheLevelFirstAndTheBuildLast) {
    // Static, so that the sink's lambda needs no capture and the string outlives the test along
    // with the sink.
    static std::string sent;
    CustomEvents::m_Sink = [](std::string_view name, const Json& record) {
        sent = std::string(name) + record.ToText();
    };
    Version::m_BuildNumber = 7;
    CustomEvents::SendWorkShopLevelPassed("x", 100, 9, true, false);
    // Makes the comparison independent of how the JSON is spaced. None of the values contains a
    // space.
    std::erase(sent, ' ');
    EXPECT_EQ(sent,
              R"(LevelPassedWorkshop{"Id":"x","Budget":100,"NumSecondsToSolve":9,"UnderBudgetFlag":true,)"
              R"("NoBreaksFlag":false,"Version":7})");
}

}  // namespace
