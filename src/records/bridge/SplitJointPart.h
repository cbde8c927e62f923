#pragma once

#include <cstdint>

// A split joint comes apart into up to three parts. Each edge is attached to one of them.
enum class SplitJointPart : int32_t {
    A = 0,
    B = 1,
    C = 2,
};
