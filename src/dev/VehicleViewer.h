#pragma once

#include <string>

#include "engine/core/FileResult.h"

// Draws vehicles for the people who design them: all side by side, or one from four sides.
namespace VehicleViewer {

bool Has(const std::string& name);
// An empty name draws all vehicles. Returns false if no picture was saved.
[[nodiscard]] engine::FileResult SaveScreenshot(const std::string& name, const std::string& file);

}  // namespace VehicleViewer
