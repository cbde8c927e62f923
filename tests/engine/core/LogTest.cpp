#include "engine/core/Log.h"

#include <gtest/gtest.h>

using namespace engine;

// Some programs end a line at these characters, and terminals obey some of them. Invalid UTF-8 may be read as
// such a character, too.
TEST(Log, WritesEachMessageAsOneLineWhateverItQuotes) {
    const struct {
        std::string quoted, written;
    } cases[] = {{"\n\r\t\x1b\x7f", "     "},
                 {"\u0080\u0085\u009b\u009f", "    "},
                 {"\u2028\u2029", "  "},
                 {"\x85\x9b", "  "},
                 {"\xc0\x8a", "  "},  // a line break in two bytes
                 {"\xe2\x80", " "},   // a character that is cut off
                 {"~\u00a0\u00c5\u2027\u202f橋😀", "~\u00a0\u00c5\u2027\u202f橋😀"}};
    for (const auto& [quoted, written] : cases) {
        testing::internal::CaptureStderr();
        LogInfo(quoted + "true");
        LogWarning(quoted + "true");
        LogError(quoted + "true");
        EXPECT_EQ(testing::internal::GetCapturedStderr(),
                  written + "true\nwarning: " + written + "true\nerror: " + written + "true\n");
        TakeLog();
    }
}
