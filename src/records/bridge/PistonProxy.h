#pragma once

#include <string>

#include "engine/content/Fields.h"

class RecordArchive;

struct PistonProxy {
    float m_NormalizedValue = 0.0f;  // 0 shrinks the edge to a half, 0.5 keeps it, 1 stretches it by a half
    std::string m_NodeA_Guid;
    std::string m_NodeB_Guid;
    std::string m_Guid;

    // Bridges up to version 7 counted the value from the middle outwards.
    static float FixupNormalizedValue(float value);

    void SerializeBinary(RecordArchive& archive);
    bool operator==(const PistonProxy&) const = default;
    FIELDS(PistonProxy)
};
