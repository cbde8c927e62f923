#include <gtest/gtest.h>

#include <cstdio>
#include <filesystem>

#include "engine/core/Files.h"

namespace {

// Runs the commands in a shell and returns all that they print. $play is the game's program, which is built
// into the same folder as the tests.
std::string Shell(const std::string& commands) {
    const std::string program = std::filesystem::read_symlink("/proc/self/exe").replace_filename("zorvane2");
    setenv("play", program.c_str(), 1);
    FILE* shell = popen(("exec 2>&1\n" + commands).c_str(), "r");
    std::string printed;
    for (int c = std::fgetc(shell); c != EOF; c = std::fgetc(shell)) printed += static_cast<char>(c);
    pclose(shell);
    return printed;
}

TEST(Commands, SayWhatIsWrong) {
    struct Case {
        const char *words, *answer;
        int code = 1;
    };
    const Case cases[] = {
        {"help", "./play try <name> [<file.png>]\n", 0},
        {"--help", "./play try <name> [<file.png>]\n", 0},
        {"tyr 1-01", "There is no word 'tyr'."},
        {"panel settings", "That is not how to call 'panel':\n./play panel <name> <width>x<height>"},
        {"vehicles NoCar car.png", "There is no vehicle 'NoCar'."},
        {"vehicles CompactCar /nowhere/car.png", "Nothing can be written to '/nowhere': No such file"},
        {"try 1-01 /dev/null/run.png", "Nothing can be written to '/dev/null': Not a directory"},
        {"panel settings 640x360 en /tmp/$(printf %0300d 0).png", "No picture was saved: File name too long"},
    };
    for (const Case& call : cases) {
        const std::string printed = Shell("\"$play\" " + std::string(call.words) + "; echo code $?");
        EXPECT_NE(printed.find(call.answer), std::string::npos) << call.words << ": " << printed;
        EXPECT_TRUE(printed.ends_with("code " + std::to_string(call.code) + "\n")) << call.words;
    }
}

// Kills the program in the middle of its work. A helper process should then delete its temporary folder. If
// one of the waits takes longer than 30 seconds, the shell prints what it has waited for, an "ls -d".
TEST(Commands, LeaveNothingBehindWhenTheyAreStopped) {
    const std::string folder = testing::TempDir() + "stopped";
    ASSERT_TRUE(engine::CreateFolder(folder));
    setenv("TMPDIR", folder.c_str(), 1);
    EXPECT_EQ(
        Shell("wait_until() { for i in $(seq 3000); do eval \"$1\" && return; sleep 0.01; done; echo $1; }\n"
              "\"$play\" thumbnails \"$TMPDIR/pictures\" >\"$TMPDIR/log\" 2>&1 &\n"
              "wait_until 'ls -d \"$TMPDIR\"/zorvane2-*/* >/dev/null 2>&1'\n"
              "kill -KILL $!\n"
              "wait_until '! ls -d \"$TMPDIR\"/zorvane2-* >/dev/null 2>&1'\n")
            .find("ls -d"),
        std::string::npos);
}

}  // namespace
