#pragma once

#include <vector>

#include "bridge/tools/selectors/BridgeJointSelector.h"
#include "foundation/ScopedState.h"

class SplitJointNumber;
namespace engine {
class Line;
}

// The registry of all selectors: the numbers on the edges at a split joint, which tell to which part of the
// joint an edge belongs (see BridgeJointSelector). They are in the order of their creation.
class BridgeJointSelectors {
  public:
    // The scales of selectors on road and on other materials.
    static constexpr engine::Vector3 SCALE_ROAD{0.6f, 0.6f, 1.0f};
    static constexpr engine::Vector3 SCALE_NONROAD{0.5f, 0.5f, 1.0f};

    static inline std::vector<BridgeJointSelector*> m_Selectors;  // they remove themselves when destroyed

    // An experiment for developers, in BridgeJointSelectorsHover.cpp: only the joint under the pointer shows
    // its selectors, at any zoom, with a circle around them. The game never switches it on.
    static constexpr int NUM_CIRCLE_SEGMENTS = 64;
    static constexpr float CIRCLE_RADIUS = 2.0f;
    static inline bool m_DebugSplitJointHoverTest = false;
    static inline bool m_DebugSplitJointHoverCircle = false;
    static inline float m_DebugSplitJointHoverTime = 0.0f;
    static inline float m_DebugSplitJointPersistTime = 0.5f;

    static void Init() {}  // nothing to prepare
    static void OnLayoutLoaded();
    static BridgeJointSelector* Create(BridgeEdge& edge, BridgeJointSelectorSide side);
    static void UpdateManual();
    static void UpdateHighlightState();
    static void RefreshVisibility();

    static BridgeJointSelector* GetUnderPos(engine::Vector2 screenPos);
    static bool CycleUnderMouse(engine::Vector2 screenPos, bool forward);  // returns false if none is there
    // Whether a selector of another edge, or a joint at neither end of this edge, is nearer than `threshold`.
    static bool SelectorOverlapsOtherSelectors(const BridgeJointSelector& selector, float threshold);
    static SplitJointNumber* SplitJointNumberUnderMouse(engine::Vector2 screenPos);
    static BridgeJointSelector* GetMovingSelector();  // the first one at the joint that the player moves

    // The experiment.
    static void LateUpdateManual();
    static void MakeCircle(engine::Vector3 center, float radius);
    static void CancelCircle();
    static void EnableAllJointSelectors();
    static void DisableAllJointSelectors();
    static void ShowJointSelectorsOnlyForJoint(const BridgeJoint& joint);
    static BridgeJoint* GetJointUnderMouse();
    static bool JointIsValidForShowingJointSelectors(const BridgeJoint* joint);

  private:
    static void UpdateCircleTimer();

    static inline engine::Ref<engine::Line> m_Circle;
    static inline LevelScoped<engine::Ref<BridgeJoint>> m_JointUnderMouse{};
    static inline LevelScoped<engine::Ref<BridgeJoint>> m_JointForCircle{};
    static inline LevelScoped<float> m_NumSecondsJointUnderMouse{0.0f};
    static inline LevelScoped<float> m_PersistUntilTimer{0.0f};
};
