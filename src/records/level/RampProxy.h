#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/content/Fields.h"
#include "engine/math/Vector2.h"

class RecordArchive;

// A ramp of a saved level.
struct RampProxy {
    engine::Vector2 m_Pos;
    std::vector<engine::Vector2> m_ControlPoints;  // relative to m_Pos
    float m_Height = 0.0f;                         // height of the legs below the deck's lowest point
    int32_t m_NumSegments = 0;
    int32_t m_SplineType = 0;  // an engine::SplineKind
    bool m_FlippedVertical = false;
    bool m_FlippedHorizontal = false;
    bool m_HideLegs = false;
    bool m_Solid = false;
    std::vector<engine::Vector2> m_LinePoints;  // points along the deck, in world coordinates
    std::string m_UndoGuid;                     // identifies the ramp for the editor's undo; never saved

    void SerializeBinary(RecordArchive& archive);
    FIELDS(RampProxy)
};
