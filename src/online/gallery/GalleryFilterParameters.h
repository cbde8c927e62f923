#pragma once

#include <string>

enum class GallerySortBy : int { MOST_RECENT, BUDGET };

// One search of the gallery.
struct GalleryFilterParameters {
    static constexpr const char* SORT_DATE_TAG = "date";
    static constexpr const char* SORT_BUDGET_TAG = "budget";
    static constexpr const char* OWNERSHIP_FRIENDS_TAG = "friends";
    static constexpr const char* OWNERSHIP_MINE_TAG = "mine";

    int m_PageNum = -1;  // from 1
    // Of these three only the narrowest is sent: level, else item, else world.
    std::string m_WorldId;
    std::string m_LevelId;
    std::string m_ItemId;  // of the workshop, or a weekly challenge with its prefix
    std::string m_Sort;
    std::string m_Ownership;  // a tag, a player's id, or empty for everybody
    bool m_IncludeFails = false;

    void Set(int pageNum, std::string_view worldId, std::string_view levelId, std::string_view itemId,
             std::string_view ownership, GallerySortBy sortBy, bool includeFails);
    void CopyFrom(const GalleryFilterParameters& other) { *this = other; }
    void Clear() { *this = {}; }
    bool DifferentFrom(const GalleryFilterParameters& other) const;  // in more than the page
};
