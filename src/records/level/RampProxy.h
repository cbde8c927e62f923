#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/content/Fields.h"
#include "engine/math/Vector2.h"

class RecordArchive;

struct RampProxy {
    engine::Vector2 m_Pos;
    std::vector<engine::Vector2> m_ControlPoints;  // from the ramp's position
    float m_Height = 0.0f;                         // of the legs, below the lowest point of the deck
    int32_t m_NumSegments = 0;
    int32_t m_SplineType = 0;
    bool m_FlippedVertical = false;
    bool m_FlippedHorizontal = false;
    bool m_HideLegs = false;
    bool m_Solid = false;
    std::vector<engine::Vector2> m_LinePoints;  // the deck as a chain of points in the world
    std::string m_UndoGuid;                     // for the editor's undo, never written

    void SerializeBinary(RecordArchive& archive);
    FIELDS(RampProxy)
};
