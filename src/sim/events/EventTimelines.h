#pragma once

namespace engine {
class SceneObject;
}

// What starts when during a run.
class EventTimelines {
  public:
    static void StartSimulation();
    static void RemoveUnit(const engine::SceneObject&) {}
};
