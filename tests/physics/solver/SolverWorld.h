/*
 * Provides a small physics world in which solver tests can run without a scene. Tests add nodes,
 * then edges between them, and bodies as plain states, and then call Step. Step derives the
 * settings again, refreshes cached values of the edges, solves, and reports the highest stress.
 * Nodes and edges are solved in the arrays of WorldRecords themselves, whereas motions of bodies
 * are copied into a separate array before solving and back afterwards.
 */
#pragma once

#include <limits>
#include <memory>

#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/EdgeMaterial.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/solver/EdgeSchedule.h"
#include "physics/solver/Solver.h"
#include "physics/solver/generic/EdgeSolver.h"
#include "physics/world/WorldRecords.h"

// Nodes, edges and bodies without scene objects and collisions. Tests of the solver use this.
struct SolverWorld : KeloPhysics::WorldRecords {
    using EdgePtr = Kelo::Physics::EdgePtr;
    using NodePtr = Kelo::Physics::NodePtr;
    using Vec2 = Kelo::Math::Vec2;

    // Not owned, so it has to outlive the steps that use it. Null means that Solve gets no
    // schedule.
    Kelo::Physics::Solver::EdgeSchedule* schedule = nullptr;

    SolverWorld() { ApplySettings(); }

    // Step calls this too, so changed settings take effect by themselves. Call it directly only to
    // read derived values before a step. It resets the frame time to 1/60 s on each call. The time
    // of 1 s lies beyond the default fade-in, so gravity is complete.
    void ApplySettings() {
        settings.frameDeltaTime = 1.0f / 60.0f;
        settings.CacheValuesForFrame(1.0f);
    }

    // A node without mass is fixed.
    NodePtr AddNode(Vec2 position, float mass) {
        const NodePtr node =
            Kelo::Physics::NodeHandle::Create(KeloPhysics::MotionType::Dynamic, mass, position);
        AddNodeRecord(node);
        return node;
    }

    EdgePtr AddEdge(const NodePtr& node0, const NodePtr& node1, const KeloPhysics::EdgeMaterial& material) {
        const auto edge = std::make_shared<Kelo::Physics::EdgeHandle>(node0, node1);
        edge->material = edge->originalMaterial = std::make_shared<KeloPhysics::EdgeMaterial>(material);
        // The defaults come first, so that they can't overwrite the length and the rope flag. The
        // length at rest is the present distance, so a new edge starts without tension.
        edge->solverEdge().InitDefaults();
        edge->solverEdge().length = Distance(node0->pos(), node1->pos());
        edge->solverEdge().isRope = material.isRope;
        AddEdgeRecord(edge);
        edge->UpdateCachedStrength();
        RefreshEdges();
        return edge;
    }

    // Bodies are found by their index in bodyStates, which is the order of these calls.
    void AddBody(const KeloPhysics::RigidbodyState& body) {
        bodyStates.push_back(body);
        bodyStates.back().CacheTransform2();
    }

    void RemoveEdge(EdgePtr edge) override { RemoveEdgeRecord(*edge); }

    void RefreshEdges() {
        // An edge can leave the world after it was marked dirty. It has no place in the arrays
        // then and is skipped.
        std::vector<EdgePtr> edges;
        TakeDirtyEdges(edges);
        for (const EdgePtr& edge : edges)
            if (edge->isAddedToWorld()) edge->CacheVirtualMassAndSolverStiffness();
    }

    // Does one physics step and returns the highest stress of an edge, where 1 means that it breaks.
    float Step() {
        // The settings come first, because the stiffness and strength cached next depend on them.
        ApplySettings();
        RefreshEdges();
        for (const EdgePtr& edge : edgeHandles) edge->UpdateCachedStrength();
        // The motions are filled anew in the order of bodyStates, so the same index finds the body
        // again when they are copied back.
        solverMotionsAL.Clear();
        for (const KeloPhysics::RigidbodyState& body : bodyStates) solverMotionsAL.Add(body.motion);
        Kelo::Physics::Solver::Solve({.nodes = {solverNodesAL.begin(), solverNodesAL.end()},
                                      .edges = solverEdges,
                                      .motions = {solverMotionsAL.begin(), solverMotionsAL.end()},
                                      .numBodies = solverMotionsAL.Count(),
                                      .segments = segmentMotionRefs,
                                      .dynamicAnchors = dynamicAnchorStates,
                                      .joints = jointStates,
                                      .collisions = {},
                                      .settings = settings,
                                      .hydraulics = &hydraulicsInSolver,
                                      .areEdgesBreakable = areEdgesBreakable,
                                      .schedule = schedule});
        for (size_t i = 0; i < bodyStates.size(); i++) {
            bodyStates[i].motion = solverMotionsAL[static_cast<int>(i)];
            bodyStates[i].CacheTransform2();
        }
        // Step doesn't remove broken edges, so tests can still read isBroken afterwards.
        return Kelo::Physics::Solver::CheckImpulseAccumulatorsForBreakage(solverEdges, settings,
                                                                          areEdgesBreakable);
    }
};

// A finite load divided by infinity is a stress of zero, so such an edge never reaches 1.
inline constexpr float Unbreakable = std::numeric_limits<float>::infinity();

inline KeloPhysics::EdgeMaterial OfStrength(float strength) {
    KeloPhysics::EdgeMaterial material;
    material.strength = strength;
    return material;
}
