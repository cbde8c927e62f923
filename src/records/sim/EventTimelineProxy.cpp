#include "records/sim/EventTimelineProxy.h"

#include "engine/content/FieldValues.h"
#include "records/RecordArchive.h"

void EventUnitProxy::SerializeBinary(RecordArchive& archive) {
    if (archive.Since(7)) {
        archive(m_Guid);
        return;
    }
    // Older files have three guids here, one for each kind of object. The last one that isn't empty counts.
    for (int i = 0; i < 3; i++) {
        std::string guid;
        archive(guid);
        if (!guid.empty()) m_Guid = std::move(guid);
    }
}

void EventStageProxy::SerializeBinary(RecordArchive& archive) {
    archive(m_Units);
}

void EventTimelineProxy::SerializeBinary(RecordArchive& archive) {
    archive(m_CheckpointGuid, m_Stages);
}

FIELDS_OF(EventUnitProxy, m_Guid)
FIELDS_OF(EventStageProxy, m_Units)
FIELDS_OF(EventTimelineProxy, m_CheckpointGuid, m_Stages)
