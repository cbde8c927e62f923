#pragma once

#include <cstdint>

// The kind of object that an event of a timeline starts.
enum class EventUnitType : int32_t {
    NONE = 0,
    HYDRAULICS_PHASE = 1,
    VEHICLE = 2,
    VEHICLE_RESTART_PHASE = 3,
    ZED_AXIS_VEHICLE = 4,
};
