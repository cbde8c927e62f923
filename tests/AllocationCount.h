#pragma once

#include <cstddef>

// How often this thread has allocated memory since it started.
size_t AllocationCount();
