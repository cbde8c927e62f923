#pragma once

// The views of a level that the camera knows. The numbers are stored in profiles.
enum class PointOfViewType : int { BUILD, BUILD_CUSTOM, SIM_CENTER, SIM_RIGHT, SIM_LEFT, SIM_CUSTOM };
