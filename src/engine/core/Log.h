#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine {

enum class LogLevel { Info, Warning, Error };

struct LogLine {
    LogLevel level = LogLevel::Info;
    std::string text;
};

void LogInfo(std::string_view text);
void LogWarning(std::string_view text);
void LogError(std::string_view text);

// What was logged since the last call, for tests and the developer's console.
std::vector<LogLine> TakeLog();
// Off in tests that expect errors; lines are kept all the same.
void SetLogPrinted(bool printed, LogLevel least = LogLevel::Info);

}  // namespace engine
