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

// Keeps the handles of the physics world and their scene objects in step.
namespace Kelo::Physics::Scene::WorldSyncUtil {

// What scene nodes and edges are copied from.
inline constexpr std::string_view nodeTemplatePath = "templates/physics_node";
inline constexpr std::string_view edgeTemplatePath = "templates/physics_edge";

void BindNode(const NodePtr& handle, KeloPhysics::Node& node);
void UnbindNode(NodeHandle& handle, KeloPhysics::Node& node);
void Bind(const EdgePtr& handle, KeloPhysics::Edge& edge);
void Unbind(EdgeHandle& handle, KeloPhysics::Edge& edge);

// Scene objects for handles that the simulation made by itself. None without the template.
KeloPhysics::Node* CreateAndBindNodeObject(const NodePtr& handle, engine::SceneObject* parent);
KeloPhysics::Node* CreateAndBindNodeObject(Math::Vec2 position, engine::SceneObject* parent,
                                           std::string_view name, const NodePtr& handle);
KeloPhysics::Edge* CreateAndBindSceneObject(const EdgePtr& handle, engine::SceneObject* container);
// Under the first node's parent when none is given.
KeloPhysics::Edge* _CreateEdge(KeloPhysics::Node& a, KeloPhysics::Node& b,
                               const std::shared_ptr<const KeloPhysics::EdgeMaterial>& material,
                               engine::SceneObject* parent, std::string_view name);
void TryDestroySceneObject(EdgeHandle& handle);
// Switches all that draws at or below the object.
void ShowObject(const engine::SceneObject& object, bool isShown);

// For each picture: scene nodes and their settings follow the simulation, edges are drawn. The offset is
// where the world's object stands.
void NonFixed_UpdateSceneNodes(const std::vector<NodePtr>& nodes, engine::Vector3 visualOffset);
void LateUpdateSceneEdges(const std::vector<EdgePtr>& edges, bool showEdges);
// Within each step: nodes follow objects that were moved in the scene, and the stress that edges show follows
// what they bear.
void FixedUpdateFromSceneNodes(const std::vector<NodePtr>& nodes, engine::Vector3 visualOffset);
void FixedUpdateSceneEdges(KeloPhysics::WorldRecords& world);

}  // namespace Kelo::Physics::Scene::WorldSyncUtil
