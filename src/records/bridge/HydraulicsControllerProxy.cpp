/*
 * Stores the hydraulics phases of a bridge, each with its pistons and split joints.
 */
#include "records/bridge/HydraulicsControllerProxy.h"

#include "engine/content/FieldValues.h"
#include "records/RecordArchive.h"

void HydraulicsControllerPhaseProxy::SerializeBinary(RecordArchive& archive) {
    archive(m_HydraulicsPhaseGuid, m_PistonGuids);
    if (archive.Since(3)) {
        archive(m_BridgeSplitJoints);
    } else {
        // Older phases have plain strings here. They must be read past to reach the next phase;
        // m_BridgeSplitJoints stays empty.
        archive.Discard<std::vector<std::string>>();
    }
}

void HydraulicsControllerProxy::SerializeBinary(RecordArchive& archive) {
    archive(m_Phases);
}

FIELDS_OF(HydraulicsControllerPhaseProxy, m_HydraulicsPhaseGuid, m_PistonGuids, m_BridgeSplitJoints)
FIELDS_OF(HydraulicsControllerProxy, m_Phases)
