#pragma once

// The numbers are stored in profiles.
enum class WorkshopSortBy : int { MOST_RECENT, MOST_RECENTLY_PLAYED, MOST_SUBSCRIBED, MOST_ENDORSED };
