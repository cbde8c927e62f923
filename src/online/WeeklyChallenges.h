/*
 * Holds the week's levels and finds one by its id in a linear search; an empty list counts as not
 * downloaded.
 */
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "online/client/ResponseData.h"

// The levels of the week. None are fetched yet.
class WeeklyChallenges {
  public:
    static inline std::vector<std::shared_ptr<ResponseData::Item>> m_Challenges;

    static bool IsDownloaded() { return !m_Challenges.empty(); }
    static bool IsAWeeklyChallenge(const std::string& itemId) {
        return GetWeeklyChallengeByItemId(itemId) != nullptr;
    }
    static std::shared_ptr<ResponseData::Item> GetWeeklyChallengeByItemId(const std::string& itemId) {
        // Entries must not be null. If an id occurs twice, the first one is returned.
        for (const auto& item : m_Challenges)
            if (item->id == itemId) return item;
        return nullptr;
    }
};
