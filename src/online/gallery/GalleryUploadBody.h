#pragma once

#include <string>

#include "engine/core/Files.h"

// A replay on its way to the gallery.
struct GalleryUploadBody {
    std::string m_Build;
    std::string m_LevelId;     // in the campaign
    std::string m_ItemId;      // of the workshop, or a weekly challenge with its prefix
    std::string m_Result;      // "win" or "fail"
    float m_MaxStress = 0.0f;  // per cent
    int m_BudgetUsed = 0;
    engine::Bytes m_Video;
    engine::Bytes m_VideoPreview;  // a PNG of its first frame
};
