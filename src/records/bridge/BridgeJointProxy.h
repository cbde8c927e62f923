#pragma once

#include <string>

#include "engine/content/Fields.h"
#include "engine/math/Vector3.h"

class RecordArchive;

// A joint of a saved bridge, or an anchor of the level.
struct BridgeJointProxy {
    engine::Vector3 m_Pos;
    bool m_IsAnchor = false;
    bool m_IsSplit = false;
    std::string m_Guid;

    void SerializeBinary(RecordArchive& archive);
    bool operator==(const BridgeJointProxy&) const = default;
    FIELDS(BridgeJointProxy)
};
