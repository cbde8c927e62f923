#include "engine/core/Log.h"

#include <algorithm>
#include <cstdio>
#include <mutex>
#include <utility>

namespace engine {
namespace {

// The mutex is needed because other threads may log, too.
struct State {
    std::mutex mutex;
    std::vector<LogLine> lines;
    bool printed = true;
    LogLevel minPrinted = LogLevel::Info;
};

State& TheState() {
    static State state;
    return state;
}

void Write(LogLevel level, std::string_view text) {
    constexpr size_t MaxKept = 10000;
    State& state = TheState();
    std::lock_guard lock(state.mutex);
    if (state.lines.size() >= MaxKept)
        state.lines.erase(state.lines.begin(), state.lines.begin() + MaxKept / 2);
    state.lines.push_back({level, std::string(text)});
    if (!state.printed || level < state.minPrinted) return;
    constexpr const char* Names[] = {"", "warning: ", "error: "};
    // Warnings and errors may quote text from a stranger's file. Without line breaks, such a text can't look
    // like another line of the log.
    std::string line(text);
    const auto isControl = [](unsigned char c) { return c < ' '; };
    if (level != LogLevel::Info) std::ranges::replace_if(line, isControl, ' ');
    std::fprintf(stderr, "%s%s\n", Names[static_cast<int>(level)], line.c_str());
}

}  // namespace

void LogInfo(std::string_view text) {
    Write(LogLevel::Info, text);
}
void LogWarning(std::string_view text) {
    Write(LogLevel::Warning, text);
}
void LogError(std::string_view text) {
    Write(LogLevel::Error, text);
}

std::vector<LogLine> TakeLog() {
    State& state = TheState();
    std::lock_guard lock(state.mutex);
    return std::exchange(state.lines, {});
}

void SetLogPrinted(bool printed, LogLevel minLevel) {
    State& state = TheState();
    std::lock_guard lock(state.mutex);
    state.printed = printed;
    state.minPrinted = minLevel;
}

}  // namespace engine
