#pragma once

#include <optional>
#include <string>

#include "records/level/SandboxCustomCameraProxy.h"

// Saves and loads views of the main camera as small files. The main menu uses them to frame its levels.
class SandboxCustomCamera {
  public:
    static constexpr const char* FILE_EXTENSION = ".camera";

    static std::string AddFileExtension(const std::string& filename);
    // Writes the current view into the folder. Returns the path of the file, or none if that has failed.
    static std::optional<std::string> Serialize(const std::string& path, const std::string& name);
    static std::optional<SandboxCustomCameraProxy> Deserialize(const std::string& pathAndFilename);
    // Does nothing if there is no such file.
    static void TryLoad(const std::string& path, const std::string& name);
};
