#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Ref.h"
#include "foundation/Lives.h"
#include "records/bridge/BridgeMaterialType.h"

class BridgeEdge;
class BridgeJoint;
class BridgeJointSelector;
namespace engine {
class Line;
struct Ray;
class SceneObject;
class SpriteRenderer;
}  // namespace engine

// The pen: a press on a joint starts an edge, the release ends it, and in between a preview shows what the
// release would do. A click acts on the preview of the frame before, which is what the player saw.
class BridgeJointPlacement {
  public:
    static constexpr float AUTODRAW_DELAY_SECONDS = 0.333f;
    static constexpr float MAX_EDGES_WARNING_DISPLAY_SECONDS = 3.0f;
    static constexpr float PLACEMENT_LINE_Z = -1.9f;
    static constexpr float PLACEMENT_DOT_Z = -2.1f;
    static constexpr int MAX_SELECTION_CIRCLE_DOTS = 132;

    static inline OfLevel<engine::Ref<BridgeJoint>> m_SelectedJoint{};  // where the next edge starts
    static inline OfLevel<engine::Ref<BridgeJoint>> m_HoverJoint{};
    // Which a new joint would cut in two.
    static inline OfLevel<engine::Ref<BridgeEdge>> m_SnapTraceDotEdge{};
    static inline OfLevel<std::vector<engine::Ref<BridgeJoint>>> m_TriangulateJoints{};
    // To which a triangle would be closed if the material reached that far.
    static inline OfLevel<std::vector<engine::Ref<BridgeJoint>>> m_TooFarForTriangle{};
    static inline OfLevel<const char*> m_WhyTriangleStaysOpen{""};  // a text's key, where one does
    static inline OfLevel<float> m_SelectionPressedSeconds{0.0f};
    // By a finger that may yet draw.
    static inline OfLevel<engine::Ref<BridgeJointSelector>> m_PressedSelector{};
    static inline OfLevel<engine::Ref<BridgeJoint>> m_LastClickedJoint{};
    static inline OfLevel<float> m_LastClickedJointTime{0.0f};
    static inline OfLevel<float> m_AutoDrawTimer{0.0f};
    static inline OfLevel<bool> m_ReleaseWouldDraw{false};  // here, as this frame's preview shows it

    static inline engine::Ref<engine::Line> m_PlacementLine;
    static inline engine::Ref<engine::Line> m_PlacementCrosshairs;
    static inline std::vector<engine::Ref<engine::Line>> m_TriangulateLines;
    static inline engine::Ref<engine::SceneObject> m_PlacementDot;
    static inline engine::Ref<engine::SpriteRenderer> m_PlacementDotSpriteRenderer;
    static inline engine::Ref<engine::SceneObject> m_SnapTraceDot;
    static inline engine::Ref<engine::SceneObject> m_SelectionCircleDotsParent;
    static inline std::vector<engine::Ref<engine::SceneObject>> m_SelectionCircleDots;
    static inline float m_SelectionCircleDotsRadius = 0.0f;

    // Presses and releases. With `preview` nothing changes, and the result says whether it would be accepted.
    static void ProcessClick(engine::Vector2 screenPos);
    static bool ProcessClickInternal(engine::Vector2 screenPos, bool preview);
    static void ProcessDoubleClickOnJoint(BridgeJoint& joint);
    static void ClearDoubleClickTimer() { m_LastClickedJoint = nullptr; }
    static void MaybeAutoDraw();
    static void CheckForSwitchToMovement();
    static void StartJointMovement();
    static void SelectJoint(BridgeJoint& joint);
    static void DeSelectJoint(BridgeJoint& joint);
    static void CancelSelection();

    // Where the edge would end, and whether it may.
    static BridgeJoint* GetClosestJointIntersectingScreenPos(engine::Vector2 screenPos);
    static BridgeJoint* GetJointUnderRay(const engine::Ray& ray);
    static BridgeJoint* GetJointUnderPos(engine::Vector2 screenPos);
    static engine::Vector3 GetPlacementPos();  // the snap dot's while that shows
    static engine::Vector3 GetPlacementDotPos();
    static engine::Vector3 GetPlacementDotPosAfterClick();
    static engine::Vector3 CalculateConstrainedEndPoint(engine::Vector3 start);
    static engine::Vector3 CalculateConstrainedEndPointNoGridSnap(engine::Vector3 start);
    static bool AllowPlacement(const BridgeJoint* startJoint, engine::Vector3 placementPos);
    static bool IsInsideWorldOrShowBounds(engine::Vector3 pos);
    static bool CanCreateJointAtPos(engine::Vector3 pos);
    static bool RoadMaterialWillOverdrawRoadMaterial(const BridgeJoint* a, const BridgeJoint* b,
                                                     BridgeMaterialType materialType);
    static bool DesiredEdgeLocationInvalid();
    static bool HoveringOnJointInPlacementCircle(engine::Vector3 start);
    static bool InPlacementMode();

    // The edits.
    static bool TryFormEdgeBetweenJoints(BridgeJoint& selected, BridgeJoint* clicked,
                                         BridgeMaterialType material, bool preview);
    static void RemoveReplacedEdge(BridgeEdge& edge);  // refunded and recorded
    static void SplitEdgeWithNode(BridgeEdge& edge, BridgeJoint& newJoint, const BridgeJoint& origin);
    static bool HasMaterialForSplit(const BridgeEdge& edge, BridgeMaterialType newEdgeMaterial);
    static bool MaterialCanAutoTriangulate(BridgeMaterialType material);
    static void CollectJointsForTriangulation(engine::Vector3 pos, float range);
    static void CollectTooFarForTriangle(engine::Vector3 pos, float range);
    static void Triangulate(BridgeJoint* source, BridgeMaterialType material);
    static void MaybeMakeEdgeSliderVisible(const BridgeEdge& edge);
    static void ShowMaxEdgesExceededWarning();

    // The preview.
    static void Init();
    static void OnLayoutLoaded();
    static void UpdateManual();
    static void DisablePlacementUI();
    static void UpdatePlacementCrosshairs(engine::Vector3 pos);
    static void UpdatePlacementTooltip();
    static std::string GetPlacementTooltipText();
    static std::string WhyReleaseWouldDrawNothing();

  private:
    static bool ClickSelector(engine::Vector2 screenPos);
    static float Reach();  // of the build material
    static bool IsWithinReach(engine::Vector3 start, engine::Vector3 end);
    static bool MissesJointNarrowly();              // below the pointer: the edge will end beside it
    static bool RegisterPress(BridgeJoint& joint);  // true for the second of a double press
    static bool PointerAsksForAutoDraw();
    static bool FormEdgeToNewJoint(BridgeJoint& from, engine::Vector3 position);
    static void FormEdgeToJoint(BridgeJoint& from, BridgeJoint& to);

    static void UpdateHoverJoint();
    static void MaybePlayHoverAudio();
    static void UpdateSelectionCircleDots();
    static void PositionSelectionCircleDots(float radius);
    // On the placed arc or on an edge, whichever is nearer.
    static std::optional<engine::Vector3> FindSnapPoint(engine::Vector3 start, engine::Vector3 end);
    static void UpdateSnapTraceDot(engine::Vector3 start, engine::Vector3 end);
    static bool WouldReleaseDraw();
    static engine::Color GetPlacementColor();
    static void UpdatePlacementLine(engine::Vector3 start, engine::Vector3 end);
    static void UpdatePlacementDot(engine::Vector3 end);
    static bool PlacementDotIsOnAnyJoint(float threshold);
    static bool PlacementWouldTriangulate();
    static void UpdateTriangulateLines();
    static void ShowTriangulateLine(size_t number, const BridgeJoint& joint, engine::Color color);
    static void DisableTriangulateLines();
    static void HidePlacementTooltip();
    // Why a release hasn't done what was wanted can be read where the piece would be, until the next press.
    static void NoteRefusal(const std::string& reason);
    static void ForgetRefusal();
};
