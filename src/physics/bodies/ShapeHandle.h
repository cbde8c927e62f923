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

// Binds a collision shape to what it belongs to. All handles stand in one flat array of the collision module.
struct ShapeHandle {
    static constexpr int16_t InvalidIdx = -32768;

    WorldObjectImpl* entityHandle = nullptr;  // the node, edge or trigger box that owns the shape, or
    KeloPhysics::IEntity* entity = nullptr;   // the rigid body that does
    KeloPhysics::Shape* shape = nullptr;      // kept alive by its owner
    Kelo::Math::Transform2 t2;
    Kelo::Math::Vec2 fastLinearVel;  // as motions measure it
    int16_t nodeIdx = InvalidIdx;
    int16_t motionIdx = InvalidIdx;
    int16_t collisionGroup = 0;
    KeloPhysics::Layer layer{};
    bool isTrigger = false;
    KeloPhysics::RecollisionType recollisionType{};

    void Dispose();

    // The scene's side of the owner, or none.
    engine::Component* GetSceneComponent() const;
    engine::SceneObject* GetSceneObject() const;

    // Takes the place and speed of the owner. For an edge also the length of its shape and its motion.
    void CacheTransform2(float nodeToMotionVelocityMultiplier);
    // The same for an edge alone, from the world's records.
    void FollowNodes(const Solver::SolverNode* nodes, Solver::SegmentMotionRef& segment,
                     Solver::Motion& motion, float nodeToMotionVelocityMultiplier);
    // Takes the place from the solver's arrays. A body can be moved one integration ahead; returns by how
    // much.
    Kelo::Math::Vec2 CacheTransform2_InRecalculateFull(const Solver::SolverNode* nodes,
                                                       const Solver::Motion* motions,
                                                       bool warpBodyMotionForward);
    // The owner's centre of mass in the shape's frame.
    Kelo::Math::Vec2 GetCom_InCollide() const;
};

// The shape belongs to whoever takes it; the handle points at it.
struct NewShape {
    std::unique_ptr<KeloPhysics::Shape> shape;
    ShapeHandle handle;
};
// For nodes and edges: circles and segments.
NewShape CreateShapeAndHandle(const ShapeDefinition& define);
// The same shape for a node or edge that starts a new life.
void ReuseShapeAndHandle(ShapeHandle& handle, const ShapeDefinition& define);

// A place in the array of shape handles.
struct ShapeHandleIndex {
    int16_t index = -1;

    ShapeHandleIndex() = default;
    ShapeHandleIndex(int16_t index) : index(index) {}
    operator int16_t() const { return index; }
    bool isValid() const { return index >= 0; }
    ShapeHandle& Get() const;
};

}  // namespace Kelo::Physics
