/*
 * Copies the solver's nodes and edges into plain structs and writes them as JSON. The attempt is
 * made when the action joins the world and again in each step, until there are nodes.
 */
#include "dev/probes/ExportNodesAndEdgesOnStart.h"

#include <stdexcept>

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "foundation/Serialize.h"
#include "physics/world/World.h"

namespace KeloPhysics::Utils::Debug {

FIELDS_OF(NodeDef, posX, posY, invMass)
FIELDS_OF(EdgeDef, nodeIdx0, nodeIdx1)
FIELDS_OF(NodesAndEdgesSnapshot, nodes, edges)
FIELDS_OF_DERIVED(ExportNodesAndEdgesOnStart, Action, saveFile)

NodesAndEdgesSnapshot ExportNodesAndEdgesOnStart::CreateSnapshot(const World& world) {
    NodesAndEdgesSnapshot snapshot;
    for (const auto& node : world.solverNodesAL)
        snapshot.nodes.push_back({node.pos.x, node.pos.y, node.invMass});
    // The node indices are copied unchanged, so the nodes above must keep their order, with none
    // left out.
    for (const auto& edge : world.solverEdges) snapshot.edges.push_back({edge.nodeIdxA, edge.nodeIdxB});
    return snapshot;
}

void ExportNodesAndEdgesOnStart::SaveOnceIfAnyNodesInWorld() {
    if (m_IsDone || world->nodeHandles.empty()) return;
    // Set before writing, so that a failed write is logged once and not repeated in later steps.
    m_IsDone = true;
    try {
        Common::File::Serialize::WriteToJsonFile(saveFile, CreateSnapshot(*world), false, true);
    } catch (const std::runtime_error& error) {
        engine::LogError("The snapshot of nodes and edges was not written: " + std::string(error.what()));
    }
    Destroy();
}

}  // namespace KeloPhysics::Utils::Debug
