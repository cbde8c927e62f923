#pragma once

#include <string_view>
#include <vector>

#include "engine/math/Vector3.h"
#include "physics/world/WorldObjectImpl.h"

namespace engine {
class SceneObject;
}

namespace KeloPhysics {
class Edge;
class Node;
struct EdgeMaterial;
}  // namespace KeloPhysics

// Nodes and edges have two sides: a component in the scene, and a handle in the physics world. These
// functions connect the two and keep them in step.
namespace Kelo::Physics::Scene::WorldSyncUtil {

// The templates from which scene objects for nodes and edges are copied.
inline constexpr std::string_view nodeTemplatePath = "templates/physics_node";
inline constexpr std::string_view edgeTemplatePath = "templates/physics_edge";

void BindNode(const NodePtr& handle, KeloPhysics::Node& node);
void UnbindNode(NodeHandle& handle, KeloPhysics::Node& node);
void Bind(const EdgePtr& handle, KeloPhysics::Edge& edge);
void Unbind(EdgeHandle& handle, KeloPhysics::Edge& edge);

// Make scene objects for handles that the simulation has made by itself. Return null if the template is
// missing. CreateAndBindSceneObject also does so if a node of the edge has no scene object.
KeloPhysics::Node* CreateAndBindNodeObject(const NodePtr& handle, engine::SceneObject* parent);
KeloPhysics::Node* CreateAndBindNodeObject(Math::Vec2 position, engine::SceneObject* parent,
                                           std::string_view name, const NodePtr& handle);
KeloPhysics::Edge* CreateAndBindSceneObject(const EdgePtr& handle, engine::SceneObject* container);
// Without a parent, the edge goes where the first node is.
KeloPhysics::Edge* _CreateEdge(KeloPhysics::Node& a, KeloPhysics::Node& b,
                               const std::shared_ptr<const KeloPhysics::EdgeMaterial>& material,
                               engine::SceneObject* parent, std::string_view name);
void TryDestroySceneObject(EdgeHandle& handle);
// Applies to everything at and below the object.
void SetObjectVisible(const engine::SceneObject& object, bool isVisible);

// Called for each drawn frame: scene nodes follow the simulation, and edges are drawn for a developer.
// `visualOffset` is where the object of the world stands.
void NonFixed_UpdateSceneNodes(const std::vector<NodePtr>& nodes, engine::Vector3 visualOffset);
void LateUpdateSceneEdges(const std::vector<EdgePtr>& edges, bool showEdges);
// Called in each step: nodes follow scene objects that were moved by hand, and the stress that the player
// sees follows the load of the edges.
void FixedUpdateFromSceneNodes(const std::vector<NodePtr>& nodes, engine::Vector3 visualOffset);
void FixedUpdateSceneEdges(KeloPhysics::WorldRecords& world);

}  // namespace Kelo::Physics::Scene::WorldSyncUtil
