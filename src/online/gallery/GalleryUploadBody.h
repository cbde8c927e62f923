#pragma once

#include <string>

#include "engine/core/Files.h"

// The fields that are sent when a replay is shared in the gallery.
struct GalleryUploadBody {
    std::string m_Build;    // the game's build number
    std::string m_LevelId;  // of a campaign level, otherwise empty
    std::string m_ItemId;   // of a workshop level or weekly challenge (including its prefix), otherwise empty
    std::string m_Result;   // "win" or "fail"
    float m_MaxStress = 0.0f;  // percent
    int m_BudgetUsed = 0;
    engine::Bytes m_Video;
    engine::Bytes m_VideoPreview;  // the first frame as a PNG
};
