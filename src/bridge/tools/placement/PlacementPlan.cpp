/*
 * Works out a PlacementPlan from the selected joint and the pointer: where the edge ends, what it
 * splits or replaces, which automatic edges close triangles, and why something can't be built.
 * PlanPlacement first tries an end snapped to the traced arc or to an edge, and falls back to a
 * joint or the grid. SetEnd must run before MaybeCloseTriangles, which depends on the joint it
 * finds. Reasons are text keys, and null means no objection. Only TryFormEdgeBetweenJoints calls
 * Build here.
 */
#include "bridge/tools/placement/PlacementPlan.h"

#include <algorithm>
#include <optional>

#include "bridge/Bridge.h"
#include "bridge/BridgeMaterials.h"
#include "bridge/Budget.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/edges/EdgeRules.h"
#include "bridge/edges/Obstacles.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "bridge/tools/trace/ArcTracer.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/core/Assert.h"
#include "engine/picking/Picking.h"
#include "foundation/GameSettings.h"
#include "foundation/utils/UtilsLayers.h"
#include "input/GameInput.h"
#include "level/WorldBounds.h"
#include "physics/math/UtilsGeometry.h"
#include "progress/CampaignTutorial.h"
#include "progress/Profile.h"
#include "view/GameUIBase.h"
#include "view/UtilsPicking.h"

using engine::Vector3;

namespace {

float DistanceXY(Vector3 a, Vector3 b) {
    return Distance(a.XY(), b.XY());
}

float ReachOf(const PlacementPlan& plan) {
    return BridgeMaterials::GetMaxEdgeLength(plan.material);
}

bool IsInReach(const PlacementPlan& plan, Vector3 from, Vector3 to) {
    return BridgeEdges::IsValidEdgeLength(DistanceXY(from, to), GameSettings::NodeDiameter(), ReachOf(plan));
}

bool IsBeyondReach(const PlacementPlan& plan, const BridgeJoint& joint) {
    const Vector3 start = plan.start->Position(), position = joint.Position();
    // IsInReach also fails for joints that are too near, so the first comparison is needed. With a
    // reach of 4 and a node diameter of 0.5, a joint 0.3 away isn't in reach, but it isn't beyond
    // it either.
    return DistanceXY(start, position) > ReachOf(plan) && !IsInReach(plan, start, position);
}

// Tests only the place of the end, not the edge that leads there. The order decides which reason
// the player sees if several apply.
const char* FindTargetFailureReason(const BridgeJoint& start, Vector3 position) {
    if (CampaignTutorial::IsRunning() && !CampaignTutorial::CanPlaceJoint(&start, position))
        return "UI_LESSON_DASHES";
    if (!WorldBounds::Contains(position.XY())) return "UI_WORLDS_END";
    // Anchors may stand in the ground, where no new joint can be.
    return BridgeJoints::AnchorOverlapsPosition(position, nullptr, GameSettings::NodeDiameter())
               ? nullptr
               : FindJointObstacle(position);
}

const char* FindPlanFailureReason(const PlacementPlan& plan) {
    // Both kinds of road share one limit, so road can replace road without a piece left.
    if (!Budget::HasMaterialLeft(plan.material) &&
        !BridgeJointPlacement::RoadMaterialWillOverdrawRoadMaterial(plan.start, plan.joint, plan.material))
        return "UI_NONE_LEFT";
    const EdgeEnd end = plan.joint ? EdgeEnd(*plan.joint) : EdgeEnd(plan.end);
    const char* reason = FindEdgeFailureReason(EdgeEnd(*plan.start), end, plan.material, {}, plan.replaced);
    if (!reason) reason = FindTargetFailureReason(*plan.start, plan.end);
    if (reason || plan.joint) return reason;
    // SetEnd has already taken a joint within the node radius as the end, so one found here lies
    // between the radius and the diameter. With a diameter of 0.5, a joint 0.4 away is too far to
    // be the end and too near to leave room for another.
    const BridgeJoint* near =
        BridgeJoints::FindClosestJointWithin(plan.end.XY(), GameSettings::NodeDiameter());
    if (!near) return nullptr;
    return IsBeyondReach(plan, *near) ? "UI_OUT_OF_REACH" : "UI_TOO_NEAR_JOINT";
}

// Expects start, material and splitEdge to be set, and fills in what depends on the end. A joint
// within the node radius takes the end over, and then no edge has to be split for a new one.
void SetEnd(PlacementPlan& plan, Vector3 position) {
    plan.joint = BridgeJoints::FindClosestJointWithin(position.XY(), GameSettings::NodeRadius());
    plan.end = plan.joint ? plan.joint->Position() : Vector3(position.XY());
    if (plan.joint) plan.splitEdge = nullptr;
    plan.replaced = BridgeEdges::GetEdgeFromJoints(plan.start, plan.joint);
    plan.isAtStart = plan.joint == plan.start;
    if (plan.isAtStart) return;
    // Replacing an edge by an equal one would only create an undo step without any effect. So it also doesn't
    // matter whether the player has another piece left.
    const bool exists = plan.replaced && plan.replaced->GetMaterialType() == plan.material;
    plan.failureReason =
        exists ? FindTargetFailureReason(*plan.start, plan.end) : FindPlanFailureReason(plan);
    // Must come before the next line, which fills failureReason. existsAlready then tells this
    // case from a real failure.
    plan.existsAlready = exists && !plan.failureReason;
    if (plan.existsAlready) plan.failureReason = "UI_ALREADY_THERE";
}

// A position near the aim to which the end snaps, and the edge that would be split there.
struct Snap {
    Vector3 position;
    BridgeEdge* splitEdge = nullptr;
};

// Finds the nearest position on the traced arc or on `edge`, if it is close enough to the aim.
std::optional<Snap> FindSnap(const PlacementPlan& plan, BridgeEdge* edge) {
    constexpr float Tolerance = 0.001f;
    const Vector3 start = plan.start->Position();
    std::optional<Snap> snap;
    if (BridgeTrace::IsTraceLinePlaced())
        snap = {BridgeTrace::m_ArcTracer->ClosestPointOnLineTo(plan.aim, start, ReachOf(plan))};
    if (edge && BridgeJointPlacement::HasMaterialForSplit(*edge, plan.material)) {
        const Vector3 position = Utils::NearestPointOnLineSegment(edge->m_JointA->Position(),
                                                                  edge->m_JointB->Position(), plan.aim);
        // On a tie the arc wins. Only the nearer of the two is tested below, and the other isn't
        // tried if that one fails.
        if (!snap || DistanceXY(position, plan.aim) < DistanceXY(snap->position, plan.aim))
            snap = {position, edge};
    }
    if (!snap) return {};
    // A joint beside the position takes over before the tests below, so they measure to the joint
    // where the edge would really end.
    if (const BridgeJoint* joint =
            BridgeJoints::FindClosestJointWithin(snap->position.XY(), GameSettings::NodeRadius() - Tolerance))
        snap->position = joint->Position();
    // The arc pulls from farther away than an edge. With a diameter of 0.5, an aim 0.4 away snaps
    // to the arc but not to an edge.
    const float snapDistance = snap->splitEdge ? GameSettings::NodeRadius() : GameSettings::NodeDiameter();
    const bool isClose =
        DistanceXY(snap->position, plan.aim) <= snapDistance && IsInReach(plan, start, snap->position);
    return isClose ? snap : std::nullopt;
}

bool IsPathClear(Vector3 from, const BridgeJoint& joint) {
    return !BridgeEdges::LineSegmentCrossesSolidEdge(from, joint.Position(),
                                                     BridgeJointPlacement::m_HoverJoint, &joint);
}

std::vector<BridgeJoint*> FindReachableJoints(Vector3 from, float range) {
    std::vector<BridgeJoint*> joints;
    std::ranges::copy_if(BridgeJoints::m_Joints, std::back_inserter(joints), [&](const BridgeJoint* joint) {
        return joint->IsActive() && joint != BridgeJointPlacement::m_SelectedJoint &&
               BridgeEdges::IsValidEdgeLength(DistanceXY(from, joint->Position()),
                                              GameSettings::NodeDiameter(), range) &&
               IsPathClear(from, *joint);
    });
    return joints;
}

void AddBlockedTriangle(PlacementPlan& plan, BridgeJoint& joint, const char* reason) {
    plan.blockedTriangulateJoints.emplace_back(&joint);
    if (!plan.triangulateFailureReason) plan.triangulateFailureReason = reason;
}

// Finds the joints to which automatic edges close triangles. The remaining budget first pays for the drawn
// edge, then for one triangle after the other.
void CloseTriangles(PlacementPlan& plan) {
    RemainingBudget left;
    left.Spend(plan.material, DistanceXY(plan.start->Position(), plan.end));
    EdgeEnd corner(plan.end);
    // Counts the edges that will meet at the new joint. The drawn one is the first, and with a
    // split the count starts at 3.
    corner.planned = 1;
    // Looks for joints from the aim, not from the end. If an edge is split, the end lies on it, and that edge
    // would block all of them.
    std::vector<BridgeJoint*> joints = FindReachableJoints(plan.aim, ReachOf(plan));
    if (plan.splitEdge) {
        // Splitting an edge takes one more piece. Its halves already connect the new joint with both of its
        // ends.
        left.Spend(plan.splitEdge->GetMaterialType(), 0.0f);
        corner.planned += 2;
        std::erase_if(joints, [&](const BridgeJoint* joint) { return plan.splitEdge->HasJoint(joint); });
    }
    for (BridgeJoint* joint : joints) {
        // Sees what the earlier joints in the list have used up, since each accepted edge changes
        // left and corner. A refused joint doesn't end the loop: a later one may still pass.
        if (const char* reason = FindEdgeFailureReason(corner, EdgeEnd(*joint), plan.material, left)) {
            AddBlockedTriangle(plan, *joint, reason);
            continue;
        }
        plan.triangulateJoints.emplace_back(joint);
        // The automatic edge bridges the gap. With a reach of 4 and the hovered joint 5 away, the
        // drawn edge ends 4 along the way and an automatic one covers the last 1.
        if (plan.jointOutOfReach == joint) plan.jointOutOfReach = nullptr;
        left.Spend(plan.material, DistanceXY(plan.end, joint->Position()));
        corner.planned++;
    }
}

// Finds triangles that don't close because their last side would be too long. Only looks at angles of up to
// 90 degrees at the start: for wider ones nobody expects a triangle.
void FindTrianglesTooLarge(PlacementPlan& plan) {
    const auto squared = [](Vector3 a, Vector3 b) { return (a.XY() - b.XY()).LengthSquared(); };
    const Vector3 start = plan.start->Position();
    for (const BridgeEdge* edge : BridgeEdges::m_Edges) {
        if (!edge->IsActive() || edge->IsPiston() || !edge->HasJoint(plan.start)) continue;
        BridgeJoint& joint = *edge->OtherJoint(plan.start);
        const Vector3 position = joint.Position();
        // By the law of cosines, the comparison of squares holds for angles of up to 90 degrees.
        // With sides of 3 and 4 and a reach of 4, a last side of 4.5 is reported (20.25 is below
        // 25), but one of 5.5 isn't (30.25).
        if (DistanceXY(position, plan.end) > ReachOf(plan) && !IsInReach(plan, position, plan.end) &&
            squared(position, plan.end) <= squared(start, plan.end) + squared(start, position) &&
            IsPathClear(plan.aim, joint))
            AddBlockedTriangle(plan, joint, "UI_OUT_OF_REACH");
    }
}

void MaybeCloseTriangles(PlacementPlan& plan) {
    if (!Profile::m_AutoTriangulateEnabled ||
        !BridgeJointPlacement::MaterialCanAutoTriangulate(plan.material) || !plan.BuildsEdge() || plan.joint)
        return;
    // Runs first so that its reason is the one shown: AddBlockedTriangle keeps the first and
    // ignores later ones.
    CloseTriangles(plan);
    FindTrianglesTooLarge(plan);
}

// The edge that the new joint would split if one more piece were left.
BridgeEdge* FindUnaffordableSplit(const PlacementPlan& plan, BridgeEdge* edge) {
    if (!edge || !plan.BuildsEdge() || plan.joint ||
        BridgeJointPlacement::HasMaterialForSplit(*edge, plan.material))
        return nullptr;
    const Vector3 position =
        Utils::NearestPointOnLineSegment(edge->m_JointA->Position(), edge->m_JointB->Position(), plan.end);
    // The same distance at which FindSnap splits an edge, but measured from the final end instead
    // of the pointer.
    return DistanceXY(position, plan.end) <= GameSettings::NodeRadius() ? edge : nullptr;
}

}  // namespace

// end is copied from aim, so aim must be declared before it in the class: members are initialised
// in the order of their declaration. Until SetEnd runs, the plan has no length.
PlacementPlan::PlacementPlan(BridgeJoint& start, BridgeMaterialType material)
    : start(&start), material(material), aim(start.Position()), end(aim) {}

int PlacementPlan::CountPieces(BridgeMaterialType counted) const {
    const auto counts = [&](BridgeMaterialType type) { return Budget::ShareLimit(type, counted) ? 1 : 0; };
    if (!BuildsEdge()) return 0;
    // The net number of pieces taken from the limit. A wood edge with two triangles that splits
    // another wood edge takes 3 + 1 = 4, since one piece becomes two. Replacing road by road takes
    // 1 - 1 = 0.
    return counts(material) * (1 + static_cast<int>(triangulateJoints.size())) +
           (splitEdge ? counts(splitEdge->GetMaterialType()) : 0) -
           (replaced ? counts(replaced->GetMaterialType()) : 0);
}

PlacementPlan PlanPlacement(bool isIdle) {
    BridgeJoint& from = *BridgeJointPlacement::m_SelectedJoint;
    BridgeJoint* hovered = BridgeJointPlacement::m_HoverJoint;
    ASSERT(from.IsActive());
    const Vector3 start = from.Position();
    PlacementPlan plan(from, Bridge::m_BuildMaterialType);
    const Vector3 aim = BridgeJointPlacement::CalculateConstrainedEndPointNoGridSnap(start);
    // Nothing is drawn yet, so the plan keeps its end at the start. Another joint under the
    // pointer goes on even if it is this near, and SetEnd then judges it.
    if (isIdle || hovered == &from || (!hovered && DistanceXY(start, aim) < GameSettings::NodeDiameter())) {
        // If nothing can be drawn from this joint, say so before the pointer moves.
        if (!Budget::HasMaterialLeft(plan.material))
            plan.failureReason = "UI_NONE_LEFT";
        else if (!CampaignTutorial::IsRunning())
            plan.failureReason = FindTargetFailureReason(from, start);
        return plan;
    }
    plan.aim = aim;
    if (hovered && IsBeyondReach(plan, *hovered)) plan.jointOutOfReach = hovered;

    BridgeEdge* edge = Profile::m_EdgeBisectEnabled ? BridgeEdges::GetClosestEdgeToPos(plan.aim) : nullptr;
    // A point on an edge from the start joint could only be reached along that edge, so the new
    // piece would lie on it.
    if (edge && edge->HasJoint(&from)) edge = nullptr;
    if (const std::optional<Snap> snap = FindSnap(plan, edge)) {
        // Works on a copy, so that nothing of a failed attempt stays in the plan used below.
        PlacementPlan snapped = plan;
        snapped.isSnapped = true;
        snapped.splitEdge = snap->splitEdge;
        // splitEdge must be set before this call, because SetEnd clears it if a joint already
        // stands there.
        SetEnd(snapped, snap->position);
        MaybeCloseTriangles(snapped);
        if (snapped.SelectsEnd()) return snapped;
    }
    // End at the joint under the pointer if it is in reach, otherwise on the grid.
    SetEnd(plan, hovered && !plan.jointOutOfReach
                     ? plan.aim
                     : BridgeJointPlacement::CalculateConstrainedEndPoint(start));
    // CloseTriangles looks for joints from the aim. No edge is split here, so the end itself can
    // serve.
    plan.aim = plan.end;
    MaybeCloseTriangles(plan);
    plan.unaffordableSplit = FindUnaffordableSplit(plan, edge);
    return plan;
}

Vector3 BridgeJointPlacement::CalculateConstrainedEndPointNoGridSnap(Vector3 start) {
    const Vector3 target = m_HoverJoint ? m_HoverJoint->Position()
                                        : Utils::GetWorldPointFromScreenPos(GameInput::GetMousePosition());
    const Vector3 offset = target.XY() - start.XY();
    return start + offset.Normalized() * std::min(offset.Length(), Reach());
}

// The grid point nearest to the pointer may be out of reach. Then the edge is shortened until its nearest
// grid point is in reach.
Vector3 BridgeJointPlacement::CalculateConstrainedEndPoint(Vector3 start) {
    constexpr float Tolerance = 0.0001f, ShrinkStep = 0.005f;
    const Vector3 end = CalculateConstrainedEndPointNoGridSnap(start);
    const engine::Vector2 ghost = CampaignTutorial::SnapToGhost(start.XY(), end.XY());
    if (ghost != end.XY()) return {ghost, end.z};
    const Vector3 direction = (end - start).Normalized();
    // On a grid of 1 with a reach of 4, an end at (3.6, 1.74) from the origin snaps to (4, 2),
    // which is 4.47 away. After about 22 steps x drops below 3.5, and the point (3, 2), 3.61 away,
    // is taken.
    for (double length = Distance(start, end); length >= 0.0; length -= ShrinkStep) {
        const Vector3 snapped = GameUIBase::SnapPosToGrid(start + direction * static_cast<float>(length));
        if (Distance(snapped, start) <= Reach() + Tolerance) return snapped;
    }
    return end;
}

float BridgeJointPlacement::Reach() {
    return BridgeMaterials::GetMaxEdgeLength(Bridge::m_BuildMaterialType);
}

// Checks for other tools.

bool BridgeJointPlacement::AllowPlacement(const BridgeJoint* startJoint, Vector3 placementPos) {
    const BridgeMaterialType material = Bridge::m_BuildMaterialType;
    if (!WorldBounds::Contains(placementPos.XY())) WorldBounds::ShowBriefly();
    if (!startJoint || FindTargetFailureReason(*startJoint, placementPos) ||
        FindRoadObstacle(placementPos, startJoint->Position(), material,
                         BridgeMaterials::GetCollisionRadius(material)))
        return false;
    const BridgeJoint* end =
        BridgeJoints::FindClosestJointWithin(placementPos.XY(), GameSettings::NodeRadius());
    return Budget::HasMaterialLeft(material) ||
           RoadMaterialWillOverdrawRoadMaterial(startJoint, end, material);
}

bool BridgeJointPlacement::CanCreateJointAtPos(Vector3 pos) {
    return AllowPlacement(m_SelectedJoint, pos) && ProcessClickInternal(GameInput::GetMousePosition(), true);
}

bool BridgeJointPlacement::TryFormEdgeBetweenJoints(BridgeJoint& selected, BridgeJoint* clicked,
                                                    BridgeMaterialType material, bool preview) {
    PlacementPlan plan(selected, material);
    // SetEnd adds neither a split nor triangles, so this makes a single edge at most. A preview
    // takes the same path and leaves out only Build.
    SetEnd(plan, clicked ? clicked->Position() : GetPlacementPos());
    if (!preview && plan.SelectsEnd()) Build(plan);
    return plan.SelectsEnd();
}

void BridgeJointPlacement::CollectJointsForTriangulation(Vector3 pos, float range) {
    const std::vector<BridgeJoint*> joints = FindReachableJoints(pos, range);
    m_TriangulateJoints.assign(joints.begin(), joints.end());
}

Vector3 BridgeJointPlacement::GetPlacementDotPosAfterClick() {
    const BridgeJoint* joint = GetClosestJointIntersectingScreenPos(GameInput::GetMousePosition());
    return joint ? joint->Position() : GetPlacementDotPos();
}

bool BridgeJointPlacement::RoadMaterialWillOverdrawRoadMaterial(const BridgeJoint* a, const BridgeJoint* b,
                                                                BridgeMaterialType materialType) {
    const BridgeEdge* edge = BridgeEdges::GetEdgeFromJoints(a, b);
    return BridgeMaterials::IsRoadMaterial(materialType) && edge && edge->IsRoad();
}

bool BridgeJointPlacement::DesiredEdgeLocationInvalid() {
    // Only road is tested against vehicles and pickups. For other materials the answer is false
    // without a sweep.
    if (!m_SelectedJoint || !BridgeMaterials::IsRoadMaterial(Bridge::m_BuildMaterialType)) return false;
    const Vector3 offset = GetPlacementPos() - m_SelectedJoint->Position();
    engine::RayHit hit;
    return engine::Picking::CastSphere(
        {m_SelectedJoint->Position(), offset.Normalized()}, GameSettings::NodeRadius(), hit,
        Utils::VEHICLE_LAYER_MASK | Utils::PICKUP_BY_VEHICLE_LAYER_MASK, std::min(Reach(), offset.Length()));
}

bool BridgeJointPlacement::HoveringOnJointInPlacementCircle(Vector3 start) {
    // Compares strictly and without a lower limit, so unlike IsInReach it accepts even a joint at
    // distance 0.
    return m_HoverJoint && Distance(m_HoverJoint->Position().XY(), start.XY()) < Reach();
}
