/*
 * Stores which joint a hydraulics phase splits, and how, as binary data and as named fields.
 */
#include "records/bridge/BridgeSplitJointProxy.h"

#include "engine/content/FieldValues.h"
#include "records/RecordArchive.h"

void BridgeSplitJointProxy::SerializeBinary(RecordArchive& archive) {
    archive(m_BridgeJointGuid, m_SplitJointState);
}

FIELDS_OF(BridgeSplitJointProxy, m_BridgeJointGuid, m_SplitJointState)
