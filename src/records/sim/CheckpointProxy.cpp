/*
 * Reads and writes a checkpoint, which refers to its vehicle and restart phase by guid. Timelines
 * refer to m_Guid in the same way.
 */
#include "records/sim/CheckpointProxy.h"

#include "engine/content/FieldValues.h"
#include "records/RecordArchive.h"

void CheckpointProxy::SerializeBinary(RecordArchive& archive) {
    archive(m_Pos, m_PrefabName, m_VehicleGuid, m_VehicleRestartPhaseGuid, m_TriggerTimeline, m_StopVehicle,
            m_ReverseVehicleOnRestart, m_Guid);
}

FIELDS_OF(CheckpointProxy, m_Pos, m_PrefabName, m_VehicleGuid, m_VehicleRestartPhaseGuid, m_TriggerTimeline,
          m_StopVehicle, m_ReverseVehicleOnRestart, m_Guid)
