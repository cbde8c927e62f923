#pragma once

#include <optional>
#include <string>

#include "records/level/SandboxCustomCameraProxy.h"

// Saves and loads the pose and zoom of the main camera as a small JSON file. The main menu uses such files to
// frame its levels.
class SandboxCustomCamera {
  public:
    static constexpr const char* FILE_EXTENSION = ".camera";

    static std::string AddFileExtension(const std::string& filename);
    // Writes the current view into the folder `path`. Returns the file's path, or nullopt if writing failed.
    static std::optional<std::string> Serialize(const std::string& path, const std::string& name);
    static std::optional<SandboxCustomCameraProxy> Deserialize(const std::string& pathAndFilename);
    // Keeps the current view if there is no such file.
    static void TryLoad(const std::string& path, const std::string& name);
};
