#pragma once

#include <string>
#include <vector>

#include "engine/content/Fields.h"
#include "records/bridge/BridgeSplitJointProxy.h"

class RecordArchive;

// The pistons that one hydraulics phase moves, and the joints that it splits.
struct HydraulicsControllerPhaseProxy {
    std::string m_HydraulicsPhaseGuid;
    std::vector<std::string> m_PistonGuids;
    std::vector<BridgeSplitJointProxy> m_BridgeSplitJoints;

    void SerializeBinary(RecordArchive& archive);
    bool operator==(const HydraulicsControllerPhaseProxy&) const = default;
    FIELDS(HydraulicsControllerPhaseProxy)
};

// The assignment of a saved bridge's pistons and split joints to the level's hydraulics phases.
struct HydraulicsControllerProxy {
    std::vector<HydraulicsControllerPhaseProxy> m_Phases;

    void SerializeBinary(RecordArchive& archive);
    bool operator==(const HydraulicsControllerProxy&) const = default;
    FIELDS(HydraulicsControllerProxy)
};
