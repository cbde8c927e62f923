#pragma once

#include <cstdint>

// The numbers are stored in profiles.
enum class ArcShape : int32_t { CURVED = 0, FLAT = 1 };
