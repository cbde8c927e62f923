/*
 * Answers what the drawing tool needs to know about the pointer: which joint it means, how far an
 * edge from m_SelectedJoint can go, and whether it may end there. Picking uses a ray or, for a
 * finger, the nearest handle. The end is first cut to Reach and then snapped to a lesson's ghost
 * or to the grid. AllowPlacement joins the checks for lesson, world, obstacles and budget.
 */
#include <algorithm>

#include "bridge/Bridge.h"
#include "bridge/BridgeMaterials.h"
#include "bridge/Budget.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/FingerPicking.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "engine/picking/Picking.h"
#include "engine/platform/Input.h"
#include "engine/render/Camera.h"
#include "foundation/scene/Show.h"
#include "foundation/utils/UtilsLayers.h"
#include "game/GameSettings.h"
#include "game/build/GameToolMode.h"
#include "game/input/GameInput.h"
#include "level/WorldBounds.h"
#include "progress/CampaignTutorial.h"
#include "ui/GameUI.h"
#include "ui/build/stages/Panel_HydraulicsController.h"
#include "view/Cameras.h"
#include "view/UtilsPicking.h"

// Where the edge that is being drawn would end, and whether it may. Nothing here changes the bridge.

using engine::Vector2;
using engine::Vector3;

// While the hydraulics panel is open, only split joints can be used, and the tutorial isn't asked.
bool CanUse(const BridgeJoint& joint) {
    return Panel_HydraulicsController::IsOpen() ? joint.m_IsSplit : CampaignTutorial::CanUseJoint(&joint);
}

float BridgeJointPlacement::Reach() {
    return BridgeMaterials::GetMaxEdgeLength(Bridge::m_BuildMaterialType);
}

bool BridgeJointPlacement::IsWithinReach(Vector3 start, Vector3 end) {
    // Only x and y count, so a difference in depth never makes an edge too long. The node diameter
    // is passed as the lower limit, since joints nearer than that would overlap.
    return BridgeEdges::IsValidEdgeLength(Distance(start.XY(), end.XY()), GameSettings::NodeDiameter(),
                                          Reach());
}

BridgeJoint* BridgeJointPlacement::GetClosestJointIntersectingScreenPos(Vector2 screenPos) {
    // A finger that comes to draw may mean something else that lies nearer.
    const bool mayMeanOther =
        engine::Input::IsFinger() && !m_SelectedJoint && GameToolMode::GetMode() == GameToolModeType::BUILD;
    // Once a joint is selected, the ray cast below decides, so other handles don't compete for the
    // end of the edge.
    if (mayMeanOther) return JointOfHotspot(FindNearestHandle(screenPos));
    const engine::Collider* hit = Utils::GetClosestRaycastHit(screenPos, Utils::JOINT_HOTSPOT_LAYER_MASK);
    return hit ? JointOfHotspot(&hit->Object()) : nullptr;
}

BridgeJoint* BridgeJointPlacement::GetJointUnderPos(Vector2 screenPos) {
    return engine::Input::IsFinger() ? GetClosestJointIntersectingScreenPos(screenPos)
                                     : GetJointUnderRay(Cameras::MainCamera()->ScreenRay(screenPos));
}

BridgeJoint* BridgeJointPlacement::GetJointUnderRay(const engine::Ray& ray) {
    engine::RayHit hit;
    const bool isHit = engine::Picking::CastRay(ray, hit, Utils::JOINT_HOTSPOT_LAYER_MASK);
    return isHit ? JointOfHotspot(&hit.collider->Object()) : nullptr;
}

Vector3 BridgeJointPlacement::GetPlacementPos() {
    return IsShown(m_SnapTraceDot) ? Vector3(m_SnapTraceDot->transform.Position().XY())
                                   : GetPlacementDotPos();
}

Vector3 BridgeJointPlacement::GetPlacementDotPos() {
    return m_PlacementDot ? m_PlacementDot->transform.Position().XY() : Vector2();
}

Vector3 BridgeJointPlacement::GetPlacementDotPosAfterClick() {
    const BridgeJoint* joint = GetClosestJointIntersectingScreenPos(GameInput::GetMousePosition());
    return joint ? joint->Position() : GetPlacementDotPos();
}

Vector3 BridgeJointPlacement::CalculateConstrainedEndPointNoGridSnap(Vector3 start) {
    const Vector3 target = m_HoverJoint ? m_HoverJoint->Position()
                                        : Utils::GetWorldPointFromScreenPos(GameInput::GetMousePosition());
    const Vector3 way = target.XY() - start.XY();
    // With a reach of 4, a target 6 away gives the point 4 along the way, and a target 2.5 away is
    // kept as it is. The depth stays that of the start.
    return start + way.Normalized() * std::min(way.Length(), Reach());
}

bool BridgeJointPlacement::MissesJointNarrowly() {
    constexpr float Narrowly = 1.25f;
    if (!m_SelectedJoint || !m_HoverJoint) return false;
    const float distance = Distance(m_SelectedJoint->Position().XY(), m_HoverJoint->Position().XY());
    // With a reach of 4, distances between 4 and 5 count. The last test leaves out lengths just
    // above the reach that IsValidEdgeLength may still accept.
    return distance < Narrowly * Reach() && distance > Reach() &&
           !IsWithinReach(m_SelectedJoint->Position(), m_HoverJoint->Position());
}

// The nearest grid point may lie out of reach, so the end draws back until one doesn't.
Vector3 BridgeJointPlacement::CalculateConstrainedEndPoint(Vector3 start) {
    constexpr float Tolerance = 0.0001f, ShrinkStep = 0.005f;
    const Vector3 end = CalculateConstrainedEndPointNoGridSnap(start);
    const engine::Vector2 ghost = CampaignTutorial::SnapToGhost(start.XY(), end.XY());
    // A lesson's ghost goes before the grid: a point other than the given one is returned at once,
    // without the search below.
    if (ghost != end.XY()) return {ghost, end.z};
    const Vector3 direction = (end - start).Normalized();
    for (double length = Distance(start, end); length >= 0.0; length -= ShrinkStep) {
        const Vector3 snapped = GameUI::SnapPosToGrid(start + direction * static_cast<float>(length));
        // The tolerance keeps a grid point that lies exactly at the reach but comes out slightly
        // longer by rounding. If no length gives a point in reach, the unsnapped end is returned.
        if (Distance(snapped, start) <= Reach() + Tolerance) return snapped;
    }
    return end;
}

bool BridgeJointPlacement::AllowPlacement(const BridgeJoint* startJoint, Vector3 placementPos) {
    const BridgeMaterialType material = Bridge::m_BuildMaterialType;
    if (CampaignTutorial::IsRunning() && !CampaignTutorial::CanPlaceJoint(startJoint, placementPos))
        return false;
    // A null start is refused before its position is read below. The bounds then don't light up
    // either, because the second call isn't reached.
    if (!startJoint || !IsInsideWorldOrShowBounds(placementPos)) return false;
    // Anchors stand in the ground.
    if (!BridgeJoints::AnchorOverlapsPosition(placementPos, nullptr, GameSettings::NodeDiameter()) &&
        BridgeJoints::NodeLocationOverlapsBlockingPolygonShape(placementPos))
        return false;
    if (BridgeEdges::EdgeLocationOverlapsBlockingPolygonShape(placementPos, startJoint->Position(), material,
                                                              BridgeMaterials::GetCollisionRadius(material)))
        return false;
    // Without a piece left, only road over an existing road edge can pass, because it takes the
    // place of that piece.
    if (Budget::HasMaterialLeft(material)) return true;

    const Vector3 end = GetPlacementPos();
    const BridgeJoint* endJoint = BridgeJoints::FindClosestJointWithin(end.XY(), GameSettings::NodeRadius());
    return IsWithinReach(startJoint->Position(), end) &&
           RoadMaterialWillOverdrawRoadMaterial(startJoint, endJoint, material);
}

bool BridgeJointPlacement::IsInsideWorldOrShowBounds(Vector3 pos) {
    if (WorldBounds::Contains(pos.XY())) return true;
    WorldBounds::ShowBriefly();
    return false;
}

bool BridgeJointPlacement::CanCreateJointAtPos(Vector3 pos) {
    return AllowPlacement(m_SelectedJoint, pos) && ProcessClickInternal(GameInput::GetMousePosition(), true);
}

bool BridgeJointPlacement::RoadMaterialWillOverdrawRoadMaterial(const BridgeJoint* a, const BridgeJoint* b,
                                                                BridgeMaterialType materialType) {
    const BridgeEdge* edge = BridgeEdges::GetEdgeFromJoints(a, b);
    return BridgeMaterials::IsRoadMaterial(materialType) && edge && edge->IsRoad();
}

bool BridgeJointPlacement::DesiredEdgeLocationInvalid() {
    if (!m_SelectedJoint || !BridgeMaterials::IsRoadMaterial(Bridge::m_BuildMaterialType)) return false;
    const Vector3 way = GetPlacementPos() - m_SelectedJoint->Position();
    engine::RayHit hit;
    // Sweeps a ball as thick as a joint along the new road, at most as far as Reach, so a vehicle
    // or pickup beyond the part that can be built doesn't matter.
    return engine::Picking::CastSphere(
        {m_SelectedJoint->Position(), way.Normalized()}, GameSettings::NodeRadius(), hit,
        Utils::VEHICLE_LAYER_MASK | Utils::PICKUP_BY_VEHICLE_LAYER_MASK, std::min(Reach(), way.Length()));
}

bool BridgeJointPlacement::HoveringOnJointInPlacementCircle(Vector3 start) {
    // There is no lower limit here, unlike in IsWithinReach, and a joint exactly at Reach doesn't
    // count.
    return m_HoverJoint && Distance(m_HoverJoint->Position().XY(), start.XY()) < Reach();
}
