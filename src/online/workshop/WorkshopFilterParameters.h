#pragma once

#include <string>

#include "engine/math/Vector2.h"
#include "online/workshop/WorkshopSearchFilter.h"

// The query for one page of a list of levels or campaigns, as the web service expects it.
struct WorkshopFilterParameters {
    static constexpr const char* MOST_RECENT_TAG = "MOST_RECENT";
    static constexpr const char* MOST_SUBSCRIBED_TAG = "MOST_SUBSCRIBED";
    static constexpr const char* MOST_ENDORSED_TAG = "MOST_ENDORSED";
    static constexpr const char* TIMEFRAME_TODAY_TAG = "TODAY";
    static constexpr const char* TIMEFRAME_THIS_WEEK_TAG = "THIS_WEEK";
    static constexpr const char* TIMEFRAME_THIS_MONTH_TAG = "THIS_MONTH";
    static constexpr const char* TIMEFRAME_THIS_YEAR_TAG = "THIS_YEAR";
    static constexpr const char* TIMEFRAME_ALL_TAG = "ALL";

    int m_PageNum;  // counted from 1
    int m_PerPage;
    // To subscribe to a level means to download it. Nothing sets m_Tags and m_OnlySubscribed at present.
    std::string m_Query, m_Tags;
    bool m_AutoPlayOnly, m_ExcludeAutoPlay, m_ExcludeSubscribed, m_OnlySubscribed = false;
    bool m_OnlyFollowed, m_OnlyDownloaded, m_OnlyOwnedByMe, m_UnsolvedByAnyone, m_UnsolvedByMe;
    std::string m_OnlyOwnedByUserId, m_OrderBy, m_Timeframe;
    int m_WinRateMin = 0, m_WinRateMax = 0;  // in percent; a maximum of 0 means any win rate

    WorkshopFilterParameters(int pageNum, int perPage, const WorkshopSearchFilter& filter);
    static WorkshopFilterParameters OwnItems(int pageNum);  // what the player has published, newest first

    void SetWinRateRange(engine::Vector2 range);  // from x to y, where 1 means 100%

    static std::string ResolveOrderBy(WorkshopSortBy sortBy);
    static std::string ResolveTimeframe(WorkshopTimeframe timeframe);
};
