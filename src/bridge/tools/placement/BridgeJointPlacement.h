#pragma once

#include <string>
#include <vector>

#include "bridge/tools/placement/PlacementPlan.h"
#include "engine/math/Color.h"
#include "foundation/ScopedState.h"

class BridgeJointSelector;
namespace engine {
class Line;
struct Ray;
class SceneObject;
class SpriteRenderer;
}  // namespace engine

// The tool that draws edges. A press selects the joint where an edge starts. In each frame from then
// on, PlanPlacement works out what a release would do, and the preview shows it. The release does exactly
// that.
class BridgeJointPlacement {
  public:
    static constexpr float AUTODRAW_DELAY_SECONDS = 0.333f;
    static constexpr float MAX_EDGES_WARNING_DISPLAY_SECONDS = 3.0f;
    static constexpr float PLACEMENT_LINE_Z = -1.9f;
    static constexpr float PLACEMENT_DOT_Z = -2.1f;
    static constexpr int MAX_SELECTION_CIRCLE_DOTS = 132;

    static inline LevelScoped<engine::Ref<BridgeJoint>> m_SelectedJoint{};  // where the next edge starts
    static inline LevelScoped<engine::Ref<BridgeJoint>> m_HoverJoint{};
    static inline LevelScoped<PlacementPlan> m_Plan{};
    // Other names for members of m_Plan.
    static inline auto& m_SnapTraceDotEdge = m_Plan.splitEdge;
    static inline auto& m_TriangulateJoints = m_Plan.triangulateJoints;
    // A split joint's selector on which the press began. A tap changes it, a drag draws from its joint.
    static inline LevelScoped<engine::Ref<BridgeJointSelector>> m_PressedSelector{};
    // The joint pressed last, to recognise a double press.
    static inline LevelScoped<engine::Ref<BridgeJoint>> m_LastClickedJoint{};

    static inline engine::Ref<engine::Line> m_PlacementLine;
    static inline std::vector<engine::Ref<engine::Line>> m_TriangulateLines;
    static inline engine::Ref<engine::SceneObject> m_PlacementDot;
    static inline engine::Ref<engine::SceneObject> m_SnapTraceDot;
    static inline std::vector<engine::Ref<engine::SceneObject>> m_SelectionCircleDots;

    // Press, drag and release, and which joint the player means, in BridgeJointPlacement.cpp.
    static void ProcessClick(engine::Vector2 screenPos);
    // With `preview`, only returns whether the click would be accepted.
    static bool ProcessClickInternal(engine::Vector2 screenPos, bool preview);
    static void ProcessDoubleClickOnJoint(BridgeJoint& joint);
    static void ClearDoubleClickTimer() { m_LastClickedJoint = nullptr; }
    static void MaybeAutoDraw();
    static void CheckForSwitchToMovement();
    static void StartJointMovement();
    static void SelectJoint(BridgeJoint& joint);
    // For a press that means the joint but isn't on it: on its selector, or where the joint was before the
    // camera moved. A tap there builds nothing.
    static void SelectJointForDrag(BridgeJoint& joint);
    static void DeSelectJoint(BridgeJoint& joint);
    static void CancelSelection();
    static bool InPlacementMode();
    // The joint at a point of the screen, or null. Where several overlap under the mouse, the first function
    // returns the one whose centre is nearest, the others the first that the ray hits.
    static BridgeJoint* GetClosestJointIntersectingScreenPos(engine::Vector2 screenPos);
    static BridgeJoint* GetJointUnderRay(const engine::Ray& ray);
    static BridgeJoint* GetJointUnderPos(engine::Vector2 screenPos);

    // Where the new edge ends, and checks for other tools, in PlacementPlan.cpp.
    static engine::Vector3 GetPlacementPos() { return m_Plan.end; }
    static engine::Vector3 GetPlacementDotPos() { return m_Plan.aim; }
    static engine::Vector3 GetPlacementDotPosAfterClick();
    // The pointer's position, or that of the joint under it, but no further from `start` than an edge can
    // reach. The first function also rounds it to the grid.
    static engine::Vector3 CalculateConstrainedEndPoint(engine::Vector3 start);
    static engine::Vector3 CalculateConstrainedEndPointNoGridSnap(engine::Vector3 start);
    static bool AllowPlacement(const BridgeJoint* startJoint, engine::Vector3 placementPos);
    static bool CanCreateJointAtPos(engine::Vector3 pos);
    static void CollectJointsForTriangulation(engine::Vector3 pos, float range);  // in m_TriangulateJoints
    // Whether a road would only replace a road, which is possible without pieces left: both kinds of road
    // share one limit.
    static bool RoadMaterialWillOverdrawRoadMaterial(const BridgeJoint* a, const BridgeJoint* b,
                                                     BridgeMaterialType materialType);
    static bool DesiredEdgeLocationInvalid();  // a vehicle, flag or checkpoint is in the way of a road
    static bool HoveringOnJointInPlacementCircle(engine::Vector3 start);
    static bool TryFormEdgeBetweenJoints(BridgeJoint& selected, BridgeJoint* clicked,
                                         BridgeMaterialType material, bool preview);

    // Changes to the bridge, in BridgeJointPlacementEdits.cpp.
    static void Build(const PlacementPlan& plan);
    static void RemoveReplacedEdge(BridgeEdge& edge);
    // Replaces `edge` by two that meet at the new joint. The half that would end at `origin` is left out,
    // because the edge that was drawn from there takes its place.
    static void SplitEdgeWithNode(BridgeEdge& edge, BridgeJoint& newJoint, const BridgeJoint& origin);
    // Builds the automatic edges from `source` to m_TriangulateJoints.
    static void Triangulate(BridgeJoint* source, BridgeMaterialType material);
    static void MaybeMakeEdgeSliderVisible(const BridgeEdge& edge);
    static void ShowMaxEdgesExceededWarning();
    static bool HasMaterialForSplit(const BridgeEdge& edge, BridgeMaterialType newEdgeMaterial);
    static bool MaterialCanAutoTriangulate(BridgeMaterialType material);

    // The preview, in BridgeJointPlacementPreview.cpp and BridgeJointPlacementTooltip.cpp.
    static void Init();
    static void OnLayoutLoaded();
    static void UpdateManual();
    static void DisablePlacementUI();
    static void UpdatePlacementCrosshairs(engine::Vector3 pos);
    static void UpdatePlacementTooltip();
    static void ShowTooltipAtMagnifier(const std::string& text);  // call it in each frame
    static std::string GetPlacementTooltipText();

  private:
    static bool ClickSelector(engine::Vector2 screenPos);
    static bool ProcessPress(engine::Vector2 screenPos);
    static bool ProcessRelease(engine::Vector2 screenPos);
    static void OnPlacementFailed(const PlacementPlan& plan);
    static bool RegisterPress(BridgeJoint& joint);  // true for the second of a double press
    static bool ShouldAutoDraw();
    static float Reach();  // the maximum length of the selected material

    static void UpdatePlan();
    static bool UpdateHoverJoint();  // returns true if the pointer has reached another joint
    static void MaybePlayHoverAudio();
    static void UpdateSelectionCircleDots();
    static void PositionSelectionCircleDots(float radius);
    static void ShowPlan();
    static void UpdateTriangulateLines(engine::Color color, engine::Color errorColor);
    static void DisableTriangulateLines();
    static void HideTooltip();
    // Shows a message until the next press.
    static void ShowFailureReason(const char* reason, const PlacementPlan& plan);

    static inline LevelScoped<float> m_SelectionPressedSeconds{0.0f};
    static inline LevelScoped<float> m_LastClickedJointTime{0.0f};  // on the clock Time::RealNow
    static inline LevelScoped<float> m_AutoDrawTimer{0.0f};

    static inline engine::Ref<engine::Line> m_PlacementCrosshairs;
    static inline engine::Ref<engine::SpriteRenderer> m_PlacementDotSpriteRenderer;
    static inline engine::Ref<engine::SceneObject> m_SelectionCircleDotsParent;
    static inline float m_SelectionCircleDotsRadius = 0.0f;
};
