/*
 * Passes the callbacks of a component on to DeterminismLog::LogEvent, each as its own event type.
 * These types are all among those that LogEvent drops until the first step of a run is recorded.
 */
#include "physics/debug/LoggingWorldObject.h"

#include "engine/content/FieldValues.h"
#include "physics/debug/DeterminismLog.h"

namespace KeloPhysics {

FIELDS_OF_DERIVED(LoggingWorldObject, WorldObject)

void LoggingWorldObject::Created() {
    WorldObject::Created();
    DeterminismLog::LogEvent(this, EventType::Wake);
}
void LoggingWorldObject::Started() {
    DeterminismLog::LogEvent(this, EventType::FirstFrame);
}
void LoggingWorldObject::Enabled() {
    DeterminismLog::LogEvent(this, EventType::Enable);
}
void LoggingWorldObject::Disabled() {
    DeterminismLog::LogEvent(this, EventType::Disable);
}
void LoggingWorldObject::Destroyed() {
    DeterminismLog::LogEvent(this, EventType::Destroy);
}

}  // namespace KeloPhysics
