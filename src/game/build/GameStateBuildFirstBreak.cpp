#include <algorithm>
#include <limits>

#include "bridge/actuators/BridgeSprings.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/ToolLines.h"
#include "bridge/tools/movement/BridgeJointMovement.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/picking/Picking.h"
#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/render/Line.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/recipes/MeshPaths.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Element.h"
#include "engine/ui/Image.h"
#include "foundation/GameStateManager.h"
#include "foundation/Localize.h"
#include "foundation/utils/UtilsLayers.h"
#include "game/build/GameStateBuild.h"
#include "game/input/GameStateCommonInput.h"
#include "input/GameInput.h"
#include "level/SandboxItem.h"
#include "level/SandboxItemLabel.h"
#include "level/SandboxItems.h"
#include "progress/CampaignTutorial.h"
#include "sim/GameStateSim.h"
#include "sim/hydraulics/HydraulicsListener.h"
#include "sim/vehicles/ZedAxisVehicle.h"
#include "ui/GameUI.h"
#include "ui/build/tooltips/ToolTip.h"
#include "view/Cameras.h"
#include "view/GameUIBase.h"
#include "view/UtilsPicking.h"

// The part of GameStateBuild that shows what went wrong in the last run. Red boxes mark the edge that broke
// first, and a split joint that didn't close before that. They disappear when the player changes something
// there.

using engine::Vector2;
using engine::Vector3;

namespace {

// Counts the edges, and the items of the level with their labels, that a rectangle on the screen would cover.
// Ground and water don't count.
size_t CountCovered(const engine::Rect& rect) {
    const engine::Rect inLevel =
        engine::Rect::FromCorners(Utils::GetWorldPointFromScreenPos(rect.Min()).XY(),
                                  Utils::GetWorldPointFromScreenPos(rect.Max()).XY());
    const auto isCovered = [&](const SandboxItem* item) {
        if (item->m_Type == SandboxItemType::TERRAIN || item->m_Type == SandboxItemType::WATER) return false;
        const SandboxItemLabel* label = item->m_Label;
        const engine::Box box = item->Bounds();
        return inLevel.Overlaps(engine::Rect::FromCorners(box.Min().XY(), box.Max().XY())) ||
               (label && label->IsActiveAndEnabled() &&
                label->m_Background->GetElement().PixelRect().Overlaps(rect));
    };
    return BridgeEdges::CollectEdgesInRect(inLevel).size() +
           static_cast<size_t>(std::ranges::count_if(SandboxItems::m_Items, isCovered));
}

// Finds the nearest position around the marked piece, and between the toolbars, where the text covers as
// little as possible. If the piece is out of sight, the text stands at the edge behind which it lies.
// Everything is in pixels.
Vector2 FindToolTipPosition(Vector2 piece, Vector2 size) {
    constexpr float MinDistance = 1.25f, MaxDistance = 5.25f, Step = 0.5f;  // in heights of the tooltip
    constexpr Vector2 Sides[] = {{0, 1}, {0, -1}, {1, 1}, {-1, 1}, {1, -1}, {-1, -1}, {1, 0}, {-1, 0}};
    constexpr float BarHeight = 0.13f;  // the highest one, as a fraction of the screen
    const Vector2 screen = engine::Screen::Size();
    const engine::Rect area{0.0f, BarHeight * screen.y, screen.x, (1.0f - 2.0f * BarHeight) * screen.y};
    piece = {engine::Clamp(piece.x, 0.0f, screen.x), engine::Clamp(piece.y, area.y, area.Max().y)};
    Vector2 best = piece;
    size_t minCovered = std::numeric_limits<size_t>::max();
    for (float distance = MinDistance; distance <= MaxDistance && minCovered > 0; distance += Step)
        for (const Vector2 side : Sides) {
            // To the left and right, the tooltip's own width comes between it and the piece.
            const Vector2 center = piece + Vector2(side.x * size.x / 2.0f, 0.0f) + side * (distance * size.y);
            const engine::Rect rect = engine::Rect::FromCorners(center - size / 2.0f, center + size / 2.0f);
            if (!area.Contains(rect.Min()) || !area.Contains(rect.Max())) continue;
            const size_t covered = CountCovered(rect);
            if (covered >= minCovered) continue;
            minCovered = covered;
            best = center;
        }
    return best;
}

// Adds a box with soft corners around one joint, or around two and the edge between them. It is in front of
// the edges, and behind the joints' icons.
void AddBox(engine::Line& boxes, Vector2 from, Vector2 to) {
    constexpr float Z = -5.0f, Reach = 0.38f, Corner = 0.25f;
    const Vector2 along = from == to ? Vector2(Reach, 0.0f) : (to - from).Normalized() * Reach;
    const Vector2 aside(-along.y, along.x);
    const Vector3 corners[] = {{from - along - aside, Z},
                               {to + along - aside, Z},
                               {to + along + aside, Z},
                               {from - along + aside, Z}};
    const std::vector<Vector3> outline = engine::Rounded(corners, {.reaches = {Corner}, .isClosed = true});
    for (size_t i = 0; i < outline.size(); i++) {
        boxes.m_Points.push_back(outline[i]);
        boxes.m_Points.push_back(outline[(i + 1) % outline.size()]);
    }
}

// The text may stand far from the box, and nearer to something else. A line shows what it speaks of.
void AddLineToToolTip(engine::Line& boxes, Vector2 toolTip) {
    const auto distance = [&](Vector3 point) { return Distance(point.XY(), toolTip); };
    const Vector3 nearest = *std::ranges::min_element(boxes.m_Points, {}, distance);
    boxes.m_Points.insert(boxes.m_Points.end(), {nearest, {toolTip, nearest.z}});
}

}  // namespace

void GameStateBuild::ShowFirstBreak() {
    if (CampaignTutorial::IsRunning()) return;
    if (!GameStateSim::m_LevelPassed)
        m_UnclosedJoint = BridgeJoints::FindByGuid(HydraulicsListener::m_UnclosedJoint.m_Guid);

    const std::optional<BridgeEdgeProxy>& broken = m_FirstBreakEdgeProxy;
    if (broken && !broken->m_NodeA_Guid.empty() && !broken->m_NodeB_Guid.empty())
        // Edges of old files have no guid.
        m_FirstBreakEdge = broken->m_Guid.empty()
                               ? BridgeEdges::FindEnabledEdgeByJointGuids(
                                     broken->m_NodeA_Guid, broken->m_NodeB_Guid, broken->m_Material)
                               : BridgeEdges::FindByGuid(broken->m_Guid);
    if ((m_UnclosedJoint || m_FirstBreakEdge) && !m_SelectionBox) CreateFirstBreakBox();
}

void GameStateBuild::CreateFirstBreakBox() {
    m_SelectionBox = &ToolLines::Make("FirstBreak", Utils::EDGE_LAYER, GameUIBase::PlacementLineErrorColor());
    m_SelectionBox->m_IsContinuous = false;
    ToolLines::SetVisible(m_SelectionBox, true);
    m_FirstBreakToolTip = ToolTip::Create("FirstBreak ToolTip");
    UpdateFirstBreak();
}

void GameStateBuild::UpdateFirstBreak() {
    if (!m_SelectionBox) return;
    m_SelectionBox->m_Points.clear();
    // If both are marked, the text speaks of the joint. Its line leads to the nearest box, so it is drawn
    // while there is only one.
    const auto mark = [](const BridgeJoint& from, const BridgeJoint& to) {
        const bool isFirst = m_SelectionBox->m_Points.empty();
        AddBox(*m_SelectionBox, from.Position().XY(), to.Position().XY());
        if (isFirst) UpdateFirstBreakToolTip();
    };
    if (const BridgeJoint* joint = m_UnclosedJoint; joint && joint->IsActive()) mark(*joint, *joint);
    if (const BridgeEdge* edge = m_FirstBreakEdge; edge && edge->IsActive())
        mark(*edge->m_JointA, *edge->m_JointB);
    if (m_SelectionBox->m_Points.empty()) return ClearFirstBreakEdge();
    constexpr float BeatsPerSecond = 1.0f, Width = 5.5f, Change = 1.5f;  // widths in pixels
    const float beat = engine::Sin(2.0f * engine::Pi * BeatsPerSecond * engine::Time::UnscaledNow());
    m_SelectionBox->m_Width = ToolLines::ScaleToScreen((Width + Change * beat) * FIRSTBREAK_BOX_WIDTH);
}

// The text disappears with the player's next press, so that it doesn't cover the bridge.
void GameStateBuild::UpdateFirstBreakToolTip() {
    ToolTip* toolTip = m_FirstBreakToolTip;
    if (!toolTip) return;
    if (engine::Input::AnyKeyWentDown()) return toolTip->Object().Destroy();
    if (m_CameraInTransition || GameStateCommonInput::IgnoreKeyboardInput())
        return toolTip->DisableImmediate();
    toolTip->Enable();
    toolTip->ResetNoInputTimer();
    toolTip->Set(m_UnclosedJoint ? DescribeUnclosedJoint() : DescribeFirstBreak());
    const engine::Element& element = *toolTip->m_RectTransform;
    const Vector2 size = element.Size() * GameUI::m_Instance->m_RectTransform->PixelsPerUnit();
    const Vector3 middle = m_UnclosedJoint ? m_UnclosedJoint->Position()
                                           : m_FirstBreakEdge->m_MeshRenderer->WorldBounds().center;
    const Vector2 position = FindToolTipPosition(Cameras::MainCamera()->WorldToScreen(middle).XY(), size);
    toolTip->SetScreenPosClamped(position, -element.LocalRect().Center().x, -element.LocalRect().Center().y);
    AddLineToToolTip(*m_SelectionBox, Utils::GetWorldPointFromScreenPos(position).XY());
}

// Says whether the edge was pulled, pushed or hit, because that tells the player what to improve.
std::string GameStateBuild::DescribeFirstBreak() {
    const BreakReason& reason = m_FirstBreakReason;
    std::string name;
    if (reason.m_Vehicle) name = GameStateSim::GetVehicleNameColorized(*reason.m_Vehicle);
    if (reason.m_ZedAxisVehicle)
        name = GameUIBase::MarkupForYellow(Localize::Get(reason.m_ZedAxisVehicle->m_DisplayNameLocKey));
    const std::string text = Localize::Get("UI_FIRST_BREAK");
    return *reason.m_Text ? text + "\n" + Localize::Get(reason.m_Text, name) : text;
}

// Says how wide the gap is, in centimetres, because on the screen it is often too small to be seen. If it is
// wider than a metre, the joint hasn't just missed.
std::string GameStateBuild::DescribeUnclosedJoint() {
    const float gap = HydraulicsListener::m_UnclosedJoint.m_Gap;
    const std::string text = Localize::Get("UI_STAYED_OPEN");
    if (gap > 1.0f) return text;
    return text + "\n" + Localize::Get("UI_MISSED_BY", std::to_string(engine::RoundToInt(100.0f * gap)));
}

void GameStateBuild::DestroyFirstBreakBox() {
    // The tooltip at the pointer may show the same text, see MaybeShowFirstBreakToolTip. If it currently
    // shows something else, that is set again in the next frame.
    if (m_SelectionBox && GameUI::m_Instance) GameUI::m_Instance->m_ToolTip->DisableImmediate();
    ToolLines::Destroy(m_SelectionBox);
    if (m_FirstBreakToolTip) m_FirstBreakToolTip->Object().Destroy();
}

void GameStateBuild::ClearFirstBreakEdge() {
    m_FirstBreakEdgeProxy.reset();
    m_FirstBreakEdge = nullptr;
    HydraulicsListener::m_UnclosedJoint = {};
    m_UnclosedJoint = nullptr;
    DestroyFirstBreakBox();
}

void GameStateBuild::ClearFirstBreakAttachedToJoint(std::string_view jointGuid) {
    const auto hasGuid = [&](const BridgeJoint* joint) { return joint && joint->m_Guid == jointGuid; };
    if (hasGuid(m_UnclosedJoint)) return ClearFirstBreakEdge();
    if (!m_FirstBreakEdge || !(hasGuid(m_FirstBreakEdge->m_JointA) || hasGuid(m_FirstBreakEdge->m_JointB)))
        return;
    m_FirstBreakEdge->SetStressColor(0.0f);
    ClearFirstBreakEdge();
}

bool GameStateBuild::MaybeShowFirstBreakToolTip() {
    if (!GameInput::GetMouseButton(0) || GameStateManager::GetState() != GameState::BUILD ||
        !m_FirstBreakEdge || BridgeJointPlacement::m_SelectedJoint || BridgeJointMovement::m_SelectedJoint)
        return false;
    const engine::Ray ray = Cameras::MainCamera()->ScreenRay(GameInput::GetMousePosition());
    if (BridgeJointPlacement::GetJointUnderRay(ray) || Pistons::MouseIsOverPistonSlider() ||
        BridgeSprings::MouseIsOverSpringSlider())
        return false;
    engine::RayHit hits[MAX_FIRSTBREAK_RAYCAST_HITS];
    const size_t count = engine::Picking::CastRay(ray, hits, Utils::EDGE_LAYER_MASK);
    const auto isBroken = [](const engine::RayHit& hit) {
        return hit.collider->Object().GetInParents<BridgeEdge>() == m_FirstBreakEdge;
    };
    if (std::none_of(hits, hits + count, isBroken)) return false;
    GameUI::ToolTipEnable(DescribeFirstBreak());
    return true;
}
