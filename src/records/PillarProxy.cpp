/*
 * Stores a pillar's three fields with no version check, so their order is fixed.
 */
#include "records/PillarProxy.h"

#include "engine/FieldValues.h"
#include "records/RecordArchive.h"

void PillarProxy::SerializeBinary(RecordArchive& archive) {
    archive(m_Pos, m_Height, m_PrefabName);
}

FIELDS_OF(PillarProxy, m_Pos, m_Height, m_PrefabName)
