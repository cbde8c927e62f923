#pragma once

#include <string>
#include <vector>

#include "engine/content/Fields.h"

class RecordArchive;

// Names what it starts: a vehicle, a phase, a boat or plane. Loading finds the kind by the guid.
struct EventUnitProxy {
    std::string m_Guid;

    void SerializeBinary(RecordArchive& archive);
    FIELDS(EventUnitProxy)
};

struct EventStageProxy {
    std::vector<EventUnitProxy> m_Units;

    void SerializeBinary(RecordArchive& archive);
    FIELDS(EventStageProxy)
};

struct EventTimelineProxy {
    std::string m_CheckpointGuid;  // none for the timeline that begins with the run
    std::vector<EventStageProxy> m_Stages;

    void SerializeBinary(RecordArchive& archive);
    FIELDS(EventTimelineProxy)
};
