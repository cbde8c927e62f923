/*
 * Pairs a joint's guid with the way one hydraulics phase splits it.
 */
#pragma once

#include <string>

#include "engine/content/Fields.h"
#include "records/bridge/SplitJointState.h"

class RecordArchive;

// How a hydraulics phase divides one split joint.
struct BridgeSplitJointProxy {
    // BridgeDiff matches entries of a phase by this guid alone.
    std::string m_BridgeJointGuid;
    SplitJointState m_SplitJointState = SplitJointState::ALL_SPLIT;

    void SerializeBinary(RecordArchive& archive);
    bool operator==(const BridgeSplitJointProxy&) const = default;
    FIELDS(BridgeSplitJointProxy)
};
