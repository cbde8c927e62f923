#pragma once

#include <string>

enum class GallerySortBy : int { MOST_RECENT, BUDGET };

// The parameters of one search in the gallery.
struct GalleryFilterParameters {
    static constexpr const char* SORT_DATE_TAG = "date";
    static constexpr const char* SORT_BUDGET_TAG = "budget";
    static constexpr const char* OWNERSHIP_FRIENDS_TAG = "friends";
    static constexpr const char* OWNERSHIP_MINE_TAG = "mine";

    int m_PageNum = -1;  // counted from 1
    // Only the most specific of these is sent: the level, otherwise the item, otherwise the world.
    std::string m_WorldId;
    std::string m_LevelId;
    std::string m_ItemId;  // a workshop level, or a weekly challenge including its prefix
    std::string m_Sort;
    std::string m_Ownership;  // one of the ownership tags, a player's id, or empty for everybody
    bool m_IncludeFails = false;

    void Set(int pageNum, std::string_view worldId, std::string_view levelId, std::string_view itemId,
             std::string_view ownership, GallerySortBy sortBy, bool includeFails);
    void CopyFrom(const GalleryFilterParameters& other) { *this = other; }
    void Clear() { *this = {}; }
    bool DifferentFrom(const GalleryFilterParameters& other) const;  // ignores the page number
};
