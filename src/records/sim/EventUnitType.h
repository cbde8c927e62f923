#pragma once

#include <cstdint>

// What a unit of an event stage starts.
enum class EventUnitType : int32_t {
    NONE = 0,
    HYDRAULICS_PHASE = 1,
    VEHICLE = 2,
    VEHICLE_RESTART_PHASE = 3,
    ZED_AXIS_VEHICLE = 4,
};
