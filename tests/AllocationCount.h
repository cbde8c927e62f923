#pragma once

#include <cstddef>

// How often the program has allocated memory since it started.
size_t AllocationCount();
