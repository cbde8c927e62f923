#pragma once

#include "engine/content/Fields.h"
#include "online/rankings/LeaderBoards.h"

// The content of the profile's file of best scores.
struct ProfileLeaderboardsProxy {
    LeaderBoards::Scores m_CachedBestScores;
    LeaderBoards::Scores m_CachedBestUnbrokenScores;
    FIELDS(ProfileLeaderboardsProxy)
};
