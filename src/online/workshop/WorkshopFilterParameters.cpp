/*
 * Turns the player's search filter into the query string of a page request. The constructor copies
 * the filter's choices and translates the order, the timeframe and the win rate into the service's
 * terms. Workshop::FormatDownloadPageParameters then writes them out, leaves out what isn't set
 * and decides which choice wins where two overlap.
 */
#include "online/workshop/WorkshopFilterParameters.h"

#include <algorithm>

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/math/Numbers.h"
#include "engine/net/Url.h"
#include "foundation/GameSettings.h"
#include "online/workshop/Workshop.h"

// Sorting by most recent overrides the timeframe: a filter with MOST_RECENT and TODAY asks for
// "ALL". A missing search text or user id becomes an empty string, which the formatter leaves out
// of the query.
WorkshopFilterParameters::WorkshopFilterParameters(int pageNum, int perPage,
                                                   const WorkshopSearchFilter& filter)
    : m_PageNum(pageNum),
      m_PerPage(perPage),
      m_Query(filter.m_SearchText.value_or("")),
      m_AutoPlayOnly(filter.m_AutoPlayOnly),
      m_ExcludeAutoPlay(filter.m_ExcludeAutoPlay),
      m_ExcludeSubscribed(filter.m_ExcludeSubscribed),
      m_OnlyFollowed(filter.m_CreatedBy == WorkshopCreatedBy::FOLLOWING),
      m_OnlyDownloaded(filter.m_Downloaded),
      m_OnlyOwnedByMe(filter.m_CreatedBy == WorkshopCreatedBy::SELF),
      m_UnsolvedByAnyone(filter.m_UnsolvedByAnyone),
      m_UnsolvedByMe(filter.m_UnsolvedByMe),
      m_OnlyOwnedByUserId(filter.m_UserId.value_or("")),
      m_OrderBy(ResolveOrderBy(filter.m_SortBy)),
      m_Timeframe(ResolveTimeframe(filter.m_SortBy == WorkshopSortBy::MOST_RECENT
                                       ? WorkshopTimeframe::ALL_TIME
                                       : filter.m_Timeframe)) {
    // Without a valid bucket, whether the index is negative or past the end of the list, both
    // bounds stay at 0, which means any win rate.
    if (filter.m_WinRateBucketIndex < 0) return;
    const auto& buckets = GameSettings::WorkshopWinRateBuckets().m_Buckets;
    const auto bucket = static_cast<size_t>(filter.m_WinRateBucketIndex);
    if (bucket < buckets.size()) SetWinRateRange(buckets[bucket]);
}

WorkshopFilterParameters WorkshopFilterParameters::OwnItems(int pageNum) {
    WorkshopSearchFilter filter;
    filter.Clear();
    filter.m_CreatedBy = WorkshopCreatedBy::SELF;
    return {pageNum, 100, filter};  // levels per page
}

void WorkshopFilterParameters::SetWinRateRange(engine::Vector2 range) {
    // Rounds to whole percents and keeps them within 0 to 100, so 0.256 gives 26 and 1.2 gives
    // 100.
    const auto percent = [](float ratio) { return std::clamp(engine::RoundToInt(ratio * 100.0f), 0, 100); };
    m_WinRateMin = percent(range.x);
    m_WinRateMax = percent(range.y);
}

std::string WorkshopFilterParameters::ResolveOrderBy(WorkshopSortBy sortBy) {
    switch (sortBy) {
        case WorkshopSortBy::MOST_RECENT:
            return MOST_RECENT_TAG;
        case WorkshopSortBy::MOST_SUBSCRIBED:
            return MOST_SUBSCRIBED_TAG;
        case WorkshopSortBy::MOST_ENDORSED:
            return MOST_ENDORSED_TAG;
        case WorkshopSortBy::MOST_RECENTLY_PLAYED:
            break;  // only this device knows when a level was played
    }
    // An order the service can't provide still gives a usable request, for the newest levels.
    engine::LogWarning("Unexpected sort by value: " + engine::NameOf(sortBy));
    return MOST_RECENT_TAG;
}

std::string WorkshopFilterParameters::ResolveTimeframe(WorkshopTimeframe timeframe) {
    switch (timeframe) {
        case WorkshopTimeframe::TODAY:
            return TIMEFRAME_TODAY_TAG;
        case WorkshopTimeframe::PAST_WEEK:
            return TIMEFRAME_THIS_WEEK_TAG;
        case WorkshopTimeframe::PAST_MONTH:
            return TIMEFRAME_THIS_MONTH_TAG;
        case WorkshopTimeframe::PAST_YEAR:
            return TIMEFRAME_THIS_YEAR_TAG;
        case WorkshopTimeframe::ALL_TIME:
            return TIMEFRAME_ALL_TAG;
    }
    engine::LogWarning("Unrecognized Workshop timeframe: " + engine::NameOf(timeframe));
    return TIMEFRAME_ALL_TAG;
}

// Page 2 with 20 levels per page, the search text "arch", the most endorsed first and the past
// week gives "?page=2&per_page=20&query=arch&order_by=MOST_ENDORSED&timeframe=THIS_WEEK".
std::string Workshop::FormatDownloadPageParameters(const WorkshopFilterParameters& parameters) {
    const WorkshopFilterParameters& p = parameters;
    std::string query = "?page=" + std::to_string(p.m_PageNum) + "&per_page=" + std::to_string(p.m_PerPage);
    // The text is encoded because a player may type characters such as & or =, which would
    // otherwise start another parameter.
    const auto addText = [&](const std::string& name, const std::string& text) {
        if (!text.empty()) query += "&" + name + "=" + engine::Url::EncodeQueryValue(text);
    };
    // A flag that is off is left out altogether instead of being sent as 0, because addText skips
    // empty text.
    const auto addFlag = [&](const std::string& name, bool isSet) { addText(name, isSet ? "1" : ""); };

    addText("query", p.m_Query);
    addText("tags", p.m_Tags);
    addFlag("only_autoplay", p.m_AutoPlayOnly);
    // With both autoplay flags set no level could match, so the one that asks for autoplay wins.
    addFlag("exclude_autoplay", p.m_ExcludeAutoPlay && !p.m_AutoPlayOnly);
    addFlag("exclude_subscribed", p.m_ExcludeSubscribed);
    addFlag("only_subscribed", p.m_OnlySubscribed);
    addFlag("unsolved", p.m_UnsolvedByAnyone);
    // A level that nobody has solved is also unsolved by the player, so the narrower condition is
    // enough.
    addFlag("unsolved_by_me", p.m_UnsolvedByMe && !p.m_UnsolvedByAnyone);
    addFlag("only_followed", p.m_OnlyFollowed);
    addFlag("only_downloaded", p.m_OnlyDownloaded);
    addFlag("only_owned_by_me", p.m_OnlyOwnedByMe);
    if (!p.m_OnlyOwnedByMe) addText("only_owned_by_user_id", p.m_OnlyOwnedByUserId);
    // Only the maximum is tested, because a real range may start at 0. Bounds of 25 and 50 give
    // "&win_rate_range=25,50"; the comma isn't encoded, as this doesn't go through addText.
    if (p.m_WinRateMax > 0)
        query += "&win_rate_range=" + std::to_string(p.m_WinRateMin) + "," + std::to_string(p.m_WinRateMax);
    addText("order_by", p.m_OrderBy);
    addText("timeframe", p.m_Timeframe);
    return query;
}
