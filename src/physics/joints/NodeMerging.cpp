#include <algorithm>

#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/Node.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/glue/Edge.h"
#include "physics/joints/HydraulicController.h"
#include "physics/joints/IHydraulicListener.h"
#include "physics/world/Definitions.h"
#include "physics/world/VerletEditor.h"
#include "physics/world/World.h"

// The part of HydraulicController that joins the parts of a split joint when they meet again.
namespace Kelo::Physics {

using KeloPhysics::Edge;
using KeloPhysics::Node;
using KeloPhysics::VerletEditor;
using KeloPhysics::World;

namespace {

void AddUnique(std::vector<NodePtr>& nodes, const NodePtr& node) {
    if (std::find(nodes.begin(), nodes.end(), node) == nodes.end()) nodes.push_back(node);
}

// Returns the nodes at the other ends of a node's edges, sorted for a binary search: where parts lie on a
// heap, each has hundreds of neighbours.
std::vector<const NodeHandle*> NeighboursOf(const NodeHandle& node) {
    std::vector<const NodeHandle*> neighbours;
    for (const EdgePtr& edge : node.edges) neighbours.push_back(edge->GetOther(&node).get());
    std::ranges::sort(neighbours);
    return neighbours;
}

void ShrinkToDistance(EdgeHandle& pin) {
    float& length = pin.solverEdge().length;
    length = std::min(length, Distance(pin.node0->pos(), pin.node1->pos()));
}

// A part that meets a fixed anchor stays there for good. An anchor that travels with a body isn't fixed: the
// pin is enough to take the part along.
void FixToAnchor(const NodeHandle& anchor, NodeHandle& node) {
    if (!anchor.isAnchor || !anchor.isKinematic() || node.isKinematic()) return;
    node.SetKinematic(true);
    if (Node* sceneNode = node.sceneNodeComponent) sceneNode->UpdateRendererMaterial();
}

}  // namespace

void HydraulicController::AsyncMergeNodes(const NodePtr& a, const NodePtr& b, float distance,
                                          std::vector<NodePtr>& mergedNodes) {
    const auto join = [&](const NodePtr& one, const NodePtr& other, float length) {
        if (!MergeNodesWithSinglePinOnly(one, other, length)) return false;
        AddUnique(mergedNodes, one);
        AddUnique(mergedNodes, other);
        return true;
    };
    // A world that has no room for this pin has none for the others.
    if (!join(a, b, distance)) return;
    const std::vector<NodePtr> group = VerletEditor::FindAllNodesPinnedToCluster({a, b});
    for (size_t i = 0; i < group.size(); i++) {
        const std::vector<const NodeHandle*> neighbours = NeighboursOf(*group[i]);
        for (size_t j = i + 1; j < group.size(); j++) {
            if (std::ranges::binary_search(neighbours, group[j].get())) continue;
            if (!NodeMergeMonitor::IsDoubleAnchor(*group[i], *group[j])) join(group[i], group[j], -1.0f);
        }
    }
}

bool HydraulicController::MergeNodesWithSinglePinOnly(const NodePtr& a, const NodePtr& b, float distance) {
    const EdgePtr pin = AddPinEdge(a, b, distance);
    if (!pin) return false;
    if (earlyMergePinsAreRopes && m_Stage == Stage::MovingHydraulics) {
        pin->solverEdge().isRope = true;
        m_EarlyMergeRopePins.push_back(pin);
    } else {
        FinalizeMergeOfBodiesByConnectedPin(*pin);
    }
    Node* nodeA = a->sceneNodeComponent;
    Node* nodeB = b->sceneNodeComponent;
    if (!nodeA || !nodeB) return true;
    for (IHydraulicListener* listener : World::instance()->hydraulicListeners)
        listener->OnNodesMergedEarly(*nodeA, *nodeB);
    return true;
}

EdgePtr HydraulicController::AddPinEdge(const NodePtr& a, const NodePtr& b, float distance) {
    if (!a->isAddedToWorld() || !b->isAddedToWorld()) return nullptr;
    EdgeDefinition define;
    define.lengthOverride = distance;
    if (const VerletEditor* editor = VerletEditor::instance()) define.material = editor->pinMaterial;
    const EdgePtr pin = World::CreateEdge_Inner(a, b, define);
    if (!static_cast<World*>(a->world)->AddEdge(pin, false)) return nullptr;
    a->pins.push_back(pin);
    b->pins.push_back(pin);
    if (Edge* edge = pin->sceneEdgeComponent) edge->isTemporaryPin = true;
    return pin;
}

void HydraulicController::FinalizeMergeOfBodiesByConnectedPin(const EdgeHandle& pin) {
    FixToAnchor(*pin.node1, *pin.node0);
    FixToAnchor(*pin.node0, *pin.node1);
}

void HydraulicController::ShrinkLengthOfRopePins() {
    for (const EdgePtr& pin : m_EarlyMergeRopePins)
        if (pin->isAddedToWorld()) ShrinkToDistance(*pin);
}

void HydraulicController::FinalizeRopePins() {
    ShrinkLengthOfRopePins();
    for (const EdgePtr& pin : m_EarlyMergeRopePins) {
        if (!pin->isAddedToWorld()) continue;
        pin->solverEdge().isRope = false;
        FinalizeMergeOfBodiesByConnectedPin(*pin);
    }
    m_EarlyMergeRopePins.clear();
}

}  // namespace Kelo::Physics
