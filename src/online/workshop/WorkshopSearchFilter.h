#pragma once

#include <optional>
#include <string>

#include "online/workshop/WorkshopSortBy.h"

// The values of both enums are indices in the lists of the workshop's side bar.
enum class WorkshopTimeframe : int { TODAY, PAST_WEEK, PAST_MONTH, PAST_YEAR, ALL_TIME };
enum class WorkshopCreatedBy : int { COMMUNITY, FOLLOWING, SELF, INDIVIDUAL };

// What the player searches for in the workshop. A new filter has no texts, not even empty ones, so it differs
// from every filter in use; Clear makes a valid one.
struct WorkshopSearchFilter {
    static constexpr int AnyWinRate = -1;

    std::optional<std::string> m_SearchText, m_UserId;
    bool m_AutoPlayOnly = false, m_ExcludeAutoPlay = false;
    bool m_Downloaded = false, m_ExcludeSubscribed = false;  // only levels that were downloaded, or others
    bool m_UnsolvedByAnyone = false, m_UnsolvedByMe = false;
    int m_WinRateBucketIndex = 0;
    WorkshopSortBy m_SortBy = WorkshopSortBy::MOST_RECENT;
    WorkshopCreatedBy m_CreatedBy = WorkshopCreatedBy::COMMUNITY;
    WorkshopTimeframe m_Timeframe = WorkshopTimeframe::TODAY;

    bool operator==(const WorkshopSearchFilter&) const = default;
    bool DifferentFrom(const WorkshopSearchFilter& other) const { return *this != other; }

    void Clear() {
        *this = {};
        m_SearchText = m_UserId = "";
        m_WinRateBucketIndex = AnyWinRate;
        m_Timeframe = WorkshopTimeframe::PAST_WEEK;
    }
};
