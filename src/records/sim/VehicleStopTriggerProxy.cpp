/*
 * Reads and writes a flag, with the vehicle it concerns given by guid. The undo id is left out.
 */
#include "records/sim/VehicleStopTriggerProxy.h"

#include "engine/content/FieldValues.h"
#include "records/RecordArchive.h"

void VehicleStopTriggerProxy::SerializeBinary(RecordArchive& archive) {
    archive(m_Pos, m_Rot, m_Height, m_RotationDegrees, m_Flipped, m_PrefabName, m_StopVehicleGuid);
}

FIELDS_OF(VehicleStopTriggerProxy, m_Pos, m_Rot, m_Height, m_RotationDegrees, m_Flipped, m_PrefabName,
          m_StopVehicleGuid)
