#pragma once

#include <cstdint>

// The parts of a split joint that a hydraulics phase separates from the others.
enum class SplitJointState : int32_t {
    ALL_SPLIT = 0,
    NONE_SPLIT = 1,
    A_SPLIT_ONLY = 2,
    B_SPLIT_ONLY = 3,
    C_SPLIT_ONLY = 4,
};
