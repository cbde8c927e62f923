/*
 * Sets up the table of curve kinds and creates the physics objects that decks are made of. For a
 * deck, the nodes are created first and edges are then put between them. Both are copies of
 * prefabs, and both functions return null if a prefab lacks its component.
 */
#include "level/ramps/Spline.h"

#include "bridge/BridgeMaterial.h"
#include "bridge/BridgeMaterials.h"
#include "foundation/Prefabs.h"
#include "level/objects/Platforms.h"
#include "physics/bodies/Node.h"
#include "physics/glue/Edge.h"

using engine::SceneObject;
using KeloPhysics::CollisionGroup;
using KeloPhysics::Edge;
using KeloPhysics::Layer;
using KeloPhysics::Node;

void Spline::Init() {
    using enum engine::SplineKind;
    m_SplineTypeDict = {{0, BSpline}, {1, Hermite}, {2, Linear}};
}

Node* Spline::AddPhysicsNode(engine::Vector3 position) {
    const SceneObject* prefab = Prefabs::Instance().m_PhysicsNode;
    if (!prefab || !prefab->Get<Node>()) return nullptr;
    SceneObject& object =
        SceneObject::CopyAt(*prefab, position, {}, &Platforms::GetPlatformNodesContainerTransform());
    object.name = "Node";
    Node* node = object.Get<Node>();
    node->define.isKinematic = true;
    node->shapeDefine.collisionGroup = CollisionGroup::Fixed;
    node->shapeDefine.layer = Layer::CollideNothing;
    node->shapeDefine.enableCollision = false;
    // Comes after the changes to the definitions, so that the node is set up again with them and
    // not with the values of the prefab.
    node->ReInit();
    return node;
}

Edge* Spline::AddPhysicsEdge(Node* a, Node* b) {
    const SceneObject* prefab = Prefabs::Instance().m_PhysicsEdge;
    const BridgeMaterial* road = BridgeMaterials::GetMaterial(BridgeMaterialType::REINFORCED_ROAD);
    // Accepts the null that AddPhysicsNode may return, so callers can pass its results on
    // unchecked.
    if (!a || !b || !road || !prefab || !prefab->Get<Edge>()) return nullptr;
    SceneObject& object = SceneObject::Copy(*prefab, a->Object().Parent());
    object.name = "Edge";
    Edge* edge = object.Get<Edge>();
    edge->material = road->m_EdgeMaterial;  // gives the deck its thickness and friction
    edge->InitBeforeStart(*a, *b);
    edge->collisionGroup = CollisionGroup::Fixed;
    // The nodes collide with nothing, so contact with the deck comes from this edge alone.
    edge->layer = Layer::PlatformSurface;
    return edge;
}
