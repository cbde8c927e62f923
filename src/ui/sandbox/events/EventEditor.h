#pragma once

#include "engine/scene/Ref.h"

namespace engine {
class SceneObject;
}
class Checkpoint;
class EventStage;

// Keeps the timelines in step with the level's objects. Nothing can be dragged or selected yet.
class EventEditor {
  public:
    static constexpr float DEFAULT_SCREEN_HEIGHT_NORMALIZED = 0.3f;
    static constexpr float MAX_SCREEN_HEIGHT_NORMALIZED = 0.75f;

    static inline engine::Ref<EventStage> m_PendingStage;

    static void Init();
    static void Clear();
    static void RemoveUnit(engine::SceneObject& source);
    static void UpdateManual() {}
    static void ExitSandbox() {}
    static void DestroyPendingStage() {}
    static void SelectIconMatchingGameObject(const engine::SceneObject&) {}
    static bool SelectedUnitIsVehicleWithCheckpoint(const Checkpoint*) { return false; }
    static bool IsIconMoving() { return false; }
    static bool IsPanning() { return false; }
    static bool IsMovingCollapseBar() { return false; }
    static bool PointerOverEventStages() { return false; }
    static bool PointerOverEventObjects() { return false; }
};
