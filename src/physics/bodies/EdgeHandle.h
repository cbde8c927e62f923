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

// A member of the bridge. Its record stands in the world's array while it is in a world, and here otherwise.
class EdgeHandle final : public WorldObjectImpl, public std::enable_shared_from_this<EdgeHandle> {
  public:
    engine::Ref<KeloPhysics::Edge> sceneEdgeComponent;
    NodePtr node0;
    NodePtr node1;
    std::shared_ptr<const KeloPhysics::EdgeMaterial> material;  // may be overridden for a while
    std::shared_ptr<const KeloPhysics::EdgeMaterial> originalMaterial;
    // What each end got of the edge's mass, so that exactly that can be taken back.
    float massGivenToNode0 = 0.0f;
    float massGivenToNode1 = 0.0f;
    int16_t segmentIdx = -1;  // its place in the world's edgesWithMotions

    EdgeHandle(NodePtr node0, NodePtr node1);

    Solver::SolverEdge& solverEdge();
    const Solver::SolverEdge& solverEdge() const;
    // Only for an edge with a shape in the world.
    Solver::Motion& optional_motion();
    Solver::SegmentMotionRef& segmentMotionRef();

    float length() const { return solverEdge().length; }
    float maxForce() const;  // infinite until the world applies the material's strength
    void SetMaxForce(float force);

    void UpdateCachedStrength();
    void OverrideMaterial(const std::shared_ptr<const KeloPhysics::EdgeMaterial>& overrideMaterial);
    void RestoreMaterial();

    static float VirtualMassBetween(const NodeHandle& node0, const NodeHandle& node1);
    // Due when a node's mass, the length or the material changed.
    void CacheVirtualMassAndSolverStiffness();
    void CacheCollisionDataForEdge(float nodeToMotionVelocityMultiplier);
    void ResetNodeIndices();

    const NodePtr& GetOther(const NodeHandle* node) const { return node == node0.get() ? node1 : node0; }

    // The load of the last step as a share of what breaks the edge: negative pulls, positive pushes.
    float stressNormalizedSigned() const;
    float stressNormalized() const;
    float& smoothedStress();  // the same for the eye: it jumps up at once and takes a second to fade

    bool isDynamic() const override;

  private:
    friend class KeloPhysics::WorldRecords;

    Solver::SolverEdge m_OwnRecord;
    float m_OwnMaxForce = std::numeric_limits<float>::infinity();
    float m_OwnSmoothedStress = 0.0f;
    bool m_IsDirty = false;
};

}  // namespace Kelo::Physics
