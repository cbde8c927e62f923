/*
 * Gives a spring's slider its binary layout, value first and own guid last, and the matching field
 * list.
 */
#include "records/bridge/BridgeSpringProxy.h"

#include "engine/content/FieldValues.h"
#include "records/RecordArchive.h"

void BridgeSpringProxy::SerializeBinary(RecordArchive& archive) {
    archive(m_NormalizedValue, m_NodeA_Guid, m_NodeB_Guid, m_Guid);
}

FIELDS_OF(BridgeSpringProxy, m_NormalizedValue, m_NodeA_Guid, m_NodeB_Guid, m_Guid)
