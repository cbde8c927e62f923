#pragma once

#include <string>
#include <vector>

#include "engine/content/Fields.h"
#include "records/bridge/BridgeSplitJointProxy.h"

class RecordArchive;

// What one hydraulics phase moves and takes apart.
struct HydraulicsControllerPhaseProxy {
    std::string m_HydraulicsPhaseGuid;
    std::vector<std::string> m_PistonGuids;
    std::vector<BridgeSplitJointProxy> m_BridgeSplitJoints;

    void SerializeBinary(RecordArchive& archive);
    bool operator==(const HydraulicsControllerPhaseProxy&) const = default;
    FIELDS(HydraulicsControllerPhaseProxy)
};

struct HydraulicsControllerProxy {
    std::vector<HydraulicsControllerPhaseProxy> m_Phases;

    void SerializeBinary(RecordArchive& archive);
    bool operator==(const HydraulicsControllerProxy&) const = default;
    FIELDS(HydraulicsControllerProxy)
};
