#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Files.h"

// The fields that are sent when a level is published.
struct WorkshopUploadBody {
    std::string m_Title;
    std::string m_Description;
    engine::Bytes m_Payload;    // the layout, zipped
    std::string m_PayloadHash;  // MD5 of the zipped bytes
    std::string m_PreviewType = "image";
    engine::Bytes m_PayloadPreview;
    std::string m_ItemVisibility = "public";
    std::string m_Tags;  // "autoplay, hydraulics", or "none"
    std::string m_BudgetMetaData;
    std::string m_ResourcesMetaData;

    WorkshopUploadBody(std::string_view title, std::string_view description, int budget,
                       std::string resources, const std::vector<std::string>& tags,
                       const engine::Bytes& payload, engine::Bytes preview);
};
