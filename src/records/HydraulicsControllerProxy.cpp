/*
 * Stores a list of phases, whose last field has another form before version 3.
 */
#include "records/HydraulicsControllerProxy.h"

#include "records/RecordArchive.h"

void HydraulicsControllerPhaseProxy::SerializeBinary(RecordArchive& archive) {
    archive(m_HydraulicsPhaseGuid, m_PistonGuids);
    // Older files hold strings here, which must still be consumed so that the next phase starts at
    // the right byte.
    if (archive.Since(3)) {
        archive(m_BridgeSplitJoints);
    } else {
        archive.Discard<std::vector<std::string>>();
    }
}

void HydraulicsControllerProxy::SerializeBinary(RecordArchive& archive) {
    archive(m_Phases);
}
