#pragma once

#include <limits>
#include <memory>

#include "physics/bodies/SegmentMotionRef.h"
#include "physics/solver/SolverEdge.h"
#include "physics/world/WorldObjectImpl.h"

namespace KeloPhysics {
class Edge;
struct EdgeMaterial;
}  // namespace KeloPhysics

namespace Kelo::Physics {

// A beam, rope, spring or piston of the bridge in the physics engine. Its numbers are stored in the world's
// arrays while it is in a world, and in the fields at the end of this class otherwise.
class EdgeHandle final : public WorldObjectImpl, public std::enable_shared_from_this<EdgeHandle> {
  public:
    engine::Ref<KeloPhysics::Edge> sceneEdgeComponent;
    NodePtr node0;
    NodePtr node1;
    std::shared_ptr<const KeloPhysics::EdgeMaterial> material;  // may be overridden for a while
    std::shared_ptr<const KeloPhysics::EdgeMaterial> originalMaterial;
    // How much of the edge's mass EdgeMassManager has added to each node.
    float massAddedToNode0 = 0.0f;
    float massAddedToNode1 = 0.0f;
    int16_t segmentIdx = -1;  // the index in the world's edgesWithMotions; -1 for edges that don't collide

    EdgeHandle(NodePtr node0, NodePtr node1);

    Solver::SolverEdge& solverEdge();
    const Solver::SolverEdge& solverEdge() const;
    // The motion on which contacts act, and what ties this motion to the nodes. Only for edges that collide,
    // and only while they are in a world.
    Solver::Motion& optional_motion();
    Solver::SegmentMotionRef& segmentMotionRef();

    float length() const { return solverEdge().length; }
    float maxForce() const;  // infinite until the world applies the material's strength
    void SetMaxForce(float force);

    void UpdateCachedStrength();  // when the material, or the strength of all edges, has changed
    void OverrideMaterial(const std::shared_ptr<const KeloPhysics::EdgeMaterial>& overrideMaterial);
    void RestoreMaterial();

    // What two nodes weigh against an impulse that pulls them together: 1 / (invMass0 + invMass1).
    static float VirtualMassBetween(const NodeHandle& node0, const NodeHandle& node1);
    // CacheVirtualMassAndSolverStiffness and CacheCollisionDataForEdge compute again what depends on the
    // masses of the nodes, the length and the material. The world calls both for every edge that AddDirtyEdge
    // has marked.
    void CacheVirtualMassAndSolverStiffness();
    void CacheCollisionDataForEdge(float nodeToMotionVelocityMultiplier);
    void ResetNodeIndices();  // when a node has got another index

    const NodePtr& GetOther(const NodeHandle* node) const { return node == node0.get() ? node1 : node0; }

    // The load of the last step as a share of what breaks the edge: negative under tension, positive under
    // compression.
    float stressNormalizedSigned() const;
    float stressNormalized() const;  // without the sign
    float& smoothedStress();  // the stress that the player sees: it rises at once and fades in a second

    bool isDynamic() const override;

  private:
    friend class KeloPhysics::WorldRecords;

    Solver::SolverEdge m_RecordOutsideWorld;
    float m_MaxForceOutsideWorld = std::numeric_limits<float>::infinity();
    float m_SmoothedStressOutsideWorld = 0.0f;
    bool m_IsDirty = false;
};

}  // namespace Kelo::Physics
