#pragma once

#include <string>
#include <vector>

#include "engine/content/Fields.h"
#include "engine/math/Vector2.h"

// Groups workshop levels by win rate, which is the share of players who solve them.
struct WorkshopWinRateBuckets {
    FIELDS(WorkshopWinRateBuckets)
    std::vector<engine::Vector2> m_Buckets;    // lowest and highest win rate, 0 to 1
    std::vector<std::string> m_TooltipLocIds;  // one for each bucket
};
