#pragma once

// The views of a level: for building, for watching a run, and for each a custom one that the player has moved
// to. The numeric values are stored in profiles.
enum class PointOfViewType : int { BUILD, BUILD_CUSTOM, SIM_CENTER, SIM_RIGHT, SIM_LEFT, SIM_CUSTOM };
