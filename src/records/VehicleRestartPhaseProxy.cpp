/*
 * Passes a restart phase's delay and two guids through the archive.
 */
#include "records/VehicleRestartPhaseProxy.h"

#include "records/RecordArchive.h"

void VehicleRestartPhaseProxy::SerializeBinary(RecordArchive& archive) {
    archive(m_TimeDelaySeconds, m_Guid, m_VehicleGuid);
}
