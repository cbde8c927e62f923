/*
 * Tries the engine's file functions on real files: writing, listing and deleting, the choice of
 * the player's folder, the leftovers of broken-off writes, and the check of single file names. The
 * tests on real files work in folders of their own below the test's temporary directory. The
 * choice of the player's folder is steered through environment variables, which belong to the
 * whole process.
 */
#include "engine/core/Files.h"

#include <gtest/gtest.h>
#include <pwd.h>
#include <unistd.h>

#include <filesystem>

#include "engine/core/UnfinishedFiles.h"

using namespace engine;

TEST(Files, WriteReplaceListAndDelete) {
    const std::string folder = testing::TempDir() + "/zorvane-files";
    // An earlier run that broke off may have left files here, and the listings below compare the
    // whole content.
    DeleteFolder(folder);
    ASSERT_TRUE(CreateFolder(JoinPath(folder, "inner")));
    const std::string path = JoinPath(folder, "a.txt");
    EXPECT_TRUE(WriteTextFile(path, "first"));
    EXPECT_TRUE(WriteTextFile(path, "second"));
    EXPECT_EQ(ReadTextFile(path), "second");
    EXPECT_TRUE(WriteFile(JoinPath(folder, "inner/b.bin"), Bytes{1, 2}));
    EXPECT_EQ(ListFiles(folder), std::vector<std::string>{"a.txt"});
    EXPECT_EQ(ListFilesRecursive(folder), (std::vector<std::string>{"a.txt", "inner/b.bin"}));
    EXPECT_GT(LastWriteTicks(path), 637134336000000000);  // ticks on 1 January 2020
    // Writing doesn't create the folders above a file, so a missing one is an error.
    EXPECT_EQ(WriteTextFile(JoinPath(folder, "missing/c.txt"), "x").error, ENOENT);
    EXPECT_EQ(DeleteFile(folder).error, EINVAL);
    EXPECT_TRUE(DeleteFile(path));
    EXPECT_EQ(ReadTextFile(path), std::nullopt);
    DeleteFolder(folder);
}

// XDG_DATA_HOME decides if it is an absolute path, then HOME, then the user's entry in the system.
TEST(Files, PlayersFilesLieWhereTheSystemWantsThem) {
    const auto folderWith = [](const char* dataHome, const char* home) {
        setenv("XDG_DATA_HOME", dataHome, 1);
        home ? setenv("HOME", home, 1) : unsetenv("HOME");
        SetPersistentFolder("");
        return PersistentPath("x");
    };
    EXPECT_EQ(folderWith("/data", "/home/ann"), "/data/zorvane2/x");
    // A relative path counts as not set, even with "./" in front.
    for (const char* ignored : {"", "data", "./data"})
        EXPECT_EQ(folderWith(ignored, "/home/ann"), "/home/ann/.local/share/zorvane2/x");
    for (const char* ignored : {(const char*)nullptr, "", "ann"})
        EXPECT_EQ(folderWith("", ignored),
                  std::string(getpwuid(getuid())->pw_dir) + "/.local/share/zorvane2/x");
}

// Files are written under a name that ends in ".unfinished" and renamed when they are complete.
TEST(Files, WhatACrashLeavesIsNeverListedAndGoesInTime) {
    const std::string folder = testing::TempDir() + "crashed/", inner = folder + "inner/";
    ASSERT_TRUE(CreateFolder(inner));
    for (const std::string& leftover : {folder + ".1a2b3c.unfinished", inner + ".4d5e6f.unfinished"})
        ASSERT_TRUE(WriteTextFile(leftover, "half a fi"));
    EXPECT_TRUE(ListFilesRecursive(folder).empty());
    const auto now = std::filesystem::file_time_type::clock::now();
    // Only age separates the two leftovers: this one now seems an hour old, the other was just
    // written.
    std::filesystem::last_write_time(inner + ".4d5e6f.unfinished", now - std::chrono::hours(1));
    DeleteUnfinishedFiles(folder);
    // too new: another running game could be writing it
    EXPECT_TRUE(FileExists(folder + ".1a2b3c.unfinished"));
    EXPECT_FALSE(FileExists(inner + ".4d5e6f.unfinished"));
}

TEST(Files, NamesFromOutsideNeverLeaveTheirFolder) {
    for (const std::string name : {"", ".", "..", "../x", "a/b", "a\\b"})
        EXPECT_FALSE(IsSafeFileName(name)) << name;
    // The length is given because a plain C string would end at the zero, and only "a" would be
    // checked.
    EXPECT_FALSE(IsSafeFileName(std::string_view("a\0b", 3)));
    EXPECT_TRUE(IsSafeFileName("..a b.slot"));
}
