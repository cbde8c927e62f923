#pragma once

#include <cstdint>

// Which part of a split joint an edge stays with.
enum class SplitJointPart : int32_t {
    A = 0,
    B = 1,
    C = 2,
};
