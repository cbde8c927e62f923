/*
 * Reads and writes a phase's delay and guid, but not its undo id.
 */
#include "records/sim/HydraulicsPhaseProxy.h"

#include "engine/content/FieldValues.h"
#include "records/RecordArchive.h"

void HydraulicsPhaseProxy::SerializeBinary(RecordArchive& archive) {
    archive(m_TimeDelaySeconds, m_Guid);
}

FIELDS_OF(HydraulicsPhaseProxy, m_TimeDelaySeconds, m_Guid)
