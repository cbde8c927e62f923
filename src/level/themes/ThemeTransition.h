#pragma once

#include <vector>

#include "engine/scene/Ref.h"

namespace engine {
class SceneObject;
}

// The scenery that moves from one parent object to another during a transition.
class TransitionGroup {
  public:
    TransitionGroup(engine::SceneObject& start, engine::SceneObject& end);
    void Interpolate(float t);
    void End();

  private:
    engine::Ref<engine::SceneObject> m_Start, m_End;
    engine::Ref<engine::SceneObject> m_Moving;  // the parent of the scenery meanwhile
};

// Slides the theme's scenery aside, and that of the next or previous level into its place.
class ThemeTransition {
  public:
    static constexpr float TRANSITION_TIME_SECONDS = 0.5f;
    static inline bool m_InProgress = false;

    static void TransitionToNextLevel();
    static void TransitionToPrevLevel();
    static void UpdateManual();

  private:
    static void Start(engine::SceneObject& leavesTo, engine::SceneObject& comesFrom);

    static inline std::vector<TransitionGroup> m_Groups;
    static inline float m_ElapsedSeconds = 0.0f;
};
