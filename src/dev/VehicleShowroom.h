#pragma once

#include <string>

// For who draws vehicles: all of them side by side, or one of them from four sides.
namespace VehicleShowroom {

// False for a name that no vehicle has, and without a picture. No name is all.
[[nodiscard]] bool SavePicture(const std::string& name, const std::string& file);

}  // namespace VehicleShowroom
