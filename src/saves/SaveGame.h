#pragma once

#include <optional>

#include "engine/core/Files.h"
#include "engine/platform/CloudFile.h"

// One of the player's files in the cloud, as GooglePlayServicesCloudSave keeps track of it.
struct SaveGame {
    engine::CloudFile m_MetaData;
    std::optional<engine::Bytes> m_Bytes;  // empty until the file was loaded or written
};
