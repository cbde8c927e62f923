/*
 * Fills in a gallery search and compares two of them, which tells Gallery::SetFilter whether its
 * cached pages still apply.
 */
#include "online/gallery/GalleryFilterParameters.h"

void GalleryFilterParameters::Set(int pageNum, std::string_view worldId, std::string_view levelId,
                                  std::string_view itemId, std::string_view ownership, GallerySortBy sortBy,
                                  bool includeFails) {
    m_PageNum = pageNum;
    m_WorldId = worldId;
    m_LevelId = levelId;
    m_ItemId = itemId;
    m_Ownership = ownership;
    // Every order except BUDGET is sent as the date tag.
    m_Sort = sortBy == GallerySortBy::BUDGET ? SORT_BUDGET_TAG : SORT_DATE_TAG;
    m_IncludeFails = includeFails;
}

// The page number is left out, since all pages of a search share one cache.
bool GalleryFilterParameters::DifferentFrom(const GalleryFilterParameters& other) const {
    return m_WorldId != other.m_WorldId || m_LevelId != other.m_LevelId || m_ItemId != other.m_ItemId ||
           m_Sort != other.m_Sort || m_Ownership != other.m_Ownership ||
           m_IncludeFails != other.m_IncludeFails;
}
