#include <algorithm>

#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/Node.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/glue/Edge.h"
#include "physics/joints/HydraulicController.h"
#include "physics/joints/IHydraulicListener.h"
#include "physics/world/World.h"

// A joint that hydraulics may split begins as one node. When it joins the world, each of its parts gets a
// node of its own. Pins hold the parts together until a phase lets go of them.
namespace KeloPhysics {

using Kelo::Physics::HydraulicController;
using Kelo::Physics::IHydraulicListener;

std::vector<Part> World::GetNodeParts(const Node& node) {
    std::vector<Part> parts;
    const bool isSplittableAnchor = node.handle && node.handle->isSplittableAnchor;
    if (node.define.isKinematic || isSplittableAnchor || node.edges.empty()) parts.push_back(Part::A);
    for (const Edge* edge : node.edges)
        if (!edge->isTemporaryPin) parts.push_back(edge->GetPartOnNode(node));
    std::sort(parts.begin(), parts.end());
    parts.erase(std::unique(parts.begin(), parts.end()), parts.end());
    return parts;
}

// Gives each part of a joint a node of its own, moves the edges there and pins the parts together. This
// happens only once, when the joint first joins the world.
void World::SplitMultiPartNode_IfNeeded(Node& node) {
    if (std::exchange(node.isInitialized, true)) return;
    const std::vector<Part> parts = GetNodeParts(node);
    NodeHandle& handle = *node.handle;
    node.willSplit |= parts.size() > 1;
    handle.isSplittableAnchor |= node.define.isKinematic && node.willSplit;
    handle.isAnchor |= node.define.isKinematic || handle.isSplittableAnchor;
    node.UpdateRendererMaterial();
    if (parts.size() < 2) return;

    std::vector<Node*> nodes{&node};
    for (size_t i = 1; i < parts.size(); i++) nodes.push_back(&SplitOff(node, parts[i]));
    if (hydraulicController) hydraulicController->ExecuteNode_Part_Verify(node, parts[0]);
    const std::vector<Edge*> attached = node.edges;
    for (Edge* edge : attached) {
        const auto part = std::find(parts.begin(), parts.end(), edge->GetPartOnNode(node));
        if (part != parts.end()) ReattachEdgeToNewSplitNodes(*edge, node, *nodes[part - parts.begin()]);
    }
    node.newSplitParts_forHydraulicsOnly.assign(nodes.begin(), nodes.end());

    for (size_t i = 1; i < nodes.size(); i++) AddNodeImmediately(*nodes[i]);
    AddNodeHandle_Full(node);
    for (size_t i = 0; i < nodes.size(); i++)
        for (size_t j = i + 1; j < nodes.size(); j++)
            HydraulicController::AddPinEdge(nodes[i]->handle, nodes[j]->handle, 0.0f);
}

Node& World::SplitOff(Node& node, Part part) {
    engine::SceneObject& object = node.Object();
    engine::SceneObject& copy = engine::SceneObject::CopyAt(object, object.transform.Position(),
                                                            object.transform.Rotation(), object.Parent());
    Node& newNode = *copy.Get<Node>();
    newNode.isInitialized = true;
    if (hydraulicController) hydraulicController->RegisterNode_Part_Split(node, newNode, part);
    for (IHydraulicListener* listener : hydraulicListeners) listener->OnNodeSplit(node, newNode);
    return newNode;
}

void World::ReattachEdgeToNewSplitNodes(Edge& edge, Node& originalNode, Node& newNode) {
    if (&newNode == &originalNode) return;
    edge.ReplaceNodePart(originalNode, {&newNode, edge.GetPartOnNode(originalNode)});
    for (IHydraulicListener* listener : hydraulicListeners)
        listener->OnEdgeReattached(edge, originalNode, newNode);
}

}  // namespace KeloPhysics
