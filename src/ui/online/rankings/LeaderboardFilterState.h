#pragma once

#include <string>

// Selects the list that a leaderboard shows or waits for.
struct LeaderboardFilterState {
    bool m_FriendsOnly = false;
    bool m_UnbreakableOnly = false;
    std::string m_LevelId;

    void Reset() { *this = {}; }
    bool operator==(const LeaderboardFilterState&) const = default;
};
