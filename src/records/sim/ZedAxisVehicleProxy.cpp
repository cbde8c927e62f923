/*
 * Reads and writes a boat or plane; levels have these since version 7.
 */
#include "records/sim/ZedAxisVehicleProxy.h"

#include "engine/content/FieldValues.h"
#include "records/RecordArchive.h"

void ZedAxisVehicleProxy::SerializeBinary(RecordArchive& archive) {
    archive(m_Pos, m_PrefabName, m_Guid, m_TimeDelaySeconds);
    // Only version 7 lacks the speed, which then stays 0.
    if (archive.Since(8)) archive(m_Speed);
    if (archive.Since(26)) archive(m_Rot, m_RotationDegrees);
}

FIELDS_OF(ZedAxisVehicleProxy, m_Pos, m_Rot, m_PrefabName, m_Guid, m_TimeDelaySeconds, m_Speed,
          m_RotationDegrees)
