#pragma once

#include <memory>
#include <vector>

#include "physics/solver/SolverNode.h"
#include "physics/world/WorldObjectImpl.h"

namespace KeloPhysics {
class Node;
}

namespace Kelo::Physics {

// A joint of the bridge in the physics engine, or one part of a joint that was split. Its numbers are stored
// in the world's arrays while it is in a world, and in the fields at the end of this class otherwise.
class NodeHandle final : public WorldObjectImpl, public std::enable_shared_from_this<NodeHandle> {
  public:
    engine::Ref<KeloPhysics::Node> sceneNodeComponent;
    bool isAnchor = false;            // a fixed joint of the level
    bool isSplittableAnchor = false;  // an anchor that hydraulics may split
    float massWithoutEdges = 0.0f;    // the mass when the node joined the world, before edges added theirs
    std::vector<EdgePtr> edges;       // the edges at this node that are in the world
    std::vector<EdgePtr> pins;        // those of `edges` that hold the parts of a split joint together

    // `velocityDisplacement` is in metres per integration.
    static NodePtr Create(KeloPhysics::MotionType motionType, float mass, Kelo::Math::Vec2 position,
                          Kelo::Math::Vec2 velocityDisplacement = {});
    static NodePtr Create(const NodeDefinition& define, const NodeShapeDefinition& shapeDefine,
                          Kelo::Math::Vec2 position);
    // Ends a node that has left the world, together with those of its edges that are still there.
    static void DestroyNode(const NodePtr& node);

    NodeHandle() : WorldObjectImpl(Kind::Node) {}

    Solver::SolverNode& solverNode();
    const Solver::SolverNode& solverNode() const;
    Kelo::Math::Vec2& oldPos();  // where the node was before the last step, to draw it on its way from there
    Kelo::Math::Vec2 pos() const { return solverNode().pos; }

    float mass() const;  // 0 for a node that no impulse can move
    float GetMassWhenDynamic() const { return m_MassWhenDynamic; }
    // A node with less mass than a millionth counts as fixed: no impulse can move it.
    void SetMass(float mass);
    // No impulse can move a kinematic node, whatever its mass. It may still travel with a velocity of its
    // own.
    bool isKinematic() const { return m_IsKinematic; }
    void SetKinematic(bool isKinematic);

    bool isDynamic() const override { return solverNode().invMass != 0.0f; }
    void SetWorldAndIndex(KeloPhysics::WorldRecords* newWorld, int index) override;

  private:
    friend class KeloPhysics::WorldRecords;

    Solver::SolverNode m_RecordOutsideWorld;
    Kelo::Math::Vec2 m_OldPosOutsideWorld;
    float m_MassWhenDynamic = 0.0f;
    bool m_IsKinematic = false;
};

}  // namespace Kelo::Physics
