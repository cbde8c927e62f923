#pragma once

#include <string>
#include <vector>

#include "engine/math/Vector2.h"
#include "engine/scene/Ref.h"
#include "foundation/Lives.h"
#include "records/sim/EventTimelineProxy.h"

namespace engine {
class SceneObject;
}
class Checkpoint;
class EventStage;
class EventTimeline;
class EventUnit;
class VehicleRestartPhase;

// What starts when during a run. The first timeline starts with it, every other one at its checkpoint.
class EventTimelines {
  public:
    static inline OfLevel<std::vector<engine::Ref<EventTimeline>>> m_Timelines{};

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
    // Of its stage, in its timeline.
    static int GetIndexOfUnitSourceObject(const engine::SceneObject& object);
    static std::string GetStageLabelForUnit(const engine::SceneObject& object);
    static bool ContainsHydraulicsPhase();
    static engine::Vector2 GetTotalUnitDimensions();  // in icons

    static void StartSimulation();
    static void FixedUpdate_Manual();
    static void Restore();

    static std::vector<EventTimelineProxy> Serialize();
    static void Deserialize(const std::vector<EventTimelineProxy>& proxies);
    static void MaybeAddUnit(EventStage& stage, const EventUnitProxy& proxy);

    // Their display: EventDisplay.cpp.
    static void UpdateManual();
    static void UpdateDividers(engine::SceneObject& parent);
};
