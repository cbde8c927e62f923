#include "physics/world/EdgeVersioning.h"

#include "engine/scene/Scene.h"
#include "physics/glue/Edge.h"

namespace KeloPhysics::EdgeVersioning {

namespace {

constexpr uint8_t CurrentVersion = 8;

// Older versions stored a node and a part together. An end without such a pair comes from a newer one.
void ApplyNodePart(const NodePart& stored, engine::Ref<Node>& node, Part& part) {
    if (!stored.node) return;
    node = stored.node;
    part = stored.part;
}

}  // namespace

void Version(Edge& edge) {
    if (edge.sVersion >= CurrentVersion) return;
    ApplyNodePart(edge.nodePart0, edge.node0, edge.partOn0);
    ApplyNodePart(edge.nodePart1, edge.node1, edge.partOn1);
    if (!edge.Object().GetScene().Path().empty()) edge.sVersion = CurrentVersion;
}

}  // namespace KeloPhysics::EdgeVersioning
