#include "engine/core/Log.h"

#include <unicode/utf8.h>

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

// Whether a character ends a line, or can control a terminal. Invalid UTF-8 counts too: its number here is
// negative, and programs differ in what they make of it.
bool IsControl(UChar32 character) {
    return character < ' ' || (character >= 0x7F && character < 0xA0) || character == 0x2028 ||
           character == 0x2029;
}

// The log may quote text from a stranger's file. Without control characters, such a text can't look like
// another line of the log.
std::string ToOneLine(std::string_view text) {
    std::string line;
    for (size_t i = 0, next = 0; i < text.size(); i = next) {
        UChar32 character = 0;
        U8_NEXT(text.data(), next, text.size(), character);
        line += IsControl(character) ? " " : text.substr(i, next - i);
    }
    return line;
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
    std::fprintf(stderr, "%s%s\n", Names[static_cast<int>(level)], ToOneLine(text).c_str());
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
