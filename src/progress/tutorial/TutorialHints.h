#pragma once

#include <cstdint>
#include <vector>

#include "engine/core/Tasks.h"
#include "engine/core/Time.h"
#include "engine/math/Vector2.h"
#include "engine/scene/Component.h"

namespace engine {
class Button;
class Line;
}  // namespace engine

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

// Exists only while a tutorial runs. Draws everything that it shows in the level: animated hints, and ghosts
// (outlines) of what the player has to build. Also remembers what is needed until the tutorial ends.
class TutorialHints : public engine::Component {
    FIELDS(TutorialHints)
    struct GhostEdge {
        engine::Vector2 start, end;
        engine::Ref<engine::Line> line;
    };

    // The player's settings that a tutorial overrides.
    struct Switches {
        bool grid, stress, autoTriangulate, autoDraw;
    };

    engine::Ref<TutorialHint> m_SelectionBox, m_SelectionLeftHydro, m_SelectionRightHydro;
    engine::Ref<TutorialHint> m_MoveJointTween, m_MoveHydroSliderTween;
    // A ring that turns around the hinge of the drawbridge.
    engine::Ref<engine::SceneObject> m_JointRotationTransform;
    engine::Ref<engine::SceneObject> m_GhostJoint, m_GhostEdge;  // templates for AddJoint and AddEdge
    bool m_IsPaused = false;

    std::vector<engine::Ref<engine::SceneObject>> m_Joints;
    std::vector<GhostEdge> m_Edges;

    Switches m_SwitchesAtStart{};                           // the player's own
    std::vector<engine::Ref<engine::Button>> m_AllButtons;  // those that each stage enables or disables
    // A new stage cancels an edge that is being drawn, after the tools have run in this frame.
    bool m_CancelPlacementOnLateUpdate = false;
    float m_AutozoomTimer = 0.0f;  // seconds since the close-up of a run began
    // The first stage ignores the press that started the tutorial.
    const int64_t m_FrameOfLoad = engine::Time::FrameCount();

    void UpdateManual();
    void HideHints();

    void AddJoint(engine::Vector2 position);
    void AddEdge(engine::Vector2 start, engine::Vector2 end);
    bool HasGhostEdge(engine::Vector2 a, engine::Vector2 b) const;  // in either direction
    void RemoveGhostJoint(engine::Vector2 position);
    void RemoveGhostEdge(engine::Vector2 a, engine::Vector2 b);
    bool HasGhosts() const { return !m_Joints.empty() || !m_Edges.empty(); }
};
