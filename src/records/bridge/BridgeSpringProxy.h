#pragma once

#include <string>

#include "engine/content/Fields.h"

class RecordArchive;

// The slider on a spring of a saved bridge.
struct BridgeSpringProxy {
    // Place of the slider between the nodes A (0) and B (1). It sets the spring's free length: 0 is twice the
    // edge's length, 0.5 the edge's length, 1 half of it.
    float m_NormalizedValue = 0.0f;
    std::string m_NodeA_Guid;
    std::string m_NodeB_Guid;
    std::string m_Guid;

    void SerializeBinary(RecordArchive& archive);
    bool operator==(const BridgeSpringProxy&) const = default;
    FIELDS(BridgeSpringProxy)
};
