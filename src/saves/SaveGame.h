#pragma once

#include <optional>

#include "engine/core/Files.h"
#include "engine/platform/CloudFile.h"

// A file that is known to lie in the cloud.
struct SaveGame {
    engine::CloudFile m_MetaData;
    std::optional<engine::Bytes> m_Bytes;  // once it was loaded or written
};
