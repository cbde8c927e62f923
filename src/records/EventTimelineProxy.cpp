#include "records/EventTimelineProxy.h"

#include "records/RecordArchive.h"

void EventUnitProxy::SerializeBinary(RecordArchive& archive) {
    if (archive.Since(7)) {
        archive(m_Guid);
        return;
    }
    // A guid for each kind of object once stood here, of which the last one given counts.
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
