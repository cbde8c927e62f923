/*
 * Passes both options through the archive in a fixed order, without any version check.
 */
#include "records/level/SandboxSettingsProxy.h"

#include "engine/content/FieldValues.h"
#include "records/RecordArchive.h"

void SandboxSettingsProxy::SerializeBinary(RecordArchive& archive) {
    archive(m_HydraulicControllerEnabled, m_Unbreakable);
}

FIELDS_OF(SandboxSettingsProxy, m_HydraulicControllerEnabled, m_Unbreakable)
