#include <algorithm>
#include <cmath>
#include <optional>

#include "bridge/Bridge.h"
#include "bridge/BridgeMaterials.h"
#include "bridge/Budget.h"
#include "bridge/actuators/BridgeSprings.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/ToolLines.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "bridge/tools/trace/ArcTracer.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/render/Line.h"
#include "foundation/Prefabs.h"
#include "foundation/scene/Show.h"
#include "foundation/utils/UtilsLayers.h"
#include "game/GameSettings.h"
#include "game/build/GameToolMode.h"
#include "game/input/GameInput.h"
#include "physics/math/UtilsGeometry.h"
#include "progress/Profile.h"
#include "ui/GameUI.h"
#include "ui/build/stages/Panel_HydraulicsController.h"
#include "view/Cameras.h"
#include "view/audio/InterfaceAudio.h"

// What the player sees of the edge before it is there. All of it is made once, and only moved from then on.

using engine::Line;
using engine::SceneObject;
using engine::Vector2;
using engine::Vector3;

namespace {

SceneObject& KeptAndHidden(SceneObject& object) {
    object.SetActive(false);
    object.KeepAcrossScenes();
    return object;
}

SceneObject* CreateDot(const SceneObject* prefab) {
    return prefab ? &KeptAndHidden(SceneObject::Copy(*prefab)) : nullptr;
}

Line& CreatePlacementLine() {
    return ToolLines::MakeDashed("PlacementLine", Utils::DEFAULT_LAYER);
}

Line& CreatePlacementCrosshairs() {
    const engine::Color color = GameUI::m_Instance->m_PlacementCrosshairsColor;
    Line& line = ToolLines::Make("PlacementCrosshairs", Utils::EDGE_LAYER, color);
    line.m_IsContinuous = false;
    return line;
}

// Its dashes crawl towards the end.
void ShowDashedLine(Line& line, Vector3 start, Vector3 end, float width, engine::Color color) {
    constexpr float Depth = BridgeJointPlacement::PLACEMENT_LINE_Z;
    const float crawled = GameUI::m_Instance->m_PlacementLineAnimSpeed * engine::Time::UnscaledNow();
    line.m_Points = {{start.XY(), Depth}, {end.XY(), Depth}};
    line.m_Width = width;
    line.m_TextureOffset = std::fmod(-crawled, 1.0f);
    line.m_Color = color;
    ToolLines::Show(&line, true);
}

bool PointerCanHover() {
    const GameToolModeType mode = GameToolMode::GetMode();
    if (mode == GameToolModeType::ERASE || Panel_HydraulicsController::IsOpen() ||
        GameUI::IsPointerOverGameObject() || Pistons::m_SliderFollowingMouse ||
        BridgeSprings::m_SliderFollowingMouse)
        return false;
    // A slider goes first, unless it is of no use to what the player is doing.
    return mode == GameToolModeType::MOVE || BridgeJointPlacement::m_SelectedJoint ||
           !(Pistons::MouseIsOverPistonSlider() || BridgeSprings::MouseIsOverSpringSlider());
}

}  // namespace

void BridgeJointPlacement::Init() {
    const Prefabs& prefabs = Prefabs::Instance();
    m_PlacementDot = CreateDot(prefabs.m_PlacementDot);
    if (m_PlacementDot) m_PlacementDotSpriteRenderer = m_PlacementDot->GetBelow<engine::SpriteRenderer>(true);
    m_SnapTraceDot = CreateDot(prefabs.m_SnapDot);
    m_SelectionCircleDotsParent = &KeptAndHidden(SceneObject::Make("SelectionCircleDotsParent"));
    m_SelectionCircleDots.clear();
    for (int i = 0; prefabs.m_SelectionCircleDot && i < MAX_SELECTION_CIRCLE_DOTS; i++)
        m_SelectionCircleDots.emplace_back(
            &SceneObject::Copy(*prefabs.m_SelectionCircleDot, m_SelectionCircleDotsParent));
}

void BridgeJointPlacement::OnLayoutLoaded() {
    ToolLines::Destroy(m_PlacementLine);
    ToolLines::Destroy(m_PlacementCrosshairs);
    if (!GameUI::m_Instance) return;
    m_PlacementLine = &CreatePlacementLine();
    m_PlacementCrosshairs = &CreatePlacementCrosshairs();
}

void BridgeJointPlacement::UpdateManual() {
    if (!Cameras::MainCamera()) return;
    UpdateHoverJoint();
    if (!m_SelectedJoint || !m_SelectedJoint->IsActive() || BridgeTrace::IsTracingActive() || !m_PlacementDot)
        return DisablePlacementUI();
    UpdateSelectionCircleDots();

    const Vector3 start(m_SelectedJoint->Position().XY(), PLACEMENT_LINE_Z);
    Vector3 end = CalculateConstrainedEndPointNoGridSnap(start);
    UpdateSnapTraceDot(start, end);
    if (!IsShown(m_SnapTraceDot)) end = CalculateConstrainedEndPoint(start);
    UpdatePlacementDot(end);
    UpdatePlacementLine(start, end);
    UpdatePlacementCrosshairs(end);
    UpdateTriangulateLines();
    UpdatePlacementTooltip();
    MaybeAutoDraw();
    CheckForSwitchToMovement();
}

void BridgeJointPlacement::DisablePlacementUI() {
    ToolLines::Show(m_PlacementLine, false);
    ToolLines::Show(m_PlacementCrosshairs, false);
    Show(m_PlacementDot, false);
    Show(m_SnapTraceDot, false);
    Show(m_SelectionCircleDotsParent, false);
    DisableTriangulateLines();
    HidePlacementTooltip();
}

void BridgeJointPlacement::UpdateHoverJoint() {
    BridgeJoint* before = m_HoverJoint;
    if (before) before->EndHover();
    m_HoverJoint = GetJointUnderPos(GameInput::GetMousePosition());
    if (m_HoverJoint && !PointerCanHover()) m_HoverJoint = nullptr;
    if (!m_HoverJoint) return;
    m_HoverJoint->StartHover();
    if (m_HoverJoint != before) MaybePlayHoverAudio();
}

// The sound says that letting go here would join.
void BridgeJointPlacement::MaybePlayHoverAudio() {
    const bool endsArc = BridgeTrace::IsTracingActive() && BridgeTrace::TracingFollowsMouse() &&
                         BridgeTrace::IsLongEnoughToPlace();
    const auto endsEdge = [] {
        return m_SelectedJoint && AllowPlacement(m_SelectedJoint, GetPlacementDotPos()) &&
               m_HoverJoint != m_SelectedJoint &&
               BridgeEdges::CanFormEdgeBetweenJoints(nullptr, m_SelectedJoint, m_HoverJoint,
                                                     Bridge::m_BuildMaterialType);
    };
    if (endsArc || endsEdge()) InterfaceAudio::Play("ui_build_hover");
}

void BridgeJointPlacement::UpdateSelectionCircleDots() {
    const BridgeMaterial* material = BridgeMaterials::GetMaterial(Bridge::m_BuildMaterialType);
    SceneObject& circle = *m_SelectionCircleDotsParent;
    if (!material || material->HasUnlimitedLength()) return circle.SetActive(false);
    circle.transform.SetPosition(m_SelectedJoint->Position());
    if (!circle.IsActive() || !engine::Approximately(Reach(), m_SelectionCircleDotsRadius))
        PositionSelectionCircleDots(Reach());
    circle.SetActive(true);
    const float speed = GameUI::m_Instance->m_SelectionCircleDotsRotateDegreesPerSecond;
    circle.transform.Rotate({0.0f, 0.0f, 1.0f}, -engine::Time::UnscaledFrameTime() * speed);
}

void BridgeJointPlacement::PositionSelectionCircleDots(float radius) {
    constexpr float Spacing = 0.3f, FullTurn = 2.0f * engine::Pi;
    m_SelectionCircleDotsRadius = radius;
    // Around a wide circle the dots stand further apart, for there are no more of them.
    const float step = std::max(Spacing / radius, FullTurn / MAX_SELECTION_CIRCLE_DOTS);
    const int count = engine::RoundToInt(FullTurn / step);
    int number = 0;
    for (SceneObject* dot : m_SelectionCircleDots) {
        const float angle = step * static_cast<float>(number);
        dot->transform.SetLocalPosition({engine::Sin(angle) * radius, engine::Cos(angle) * radius});
        dot->SetActive(number++ < count);
    }
}

std::optional<Vector3> BridgeJointPlacement::FindSnapPoint(Vector3 start, Vector3 end) {
    std::optional<Vector3> point;
    if (BridgeTrace::IsTraceLinePlaced())
        point = BridgeTrace::m_ArcTracer->ClosestPointOnLineTo(end, start, Reach());

    BridgeEdge* edge = Profile::m_EdgeBisectEnabled ? BridgeEdges::GetClosestEdgeToPos(end) : nullptr;
    if (!edge || edge->HasJoint(m_SelectedJoint) || !HasMaterialForSplit(*edge, Bridge::m_BuildMaterialType))
        return point;
    const Vector3 onEdge =
        Utils::NearestPointOnLineSegment(edge->m_JointA->Position(), edge->m_JointB->Position(), end);
    if (point && Distance(point->XY(), end.XY()) <= Distance(onEdge.XY(), end.XY())) return point;
    m_SnapTraceDotEdge = edge;
    return onEdge;
}

void BridgeJointPlacement::UpdateSnapTraceDot(Vector3 start, Vector3 end) {
    constexpr float Tolerance = 0.001f;
    Show(m_SnapTraceDot, false);
    m_SnapTraceDotEdge = nullptr;
    const std::optional<Vector3> found = m_SnapTraceDot ? FindSnapPoint(start, end) : std::nullopt;
    if (!found) return;
    const BridgeJoint* joint =
        BridgeJoints::FindClosestJointWithin(found->XY(), GameSettings::NodeRadius() - Tolerance);
    const Vector2 point = joint ? joint->Position().XY() : found->XY();
    const float pull = m_SnapTraceDotEdge ? GameSettings::NodeRadius() : GameSettings::NodeDiameter();
    if (Distance(point, end.XY()) > pull || !IsWithinReach(start, point)) return;
    // The rules read the place from the dot while it shows.
    m_SnapTraceDot->transform.SetPosition({point, PLACEMENT_DOT_Z});
    m_SnapTraceDot->SetActive(true);
    if (!CanCreateJointAtPos(point)) m_SnapTraceDot->SetActive(false);
}

bool BridgeJointPlacement::WouldReleaseDraw() {
    if (!AllowPlacement(m_SelectedJoint, GetPlacementDotPos())) return false;
    const Vector3 start = m_SelectedJoint->Position();
    const bool isStillOnStart = Distance(start.XY(), GetPlacementPos().XY()) <= GameSettings::NodeDiameter();
    return isStillOnStart || ProcessClickInternal(GameInput::GetMousePosition(), true);
}

engine::Color BridgeJointPlacement::GetPlacementColor() {
    return m_ReleaseWouldDraw ? GameUI::PlacementLineColor() : GameUI::PlacementLineErrorColor();
}

void BridgeJointPlacement::UpdatePlacementDot(Vector3 end) {
    m_PlacementDot->transform.SetPosition({end.XY(), PLACEMENT_DOT_Z});
    m_PlacementDot->SetActive(true);
    m_ReleaseWouldDraw = WouldReleaseDraw();
    Tint(m_PlacementDotSpriteRenderer, GetPlacementColor());
}

void BridgeJointPlacement::UpdatePlacementLine(Vector3 start, Vector3 end) {
    if (m_PlacementLine)
        ShowDashedLine(*m_PlacementLine, start, end, 2.0f * ToolLines::DashedWidth(), GetPlacementColor());
}

void BridgeJointPlacement::UpdatePlacementCrosshairs(Vector3 pos) {
    constexpr float Width = 30.0f;
    if (!m_PlacementCrosshairs) return;
    // As many metres as the screen has pixels: their ends are never in sight.
    const Vector2 half = engine::Screen::Size() / 2.0f;
    const Vector3 middle(pos.XY(), PLACEMENT_LINE_Z), up(0.0f, half.y), right(half.x, 0.0f);
    m_PlacementCrosshairs->m_Points = {middle + up, middle - up, middle + right, middle - right};
    m_PlacementCrosshairs->m_Width = ToolLines::WidthAtZoom(Width);
    ToolLines::Show(m_PlacementCrosshairs, true);
}

bool BridgeJointPlacement::PlacementWouldTriangulate() {
    return Profile::m_AutoTriangulateEnabled && m_PlacementLine &&
           MaterialCanAutoTriangulate(Bridge::m_BuildMaterialType) && m_ReleaseWouldDraw &&
           !PlacementDotIsOnAnyJoint(GameSettings::NodeDiameter());
}

bool BridgeJointPlacement::PlacementDotIsOnAnyJoint(float threshold) {
    return BridgeJoints::JointOverlapsPosition(GetPlacementDotPos(), threshold);
}

void BridgeJointPlacement::UpdateTriangulateLines() {
    DisableTriangulateLines();
    m_TriangulateJoints.clear();
    m_TooFarForTriangle.clear();
    m_WhyTriangleStaysOpen = "";
    size_t number = 0;
    // What is missing to the joint below the pointer.
    if (m_HoverJoint && !IsWithinReach(m_SelectedJoint->Position(), m_HoverJoint->Position()))
        ShowTriangulateLine(number++, *m_HoverJoint, GameUI::PlacementLineErrorColor());
    if (!PlacementWouldTriangulate()) return;
    CollectJointsForTriangulation(GetPlacementDotPos(), Reach());
    CollectTooFarForTriangle(GetPlacementDotPos(), Reach());
    // The halves of an edge that is cut lead to its ends anyway, and cost nothing more.
    if (IsShown(m_SnapTraceDot) && m_SnapTraceDotEdge)
        std::erase_if(m_TriangulateJoints,
                      [](const BridgeJoint* joint) { return m_SnapTraceDotEdge->HasJoint(joint); });
    for (const BridgeJoint* joint : m_TooFarForTriangle) {
        ShowTriangulateLine(number++, *joint, GameUI::PlacementLineErrorColor());
        m_WhyTriangleStaysOpen = "UI_OUT_OF_REACH";
    }
    // The pen's own edge comes first, and then each takes its share.
    const BridgeMaterialType material = Bridge::m_BuildMaterialType;
    const float price = BridgeMaterials::GetMaterial(material)->m_PricePerMeter;
    float cost = Budget::m_BridgeCost + price * Distance(m_SelectedJoint->Position(), GetPlacementPos());
    int left = Budget::GetMaterialLeft(material) - 1;
    std::erase_if(m_TriangulateJoints, [&](const BridgeJoint* joint) {
        const float costWithIt = cost + price * Distance(joint->Position(), GetPlacementDotPos());
        const bool isAffordable = Budget::CanAfford(costWithIt);
        const bool isClosed = left > 0 && isAffordable;
        ShowTriangulateLine(number++, *joint,
                            isClosed ? GameUI::PlacementLineColor() : GameUI::PlacementLineErrorColor());
        if (!isClosed) {
            m_WhyTriangleStaysOpen = isAffordable ? "UI_NONE_LEFT" : "UI_TOO_EXPENSIVE";
            return true;
        }
        cost = costWithIt;
        left--;
        return false;
    });
}

void BridgeJointPlacement::ShowTriangulateLine(size_t number, const BridgeJoint& joint, engine::Color color) {
    m_TriangulateLines.resize(std::max(m_TriangulateLines.size(), number + 1));
    if (!m_TriangulateLines[number]) m_TriangulateLines[number] = &CreatePlacementLine();
    ShowDashedLine(*m_TriangulateLines[number], GetPlacementDotPos(), joint.Position(),
                   ToolLines::DashedWidth(), color);
}

void BridgeJointPlacement::DisableTriangulateLines() {
    for (Line* line : m_TriangulateLines) ToolLines::Show(line, false);
}
