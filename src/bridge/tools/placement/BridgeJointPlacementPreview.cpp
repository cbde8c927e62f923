/*
 * Finds the joint under the pointer and draws what m_Plan says a release would do: dashed lines,
 * dots, crosshairs, a circle at the edge's maximum length and a tooltip. UpdateManual leads each
 * frame through hovering, planning, sound and drawing, in that order, and hides everything when no
 * edge is being drawn. Init has to create the dots first, and OnLayoutLoaded creates the main line
 * and the crosshairs anew for a layout. The lines for automatic edges are added when a plan first
 * needs them.
 */
#include <algorithm>
#include <cmath>
#include <string_view>

#include "bridge/Bridge.h"
#include "bridge/BridgeMaterials.h"
#include "bridge/actuators/BridgeSprings.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/tools/GameToolMode.h"
#include "bridge/tools/ToolLines.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/platform/Input.h"
#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/render/Line.h"
#include "engine/ui/Interface.h"
#include "foundation/Prefabs.h"
#include "foundation/scene/Visibility.h"
#include "foundation/utils/UtilsLayers.h"
#include "input/GameInput.h"
#include "level/WorldBounds.h"
#include "sim/hydraulics/HydraulicsControllerWindow.h"
#include "view/Cameras.h"
#include "view/GameUIBase.h"
#include "view/audio/InterfaceAudio.h"

// The part of BridgeJointPlacement that previews an edge while it is being drawn. The lines and dots are
// created once and then reused.

using engine::Line;
using engine::SceneObject;
using engine::Vector2;
using engine::Vector3;

namespace {

// What Init creates has to outlive a change of scene, unlike the lines that OnLayoutLoaded
// replaces.
SceneObject& HideAcrossScenes(SceneObject& object) {
    object.SetActive(false);
    object.KeepAcrossScenes();
    return object;
}

// A missing prefab gives null, which the users of the dots must expect: UpdateManual shows no
// preview without m_PlacementDot, and ShowPlan skips a null dot when it moves them.
SceneObject* CreateDot(const SceneObject* prefab) {
    return prefab ? &HideAcrossScenes(SceneObject::Copy(*prefab)) : nullptr;
}

Line& CreatePlacementLine() {
    return ToolLines::MakeDashed("PlacementLine", Utils::DEFAULT_LAYER);
}

Line& CreatePlacementCrosshairs() {
    const engine::Color color = GameUIBase::m_Instance->m_PlacementCrosshairsColor;
    Line& line = ToolLines::Make("PlacementCrosshairs", Utils::EDGE_LAYER, color);
    // The points count in pairs, so the four points of the crosshairs form two separate lines with
    // no stroke joining them.
    line.m_IsContinuous = false;
    return line;
}

// The dashes move towards the end of the line.
void ShowDashedLine(Line& line, Vector3 start, Vector3 end, float width, engine::Color color) {
    constexpr float Depth = BridgeJointPlacement::PLACEMENT_LINE_Z;
    const float distance = GameUIBase::m_Instance->m_PlacementLineAnimSpeed * engine::Time::UnscaledNow();
    line.m_Points = {{start.XY(), Depth}, {end.XY(), Depth}};
    line.m_Width = width;
    // Only the fraction of the offset matters, as the dash pattern repeats after 1. At speed 2 and
    // time 3.2 the distance is 6.4, and the offset becomes -0.4.
    line.m_TextureOffset = std::fmod(-distance, 1.0f);
    line.m_Color = color;
    ToolLines::SetVisible(&line, true);
}

// Erase mode, an open hydraulics window, the interface under the pointer and a slider being
// dragged rule out hovering even while an edge is drawn, so they are tested first.
bool PointerCanHover() {
    const GameToolModeType mode = GameToolMode::GetMode();
    if (mode == GameToolModeType::ERASE || HydraulicsControllerWindow::IsOpen() ||
        engine::IsPointerOverInterface() || SliderDrag::m_SliderFollowingMouse)
        return false;
    // A slider under the pointer has priority over a joint, except while the player moves joints or draws.
    return mode == GameToolModeType::MOVE || BridgeJointPlacement::m_SelectedJoint ||
           !(Pistons::MouseIsOverPistonSlider() || BridgeSprings::MouseIsOverSpringSlider());
}

}  // namespace

void BridgeJointPlacement::Init() {
    const Prefabs& prefabs = Prefabs::Instance();
    m_PlacementDot = CreateDot(prefabs.m_PlacementDot);
    // CreateDot has already made the dot inactive, so the search must include inactive objects to
    // find its renderer.
    if (m_PlacementDot)
        m_PlacementDotSpriteRenderer = m_PlacementDot->GetBelow<engine::SpriteRenderer>(engine::InactiveToo);
    m_SnapTraceDot = CreateDot(prefabs.m_SnapDot);
    m_SelectionCircleDotsParent = &HideAcrossScenes(SceneObject::Make("SelectionCircleDotsParent"));
    m_SelectionCircleDots.clear();
    // As children of one parent, the dots can be moved, turned and hidden together, and their own
    // positions depend only on the radius.
    for (int i = 0; prefabs.m_SelectionCircleDot && i < MAX_SELECTION_CIRCLE_DOTS; i++)
        m_SelectionCircleDots.emplace_back(
            &SceneObject::Copy(*prefabs.m_SelectionCircleDot, m_SelectionCircleDotsParent));
}

// The crosshairs take their colour from GameUIBase, so without it no lines are made. ShowPlan and
// UpdatePlacementCrosshairs check for a missing line.
void BridgeJointPlacement::OnLayoutLoaded() {
    ToolLines::Destroy(m_PlacementLine);
    ToolLines::Destroy(m_PlacementCrosshairs);
    if (!GameUIBase::m_Instance) return;
    m_PlacementLine = &CreatePlacementLine();
    m_PlacementCrosshairs = &CreatePlacementCrosshairs();
}

// The plan has to be updated between UpdateHoverJoint and MaybePlayHoverAudio, because the sound
// depends on whether this frame's plan ends at the newly hovered joint.
void BridgeJointPlacement::UpdateManual() {
    if (!Cameras::MainCamera()) return;
    const bool isNew = UpdateHoverJoint();
    const bool isDrawing =
        m_SelectedJoint && m_SelectedJoint->IsActive() && !BridgeTrace::IsTracingActive() && m_PlacementDot;
    if (isDrawing) {
        BridgeTrace::ShowWholeFill();
        UpdatePlan();
    } else {
        m_Plan.isAtStart = true;  // or MaybePlayHoverAudio would use the last plan
    }
    if (isNew) MaybePlayHoverAudio();
    if (!isDrawing) return DisablePlacementUI();
    MaybeAutoDraw();
    ShowPlan();
    CheckForSwitchToMovement();
}

// Runs in each frame in which nothing is drawn, so it must do no harm when repeated. Hiding the
// circle also makes UpdateSelectionCircleDots lay out its dots again the next time.
void BridgeJointPlacement::DisablePlacementUI() {
    ToolLines::SetVisible(m_PlacementLine, false);
    ToolLines::SetVisible(m_PlacementCrosshairs, false);
    SetVisible(m_PlacementDot, false);
    SetVisible(m_SnapTraceDot, false);
    SetVisible(m_SelectionCircleDotsParent, false);
    DisableTriangulateLines();
    HideTooltip();
}

// The old joint's hover ends in each call and starts again if the pointer is still there. The
// result is true on going from no joint to J1 or from J1 to J2, but false on staying at J1 or
// leaving it for empty space.
bool BridgeJointPlacement::UpdateHoverJoint() {
    BridgeJoint* before = m_HoverJoint;
    if (before) before->EndHover();
    m_HoverJoint = GetJointUnderPos(GameInput::GetMousePosition());
    if (m_HoverJoint && !PointerCanHover()) m_HoverJoint = nullptr;
    // Once the finger is lifted, the joint is still remembered in m_HoverJoint but no longer shown
    // as hovered.
    const bool isFingerGone = engine::Input::IsFinger() && engine::Input::Touches().empty();
    if (m_HoverJoint && !isFingerGone) m_HoverJoint->StartHover();
    return m_HoverJoint && m_HoverJoint != before;
}

// The sound tells the player that the edge or arc can end at the joint under the pointer.
void BridgeJointPlacement::MaybePlayHoverAudio() {
    const bool endsArc = BridgeTrace::IsTracingActive() && BridgeTrace::TracingFollowsMouse() &&
                         BridgeTrace::IsLongEnoughToPlace();
    // UpdateManual calls this only when a joint is newly hovered, so m_HoverJoint isn't null and a
    // plan without an end joint can't match it.
    const bool endsEdge = m_Plan.SelectsEnd() && m_Plan.joint == m_HoverJoint;
    if (endsArc || endsEdge) InterfaceAudio::Play("ui_build_hover");
}

void BridgeJointPlacement::UpdateSelectionCircleDots() {
    const BridgeMaterial* material = BridgeMaterials::GetMaterial(Bridge::m_BuildMaterialType);
    SceneObject& circle = *m_SelectionCircleDotsParent;
    if (!material || material->HasUnlimitedLength()) return circle.SetActive(false);
    circle.transform.SetPosition(m_SelectedJoint->Position());
    // The dots are laid out only when the circle appears or its radius changes. In other frames
    // moving and turning the parent is enough.
    if (!circle.IsActive() || !engine::Approximately(Reach(), m_SelectionCircleDotsRadius))
        PositionSelectionCircleDots(Reach());
    circle.SetActive(true);
    const float speed = GameUIBase::m_Instance->m_SelectionCircleDotsRotateDegreesPerSecond;
    circle.transform.Rotate({0.0f, 0.0f, 1.0f}, -engine::Time::UnscaledFrameTime() * speed);
}

// At radius 2 the step is 0.3 / 2 = 0.15 radians, which gives 42 dots. At radius 10 the step of
// 0.03 would need more dots than there are, so it is raised to about 0.048, which gives all 132.
void BridgeJointPlacement::PositionSelectionCircleDots(float radius) {
    constexpr float Spacing = 0.3f, FullTurn = 2.0f * engine::Pi;
    m_SelectionCircleDotsRadius = radius;
    // The number of dots is limited, so on a large circle they are further apart.
    const float step = std::max(Spacing / radius, FullTurn / MAX_SELECTION_CIRCLE_DOTS);
    const int count = engine::RoundToInt(FullTurn / step);
    int index = 0;
    for (SceneObject* dot : m_SelectionCircleDots) {
        const float angle = step * static_cast<float>(index);
        dot->transform.SetLocalPosition({engine::Sin(angle) * radius, engine::Cos(angle) * radius});
        // The loop goes through the whole list, so dots left over from a larger circle are
        // switched off.
        dot->SetActive(index++ < count);
    }
}

void BridgeJointPlacement::ShowPlan() {
    const engine::Color color = GameUIBase::PlacementLineColor(),
                        errorColor = GameUIBase::PlacementLineErrorColor();
    // A null failureReason means that the edge can be placed. This colour is for the main line and
    // its dot, while the automatic edges choose between the two colours one by one.
    const engine::Color lineColor = m_Plan.failureReason ? errorColor : color;
    const auto moveDot = [](SceneObject* dot, Vector3 position) {
        if (dot) dot->transform.SetPosition({position.XY(), PLACEMENT_DOT_Z});
    };
    UpdateSelectionCircleDots();
    moveDot(m_PlacementDot, m_Plan.aim);
    // The second dot marks where the edge would really end, which can differ from the aim that the
    // line and the first dot follow. It is shown only for a snapped plan.
    moveDot(m_SnapTraceDot, m_Plan.end);
    SetVisible(m_PlacementDot, true);
    SetVisible(m_SnapTraceDot, m_Plan.isSnapped);
    Tint(m_PlacementDotSpriteRenderer, lineColor);
    if (m_PlacementLine)
        ShowDashedLine(*m_PlacementLine, m_Plan.start->Position(), m_Plan.aim,
                       2.0f * ToolLines::DashedWidth(), lineColor);
    UpdatePlacementCrosshairs(m_Plan.aim);
    UpdateTriangulateLines(color, errorColor);
    UpdatePlacementTooltip();
    // Comparing two plain char pointers would compare addresses, so a string_view is used. It
    // can't be made from null, hence the test before it.
    if (m_Plan.failureReason && std::string_view(m_Plan.failureReason) == "UI_WORLDS_END")
        WorldBounds::ShowBriefly();
}

void BridgeJointPlacement::UpdatePlacementCrosshairs(Vector3 pos) {
    constexpr float Width = 30.0f;  // pixels at a camera size of 1
    if (!m_PlacementCrosshairs) return;
    // The lines have as many metres as the screen has pixels, so their ends are never visible.
    const Vector2 half = engine::Screen::Size() / 2.0f;
    // On a screen of 1920 by 1080 pixels, the lines reach 960 metres to each side and 540 metres
    // up and down.
    const Vector3 middle(pos.XY(), PLACEMENT_LINE_Z), up(0.0f, half.y), right(half.x, 0.0f);
    m_PlacementCrosshairs->m_Points = {middle + up, middle - up, middle + right, middle - right};
    m_PlacementCrosshairs->m_Width = ToolLines::WidthAtZoom(Width);
    ToolLines::SetVisible(m_PlacementCrosshairs, true);
}

void BridgeJointPlacement::UpdateTriangulateLines(engine::Color color, engine::Color errorColor) {
    DisableTriangulateLines();
    size_t index = 0;
    const auto show = [&](const BridgeJoint* joint, engine::Color lineColor) {
        // The list grows when needed but never shrinks, so lines already made are kept. An entry
        // that was just added is still empty and gets its line below.
        m_TriangulateLines.resize(std::max(m_TriangulateLines.size(), index + 1));
        engine::Ref<Line>& line = m_TriangulateLines[index++];
        if (!line) line = &CreatePlacementLine();
        ShowDashedLine(*line, m_Plan.end, joint->Position(), ToolLines::DashedWidth(), lineColor);
    };
    for (const BridgeJoint* joint : m_Plan.triangulateJoints) show(joint, color);
    for (const BridgeJoint* joint : m_Plan.blockedTriangulateJoints) show(joint, errorColor);
    if (m_Plan.jointOutOfReach) show(m_Plan.jointOutOfReach, errorColor);
}

void BridgeJointPlacement::DisableTriangulateLines() {
    for (Line* line : m_TriangulateLines) ToolLines::SetVisible(line, false);
}
