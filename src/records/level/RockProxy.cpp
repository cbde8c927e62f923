/*
 * Stores a rock's position, scale, template name and flip; m_UndoGuid is left out.
 */
#include "records/level/RockProxy.h"

#include "engine/content/FieldValues.h"
#include "records/RecordArchive.h"

void RockProxy::SerializeBinary(RecordArchive& archive) {
    archive(m_Pos, m_Scale, m_PrefabName, m_Flipped);
}

FIELDS_OF(RockProxy, m_Pos, m_Scale, m_PrefabName, m_Flipped)
