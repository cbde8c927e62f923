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
#include "bridge/tools/placement/MovingLeaf.h"
#include "bridge/tools/trace/ArcTracer.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/picking/Picking.h"
#include "foundation/GameSettings.h"
#include "foundation/utils/UtilsLayers.h"
#include "input/GameInput.h"
#include "level/WorldBounds.h"
#include "physics/math/UtilsGeometry.h"
#include "progress/CampaignTutorial.h"
#include "progress/Profile.h"
#include "sim/hydraulics/HydraulicsPhases.h"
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

// The tutorial's own words are enough.
constexpr const char* NotInTutorial = "";

const char* WhyNotThere(const BridgeJoint& start, Vector3 place) {
    if (CampaignTutorial::IsRunning() && !CampaignTutorial::CanPlaceJoint(&start, place))
        return NotInTutorial;
    if (!WorldBounds::Contains(place.XY())) return "UI_WORLDS_END";
    // Anchors stand in the ground.
    return BridgeJoints::AnchorOverlapsPosition(place, nullptr, GameSettings::NodeDiameter())
               ? nullptr
               : FindJointObstacle(place);
}

const char* WhyNothingComes(const Stroke& stroke) {
    // With none left, only road may still be drawn over road.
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
    stroke.refusal = WhyNothingComes(stroke);
    // A new one in its place would be a step that undoes nothing.
    stroke.isThere =
        stroke.Comes() && stroke.replaced && stroke.replaced->GetMaterialType() == stroke.material;
    if (stroke.isThere) stroke.refusal = "UI_ALREADY_THERE";
}

struct Pull {
    Vector3 place;
    BridgeEdge* cut = nullptr;
};

// Onto the placed arc or onto an edge, whichever is nearer.
std::optional<Pull> FindPull(const Stroke& stroke, BridgeEdge* edge) {
    constexpr float Tolerance = 0.001f;
    const Vector3 start = stroke.start->Position();
    std::optional<Pull> pull;
    if (BridgeTrace::IsTraceLinePlaced())
        pull = {BridgeTrace::m_ArcTracer->ClosestPointOnLineTo(stroke.aim, start, ReachOf(stroke))};
    if (edge && Pen::HasMaterialForSplit(*edge, stroke.material)) {
        const Vector3 place = Utils::NearestPointOnLineSegment(edge->m_JointA->Position(),
                                                               edge->m_JointB->Position(), stroke.aim);
        if (!pull || Gap(place, stroke.aim) < Gap(pull->place, stroke.aim)) pull = {place, edge};
    }
    if (!pull) return {};
    if (const BridgeJoint* joint =
            BridgeJoints::FindClosestJointWithin(pull->place.XY(), GameSettings::NodeRadius() - Tolerance))
        pull->place = joint->Position();
    const float strength = pull->cut ? GameSettings::NodeRadius() : GameSettings::NodeDiameter();
    const bool isFelt = Gap(pull->place, stroke.aim) <= strength && IsInReach(stroke, start, pull->place);
    return isFelt ? pull : std::nullopt;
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

// The pen's own piece comes first, and then each triangle takes its share.
void CloseTriangles(Stroke& stroke) {
    Supplies left;
    left.Take(stroke.material, Gap(stroke.start->Position(), stroke.end));
    EdgeEnd corner(stroke.end);
    corner.planned = 1;
    std::vector<BridgeJoint*> joints = FindCorners(stroke.aim, ReachOf(stroke));
    if (stroke.cut) {
        // Its halves are one piece more, and lead to its ends anyway.
        left.Take(stroke.cut->GetMaterialType(), 0.0f);
        corner.planned += 2;
        std::erase_if(joints, [&](const BridgeJoint* joint) { return stroke.cut->HasJoint(joint); });
    }
    std::vector<const BridgeJoint*> holding;
    if (!HydraulicsPhases::m_Phases.empty()) holding = FindWhatHoldsLeaf(*stroke.start, stroke.end, joints);
    for (BridgeJoint* joint : joints) {
        const bool holds = std::ranges::find(holding, joint) != holding.end();
        const char* why =
            holds ? "UI_PISTONS_STAY_FREE" : WhyNoEdge(corner, EdgeEnd(*joint), stroke.material, left);
        if (why) {
            LeaveOpen(stroke, *joint, why);
            continue;
        }
        stroke.closing.emplace_back(joint);
        left.Take(stroke.material, Gap(stroke.end, joint->Position()));
        corner.planned++;
    }
}

// Only where the corner at the pen's start is no wider than a right angle: elsewhere nobody expects a
// triangle.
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
        !stroke.Comes() || stroke.joint)
        return;
    CloseTriangles(stroke);
    FindTrianglesTooLarge(stroke);
}

// One that the new joint would cut if there were one more piece.
BridgeEdge* FindUncut(const Stroke& stroke, BridgeEdge* edge) {
    if (!edge || !stroke.Comes() || stroke.joint || Pen::HasMaterialForSplit(*edge, stroke.material))
        return nullptr;
    const Vector3 place =
        Utils::NearestPointOnLineSegment(edge->m_JointA->Position(), edge->m_JointB->Position(), stroke.end);
    return Gap(place, stroke.end) <= GameSettings::NodeRadius() ? edge : nullptr;
}

}  // namespace

Stroke::Stroke(BridgeJoint& start, BridgeMaterialType material)
    : start(&start), material(material), aim(start.Position()), end(aim) {}

Stroke PlanStroke(BridgeJoint& from, BridgeJoint* below) {
    const Vector3 start = from.Position();
    Stroke stroke(from, Bridge::m_BuildMaterialType);
    const Vector3 aim = Pen::CalculateConstrainedEndPointNoGridSnap(start);
    if (below == &from || (!below && Gap(start, aim) < GameSettings::NodeDiameter())) {
        // Who can't draw from here is told at once.
        stroke.refusal = Budget::HasMaterialLeft(stroke.material) ? WhyNotThere(from, start) : "UI_NONE_LEFT";
        return stroke;
    }
    stroke.aim = aim;
    if (below && IsBeyondReach(stroke, *below)) stroke.missed = below;

    BridgeEdge* edge = Profile::m_EdgeBisectEnabled ? BridgeEdges::GetClosestEdgeToPos(stroke.aim) : nullptr;
    if (edge && edge->HasJoint(&from)) edge = nullptr;
    if (const std::optional<Pull> pull = FindPull(stroke, edge)) {
        Stroke drawnIn = stroke;
        drawnIn.isDrawnIn = true;
        drawnIn.cut = pull->cut;
        EndAt(drawnIn, pull->place);
        MaybeCloseTriangles(drawnIn);
        if (drawnIn.TakesPenOn()) return drawnIn;
    }
    // A joint in reach goes before the grid.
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

// The nearest grid point may lie out of reach, so the end draws back until one doesn't.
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

// By these names others ask for a part of the answer.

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
    if (!preview && stroke.TakesPenOn()) Build(stroke);
    return stroke.TakesPenOn();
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
