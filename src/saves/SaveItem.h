#pragma once

#include <string>

#include "engine/core/Files.h"

// A file in the queue for the cloud.
struct SaveItem {
    std::string m_Filename;
    std::string m_DisplayName;  // becomes the file's description in the cloud
    engine::Bytes m_Bytes;
    engine::Bytes m_PngBytes;  // cover image, may be empty
    bool m_IsSaving = false;
};
