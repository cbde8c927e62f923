#pragma once

#include <cstdint>
#include <string>

// What code that saves and loads files needs to know about the cloud.
class MobileServices {
  public:
    static bool IsCloudSaveAvailable();
    // The local time is in UTC ticks, or 0 if there is no local file.
    static bool ShouldLoadFromCloud(const std::string& filename, int64_t lastModifiedDateTimeLocalFile);
};
