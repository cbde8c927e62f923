#pragma once

#include <string>

#include "engine/math/Vector2.h"
#include "online/WorkshopSortBy.h"

enum class WorkshopTimeframe : int { ALL_TIME = 4 };  // the only one that is asked for so far

// Which page of which of the workshop's levels is wanted.
struct WorkshopFilterParameters {
    int pageNum = 1, perPage = 0;
    std::string query;
    bool autoPlayOnly = false, excludeAutoPlay = false, onlyDownloaded = false, excludeSubscribed = false;
    bool unsolvedByAnyone = false, unsolvedByMe = false, onlyFollowed = false, onlySubscribed = false;
    bool onlyOwnedByMe = false;
    std::string onlyOwnedByUserId;
    engine::Vector2 winRateRange;
    WorkshopSortBy orderBy = WorkshopSortBy::MOST_RECENT;
    WorkshopTimeframe timeframe = WorkshopTimeframe::ALL_TIME;
};
