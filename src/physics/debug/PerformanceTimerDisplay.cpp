/*
 * Turns the begin and end entries of a step into a tree of rows and prints it as a text table.
 * Gather clears the totals of the last step, lets AddEntries add up the new ones, stores them in
 * the averages and maxima, and formats the result. The tree in `persistentRoot` lives on between
 * calls, so a section that is missing in one step keeps its row and counts as 0 there.
 */
#include "physics/debug/PerformanceTimerDisplay.h"

#include <algorithm>
#include <numeric>
#include <span>
#include <utility>

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "foundation/NumberFormat.h"
#include "foundation/utils/UtilsFormat.h"

namespace KeloPhysics::Utils {

using DisplayRow = PerformanceTimerDisplay::DisplayRow;

namespace {

std::string NameOfTimer(TimerId id) {
    // The names are built at compile time for the values from 0 to VectorSystem. A timer added
    // behind VectorSystem gets the fallback name unless this count is changed with it.
    constexpr size_t Count = static_cast<size_t>(TimerId::VectorSystem) + 1;
    static constexpr auto names = []<size_t... Values>(std::index_sequence<Values...>) {
        return std::array{engine::EnumMemberName<TimerId, static_cast<TimerId>(Values)>()...};
    }
    (std::make_index_sequence<Count>());
    const auto number = static_cast<size_t>(id);
    return std::string(number < Count ? names[number] : "MatchLast");  // the only other value
}

std::string Microseconds(uint32_t ticks) {
    // As a 64-bit number, it keeps the product below from overflowing. Fractions are cut off: at
    // 100 ns per tick, 25 ticks are 2500 ns and show as 2.
    constexpr int64_t NanosecondsPerTick = 1'000'000'000 / Timer::Frequency;
    return ::Utils::FormatIntegerWithCommas(static_cast<int>(ticks * NanosecondsPerTick / 1000));
}

std::string Padding(const std::string& text, size_t width) {
    // Without the minimum, a text longer than the width would wrap around to a huge count.
    return std::string(width - std::min(width, text.size()), ' ');
}

std::string Column(const std::string& number, size_t width) {
    return Padding(number, width) + number;
}

// Ends are matched to beginnings by nesting, not by id. With A from 100 to 200 and B within it
// from 130 to 150, B gets 20 ticks and A gets 100, including those of B. An end without a
// beginning is skipped, and a section that never ends adds nothing. The caller must pass no more
// than MaxEntries entries, the size of `beginnings`.
void AddEntries(DisplayRow& root, std::span<const TimerInfo> entries, bool concatenate) {
    std::array<uint32_t, PerformanceTimerDisplay::MaxEntries> beginnings{};
    size_t depth = 0;
    DisplayRow* row = &root;
    for (const TimerInfo& entry : entries) {
        if (entry.isBeginning) {
            beginnings[depth++] = entry.elapsedTicks;
            row = &row->FindOrAddRow(entry.id, !concatenate);
        } else if (depth > 0) {
            row->totalTicks += entry.elapsedTicks - beginnings[--depth];
            row->numCalls++;
            row = row->parent;
        }
    }
}

using NamedRows = std::vector<std::pair<std::string, const DisplayRow*>>;

void ListRowsBelow(const DisplayRow& parent, const std::string& indent, NamedRows& rows) {
    for (const auto& row : parent.children) {
        rows.emplace_back(indent + NameOfTimer(row->id), row.get());
        ListRowsBelow(*row, indent + "  ", rows);
    }
}

std::string FormatTable(const DisplayRow& root, bool showMax, bool showRealtime, float stepSeconds) {
    constexpr const char* NewLine = PerformanceTimerDisplay::NewLine;
    NamedRows rows;
    ListRowsBelow(root, "", rows);
    size_t width = 0;
    for (const auto& [name, row] : rows) width = std::max(width, name.size());

    std::string table = "-- Timers in fixed update with " + FormatDecimals(stepSeconds * 1000.0f, 0) +
                        " ms step -- " + NewLine;
    table += Padding("", width) + "   AVG    #calls " + (showMax ? "     MAX " : "") +
             (showRealtime ? "    RLT " : "") + NewLine;
    for (const auto& [name, row] : rows) {
        const std::string calls = " (" + std::to_string(row->numCalls) + ")";
        table += name + Padding(name, width) + " " + Column(Microseconds(row->avgTicks), 6) + " μs" + calls +
                 Padding(calls, 7);
        if (showMax) table += Column(Microseconds(row->maxTicks), 9);
        if (showRealtime) table += Column(Microseconds(row->totalTicks), 8);
        table += NewLine;
    }
    return table;
}

}  // namespace

DisplayRow& DisplayRow::FindOrAddRow(TimerId childId, bool forceAdd) {
    for (const auto& child : children)
        if (child->id == childId && !forceAdd) return *child;
    // Each row has its own allocation, so pointers to it, such as `parent`, stay valid when the
    // list grows.
    DisplayRow& row = *children.emplace_back(std::make_unique<DisplayRow>());
    row.id = childId;
    row.parent = this;
    row.indexInParent = static_cast<int>(children.size()) - 1;
    return row;
}

void DisplayRow::ClearFrameData() {
    totalTicks = 0;
    numCalls = 0;
    for (const auto& child : children) child->ClearFrameData();
}

void DisplayRow::StoreFrameData() {
    maxTicks = std::max(maxTicks, totalTicks);
    history[nextHistorySlot] = totalTicks;
    nextHistorySlot = (nextHistorySlot + 1) % static_cast<int>(history.size());
    if (numSamples < history.size()) numSamples++;
    // Unused slots are 0, so the whole array can be summed: after two steps of 10 and 30 ticks
    // this is 40 / 2 = 20. The count is raised first and therefore never 0 here.
    avgTicks = std::accumulate(history.begin(), history.end(), uint32_t{0}) / numSamples;
    for (const auto& child : children) child->StoreFrameData();
}

void DisplayRow::ResetMax() {
    maxTicks = 0;
    for (const auto& child : children) child->ResetMax();
}

void PerformanceTimerDisplay::ResetMax() {
    if (persistentRoot) persistentRoot->ResetMax();
}

std::string PerformanceTimerDisplay::Gather(const Timer::Buffer& infos, int nextFreeIndex, bool showMax,
                                            bool showRealtime, bool concatenate, float stepSeconds) {
    if (nextFreeIndex > MaxEntries) {
        constexpr const char* Notice = "--- Timers buffer overflown ---";
        if (!std::exchange(bufferOverflownMessageShown, true)) engine::LogInfo(Notice);
        return Notice;
    }
    if (!persistentRoot) persistentRoot = std::make_unique<DisplayRow>();
    // AddEntries adds to what is there, so the totals of the last step have to go first.
    persistentRoot->ClearFrameData();
    AddEntries(*persistentRoot, {infos.data(), static_cast<size_t>(nextFreeIndex)}, concatenate);
    // Ignored steps still add rows and show their totals and calls, but leave averages and maxima
    // as they are. Steps with too many entries return earlier and don't count here.
    if (numGathersToIgnore > 0)
        numGathersToIgnore--;
    else
        persistentRoot->StoreFrameData();
    return FormatTable(*persistentRoot, showMax, showRealtime, stepSeconds);
}

}  // namespace KeloPhysics::Utils
