/*
 * Stores a joint's split state behind the guid that names the joint.
 */
#include "records/BridgeSplitJointProxy.h"

#include "records/RecordArchive.h"

void BridgeSplitJointProxy::SerializeBinary(RecordArchive& archive) {
    archive(m_BridgeJointGuid, m_SplitJointState);
}
