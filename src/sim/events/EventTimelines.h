#pragma once

#include <string>
#include <vector>

#include "engine/math/Vector2.h"
#include "engine/scene/Ref.h"
#include "foundation/ScopedState.h"
#include "records/sim/EventTimelineProxy.h"

namespace engine {
class SceneObject;
}
class Checkpoint;
class EventStage;
class EventTimeline;
class EventUnit;
class VehicleRestartPhase;

// The timelines of the level, which say what starts when during a run. The first one starts with the run,
// every other one when a vehicle reaches its checkpoint.
class EventTimelines {
  public:
    static inline LevelScoped<std::vector<engine::Ref<EventTimeline>>> m_Timelines{};

    static EventTimeline* CreateTimeline();
    static void DestroyCheckpointTimeline(Checkpoint& checkpoint);  // its stages go to the first timeline
    static void RemoveStage(EventStage& stage);
    static void CullEmptyUnits();
    static void Clear();
    static void SetAbsoluteIndexForAllStages();
    static void UpdateGameObjectReferences(const engine::SceneObject& oldObject,
                                           engine::SceneObject& newObject);

    static EventUnit* GetUnitMatchingGameObject(const engine::SceneObject& object);
    static EventUnit* GetUnitMatchingVehicleRestartPhase(const VehicleRestartPhase& phase);
    static EventStage* GetStageWithUnit(const engine::SceneObject& object);
    // The index, within its timeline, of the stage that contains the object.
    static int GetIndexOfUnitSourceObject(const engine::SceneObject& object);
    static std::string GetStageLabelForUnit(const engine::SceneObject& object);
    static bool ContainsHydraulicsPhase();
    static engine::Vector2 GetTotalUnitDimensions();  // columns and rows of icons

    static void StartSimulation();
    static void FixedUpdate_Manual();
    static void Restore();

    static std::vector<EventTimelineProxy> Serialize();
    static void Deserialize(const std::vector<EventTimelineProxy>& proxies);
    static void MaybeAddUnit(EventStage& stage, const EventUnitProxy& proxy);

    // Their display in the event editor, in EventDisplay.cpp.
    static void UpdateManual();
    static void UpdateDividers(engine::SceneObject& parent);
};
