/*
 * Stores a flying object's position, scale and template name; m_UndoGuid is left out.
 */
#include "records/level/FlyingObjectProxy.h"

#include "engine/content/FieldValues.h"
#include "records/RecordArchive.h"

void FlyingObjectProxy::SerializeBinary(RecordArchive& archive) {
    archive(m_Pos, m_Scale, m_PrefabName);
}

FIELDS_OF(FlyingObjectProxy, m_Pos, m_Scale, m_PrefabName)
