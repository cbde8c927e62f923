#pragma once

#include <memory>
#include <vector>

#include "physics/solver/SolverNode.h"
#include "physics/world/WorldObjectImpl.h"

namespace KeloPhysics {
class Node;
}

namespace Kelo::Physics {

// A joint of the bridge in the physics engine, or one part of a joint that was split. Its numbers stand in
// the world's arrays while it is in a world, and in the fields at the end of this class otherwise.
class NodeHandle final : public WorldObjectImpl, public std::enable_shared_from_this<NodeHandle> {
  public:
    engine::Ref<KeloPhysics::Node> sceneNodeComponent;
    bool isAnchor = false;            // a fixed joint of the level
    bool isSplittableAnchor = false;  // and one that hydraulics may split
    float massWithoutEdges = 0.0f;    // its mass as it joined the world, before edges added theirs
    std::vector<EdgePtr> edges;       // those that are in the world
    std::vector<EdgePtr> pins;        // the ones among them that hold the parts of a split joint together

    static NodePtr Create(KeloPhysics::MotionType motionType, float mass, Kelo::Math::Vec2 position,
                          Kelo::Math::Vec2 velocityDisplacement = {});
    static NodePtr Create(const NodeDefinition& define, const NodeShapeDefinition& shapeDefine,
                          Kelo::Math::Vec2 position);
    // Ends a node that has left the world, together with those of its edges that are still there.
    static void DestroyNode(const NodePtr& node);

    NodeHandle() : WorldObjectImpl(Kind::Node) {}

    Solver::SolverNode& solverNode();
    const Solver::SolverNode& solverNode() const;
    Kelo::Math::Vec2& oldPos();  // where it was before the last step; pictures show it on its way from there
    Kelo::Math::Vec2 pos() const { return solverNode().pos; }

    float mass() const;  // 0 for a node that no impulse can move
    float GetMassWhenDynamic() const { return m_MassWhenDynamic; }
    // With less than a millionth, no impulse can move the node.
    void SetMass(float mass);
    // Nor can any move a kinematic one, whatever its mass. It may still travel by a velocity of its own.
    bool isKinematic() const { return m_IsKinematic; }
    void SetKinematic(bool isKinematic);

    bool isDynamic() const override { return solverNode().invMass != 0.0f; }
    void SetWorldAndIndex(KeloPhysics::WorldRecords* newWorld, int index) override;

  private:
    friend class KeloPhysics::WorldRecords;

    Solver::SolverNode m_OwnRecord;
    Kelo::Math::Vec2 m_OwnOldPos;
    float m_MassWhenDynamic = 0.0f;
    bool m_IsKinematic = false;
};

}  // namespace Kelo::Physics
