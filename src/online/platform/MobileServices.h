#pragma once

#include <cstdint>
#include <string>

// What code that saves and loads asks about the cloud.
class MobileServices {
  public:
    static bool IsCloudSaveAvailable();
    // The time is in UTC ticks, 0 without a local file.
    static bool ShouldLoadFromCloud(const std::string& filename, int64_t lastModifiedDateTimeLocalFile);
};
