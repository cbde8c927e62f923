/*
 * Stores the delay before the guid; swapping them would misread existing files.
 */
#include "records/HydraulicsPhaseProxy.h"

#include "records/RecordArchive.h"

void HydraulicsPhaseProxy::SerializeBinary(RecordArchive& archive) {
    archive(m_TimeDelaySeconds, m_Guid);
}
