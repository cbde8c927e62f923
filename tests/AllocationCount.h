#pragma once

#include <cstddef>

// How often anything was allocated since the program started.
size_t AllocationCount();
