#pragma once

#include <span>
#include <vector>

#include "foundation/FastList.h"
#include "physics/bodies/RigidbodyState.h"
#include "physics/bodies/SegmentMotionRef.h"
#include "physics/bodies/ShapeHandle.h"
#include "physics/joints/DynamicAnchorState.h"
#include "physics/joints/HydraulicsInSolver.h"
#include "physics/joints/WheelJointState.h"
#include "physics/solver/SolverEdge.h"
#include "physics/solver/SolverSettings.h"
#include "physics/world/WorldObjectImpl.h"

namespace KeloPhysics {

// The world without its scene objects: flat arrays of plain records that the step works on in place. Each
// array has the order of the list of handles or components above it, so a member's `worldIdx` is also the
// index of its records.
class WorldRecords {
  public:
    // All shapes, in the storage of the collision module. Collide updates this span whenever it adds a shape.
    static inline std::span<Kelo::Physics::ShapeHandle> shapeHandleArray;

    Kelo::Physics::SolverSettings settings;
    bool areEdgesBreakable = true;

    std::vector<Kelo::Physics::NodePtr> nodeHandles;
    FastList<Kelo::Physics::Solver::SolverNode> solverNodesAL;
    FastList<Kelo::Math::Vec2> oldNodePositions;

    std::vector<Kelo::Physics::EdgePtr> edgeHandles;
    std::vector<Kelo::Physics::Solver::SolverEdge> solverEdges;
    std::vector<float> maxEdgeForces;
    std::vector<float> smoothedStresses;  // the stress that the player sees

    // Segments (edges with a collision shape), their motions between steps, and what ties these to the nodes.
    std::vector<Kelo::Physics::EdgePtr> edgesWithMotions;
    std::vector<Kelo::Physics::Solver::Motion> segmentMotions;
    std::vector<Kelo::Physics::Solver::SegmentMotionRef> segmentMotionRefs;

    // In the order of World's lists `bodies`, `joints` and `dynamicAnchorJoints`.
    std::vector<RigidbodyState> bodyStates;
    std::vector<WheelJointState> jointStates;
    std::vector<DynamicAnchorState> dynamicAnchorStates;

    // The motions that a step works on: all bodies, then the road pieces that may touch something.
    FastList<Kelo::Physics::Solver::Motion> solverMotionsAL;
    Kelo::Physics::HydraulicsInSolver hydraulicsInSolver;

    std::vector<Kelo::Physics::EdgePtr> dirtyEdges;  // marked by AddDirtyEdge

    WorldRecords() = default;
    WorldRecords(const WorldRecords&) = delete;
    WorldRecords& operator=(const WorldRecords&) = delete;
    virtual ~WorldRecords();

    // Takes an edge out with everything that belongs to it, and tells the listeners.
    virtual void RemoveEdge(Kelo::Physics::EdgePtr edge) = 0;
    // Unties an edge that has left the world for good from its nodes.
    static void DestroyEdge(Kelo::Physics::EdgeHandle& edge);

    // The Record functions change only the lists and arrays, and tell nobody. Where a member is removed, the
    // last one moves into the gap.
    void AddNodeRecord(const Kelo::Physics::NodePtr& node);
    void RemoveNodeRecord(Kelo::Physics::NodeHandle& node);
    void AddEdgeRecord(const Kelo::Physics::EdgePtr& edge);
    void RemoveEdgeRecord(Kelo::Physics::EdgeHandle& edge);
    void AddSegmentRecord(const Kelo::Physics::EdgePtr& edge);
    void RemoveSegmentRecord(Kelo::Physics::EdgeHandle& edge);

    // Adds a motion to `solverMotionsAL` for each road piece in these pairs of shapes.
    void GatherSegmentMotions(std::span<const int32_t> pairs);

    // To be called when a node's mass, or an edge's length or material, has changed: the values that are
    // derived from these are computed again before the next solve.
    void AddDirtyEdge(Kelo::Physics::EdgeHandle& edge);
    // Moves the dirty edges into the list.
    void TakeDirtyEdges(std::vector<Kelo::Physics::EdgePtr>& edges);
};

}  // namespace KeloPhysics
