#pragma once

#include <string>
#include <vector>

#include "engine/content/Fields.h"

class RecordArchive;

// The object that an event starts: a vehicle, a hydraulics or restart phase, a boat or a plane. Its kind
// isn't saved, but found by the guid.
struct EventUnitProxy {
    std::string m_Guid;

    void SerializeBinary(RecordArchive& archive);
    FIELDS(EventUnitProxy)
};

// Events that start at the same time. The stages of a timeline run one after the other.
struct EventStageProxy {
    std::vector<EventUnitProxy> m_Units;

    void SerializeBinary(RecordArchive& archive);
    FIELDS(EventStageProxy)
};

// The order in which a level's vehicles and phases start.
struct EventTimelineProxy {
    // Empty for the timeline that begins with the run; the others begin at their checkpoint.
    std::string m_CheckpointGuid;
    std::vector<EventStageProxy> m_Stages;

    void SerializeBinary(RecordArchive& archive);
    FIELDS(EventTimelineProxy)
};
