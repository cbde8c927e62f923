/*
 * Holds waiting messages in a single queue for the whole program; they leave in the order in which
 * they were added, and an empty queue yields nullopt.
 */
#include "foundation/PendingPopUps.h"

#include <deque>
#include <utility>

namespace {

std::deque<PendingPopUp> g_PendingPopUps;

}  // namespace

void PendingPopUps::Add(PendingPopUp popUp) {
    g_PendingPopUps.push_back(std::move(popUp));
}

std::optional<PendingPopUp> PendingPopUps::PopFront() {
    if (g_PendingPopUps.empty()) return std::nullopt;
    PendingPopUp oldest = std::move(g_PendingPopUps.front());
    g_PendingPopUps.pop_front();
    return oldest;
}
