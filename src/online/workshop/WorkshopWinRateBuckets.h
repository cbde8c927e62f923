#pragma once

#include <string>
#include <vector>

#include "engine/content/Fields.h"
#include "engine/math/Vector2.h"

// How players' levels are sorted by the share of players who solve them.
struct WorkshopWinRateBuckets {
    FIELDS(WorkshopWinRateBuckets)
    std::vector<engine::Vector2> m_Buckets;    // from and to, 0 to 1
    std::vector<std::string> m_TooltipLocIds;  // one for each
};
