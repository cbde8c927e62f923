#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine {

enum class LogLevel { Info, Warning, Error };

// A line of the log, as TakeLog() returns it.
struct LogLine {
    LogLevel level = LogLevel::Info;
    std::string text;
};

void LogInfo(std::string_view text);
void LogWarning(std::string_view text);
void LogError(std::string_view text);

// Returns the lines that were logged since the last call, for tests and the developers' console.
std::vector<LogLine> TakeLog();
// Turns the output on stderr on or off, and sets the lowest level for it. Lines are always kept for
// TakeLog().
void SetLogPrinted(bool printed, LogLevel minLevel = LogLevel::Info);

}  // namespace engine
