#pragma once

#include <string>

#include "engine/content/Fields.h"

class RecordArchive;

// The slider on a hydraulic edge of a saved bridge, which tells how far the edge shrinks or stretches.
struct PistonProxy {
    float m_NormalizedValue = 0.0f;  // 0 halves the edge's length, 0.5 keeps it, 1 adds a half to it
    std::string m_NodeA_Guid;
    std::string m_NodeB_Guid;
    std::string m_Guid;

    // Converts a value from a bridge before version 8, where 0.5 meant the shortest edge, and both 0 and 1
    // the longest.
    static float FixupNormalizedValue(float value);

    void SerializeBinary(RecordArchive& archive);
    bool operator==(const PistonProxy&) const = default;
    FIELDS(PistonProxy)
};
