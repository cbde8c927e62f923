#include "bridge/tools/placement/Stroke.h"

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
#include "view/GameLook.h"
#include "view/UtilsPicking.h"

using engine::Vector3;
using Pen = BridgeJointPlacement;

namespace {

float Gap(Vector3 a, Vector3 b) {
    return Distance(a.XY(), b.XY());
}

float ReachOf(const Stroke& stroke) {
    return BridgeMaterials::GetMaxEdgeLength(stroke.material);
}

bool IsInReach(const Stroke& stroke, Vector3 from, Vector3 to) {
    return BridgeEdges::IsValidEdgeLength(Gap(from, to), GameSettings::NodeDiameter(), ReachOf(stroke));
}

bool IsBeyondReach(const Stroke& stroke, const BridgeJoint& joint) {
    const Vector3 start = stroke.start->Position(), place = joint.Position();
    return Gap(start, place) > ReachOf(stroke) && !IsInReach(stroke, start, place);
}

const char* WhyNotThere(const BridgeJoint& start, Vector3 place) {
    if (CampaignTutorial::IsRunning() && !CampaignTutorial::CanPlaceJoint(&start, place))
        return "UI_LESSON_DASHES";
    if (!WorldBounds::Contains(place.XY())) return "UI_WORLDS_END";
    // Anchors may stand in the ground, where no new joint can be.
    return BridgeJoints::AnchorOverlapsPosition(place, nullptr, GameSettings::NodeDiameter())
               ? nullptr
               : FindJointObstacle(place);
}

const char* WhyNothingComes(const Stroke& stroke) {
    // Both kinds of road share one limit, so road can replace road without a piece left.
    if (!Budget::HasMaterialLeft(stroke.material) &&
        !Pen::RoadMaterialWillOverdrawRoadMaterial(stroke.start, stroke.joint, stroke.material))
        return "UI_NONE_LEFT";
    const EdgeEnd end = stroke.joint ? EdgeEnd(*stroke.joint) : EdgeEnd(stroke.end);
    const char* why = WhyNoEdge(EdgeEnd(*stroke.start), end, stroke.material, {}, stroke.replaced);
    if (!why) why = WhyNotThere(*stroke.start, stroke.end);
    if (why || stroke.joint) return why;
    const BridgeJoint* near =
        BridgeJoints::FindClosestJointWithin(stroke.end.XY(), GameSettings::NodeDiameter());
    if (!near) return nullptr;
    return IsBeyondReach(stroke, *near) ? "UI_OUT_OF_REACH" : "UI_TOO_NEAR_JOINT";
}

void EndAt(Stroke& stroke, Vector3 place) {
    stroke.joint = BridgeJoints::FindClosestJointWithin(place.XY(), GameSettings::NodeRadius());
    stroke.end = stroke.joint ? stroke.joint->Position() : Vector3(place.XY());
    if (stroke.joint) stroke.cut = nullptr;
    stroke.replaced = BridgeEdges::GetEdgeFromJoints(stroke.start, stroke.joint);
    stroke.isStill = stroke.joint == stroke.start;
    if (stroke.isStill) return;
    // Replacing an edge by an equal one would only create an undo step without any effect. So it also doesn't
    // matter whether the player has another piece left.
    const bool isThere = stroke.replaced && stroke.replaced->GetMaterialType() == stroke.material;
    stroke.refusal = isThere ? WhyNotThere(*stroke.start, stroke.end) : WhyNothingComes(stroke);
    stroke.existsAlready = isThere && !stroke.refusal;
    if (stroke.existsAlready) stroke.refusal = "UI_ALREADY_THERE";
}

// A place near the aim to which the end of the stroke snaps, and the edge that would be cut there.
struct Snap {
    Vector3 place;
    BridgeEdge* cut = nullptr;
};

// Finds the nearest place on the traced arc or on `edge`, if it is close enough to the aim.
std::optional<Snap> FindSnap(const Stroke& stroke, BridgeEdge* edge) {
    constexpr float Tolerance = 0.001f;
    const Vector3 start = stroke.start->Position();
    std::optional<Snap> snap;
    if (BridgeTrace::IsTraceLinePlaced())
        snap = {BridgeTrace::m_ArcTracer->ClosestPointOnLineTo(stroke.aim, start, ReachOf(stroke))};
    if (edge && Pen::HasMaterialForSplit(*edge, stroke.material)) {
        const Vector3 place = Utils::NearestPointOnLineSegment(edge->m_JointA->Position(),
                                                               edge->m_JointB->Position(), stroke.aim);
        if (!snap || Gap(place, stroke.aim) < Gap(snap->place, stroke.aim)) snap = {place, edge};
    }
    if (!snap) return {};
    if (const BridgeJoint* joint =
            BridgeJoints::FindClosestJointWithin(snap->place.XY(), GameSettings::NodeRadius() - Tolerance))
        snap->place = joint->Position();
    const float strength = snap->cut ? GameSettings::NodeRadius() : GameSettings::NodeDiameter();
    const bool isFelt = Gap(snap->place, stroke.aim) <= strength && IsInReach(stroke, start, snap->place);
    return isFelt ? snap : std::nullopt;
}

bool IsWayFree(Vector3 from, const BridgeJoint& joint) {
    return !BridgeEdges::LineSegmentCrossesSolidEdge(from, joint.Position(), Pen::m_HoverJoint, &joint);
}

std::vector<BridgeJoint*> FindCorners(Vector3 from, float range) {
    std::vector<BridgeJoint*> joints;
    std::ranges::copy_if(BridgeJoints::m_Joints, std::back_inserter(joints), [&](const BridgeJoint* joint) {
        return joint->IsActive() && joint != Pen::m_SelectedJoint &&
               BridgeEdges::IsValidEdgeLength(Gap(from, joint->Position()), GameSettings::NodeDiameter(),
                                              range) &&
               IsWayFree(from, *joint);
    });
    return joints;
}

void LeaveOpen(Stroke& stroke, BridgeJoint& joint, const char* why) {
    stroke.staysOpen.emplace_back(&joint);
    if (!stroke.whyOpen) stroke.whyOpen = why;
}

// Finds the joints to which automatic edges close triangles. The player's supplies first pay for the drawn
// edge, then for one triangle after the other.
void CloseTriangles(Stroke& stroke) {
    Supplies left;
    left.Take(stroke.material, Gap(stroke.start->Position(), stroke.end));
    EdgeEnd corner(stroke.end);
    corner.planned = 1;
    // Looks for joints from the aim, not from the end. If an edge is cut, the end lies on it, and that edge
    // would block the way to all of them.
    std::vector<BridgeJoint*> joints = FindCorners(stroke.aim, ReachOf(stroke));
    if (stroke.cut) {
        // Cutting an edge takes one more piece. Its halves already connect the new joint with both of its
        // ends.
        left.Take(stroke.cut->GetMaterialType(), 0.0f);
        corner.planned += 2;
        std::erase_if(joints, [&](const BridgeJoint* joint) { return stroke.cut->HasJoint(joint); });
    }
    for (BridgeJoint* joint : joints) {
        if (const char* why = WhyNoEdge(corner, EdgeEnd(*joint), stroke.material, left)) {
            LeaveOpen(stroke, *joint, why);
            continue;
        }
        stroke.closing.emplace_back(joint);
        if (stroke.missed == joint) stroke.missed = nullptr;
        left.Take(stroke.material, Gap(stroke.end, joint->Position()));
        corner.planned++;
    }
}

// Finds triangles that don't close because their last side would be too long. Only looks at angles of up to
// 90 degrees at the start of the stroke: for wider ones nobody expects a triangle.
void FindTrianglesTooLarge(Stroke& stroke) {
    const auto squared = [](Vector3 a, Vector3 b) { return (a.XY() - b.XY()).LengthSquared(); };
    const Vector3 start = stroke.start->Position();
    for (const BridgeEdge* edge : BridgeEdges::m_Edges) {
        if (!edge->IsActive() || edge->IsPiston() || !edge->HasJoint(stroke.start)) continue;
        BridgeJoint& joint = *edge->OtherJoint(stroke.start);
        const Vector3 place = joint.Position();
        if (Gap(place, stroke.end) > ReachOf(stroke) && !IsInReach(stroke, place, stroke.end) &&
            squared(place, stroke.end) <= squared(start, stroke.end) + squared(start, place) &&
            IsWayFree(stroke.aim, joint))
            LeaveOpen(stroke, joint, "UI_OUT_OF_REACH");
    }
}

void MaybeCloseTriangles(Stroke& stroke) {
    if (!Profile::m_AutoTriangulateEnabled || !Pen::MaterialCanAutoTriangulate(stroke.material) ||
        !stroke.BuildsEdge() || stroke.joint)
        return;
    CloseTriangles(stroke);
    FindTrianglesTooLarge(stroke);
}

// The edge that the new joint would cut if one more piece were left.
BridgeEdge* FindUncut(const Stroke& stroke, BridgeEdge* edge) {
    if (!edge || !stroke.BuildsEdge() || stroke.joint || Pen::HasMaterialForSplit(*edge, stroke.material))
        return nullptr;
    const Vector3 place =
        Utils::NearestPointOnLineSegment(edge->m_JointA->Position(), edge->m_JointB->Position(), stroke.end);
    return Gap(place, stroke.end) <= GameSettings::NodeRadius() ? edge : nullptr;
}

}  // namespace

Stroke::Stroke(BridgeJoint& start, BridgeMaterialType material)
    : start(&start), material(material), aim(start.Position()), end(aim) {}

int Stroke::CountPieces(BridgeMaterialType counted) const {
    const auto counts = [&](BridgeMaterialType type) { return Budget::ShareLimit(type, counted) ? 1 : 0; };
    if (!BuildsEdge()) return 0;
    return counts(material) * (1 + static_cast<int>(closing.size())) +
           (cut ? counts(cut->GetMaterialType()) : 0) - (replaced ? counts(replaced->GetMaterialType()) : 0);
}

Stroke PlanStroke(bool isIdle) {
    BridgeJoint& from = *Pen::m_SelectedJoint;
    BridgeJoint* below = Pen::m_HoverJoint;
    ASSERT(from.IsActive());
    const Vector3 start = from.Position();
    Stroke stroke(from, Bridge::m_BuildMaterialType);
    const Vector3 aim = Pen::CalculateConstrainedEndPointNoGridSnap(start);
    if (isIdle || below == &from || (!below && Gap(start, aim) < GameSettings::NodeDiameter())) {
        // If nothing can be drawn from this joint, say so before the pen moves.
        if (!Budget::HasMaterialLeft(stroke.material))
            stroke.refusal = "UI_NONE_LEFT";
        else if (!CampaignTutorial::IsRunning())
            stroke.refusal = WhyNotThere(from, start);
        return stroke;
    }
    stroke.aim = aim;
    if (below && IsBeyondReach(stroke, *below)) stroke.missed = below;

    BridgeEdge* edge = Profile::m_EdgeBisectEnabled ? BridgeEdges::GetClosestEdgeToPos(stroke.aim) : nullptr;
    if (edge && edge->HasJoint(&from)) edge = nullptr;
    if (const std::optional<Snap> snap = FindSnap(stroke, edge)) {
        Stroke snapped = stroke;
        snapped.isSnapped = true;
        snapped.cut = snap->cut;
        EndAt(snapped, snap->place);
        MaybeCloseTriangles(snapped);
        if (snapped.MovesPen()) return snapped;
    }
    // End at the joint under the pointer if it is in reach, otherwise on the grid.
    EndAt(stroke, below && !stroke.missed ? stroke.aim : Pen::CalculateConstrainedEndPoint(start));
    stroke.aim = stroke.end;
    MaybeCloseTriangles(stroke);
    stroke.uncut = FindUncut(stroke, edge);
    return stroke;
}

Vector3 Pen::CalculateConstrainedEndPointNoGridSnap(Vector3 start) {
    const Vector3 target = m_HoverJoint ? m_HoverJoint->Position()
                                        : Utils::GetWorldPointFromScreenPos(GameInput::GetMousePosition());
    const Vector3 way = target.XY() - start.XY();
    return start + way.Normalized() * std::min(way.Length(), Reach());
}

// The grid point nearest to the pointer may be out of reach. Then the stroke is shortened until its nearest
// grid point is in reach.
Vector3 Pen::CalculateConstrainedEndPoint(Vector3 start) {
    constexpr float Tolerance = 0.0001f, ShrinkStep = 0.005f;
    const Vector3 end = CalculateConstrainedEndPointNoGridSnap(start);
    const engine::Vector2 ghost = CampaignTutorial::SnapToGhost(start.XY(), end.XY());
    if (ghost != end.XY()) return {ghost, end.z};
    const Vector3 direction = (end - start).Normalized();
    for (double length = Distance(start, end); length >= 0.0; length -= ShrinkStep) {
        const Vector3 snapped = GameLook::SnapPosToGrid(start + direction * static_cast<float>(length));
        if (Distance(snapped, start) <= Reach() + Tolerance) return snapped;
    }
    return end;
}

float Pen::Reach() {
    return BridgeMaterials::GetMaxEdgeLength(Bridge::m_BuildMaterialType);
}

// Questions of other tools, answered with the rules above.

bool Pen::AllowPlacement(const BridgeJoint* startJoint, Vector3 placementPos) {
    const BridgeMaterialType material = Bridge::m_BuildMaterialType;
    if (!WorldBounds::Contains(placementPos.XY())) WorldBounds::ShowBriefly();
    if (!startJoint || WhyNotThere(*startJoint, placementPos) ||
        FindRoadObstacle(placementPos, startJoint->Position(), material,
                         BridgeMaterials::GetCollisionRadius(material)))
        return false;
    const BridgeJoint* end =
        BridgeJoints::FindClosestJointWithin(placementPos.XY(), GameSettings::NodeRadius());
    return Budget::HasMaterialLeft(material) ||
           RoadMaterialWillOverdrawRoadMaterial(startJoint, end, material);
}

bool Pen::CanCreateJointAtPos(Vector3 pos) {
    return AllowPlacement(m_SelectedJoint, pos) && ProcessClickInternal(GameInput::GetMousePosition(), true);
}

bool Pen::TryFormEdgeBetweenJoints(BridgeJoint& selected, BridgeJoint* clicked, BridgeMaterialType material,
                                   bool preview) {
    Stroke stroke(selected, material);
    EndAt(stroke, clicked ? clicked->Position() : GetPlacementPos());
    if (!preview && stroke.MovesPen()) Build(stroke);
    return stroke.MovesPen();
}

void Pen::CollectJointsForTriangulation(Vector3 pos, float range) {
    const std::vector<BridgeJoint*> joints = FindCorners(pos, range);
    m_TriangulateJoints.assign(joints.begin(), joints.end());
}

Vector3 Pen::GetPlacementDotPosAfterClick() {
    const BridgeJoint* joint = GetClosestJointIntersectingScreenPos(GameInput::GetMousePosition());
    return joint ? joint->Position() : GetPlacementDotPos();
}

bool Pen::RoadMaterialWillOverdrawRoadMaterial(const BridgeJoint* a, const BridgeJoint* b,
                                               BridgeMaterialType materialType) {
    const BridgeEdge* edge = BridgeEdges::GetEdgeFromJoints(a, b);
    return BridgeMaterials::IsRoadMaterial(materialType) && edge && edge->IsRoad();
}

bool Pen::DesiredEdgeLocationInvalid() {
    if (!m_SelectedJoint || !BridgeMaterials::IsRoadMaterial(Bridge::m_BuildMaterialType)) return false;
    const Vector3 way = GetPlacementPos() - m_SelectedJoint->Position();
    engine::RayHit hit;
    return engine::Picking::CastSphere(
        {m_SelectedJoint->Position(), way.Normalized()}, GameSettings::NodeRadius(), hit,
        Utils::VEHICLE_LAYER_MASK | Utils::PICKUP_BY_VEHICLE_LAYER_MASK, std::min(Reach(), way.Length()));
}

bool Pen::HoveringOnJointInPlacementCircle(Vector3 start) {
    return m_HoverJoint && Distance(m_HoverJoint->Position().XY(), start.XY()) < Reach();
}
