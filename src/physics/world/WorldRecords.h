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

// The world without its scene objects: flat arrays of plain records that the step works on in place. Every
// array has the order of the list it stands beside, so a member's `worldIdx` finds both.
class WorldRecords {
  public:
    // The collision module's storage, to be set again whenever a shape is added.
    static inline std::span<Kelo::Physics::ShapeHandle> shapeHandleArray;

    Kelo::Physics::SolverSettings settings;
    bool areEdgesBreakable = true;

    std::vector<Kelo::Physics::NodePtr> nodeHandles;
    FastList<Kelo::Physics::Solver::SolverNode> solverNodesAL;
    FastList<Kelo::Math::Vec2> oldNodePositions;

    std::vector<Kelo::Physics::EdgePtr> edgeHandles;
    std::vector<Kelo::Physics::Solver::SolverEdge> solverEdges;
    std::vector<float> maxEdgeForces;
    std::vector<float> smoothedStresses;  // what the scene edges show

    // Edges with a collision shape, their motions between steps, and what ties those to the nodes.
    std::vector<Kelo::Physics::EdgePtr> edgesWithMotions;
    std::vector<Kelo::Physics::Solver::Motion> segmentMotions;
    std::vector<Kelo::Physics::Solver::SegmentMotionRef> segmentMotionRefs;

    // Beside the lists of the components: bodies, joints and dynamicAnchorJoints.
    std::vector<RigidbodyState> bodyStates;
    std::vector<WheelJointState> jointStates;
    std::vector<DynamicAnchorState> dynamicAnchorStates;

    // The motions of a step: all bodies, then the edges that may touch something.
    FastList<Kelo::Physics::Solver::Motion> solverMotionsAL;
    Kelo::Physics::HydraulicsInSolver hydraulicsInSolver;

    std::vector<Kelo::Physics::EdgePtr> dirtyEdges;

    WorldRecords() = default;
    WorldRecords(const WorldRecords&) = delete;
    WorldRecords& operator=(const WorldRecords&) = delete;
    virtual ~WorldRecords();

    // The whole removal, with the shape and the listeners.
    virtual void RemoveEdge(Kelo::Physics::EdgePtr edge) = 0;
    // Cuts an edge that left the world for good from its nodes.
    static void DestroyEdge(Kelo::Physics::EdgeHandle& edge);

    // Lists and arrays only; removal moves the last member into the gap.
    void AppendNode(const Kelo::Physics::NodePtr& node);
    void TakeOutNode(Kelo::Physics::NodeHandle& node);
    void AppendEdge(const Kelo::Physics::EdgePtr& edge);
    void TakeOutEdge(Kelo::Physics::EdgeHandle& edge);
    void AppendSegment(const Kelo::Physics::EdgePtr& edge);
    void TakeOutSegment(Kelo::Physics::EdgeHandle& edge);

    // Adds the motions of all edges in these pairs of shapes to those of the bodies.
    void PlaceSegmentMotions(std::span<const int32_t> pairs);

    // The edge's cached values are refreshed before the next solve.
    void AddDirtyEdge(Kelo::Physics::EdgeHandle& edge);
    // Hands over the dirty edges, to be refreshed.
    void TakeDirtyEdges(std::vector<Kelo::Physics::EdgePtr>& edges);
};

}  // namespace KeloPhysics
