#pragma once

#include <cstdint>

// The shapes of an arc in the trace tool. Their numbers are stored in profiles, so never change them.
enum class ArcShape : int32_t { CURVED = 0, FLAT = 1 };
