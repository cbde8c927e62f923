/*
 * Gives a bridge edge its binary layout and its field list, whose orders differ.
 */
#include "records/bridge/BridgeEdgeProxy.h"

#include "engine/content/FieldValues.h"
#include "records/RecordArchive.h"

void BridgeEdgeProxy::SerializeBinary(RecordArchive& archive) {
    archive(m_Material, m_NodeA_Guid, m_NodeB_Guid, m_JointAPart, m_JointBPart);
    // Older edges keep an empty guid; BridgeDiff then identifies them by both node guids.
    if (archive.Since(10)) archive(m_Guid);
}

FIELDS_OF(BridgeEdgeProxy, m_Material, m_Guid, m_NodeA_Guid, m_NodeB_Guid, m_JointAPart, m_JointBPart)
