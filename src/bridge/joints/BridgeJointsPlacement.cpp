/*
 * Answers questions about positions: which joint is nearest, whether another is too close, and
 * what stands in the way of a new one. Most overlap tests share AnyWithin, which scans the active
 * joints and ignores z. The functions that give a reason form a chain: FindJointFailureReason
 * calls FindLocationFailureReason, which checks the world's bounds and then calls
 * FindJointObstacle. They return a UI string, or nullptr if they find nothing.
 * CanCreateJointAtPosition combines the joint and obstacle checks with one for the edge from the
 * source.
 */
#include <algorithm>

#include "bridge/BridgeMaterials.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/edges/EdgeRules.h"
#include "bridge/edges/Obstacles.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/math/Numbers.h"
#include "engine/picking/Picking.h"
#include "engine/scene/SceneObject.h"
#include "foundation/GameManager.h"
#include "foundation/GameSettings.h"
#include "foundation/utils/UtilsLayers.h"
#include "foundation/utils/UtilsNumbers.h"
#include "level/WorldBounds.h"
#include "level/objects/FlyingObjects.h"
#include "level/objects/Rocks.h"
#include "level/shapes/CustomShapes.h"
#include "level/terrain/TerrainIslands.h"
#include "physics/math/UtilsGeometry.h"
#include "physics/math/shapes/PolygonShape.h"

// The checks of BridgeJoints and EdgeRules.h that the building tools make before they place, move or pick a
// joint. Nothing here changes the bridge.

using engine::Vector2;
using engine::Vector3;

namespace {

// Whether there is an active joint closer than `threshold` for which `fits` returns true.
template <class Fits>
bool AnyWithin(Vector3 position, float threshold, Fits fits) {
    const auto& joints = BridgeJoints::m_Joints;
    return std::ranges::any_of(joints, [&](const BridgeJoint* joint) {
        // The comparison is strict: with a threshold of 0.5, a joint exactly 0.5 away doesn't
        // count.
        return joint->IsActive() && fits(joint) &&
               Distance(joint->Position().XY(), position.XY()) < threshold;
    });
}

}  // namespace

// Returns nullptr if no joint is active.
BridgeJoint* BridgeJoints::FindClosestJoint(Vector2 point) {
    BridgeJoint* closest = nullptr;
    float smallest = 0.0f;
    for (BridgeJoint* joint : m_Joints) {
        if (!joint->IsActive()) continue;
        const float distance = Distance(joint->Position().XY(), point);
        // Until a first joint is found, `smallest` has no meaning, hence the test of `closest`. On
        // a tie the earlier joint stays: with distances 5, 3 and 3, the second one is returned.
        if (closest && distance >= smallest) continue;
        closest = joint;
        smallest = distance;
    }
    return closest;
}

// It is enough to test the closest joint, because if that one is too far away, so are the others.
// A joint at exactly `distance` gives nullptr.
BridgeJoint* BridgeJoints::FindClosestJointWithin(Vector2 point, float distance) {
    BridgeJoint* closest = FindClosestJoint(point);
    return closest && Distance(closest->Position().XY(), point) < distance ? closest : nullptr;
}

// Returns the first match in list order, which need not be the closest one.
BridgeJoint* BridgeJoints::GetJointAtPoint(Vector2 point) {
    for (BridgeJoint* joint : m_Joints)
        if (joint->IsActive() && Utils::ApproximatelyEquals(joint->Position().XY(), point, 100.0f))
            return joint;
    return nullptr;
}

// A joint counts as soon as its circle overlaps the rectangle, even if its centre lies outside.
// The result keeps the order of m_Joints.
std::vector<BridgeJoint*> BridgeJoints::CollectJointsInRect(const engine::Rect& rect) {
    std::vector<BridgeJoint*> joints;
    const float radius = GameSettings::NodeRadius();
    for (BridgeJoint* joint : m_Joints) {
        const Vector2 center = joint->Position().XY();
        if (joint->IsActive() &&
            Utils::RectOverlapsCircle2D(rect.Min(), rect.width, rect.height, center, radius))
            joints.push_back(joint);
    }
    return joints;
}

bool BridgeJoints::JointOverlapsPosition(Vector3 position, float threshold) {
    return AnyWithin(position, threshold, [](const BridgeJoint*) { return true; });
}

bool BridgeJoints::AnchorOverlapsPosition(Vector3 position, const BridgeJoint* excluded, float threshold) {
    return AnyWithin(position, threshold,
                     [&](const BridgeJoint* joint) { return joint != excluded && joint->m_IsAnchor; });
}

// The joint itself must be left out: its distance to its own position is 0, which is below any
// positive threshold.
bool BridgeJoints::JointOverlapsOtherJoints(const BridgeJoint& joint, float threshold) {
    return AnyWithin(joint.Position(), threshold, [&](const BridgeJoint* other) { return other != &joint; });
}

bool BridgeJoints::JointOverlapsOtherAnchors(const BridgeJoint& joint, float threshold) {
    return AnchorOverlapsPosition(joint.Position(), &joint, threshold);
}

bool BridgeJoints::SphereOverlapsJoint(Vector3 position, float radius) {
    engine::Collider* found[1];
    return engine::Picking::FindInSphere(position, radius, found, Utils::JOINT_LAYER_MASK) == 0;
}

// The order of the checks decides which reason is given if several apply: ground, rock, custom
// shape, then flying object.
const char* FindJointObstacle(Vector3 position) {
    // Static to save an allocation in each frame.
    static auto disc = KeloPhysics::PolygonShape::FromCircle({}, 0.0f);
    // The disc is kept between calls, so its centre and radius must both be set before the first
    // overlap test.
    disc.verts[0] = {position.x, position.y};
    disc.radius = GameSettings::NodeRadius() - 0.001f;  // a joint may touch the ground
    if (TerrainIslands::OverlapsPolygonShape(disc)) return "UI_IN_THE_GROUND";
    if (Rocks::OverlapsPolygonShape(disc)) return "UI_IN_THE_ROCK";
    if (CustomShapes::OverlapsPolygonShapeBlockingNodes(disc))
        return GameManager::GetGameMode() == GameMode::SANDBOX ? "UI_JOINT_MEETS_OWN_SHAPE" : "UI_IN_THE_WAY";
    return FlyingObjects::OverlapsPolygonShape(disc) ? "UI_IN_THE_WAY" : nullptr;
}

const char* FindLocationFailureReason(Vector3 position) {
    // Only the centre is tested against the bounds, and a position outside them is not tested for
    // obstacles.
    return WorldBounds::Contains(position.XY()) ? FindJointObstacle(position) : "UI_WORLDS_END";
}

// `moved` is the joint that is being dragged, which must not block itself. If it is null, all
// active joints count. Two joints exactly one node diameter apart are accepted.
const char* FindJointFailureReason(Vector3 position, const BridgeJoint* moved) {
    if (const char* obstacle = FindLocationFailureReason(position)) return obstacle;
    const bool isTaken = AnyWithin(position, GameSettings::NodeDiameter(),
                                   [&](const BridgeJoint* joint) { return joint != moved; });
    return isTaken ? "UI_TOO_NEAR_JOINT" : nullptr;
}

bool BridgeJoints::NodeLocationOverlapsBlockingPolygonShape(Vector3 position) {
    return FindJointObstacle(position) != nullptr;
}

bool BridgeJoints::CanCreateJointAtPosition(Vector3 destination, Vector3 source,
                                            BridgeMaterialType materialType) {
    if (JointOverlapsPosition(destination, GameSettings::NodeDiameter())) return false;
    if (NodeLocationOverlapsBlockingPolygonShape(destination)) return false;
    // Without a distance between the two points there is no edge to test, so the checks of the
    // joint alone decide.
    if (destination == source) return true;
    return !BridgeEdges::EdgeLocationOverlapsBlockingPolygonShape(
        source, destination, materialType, BridgeMaterials::GetCollisionRadius(materialType));
}

bool BridgeJoints::JointsCanAddEdgeWithoutExceedingEdgeLimit(const BridgeJoint& a, const BridgeJoint& b) {
    return !a.HasMaxEdges() && !b.HasMaxEdges();
}

// Compares x and y separately, while AreCoincident compares the distance between the points with a
// fixed limit.
bool BridgeJoints::AtSameLocation(const BridgeJoint& a, const BridgeJoint& b) {
    return engine::Approximately(a.Position().x, b.Position().x) &&
           engine::Approximately(a.Position().y, b.Position().y);
}

bool BridgeJoints::AreCoincident(Vector3 a, Vector3 b) {
    return Distance(a.XY(), b.XY()) < COINCIDENT_DISTANCE;
}

float BridgeJoints::CalculateAngle(const BridgeJoint* a, const BridgeJoint* b) {
    if (!a || !b) return 0.0f;
    const Vector3 aToB = b->Position() - a->Position();
    const float angle = AngleBetween(Vector3(1.0f, 0.0f), aToB);
    // The angle to the x axis is the same above and below it, so the sign comes from y. For a at
    // (0, 0), b at (0, 2) gives a positive quarter turn and b at (0, -2) a negative one.
    return aToB.y < 0.0f ? -angle : angle;
}
