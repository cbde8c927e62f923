#pragma once

#include <optional>
#include <string>

#include "records/level/SandboxCustomCameraProxy.h"

// Views of the main camera as small files. The main menu frames its levels with them.
class SandboxCustomCamera {
  public:
    static constexpr const char* FILE_EXTENSION = ".camera";

    static std::string AddFileExtension(const std::string& filename);
    // The path of the file that was written into the folder, or none.
    static std::optional<std::string> Serialize(const std::string& path, const std::string& name);
    static std::optional<SandboxCustomCameraProxy> Deserialize(const std::string& pathAndFilename);
    static void TryLoad(const std::string& path, const std::string& name);  // nothing without such a file
};
