#pragma once

#include <cstdint>
#include <memory>

#include "physics/math/Transform2.h"
#include "physics/world/Definitions.h"

namespace engine {
class Component;
class SceneObject;
}  // namespace engine
namespace KeloPhysics {
class IEntity;
}

namespace Kelo::Physics::Solver {
struct Motion;
struct SegmentMotionRef;
struct SolverNode;
}  // namespace Kelo::Physics::Solver

namespace Kelo::Physics {

class WorldObjectImpl;

// Binds a collision shape to its owner, and knows where the shape is. All handles are in one flat array of
// the collision module.
struct ShapeHandle {
    static constexpr int16_t InvalidIdx = -32768;

    // The owner. Either `entityHandle` is set, for a node, edge or trigger box, or `entity`, for a rigid
    // body.
    WorldObjectImpl* entityHandle = nullptr;
    KeloPhysics::IEntity* entity = nullptr;
    KeloPhysics::Shape* shape = nullptr;  // kept alive by its owner; null in a handle that is free
    Kelo::Math::Transform2 t2;
    Kelo::Math::Vec2 fastLinearVel;  // how far the shape moves in one integration of the bodies
    // Where the solver finds the owner: among its nodes, or among its motions.
    int16_t nodeIdx = InvalidIdx;
    int16_t motionIdx = InvalidIdx;
    int16_t collisionGroup = 0;
    KeloPhysics::Layer layer{};
    bool isTrigger = false;
    KeloPhysics::RecollisionType recollisionType{};

    void Dispose();

    // The node, edge or rigid body of the scene to which the shape belongs, or none.
    engine::Component* GetSceneComponent() const;
    engine::SceneObject* GetSceneObject() const;

    // Moves the shape to where its owner is now. For an edge, the shape also takes its length.
    void CacheTransform2(float nodeToMotionVelocityMultiplier);
    // Does the same for an edge whose records the caller has at hand.
    void FollowNodes(const Solver::SolverNode* nodes, Solver::SegmentMotionRef& segment,
                     Solver::Motion& motion, float nodeToMotionVelocityMultiplier);
    // Moves the shape to where the solver has its owner at the moment, or with warpBodyMotionForward, bodies
    // to where they will be one integration later. Returns how far the shape was moved ahead.
    Kelo::Math::Vec2 CacheTransform2_InRecalculateFull(const Solver::SolverNode* nodes,
                                                       const Solver::Motion* motions,
                                                       bool warpBodyMotionForward);
    // From the owner's centre of mass to the origin of the shape's frame, in that frame: what comTbody is for
    // a rigid body.
    Kelo::Math::Vec2 GetCom_InCollide() const;
};

// A new shape with its handle, which points at the shape. WorldObjectImpl::SetShape hands both to an owner.
struct NewShape {
    std::unique_ptr<KeloPhysics::Shape> shape;
    ShapeHandle handle;
};
// A circle for a node, or a segment for an edge.
NewShape CreateShapeAndHandle(const ShapeDefinition& define);
// Changes the shape of an edge that lives on as debris, instead of making another one.
void ReuseShapeAndHandle(ShapeHandle& handle, const ShapeDefinition& define);

// An index into the array of shape handles.
struct ShapeHandleIndex {
    int16_t index = -1;

    ShapeHandleIndex() = default;
    ShapeHandleIndex(int16_t index) : index(index) {}
    operator int16_t() const { return index; }
    bool isValid() const { return index >= 0; }
    ShapeHandle& Get() const;
};

}  // namespace Kelo::Physics
