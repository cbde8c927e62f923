/*
 * Answers two kinds of question: may an edge stand between two ends, and which edge lies at a
 * screen position, ray, point or rectangle. The rules meet in FindEdgeFailureReason, which returns
 * the text key of the first broken rule, or null if the edge is allowed; CanFormEdgeBetweenJoints
 * turns that into yes or no. Mouse, ray and rectangle picking find colliders on the edge layer and
 * go through EdgeOf to the BridgeEdge, while finger picking measures distances to the active edges
 * in m_Edges. Where several edges compete, FindLowestScore decides.
 */
#include <algorithm>

#include "bridge/BridgeMaterials.h"
#include "bridge/Budget.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/edges/EdgeRules.h"
#include "bridge/edges/Obstacles.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "engine/picking/Picking.h"
#include "engine/platform/Input.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "foundation/GameManager.h"
#include "foundation/GameSettings.h"
#include "foundation/Localize.h"
#include "foundation/utils/UtilsFormat.h"
#include "foundation/utils/UtilsLayers.h"
#include "foundation/utils/UtilsNumbers.h"
#include "level/objects/SupportPillars.h"
#include "level/shapes/CustomShapes.h"
#include "physics/math/UtilsGeometry.h"
#include "physics/math/shapes/PolygonShape.h"
#include "sim/vehicles/Vehicles.h"
#include "view/Cameras.h"
#include "view/UtilsPicking.h"

// The checks of BridgeEdges and EdgeRules.h that the building tools make before they draw, move or pick an
// edge. Nothing here changes the bridge.

using engine::Vector2;
using engine::Vector3;

namespace {

// The collider stands on a child of the edge's object.
BridgeEdge* EdgeOf(const engine::Collider* collider) {
    // A hit on something without a parent, or whose parent has no BridgeEdge, gives null, so
    // callers must expect null even after a successful cast.
    const engine::SceneObject* parent = collider ? collider->Object().Parent() : nullptr;
    return parent ? parent->Get<BridgeEdge>() : nullptr;
}

// The edge for which `score` returns the lowest value; the first of them if there are several.
template <class Edges, class Score>
BridgeEdge* FindLowestScore(const Edges& edges, Score score) {
    BridgeEdge* best = nullptr;
    float lowestScore = 0.0f;
    for (BridgeEdge* edge : edges) {
        // Null entries are allowed, so callers can pass a partly filled array.
        if (!edge) continue;
        const float edgeScore = score(*edge);
        // Testing `best` first lets the first edge win whatever its score, so the initial 0 is
        // never compared. With >=, an equal score does not replace the earlier edge.
        if (best && edgeScore >= lowestScore) continue;
        best = edge;
        lowestScore = edgeScore;
    }
    return best;
}

// Measures in the XY plane only: the nearest point is found on the segment between the joints, so
// beyond an end the distance is to that joint, and then z is dropped from both points.
float DistanceTo(const BridgeEdge& edge, Vector3 pos) {
    const Vector3 nearest =
        Utils::NearestPointOnLineSegment(edge.m_JointA->Position(), edge.m_JointB->Position(), pos);
    return Distance(nearest.XY(), pos.XY());
}

// Edges are thinner than a finger, so a finger picks the nearest one that it can reach.
BridgeEdge* EdgeUnderFinger(Vector2 screenPos) {
    const Vector3 point = Utils::GetWorldPointFromScreenPos(screenPos);
    // The touch radius is a length on the screen. Converting a second point, shifted by that
    // radius, gives its length in the world at the current zoom, which can then be compared with
    // DistanceTo.
    const Vector3 rim = Utils::GetWorldPointFromScreenPos(screenPos + Vector2(Utils::GetTouchRadius(), 0.0f));
    BridgeEdge* edge = BridgeEdges::GetClosestEdgeToPos(point);
    return edge && DistanceTo(*edge, point) <= Distance(point, rim) ? edge : nullptr;
}

// Counts the edges already at the joint plus those planned there, so 2 present and 1 planned count
// as 3. An end without a joint has only its planned ones. Reaching the limit is already full,
// because the new edge would come on top.
bool IsFull(const EdgeEnd& end) {
    const int present = end.joint ? BridgeEdges::GetNumEdgesConnectedToJoint(end.joint) : 0;
    return static_cast<float>(present + end.planned) >= BridgeJoints::MAX_EDGES_PER_JOINT;
}

}  // namespace

// Keeps the joint's address and a copy of its position, so the joint must outlive this object, and
// moving the joint later does not change the position that is checked.
EdgeEnd::EdgeEnd(const BridgeJoint& joint) : position(joint.Position()), joint(&joint) {}

// The order of the checks decides which reason the player sees when several rules are broken:
// pieces, length, cost, connections, then obstacles.
const char* FindEdgeFailureReason(const EdgeEnd& a, const EdgeEnd& b, BridgeMaterialType material,
                                  RemainingBudget left, const BridgeEdge* replaced) {
    // `left` is a copy, so the refund of the replaced edge counts for this check only and leaves
    // the caller's budget as it was.
    if (replaced) left.Refund(*replaced);
    if (!left.HasMaterialLeft(material)) {
        // Both kinds of road share one limit, so replacing one by the other needs no further piece.
        const bool isRepaving = replaced && replaced->IsRoad() && BridgeMaterials::IsRoadMaterial(material);
        return isRepaving ? nullptr : "UI_NONE_LEFT";
    }
    const float length = Distance(a.position, b.position),
                reach = BridgeMaterials::GetMaxEdgeLength(material);
    // IsValidEdgeLength tolerates small deviations at both limits, so a length slightly above
    // `reach` can still pass. Once it has failed, a length that is not above `reach` must be below
    // the node diameter, which is why one comparison is enough to choose the text.
    if (!BridgeEdges::IsValidEdgeLength(length, GameSettings::NodeDiameter(), reach))
        return length > reach ? "UI_OUT_OF_REACH" : "UI_TOO_NEAR_JOINT";
    if (!left.CanAfford(material, length)) return "UI_TOO_EXPENSIVE";
    if (IsFull(a) || IsFull(b)) return "UI_MAX_EDGE_CONNECTIONS";
    return FindRoadObstacle(a.position, b.position, material, BridgeMaterials::GetCollisionRadius(material));
}

// `reason` must not be null, so call this only after a check has failed. The comparison goes
// through string_view to compare the characters and not the addresses.
std::string DescribeFailureReason(const char* reason, BridgeMaterialType material) {
    if (reason == std::string_view("UI_MAX_EDGE_CONNECTIONS"))
        return Localize::Get(reason, Utils::FormatInteger(BridgeJoints::MAX_EDGES_PER_JOINT));
    return material == BridgeMaterialType::INVALID ? Localize::Get(reason)
                                                   : BridgeMaterials::DescribeLimit(reason, material);
}

// The two approximate comparisons keep rounding from rejecting an edge drawn exactly at a limit,
// as positions computed from a maximum length rarely give back precisely that length.
bool BridgeEdges::IsValidEdgeLength(float length, float min, float max) {
    return (min <= length && length <= max) || Utils::ApproximatelyEquals(length, max, 100.0f) ||
           Utils::ApproximatelyEquals(length, min, 100.0f);
}

bool BridgeEdges::CanFormEdgeBetweenJoints(const BridgeEdge*, const BridgeJoint* a, const BridgeJoint* b,
                                           BridgeMaterialType materialType) {
    if (!a || !b) return false;
    // Both kinds of road share one limit, so replacing one by the other is possible without pieces left.
    if (!Budget::HasMaterialLeft(materialType))
        return BridgeJointPlacement::RoadMaterialWillOverdrawRoadMaterial(a, b, materialType);
    // A null reason means that no rule is broken, hence the negation. No replaced edge is passed,
    // so nothing is refunded.
    return !FindEdgeFailureReason(EdgeEnd(*a), EdgeEnd(*b), materialType, {});
}

bool BridgeEdges::EdgeLocationOverlapsBlockingPolygonShape(Vector3 a, Vector3 b,
                                                           BridgeMaterialType materialType,
                                                           float collisionRadius) {
    return FindRoadObstacle(a, b, materialType, collisionRadius) != nullptr;
}

// Only roads can be blocked; other materials get null at once, as do segments shorter than a node.
// The tests run in a fixed order, so a road that meets both a vehicle and a pillar is reported as
// meeting the vehicle.
const char* FindRoadObstacle(Vector3 a, Vector3 b, BridgeMaterialType materialType, float collisionRadius) {
    if (Distance(a, b) < GameSettings::NodeDiameter() || !BridgeMaterials::IsRoadMaterial(materialType))
        return nullptr;
    static KeloPhysics::PolygonShape shape;  // static to save an allocation in each frame
    shape.verts = {{a.x, a.y}, {b.x, b.y}};
    shape.radius = collisionRadius;
    // The shape is reused between calls, so its lengths must be cached anew after the vertices
    // change and before the first overlap test.
    shape.CacheLengths();
    if (Vehicles::OverlapsPolygonShape(shape)) return "UI_ROAD_MEETS_VEHICLE";
    if (SupportPillars::OverlapsPolygonShape(shape)) return "UI_ROAD_MEETS_SUPPORT";
    if (!CustomShapes::OverlapsPolygonShapeBlockingRoad(shape)) return nullptr;
    // In the level editor, the player can change the shape, and the text says how.
    return GameManager::GetGameMode() == GameMode::SANDBOX ? "UI_ROAD_MEETS_OWN_SHAPE"
                                                           : "UI_ROAD_MEETS_SHAPE";
}

bool BridgeEdges::LineSegmentCrossesSolidEdge(Vector3 start, Vector3 end, const BridgeJoint* fromJoint,
                                              const BridgeJoint* toJoint) {
    return std::any_of(m_Edges.begin(), m_Edges.end(), [&](const BridgeEdge* edge) {
        // Edges at either joint touch the segment at its end and would count as crossing it, so
        // they are left out.
        if (!edge->IsActive() || edge->HasJoint(fromJoint) || edge->HasJoint(toJoint)) return false;
        const BridgeMaterialType type = edge->GetMaterialType();
        if (type == BridgeMaterialType::ROPE || type == BridgeMaterialType::CABLE) return false;
        return Utils::LineIntersectsLine(start.XY(), end.XY(), edge->m_JointA->Position().XY(),
                                         edge->m_JointB->Position().XY());
    });
}

BridgeEdge* BridgeEdges::GetClosestEdgeIntersectingScreenPos(Vector2 screenPos) {
    const engine::Camera* camera = Cameras::MainCamera();
    if (!camera) return nullptr;
    if (engine::Input::IsFinger()) return EdgeUnderFinger(screenPos);
    engine::RayHit hits[MAX_RAYCAST_HITS];
    const size_t count = engine::Picking::CastRay(camera->ScreenRay(screenPos), hits, Utils::EDGE_LAYER_MASK);
    // Starts as all null, so the slots beyond `count` are skipped by FindLowestScore, which runs
    // over the whole array.
    BridgeEdge* edges[MAX_RAYCAST_HITS] = {};
    std::transform(hits, hits + count, edges, [](const engine::RayHit& hit) { return EdgeOf(hit.collider); });
    return FindLowestScore(edges, [&](const BridgeEdge& edge) {
        // The middle is projected to the screen before measuring, so nearness is judged as the
        // player sees it and not by depth.
        const Vector3 middle = (edge.m_JointA->Position() + edge.m_JointB->Position()) * 0.5f;
        return Distance(camera->WorldToScreen(middle).XY(), screenPos);
    });
}

BridgeEdge* BridgeEdges::GetEdgeUnderRay(const engine::Ray& ray) {
    engine::RayHit hit;
    // Looks at the first hit only: if that collider belongs to no edge, the result is null and the
    // ray is not followed further.
    return engine::Picking::CastRay(ray, hit, Utils::EDGE_LAYER_MASK) ? EdgeOf(hit.collider) : nullptr;
}

// Returns null if no edge is active. Of equally near edges, the one created first wins, since the
// copy keeps the order of m_Edges.
BridgeEdge* BridgeEdges::GetClosestEdgeToPos(Vector3 pos) {
    std::vector<BridgeEdge*> active;
    std::copy_if(m_Edges.begin(), m_Edges.end(), std::back_inserter(active),
                 [](const BridgeEdge* edge) { return edge->IsActive(); });
    return FindLowestScore(active, [&](const BridgeEdge& edge) { return DistanceTo(edge, pos); });
}

std::vector<BridgeEdge*> BridgeEdges::CollectEdgesInRect(const engine::Rect& rect) {
    constexpr float Depth = 10.0f;  // more than the bridge has
    // The extra element keeps the buffer from being empty when there are no edges.
    std::vector<engine::Collider*> found(m_Edges.size() + 1);
    // The box is given by its center and half sizes: a rectangle of 6 by 4 becomes 3 and 2, with
    // Depth added to both sides in z.
    const size_t count = engine::Picking::FindInBox(
        rect.Center(), {rect.width / 2.0f, rect.height / 2.0f, Depth}, {}, found, Utils::EDGE_LAYER_MASK);
    std::vector<BridgeEdge*> edges;
    for (size_t i = 0; i < count; i++)
        if (BridgeEdge* edge = EdgeOf(found[i])) edges.push_back(edge);
    return edges;
}
