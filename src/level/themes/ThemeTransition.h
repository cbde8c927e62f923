#pragma once

#include <vector>

#include "engine/scene/Ref.h"

namespace engine {
class SceneObject;
}

// Moves all children of the object `start` to the object `end`, and slides them to its position meanwhile.
class TransitionGroup {
  public:
    TransitionGroup(engine::SceneObject& start, engine::SceneObject& end);
    void Interpolate(float t);
    void End();

  private:
    engine::Ref<engine::SceneObject> m_Start, m_End;
    engine::Ref<engine::SceneObject> m_Moving;  // the children's parent during the transition
};

// Slides the scenery of the current level away, and that of the next or previous level into its place.
// Nothing starts such a transition at present.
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
