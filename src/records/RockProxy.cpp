/*
 * Passes a rock's four fields through the archive in a fixed order.
 */
#include "records/RockProxy.h"

#include "records/RecordArchive.h"

void RockProxy::SerializeBinary(RecordArchive& archive) {
    archive(m_Pos, m_Scale, m_PrefabName, m_Flipped);
}
