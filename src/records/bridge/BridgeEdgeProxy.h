#pragma once

#include <string>

#include "engine/content/Fields.h"
#include "records/bridge/BridgeMaterialType.h"
#include "records/bridge/SplitJointPart.h"

class RecordArchive;

struct BridgeEdgeProxy {
    BridgeMaterialType m_Material = BridgeMaterialType::INVALID;
    std::string m_Guid;  // none in bridges before version 10
    std::string m_NodeA_Guid;
    std::string m_NodeB_Guid;
    SplitJointPart m_JointAPart = SplitJointPart::A;
    SplitJointPart m_JointBPart = SplitJointPart::A;

    void SerializeBinary(RecordArchive& archive);
    bool operator==(const BridgeEdgeProxy&) const = default;
    FIELDS(BridgeEdgeProxy)
};
