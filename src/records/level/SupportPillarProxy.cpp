/*
 * Passes a pillar through the archive; SandboxLayoutData does so only since version 17.
 */
#include "records/level/SupportPillarProxy.h"

#include "engine/content/FieldValues.h"
#include "records/RecordArchive.h"

void SupportPillarProxy::SerializeBinary(RecordArchive& archive) {
    archive(m_Pos, m_Scale, m_PrefabName);
}

FIELDS_OF(SupportPillarProxy, m_Pos, m_Scale, m_PrefabName)
