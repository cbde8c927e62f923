/*
 * Links each scene component to its physics handle by a pair of references, one on each side, and
 * copies state across that link. For each drawn frame, positions go from the handles to the scene
 * nodes; in each step, a scene node whose transform is marked as changed writes its position back
 * into the solver. That mark is what tells a move by hand from one made here, so code in this
 * namespace that moves a node clears it afterwards. Nodes have to be bound before the edges
 * between them, since an edge's scene object is built from the components of its two nodes.
 */
#include "physics/glue/WorldSyncUtil.h"

#include <algorithm>
#include <cmath>

#include "engine/content/Content.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/render/Drawable.h"
#include "engine/scene/SceneObject.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/Node.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/glue/Edge.h"
#include "physics/world/World.h"

namespace Kelo::Physics::Scene::WorldSyncUtil {

using engine::SceneObject;
using engine::Vector3;
using KeloPhysics::Edge;
using KeloPhysics::Node;
using Math::Vec2;

void BindNode(const NodePtr& handle, Node& node) {
    handle->sceneNodeComponent = &node;
    node.handle = handle;
}

void UnbindNode(NodeHandle& handle, Node& node) {
    handle.sceneNodeComponent = nullptr;
    node.handle.reset();
}

void Bind(const EdgePtr& handle, Edge& edge) {
    handle->sceneEdgeComponent = &edge;
    // The stress travels with the link: Bind hands the component's last value to the handle and
    // Unbind takes it back, so an edge that is unbound and bound again goes on from the value it
    // had.
    handle->smoothedStress() = edge.lastStress;
    edge.handle = handle;
}

void Unbind(EdgeHandle& handle, Edge& edge) {
    handle.sceneEdgeComponent = nullptr;
    edge.lastStress = handle.smoothedStress();
    // The reset comes last, because it may drop the last owner of the handle that is read just
    // above.
    edge.handle.reset();
}

Node* CreateAndBindNodeObject(const NodePtr& handle, SceneObject* parent) {
    return CreateAndBindNodeObject(handle->pos(), parent, "Node_Handle", handle);
}

Node* CreateAndBindNodeObject(Vec2 position, SceneObject* parent, std::string_view name,
                              const NodePtr& handle) {
    const SceneObject* original = engine::LoadTemplate(nodeTemplatePath);
    if (!original) return nullptr;
    const KeloPhysics::World* world = KeloPhysics::World::instance();
    const Vector3 point(position.x, position.y);
    // The copy takes its handle from here in Node::Created(), which runs within CopyAt().
    Node::NodeComponent_ConstructionHandle = handle;
    // The position is in the space of the world's object, so it is converted when there is a world
    // and used as it stands when there is none.
    SceneObject& object =
        SceneObject::CopyAt(*original, world ? world->GetTransform().PointToWorld(point) : point, {}, parent);
    object.name = name;
    // Otherwise the next FixedUpdateFromSceneNodes could take this placement for a move by hand
    // and set the node's velocity to zero.
    object.transform.ClearChanged();
    return object.Get<Node>();
}

Edge* _CreateEdge(Node& a, Node& b, const std::shared_ptr<const KeloPhysics::EdgeMaterial>& material,
                  SceneObject* parent, std::string_view name) {
    const SceneObject* original = engine::LoadTemplate(edgeTemplatePath);
    if (!original) return nullptr;
    SceneObject& object = SceneObject::Copy(*original, parent ? parent : a.Object().Parent());
    object.name = name;
    Edge* edge = object.Get<Edge>();
    // With no material given, the edge keeps the one that it has from the template.
    if (material) edge->material = material;
    edge->InitBeforeStart(a, b);
    return edge;
}

Edge* CreateAndBindSceneObject(const EdgePtr& handle, SceneObject* container) {
    Node* node0 = handle->node0->sceneNodeComponent;
    Node* node1 = handle->node1->sceneNodeComponent;
    if (!node0 || !node1) return nullptr;
    Edge* edge = _CreateEdge(*node0, *node1, handle->material, container, "Edge_Handle");
    if (edge) Bind(handle, *edge);
    return edge;
}

void TryDestroySceneObject(EdgeHandle& handle) {
    Edge* edge = handle.sceneEdgeComponent;
    if (!edge) return;
    // Both references are cut before the object goes, so that the handle is not left pointing to a
    // destroyed component.
    Unbind(handle, *edge);
    edge->Object().Destroy();
}

void SetObjectVisible(const SceneObject& object, bool isVisible) {
    for (engine::Drawable* drawable : object.GetAllBelow<engine::Drawable>(engine::InactiveToo))
        drawable->SetEnabled(isVisible);
}

namespace {

// Node::ReInit makes a new handle from the node's definitions, so they have to match the present one.
void UpdateDefinitions(const NodeHandle& handle, Node& node) {
    node.define.isKinematic = handle.isKinematic();
    node.define.mass = handle.massWithoutEdges;
    node.shapeDefine.enableCollision = handle.shapeHandleIndex.isValid();
    // Without a valid shape there is nothing to read, so the other shape fields keep their earlier
    // values.
    if (!node.shapeDefine.enableCollision) return;
    const ShapeHandle& shape = handle.shapeHandleIndex.Get();
    node.shapeDefine.layer = shape.layer;
    node.shapeDefine.collisionGroup = static_cast<KeloPhysics::CollisionGroup>(shape.collisionGroup);
    node.shapeDefine.collisionRadius = shape.shape->radius;
}

}  // namespace

void NonFixed_UpdateSceneNodes(const std::vector<NodePtr>& nodes, Vector3 visualOffset) {
    for (const NodePtr& handle : nodes) {
        Node* node = handle->sceneNodeComponent;
        if (!node) continue;
        const Vec2 position = handle->pos();
        node->GetTransform().SetPosition(Vector3(position.x, position.y) + visualOffset);
        // This move comes from the simulation. If the mark stayed, the next step would write the
        // position back as an edit and stop the node.
        node->GetTransform().ClearChanged();
        UpdateDefinitions(*handle, *node);
    }
}

void LateUpdateSceneEdges(const std::vector<EdgePtr>& edges, bool showEdges) {
    for (const EdgePtr& handle : edges)
        if (Edge* edge = handle->sceneEdgeComponent) edge->LateUpdate_Manual(showEdges);
}

void FixedUpdateFromSceneNodes(const std::vector<NodePtr>& nodes, Vector3 visualOffset) {
    for (const NodePtr& handle : nodes) {
        Node* node = handle->sceneNodeComponent;
        if (!node || !node->GetTransform().HasChanged()) continue;
        // One edit is applied once. With the mark left, the next step could put the node back and
        // stop it again.
        node->GetTransform().ClearChanged();
        Solver::SolverNode& record = handle->solverNode();
        if (record.vel != Vec2::zero)
            engine::LogInfo("Updating node position from editor or external scripts.");
        // Takes off the offset that NonFixed_UpdateSceneNodes adds: with an offset of x = 10, a
        // scene node dragged to x = 12 gets x = 2 in the solver.
        record.pos = Vec2(node->GetTransform().Position() - visualOffset);
        record.vel = Vec2::zero;
    }
}

void FixedUpdateSceneEdges(KeloPhysics::WorldRecords& world) {
    for (size_t i = 0; i < world.solverEdges.size(); i++) {
        const float load = world.solverEdges[i].NormalizedTension(world.settings.numEdgeIntegrationsPerFrame);
        // Both lists are read with the same index, so they have to keep the same order. With a
        // step of 0.02 and a stored stress of 0.8, a load of -0.3 gives max(0.78, 0.3) = 0.78, and
        // a load of -0.9 gives 0.9 at once. The sign of the load doesn't matter.
        float& stress = world.smoothedStresses[i];
        // The shown stress rises at once and falls by 1 in a second, so that the player can see short peaks.
        stress = std::max(stress - engine::Time::FixedStep, std::abs(load));
    }
}

}  // namespace Kelo::Physics::Scene::WorldSyncUtil
