#pragma once

#include <string>

#include "engine/core/Files.h"

// A file that waits to be written to the cloud.
struct SaveItem {
    std::string m_Filename;
    std::string m_DisplayName;  // becomes its description there
    engine::Bytes m_Bytes;
    engine::Bytes m_PngBytes;  // a cover picture, or empty
    bool m_IsSaving = false;
};
