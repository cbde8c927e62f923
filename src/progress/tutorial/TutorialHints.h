#pragma once

#include <vector>

#include "engine/core/Tasks.h"
#include "engine/math/Vector2.h"
#include "engine/scene/Component.h"

namespace engine {
class Line;
}

// An animated hint for a drag: waits at m_StartPos, moves to m_MoveToPos, rests there, and starts again.
class TutorialHint : public engine::Component {
    FIELDS(TutorialHint)
    engine::Vector2 m_StartPos, m_MoveToPos;
    // Seconds of waiting and of moving.
    float m_Delay = 0.5f;
    float m_Time = 0.75f;
    engine::Easing m_EaseType = engine::Easing::Linear;
    // Optional: a selection rectangle from the start to the current position.
    engine::Ref<engine::Line> m_Box;

    void Show(bool shown);
    void Advance(float seconds);

  private:
    float m_Seconds = 0.0f;
};

// Everything that a tutorial draws into the level: animated hints, and ghosts (outlines) of what the player
// has to build.
class TutorialHints : public engine::Component {
    FIELDS(TutorialHints)
    struct GhostEdge {
        engine::Vector2 start, end;
        engine::Ref<engine::Line> line;
    };

    engine::Ref<TutorialHint> m_SelectionBox, m_SelectionLeftHydro, m_SelectionRightHydro;
    engine::Ref<TutorialHint> m_MoveJointTween, m_MoveHydroSliderTween;
    // A ring that turns around the hinge of the drawbridge.
    engine::Ref<engine::SceneObject> m_JointRotationTransform;
    engine::Ref<engine::SceneObject> m_GhostJoint, m_GhostEdge;  // templates for AddJoint and AddEdge
    bool m_IsPaused = false;

    std::vector<engine::Ref<engine::SceneObject>> m_Joints;
    std::vector<GhostEdge> m_Edges;

    void UpdateManual();
    void HideHints();

    void AddJoint(engine::Vector2 place);
    void AddEdge(engine::Vector2 start, engine::Vector2 end);
    bool HasGhostEdge(engine::Vector2 a, engine::Vector2 b) const;  // in either direction
    void RemoveGhostJoint(engine::Vector2 place);
    void RemoveGhostEdge(engine::Vector2 a, engine::Vector2 b);
    bool HasGhosts() const { return !m_Joints.empty() || !m_Edges.empty(); }
};
