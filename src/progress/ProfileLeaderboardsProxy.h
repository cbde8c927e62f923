#pragma once

#include "engine/content/Fields.h"
#include "online/rankings/LeaderBoards.h"

// What the file of the player's best scores holds.
struct ProfileLeaderboardsProxy {
    LeaderBoards::Scores m_CachedBestScores;
    LeaderBoards::Scores m_CachedBestUnbrokenScores;
    FIELDS(ProfileLeaderboardsProxy)
};
