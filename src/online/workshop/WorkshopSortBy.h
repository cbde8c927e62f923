#pragma once

// How lists of workshop levels are sorted. The values are stored in profiles, so never change them.
enum class WorkshopSortBy : int { MOST_RECENT, MOST_RECENTLY_PLAYED, MOST_SUBSCRIBED, MOST_ENDORSED };
