/*
 * Reads and writes a vehicle in four consecutive groups of fields. The grouping has no effect on
 * the order, which is the same for all versions.
 */
#include "records/sim/VehicleProxy.h"

#include "engine/content/FieldValues.h"
#include "records/RecordArchive.h"

void VehicleProxy::SerializeBinary(RecordArchive& archive) {
    archive(m_DisplayName, m_Pos, m_Rot, m_PrefabName);
    // Unused fields such as m_StrengthMethod must keep their place, or everything behind them
    // would be read from the wrong bytes.
    archive(m_TargetSpeed, m_Mass, m_BrakingForceMultiplier, m_StrengthMethod, m_Acceleration, m_MaxSlope,
            m_DesiredAcceleration, m_ShocksMultiplier);
    archive(m_RotationDegrees, m_TimeDelaySeconds, m_IdleOnDownhill, m_Flipped, m_OrderedCheckpoints);
    archive(m_Guid, m_CheckpointGuids);
}

FIELDS_OF(VehicleProxy, m_DisplayName, m_Pos, m_Rot, m_PrefabName, m_TargetSpeed, m_Mass,
          m_BrakingForceMultiplier, m_StrengthMethod, m_Acceleration, m_MaxSlope, m_DesiredAcceleration,
          m_ShocksMultiplier, m_RotationDegrees, m_TimeDelaySeconds, m_IdleOnDownhill, m_Flipped,
          m_OrderedCheckpoints, m_Guid, m_CheckpointGuids)
