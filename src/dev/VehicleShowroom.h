#pragma once

#include <string>

// For who draws vehicles: all of them side by side, or one of them from four sides.
namespace VehicleShowroom {

bool Has(const std::string& name);
// False without a picture. No name is all.
[[nodiscard]] bool SavePicture(const std::string& name, const std::string& file);

}  // namespace VehicleShowroom
