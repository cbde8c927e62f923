/*
 * Passes the two sandbox switches through the archive, hydraulic controller first.
 */
#include "records/SandboxSettingsProxy.h"

#include "records/RecordArchive.h"

void SandboxSettingsProxy::SerializeBinary(RecordArchive& archive) {
    archive(m_HydraulicControllerEnabled, m_Unbreakable);
}
