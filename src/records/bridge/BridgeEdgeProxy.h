#pragma once

#include <string>

#include "engine/content/Fields.h"
#include "records/bridge/BridgeMaterialType.h"
#include "records/bridge/SplitJointPart.h"

class RecordArchive;

// A road, beam, rope or other edge of a saved bridge.
struct BridgeEdgeProxy {
    BridgeMaterialType m_Material = BridgeMaterialType::INVALID;
    std::string m_Guid;  // empty in bridges before version 10
    std::string m_NodeA_Guid;
    std::string m_NodeB_Guid;
    SplitJointPart m_JointAPart = SplitJointPart::A;
    SplitJointPart m_JointBPart = SplitJointPart::A;

    void SerializeBinary(RecordArchive& archive);
    bool operator==(const BridgeEdgeProxy&) const = default;
    FIELDS(BridgeEdgeProxy)
};
