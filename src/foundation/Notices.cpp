/*
 * Keeps notices in one queue for the whole program, first in, first out; taking from an empty
 * queue gives nullopt.
 */
#include "foundation/Notices.h"

#include <deque>
#include <utility>

namespace {

std::deque<Notice> g_Notices;

}  // namespace

void Notices::Add(Notice notice) {
    g_Notices.push_back(std::move(notice));
}

std::optional<Notice> Notices::Take() {
    if (g_Notices.empty()) return std::nullopt;
    Notice oldest = std::move(g_Notices.front());
    g_Notices.pop_front();
    return oldest;
}
