/*
 * Reads or writes one joint; the argument order is the byte order.
 */
#include "records/BridgeJointProxy.h"

#include "records/RecordArchive.h"

void BridgeJointProxy::SerializeBinary(RecordArchive& archive) {
    archive(m_Pos, m_IsAnchor, m_IsSplit, m_Guid);
}
