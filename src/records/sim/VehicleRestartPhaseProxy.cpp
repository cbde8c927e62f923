/*
 * Reads and writes a restart phase, which names its vehicle by guid.
 */
#include "records/sim/VehicleRestartPhaseProxy.h"

#include "engine/content/FieldValues.h"
#include "records/RecordArchive.h"

void VehicleRestartPhaseProxy::SerializeBinary(RecordArchive& archive) {
    archive(m_TimeDelaySeconds, m_Guid, m_VehicleGuid);
}

FIELDS_OF(VehicleRestartPhaseProxy, m_TimeDelaySeconds, m_Guid, m_VehicleGuid)
