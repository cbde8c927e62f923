/*
 * Gives a collision shape the place and speed of the node, edge or rigid body that owns it, and
 * makes or remakes shapes from a definition. CacheTransform2 reads the owner's own records and
 * also sets the speed, while CacheTransform2_InRecalculateFull reads the arrays the solver is
 * working on and sets the frame alone. Both tell the owners apart by which pointer is set and then
 * by its kind. A handle only points at its shape, so whoever holds the NewShape has to keep the
 * shape alive.
 */
#include "physics/bodies/ShapeHandle.h"

#include <stdexcept>

#include "engine/core/Assert.h"
#include "foundation/Mathf.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/Node.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/bodies/RigidbodyState.h"
#include "physics/glue/Edge.h"
#include "physics/math/shapes/Circle.h"
#include "physics/math/shapes/Segment.h"
#include "physics/world/IEntity.h"
#include "physics/world/WorldRecords.h"

namespace Kelo::Physics {

using Kelo::Math::Rotation2;
using Kelo::Math::Transform2;
using Kelo::Math::Vec2;
using KeloPhysics::Circle;
using KeloPhysics::Segment;
using KeloPhysics::Shape;

namespace {

// The body refreshes its own t2 first; copying without that could hand over a frame from before
// its last move.
void CacheFromBody(ShapeHandle& handle, KeloPhysics::RigidbodyState& body) {
    body.CacheTransform2();
    handle.t2 = body.t2;
    handle.fastLinearVel = body.motion.linVel;
}

// Shared by new and reused shapes. It leaves the length of a segment and the owner pointers alone,
// so the callers see to those.
void ApplyDefinition(ShapeHandle& handle, const ShapeDefinition& define) {
    handle.shape->radius = define.radius;
    handle.shape->tmpSurfaceVelocity = define.tmpSurfaceVelocity;
    handle.shape->SetPhysicsProperties(define.physicsMaterial.get());
    handle.collisionGroup = define.collisionGroup;
    handle.layer = define.layer;
    handle.recollisionType = define.recollisionType;
}

std::unique_ptr<Shape> CreateShape(const ShapeDefinition& define) {
    switch (define.type) {
        case Shape::Type::Circle:
            return std::make_unique<Circle>(define.radius);
        case Shape::Type::Segment:
            return std::make_unique<Segment>(define.lengthX, define.radius);
        default:
            throw std::invalid_argument("nodes and edges have circles and segments only");
    }
}

}  // namespace

// Frees nothing, since the shape belongs to its owner. The null shape is what makes
// Collide::DetectCollision skip pairs that still name this handle.
void ShapeHandle::Dispose() {
    entity = nullptr;
    shape = nullptr;
    entityHandle = nullptr;
    isTrigger = false;
}

engine::Component* ShapeHandle::GetSceneComponent() const {
    // The cast goes sideways, from one base of the object to another, so it has to be dynamic. It
    // gives null for an entity that is no component, and also if there is no entity.
    if (!entityHandle) return dynamic_cast<engine::Component*>(entity);
    if (entityHandle->kind == WorldObjectImpl::Kind::Node)
        return static_cast<NodeHandle*>(entityHandle)->sceneNodeComponent;
    if (entityHandle->kind == WorldObjectImpl::Kind::Edge)
        return static_cast<EdgeHandle*>(entityHandle)->sceneEdgeComponent;
    return nullptr;
}

engine::SceneObject* ShapeHandle::GetSceneObject() const {
    const engine::Component* component = GetSceneComponent();
    return component ? &component->Object() : nullptr;
}

void ShapeHandle::CacheTransform2(float nodeToMotionVelocityMultiplier) {
    if (!entityHandle) {
        if (entity) CacheFromBody(*this, entity->state());
        return;
    }
    if (entityHandle->kind == WorldObjectImpl::Kind::Node) {
        const Solver::SolverNode& node = static_cast<NodeHandle*>(entityHandle)->solverNode();
        // The rotation stays as it was: a circle is the same at any angle.
        t2.position = node.pos;
        fastLinearVel = node.vel * nodeToMotionVelocityMultiplier;
    } else if (entityHandle->kind == WorldObjectImpl::Kind::Edge) {
        EdgeHandle& edge = *static_cast<EdgeHandle*>(entityHandle);
        FollowNodes(edge.world->solverNodesAL.Data(), edge.segmentMotionRef(), edge.optional_motion(),
                    nodeToMotionVelocityMultiplier);
    }
}

// The frame lies midway between the nodes with its x axis towards node 1, whereas the motion is
// placed at the centre of mass. Needs a comT that is already worked out, as the levers and the
// motion both build on it. The motion's angle isn't updated here; that takes
// SegmentMotionRef::CacheAngle.
void ShapeHandle::FollowNodes(const Solver::SolverNode* nodes, Solver::SegmentMotionRef& segment,
                              Solver::Motion& motion, float nodeToMotionVelocityMultiplier) {
    const Solver::SolverNode& node0 = nodes[segment.worldIdx0];
    const Solver::SolverNode& node1 = nodes[segment.worldIdx1];
    const Vec2 direction = node1.pos - node0.pos;
    const float length = direction.magnitude();
    t2.position = 0.5f * (node0.pos + node1.pos);
    // The small addend avoids a division by zero when both nodes are on the same spot.
    t2.rotation = Rotation2(direction * (1.0f / (length + Zv::Mathf::MinDenominator)));
    fastLinearVel = 0.5f * (node0.vel + node1.vel) * nodeToMotionVelocityMultiplier;
    ASSERT(shape->type == Shape::Type::Segment);
    // Takes the distance between the nodes as it is now, so that the shape of a stretched edge
    // still reaches from node to node.
    static_cast<Segment*>(shape)->halfLengthX = length * 0.5f;
    segment.CacheLevers(direction);
    segment.ConvertNodesToMotion_OutsideSolver(node0, node1, motion, nodeToMotionVelocityMultiplier);
}

// Only bodies are moved ahead, and only in a straight line: their rotation stays that of the
// motion. The caller has to subtract the returned displacement from what it measures with the
// moved frame. For nodes and edges it is zero.
Vec2 ShapeHandle::CacheTransform2_InRecalculateFull(const Solver::SolverNode* nodes,
                                                    const Solver::Motion* motions,
                                                    bool warpBodyMotionForward) {
    ASSERT(entity || entityHandle);
    if (entity) {
        const Solver::Motion& motion = motions[entity->worldIndex()];
        const Vec2 displacement = warpBodyMotionForward ? motion.linVel : Vec2::zero;
        t2 = KeloPhysics::RigidbodyState::CalcTransform2(motion, entity->state().comTbody);
        t2.position += displacement;
        return displacement;
    }
    if (entityHandle->kind == WorldObjectImpl::Kind::Node) {
        t2.position = nodes[entityHandle->worldIdx].pos;
    } else if (entityHandle->kind == WorldObjectImpl::Kind::Edge) {
        const EdgeHandle& edge = *static_cast<EdgeHandle*>(entityHandle);
        const Vec2 pos0 = nodes[edge.node0->worldIdx].pos;
        const Vec2 pos1 = nodes[edge.node1->worldIdx].pos;
        // Only the frame is set. The length of the segment stays, because copies of a handle share
        // one shape.
        t2 = {0.5f * (pos0 + pos1), Rotation2((pos1 - pos0).normalized())};
    }
    return Vec2::zero;
}

Vec2 ShapeHandle::GetCom_InCollide() const {
    if (entity) return entity->state().comTbody;
    if (!entityHandle || entityHandle->kind != WorldObjectImpl::Kind::Edge) return Vec2::zero;
    EdgeHandle& edge = *static_cast<EdgeHandle*>(entityHandle);
    // The frame's origin is the middle of the edge, at a share of 0.5. With comT = 0.75 and a
    // length of 2, the centre of mass lies 0.5 along the x axis, so the way back to the origin is
    // -0.5.
    return {-(edge.segmentMotionRef().comT - 0.5f) * edge.length(), 0.0f};
}

NewShape CreateShapeAndHandle(const ShapeDefinition& define) {
    NewShape made{CreateShape(define), {}};
    // This pointer stays valid when `made` is moved, since only the ownership moves and not the
    // shape itself.
    made.handle.shape = made.shape.get();
    ApplyDefinition(made.handle, define);
    return made;
}

// The type has to stay the same, because the existing object is changed in place. The owner
// pointers are kept, but the solver indices are reset and have to be set again.
void ReuseShapeAndHandle(ShapeHandle& handle, const ShapeDefinition& define) {
    ASSERT(handle.shape && handle.shape->type == define.type);
    if (define.type == Shape::Type::Segment)
        static_cast<Segment*>(handle.shape)->halfLengthX = define.lengthX * 0.5f;
    handle.t2 = Transform2::identity;
    handle.nodeIdx = handle.motionIdx = ShapeHandle::InvalidIdx;
    ApplyDefinition(handle, define);
}

// Looks the handle up in the span that Collide::AddShapeHandle renews. Don't keep the reference
// while shapes are added or removed, as another handle may take its place.
ShapeHandle& ShapeHandleIndex::Get() const {
    const std::span<ShapeHandle> all = KeloPhysics::WorldRecords::shapeHandleArray;
    ASSERT(isValid() && static_cast<size_t>(index) < all.size());
    return all[index];
}

}  // namespace Kelo::Physics
