/*
 * Runs a trial's body once for each seed and turns logged errors into test failures. PlayCases
 * reads the first seed and the number of cases from the environment, gives each case a fresh
 * Fuzzer, and appends the case and its failures to the report.
 */
#include "tests/trials/Trial.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <fstream>

#include "engine/core/Log.h"

namespace {

std::string OnOneLine(std::string text) {
    std::ranges::replace(text, '\n', ' ');
    return text;
}

}  // namespace

uint32_t Trial::Setting(const char* name, uint32_t usual) {
    const char* value = std::getenv(name);
    // Text that isn't a number counts as 0, so TRIAL_CASES=none plays no case.
    return value ? static_cast<uint32_t>(std::strtoul(value, nullptr, 10)) : usual;
}

void Trial::PlayCases(const std::function<void(Fuzzer&)>& play) {
    const char* path = std::getenv("TRIAL_REPORT");
    std::ofstream report(path ? path : "/dev/null", std::ios::app);
    const uint32_t first = Setting("TRIAL_SEED", 1), count = Setting("TRIAL_CASES", 3);
    engine::SetLogPrinted(false);
    for (uint32_t seed = first; seed < first + count; seed++) {
        report << "case " << seed << std::endl;  // written at once, as the case may end the program
        // Drops lines logged earlier, which would otherwise fail this case.
        engine::TakeLog();
        Fuzzer fuzzer(seed);
        const testing::TestResult& result = *testing::UnitTest::GetInstance()->current_test_info()->result();
        // The result gathers the failures of all cases, so this count marks where those of this
        // case begin.
        const int failuresBefore = result.total_part_count();
        {
            SCOPED_TRACE("case " + std::to_string(seed));
            play(fuzzer);
            for (const engine::LogLine& line : engine::TakeLog())
                if (line.level == engine::LogLevel::Error)
                    ADD_FAILURE() << "An error was logged: " << line.text;
        }
        for (int i = failuresBefore; i < result.total_part_count(); i++)
            report << "fault " << OnOneLine(result.GetTestPartResult(i).message()) << std::endl;
    }
}
