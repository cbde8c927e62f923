/*
 * Stores a pillar's position, height and template name; m_UndoGuid is left out.
 */
#include "records/level/PillarProxy.h"

#include "engine/content/FieldValues.h"
#include "records/RecordArchive.h"

void PillarProxy::SerializeBinary(RecordArchive& archive) {
    archive(m_Pos, m_Height, m_PrefabName);
}

FIELDS_OF(PillarProxy, m_Pos, m_Height, m_PrefabName)
