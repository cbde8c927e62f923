/*
 * Looks for contradictions between the world's lists, the handles and the solver's records, and
 * stops at the first. The list indices are checked before anything else, because the later checks
 * find nodes through them. After that each edge is compared with its two nodes, and then each node
 * with its edges, so a link that only one side knows of is found from either end. Nothing in the
 * world is changed.
 */
#include "physics/debug/WorldValidator.h"

#include <algorithm>
#include <cmath>

#include "foundation/Mathf.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/world/World.h"

namespace KeloPhysics::WorldValidator {

using Kelo::Physics::EdgeHandle;
using Kelo::Physics::EdgePtr;
using Kelo::Physics::NodeHandle;
using Kelo::Physics::NodePtr;

namespace {

bool IsEqual(float a, float b) {
    // The tolerance is absolute, whatever the size of the values. A NaN on either side makes the
    // comparison false and so counts as a fault.
    return std::fabs(a - b) <= Zv::Mathf::Epsilon;
}

template <class List>
bool AreIndicesValid(const List& list) {
    for (size_t i = 0; i < list.size(); i++)
        if (list[i]->worldIdx != static_cast<int>(i)) return false;
    return true;
}

bool IsInWorld(const World& world, const NodePtr& node) {
    // The order matters: `worldIdx` is a place in this world's list only if the node belongs to
    // this world.
    return node && node->world == &world && world.nodeHandles[node->worldIdx] == node;
}

const char* FaultOf(const World& world, const EdgePtr& edge) {
    if (!IsInWorld(world, edge->node0) || !IsInWorld(world, edge->node1))
        return "an edge hangs on a node outside the world";
    const Kelo::Physics::Solver::SolverEdge& record = edge->solverEdge();
    if (record.nodeIdxA != edge->node0->worldIdx || record.nodeIdxB != edge->node1->worldIdx)
        return "an edge has the place of another node";
    // The count has to be exactly 1, so an edge that was registered twice at a node is reported as
    // well as a missing one.
    for (const NodePtr& node : {edge->node0, edge->node1})
        if (std::count(node->edges.begin(), node->edges.end(), edge) != 1) return "a node misses its edge";
    // Edges waiting in `dirtyEdges` are excused from the mass check, as their record may still
    // hold the old value.
    const bool isUpToDate = std::ranges::find(world.dirtyEdges, edge) == world.dirtyEdges.end();
    if (isUpToDate &&
        !IsEqual(record.virtualMass, EdgeHandle::VirtualMassBetween(*edge->node0, *edge->node1)))
        return "an edge has the wrong virtual mass";
    return nullptr;
}

const char* FaultOf(const World& world, const NodeHandle& node) {
    for (const EdgePtr& edge : node.edges)
        if (edge->world != &world || (edge->node0.get() != &node && edge->node1.get() != &node))
            return "a node has an edge that isn't its own";
    const float mass = node.GetMassWhenDynamic();
    // A mass of 4 must give an inverse of 0.25. Kinematic nodes and masses near 0 are left out,
    // the latter because their inverse would be huge or infinite.
    if (!node.isKinematic() && mass >= Zv::Mathf::Epsilon && !IsEqual(node.solverNode().invMass, 1.0f / mass))
        return "a node has the wrong mass";
    return nullptr;
}

}  // namespace

std::string ValidateNodesAndEdges(const World& world) {
    if (!AreIndicesValid(world.nodeHandles) || !AreIndicesValid(world.edgeHandles) ||
        !AreIndicesValid(world.bodies))
        return "a member has the wrong place";
    for (const EdgePtr& edge : world.edgeHandles)
        if (const char* fault = FaultOf(world, edge)) return fault;
    for (const NodePtr& node : world.nodeHandles)
        if (const char* fault = FaultOf(world, *node)) return fault;
    return {};
}

}  // namespace KeloPhysics::WorldValidator
