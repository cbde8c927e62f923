/*
 * Gives a bridge joint, or an anchor stored as one, its binary layout and field list.
 */
#include "records/bridge/BridgeJointProxy.h"

#include "engine/content/FieldValues.h"
#include "records/RecordArchive.h"

void BridgeJointProxy::SerializeBinary(RecordArchive& archive) {
    archive(m_Pos, m_IsAnchor, m_IsSplit, m_Guid);
}

FIELDS_OF(BridgeJointProxy, m_Pos, m_IsAnchor, m_IsSplit, m_Guid)
