/*
 * Turns the built bridge into physics objects and steps the world that simulates them. AddNode
 * stores the new node in its joint, and AddEdge reads the nodes back from its two joints, so nodes
 * have to be added before the edges between them. All the pieces go under one container, which
 * Reset empties. StartSimulation sets the bounds and whether edges can break, but leaves isPlaying
 * false.
 */
#include "bridge/BridgePhysics.h"

#include "bridge/BridgeMaterial.h"
#include "bridge/actuators/BridgeSpring.h"
#include "bridge/actuators/Piston.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/joints/BridgeJoint.h"
#include "engine/core/Assert.h"
#include "engine/math/Numbers.h"
#include "engine/render/MeshRenderer.h"
#include "foundation/Prefabs.h"
#include "level/SandboxSettings.h"
#include "level/WorldBounds.h"
#include "physics/bodies/Node.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/glue/Edge.h"
#include "physics/world/World.h"

using KeloPhysics::CollisionGroup;
using KeloPhysics::Layer;
using KeloPhysics::Part;

namespace {

KeloPhysics::World& TheWorld() {
    return *KeloPhysics::World::instance();
}

// Edges at a joint that isn't split all belong to part A.
Part PartAt(const BridgeJoint& joint, SplitJointPart part) {
    // The cast relies on SplitJointPart and Part giving the same numbers to the same parts.
    return joint.m_IsSplit ? static_cast<Part>(part) : Part::A;
}

}  // namespace

void BridgePhysics::Reset() {
    TheWorld().isPlaying = false;
    TheWorld().Clear();
    // World::Clear only removes objects that have joined the world, which happens in its next step. Objects
    // of a run that was stopped before that are destroyed here.
    if (!m_BridgePhysicsContainer) return;
    for (engine::SceneObject* piece : m_BridgePhysicsContainer->Children()) piece->Destroy();
}

void BridgePhysics::StartSimulation() {
    constexpr float Margin = 20.0f;  // metres around the level; beyond them, objects freeze
    KeloPhysics::World& world = TheWorld();
    world.bounds = Kelo::Math::Bounds2(WorldBounds::m_Bounds);
    world.bounds.Expand(Margin);
    world.areEdgesBreakable = !SandboxSettings::m_Unbreakable;
    world.isPlaying = false;
}

void BridgePhysics::FixedUpdateManual() {
    TheWorld().FixedUpdate_Manual();
}

// Made when first needed, and made again if the old container has been destroyed.
engine::SceneObject& BridgePhysics::GetBridgePhysicsContainerTransform() {
    if (!m_BridgePhysicsContainer) m_BridgePhysicsContainer = &engine::SceneObject::Make("SimBridge");
    return *m_BridgePhysicsContainer;
}

void BridgePhysics::AddNode(BridgeJoint& bridgeJoint) {
    const engine::SceneObject* prefab = Prefabs::Instance().m_PhysicsNode;
    if (!prefab) return;
    engine::SceneObject& object = engine::SceneObject::CopyAt(*prefab, bridgeJoint.Position(), {},
                                                              &GetBridgePhysicsContainerTransform());
    auto* node = object.Get<KeloPhysics::Node>();
    if (!node) return;
    object.name = "Node";
    // The settings are filled in before ReInit so that it can take them up, and the handle is only
    // used after it. An anchor is kinematic, belongs to the fixed group and has collision turned
    // off; any other joint is a moving part of the bridge.
    node->define.isKinematic = bridgeJoint.m_IsAnchor;
    node->shapeDefine.collisionGroup =
        bridgeJoint.m_IsAnchor ? CollisionGroup::Fixed : CollisionGroup::Bridge;
    node->shapeDefine.enableCollision = !bridgeJoint.m_IsAnchor;
    node->shapeDefine.layer = Layer::Bridge;
    node->userData = &bridgeJoint;
    node->willSplit = bridgeJoint.m_IsSplit;
    node->ReInit();
    node->handle->isAnchor = bridgeJoint.m_IsAnchor;
    bridgeJoint.SetPhysicsNode(node);
}

void BridgePhysics::AddEdge(BridgeEdge& bridgeEdge) {
    ASSERT(bridgeEdge.m_JointA && bridgeEdge.m_JointB && bridgeEdge.m_Material);
    const engine::SceneObject* prefab = Prefabs::Instance().m_PhysicsEdge;
    KeloPhysics::Node* node0 = bridgeEdge.m_JointA->GetPhysicsNode();
    KeloPhysics::Node* node1 = bridgeEdge.m_JointB->GetPhysicsNode();
    // If either joint has no node, for instance because AddNode found no template, the edge is
    // left out of the run and m_PhysicsEdge isn't set.
    if (!prefab || !node0 || !node1) return;
    engine::SceneObject& object = engine::SceneObject::Copy(*prefab, node0->Object().Parent());
    auto* edge = object.Get<KeloPhysics::Edge>();
    if (!edge) return;
    object.name = "Edge";
    edge->material = bridgeEdge.m_Material->m_EdgeMaterial;
    edge->collisionGroup = CollisionGroup::Bridge;
    edge->layer = Layer::Bridge;
    edge->userData = &bridgeEdge;
    // Hydraulics and rope are set up before InitBeforeStart, so that the edge starts with them.
    // The parts are chosen after it, once the edge has been given its two nodes.
    if (bridgeEdge.IsPiston()) AddHydraulics(bridgeEdge, *edge);
    if (edge->material->isRope) AddRope(bridgeEdge, *edge);
    edge->InitBeforeStart(*node0, *node1);
    edge->SetPartOnNode_Once(*node0, PartAt(*bridgeEdge.m_JointA, bridgeEdge.m_JointAPart));
    edge->SetPartOnNode_Once(*node1, PartAt(*bridgeEdge.m_JointB, bridgeEdge.m_JointBPart));
    if (edge->material->isSpring && bridgeEdge.m_SpringCoilVisualization) {
        // The free length is a multiple of the distance between the nodes at the start: nodes 4 m
        // apart with a multiplier of 0.5 give a spring that wants to be 2 m long.
        edge->freeLengthOverride =
            Distance(node0->GetTransform().Position(), node1->GetTransform().Position()) *
            bridgeEdge.m_SpringCoilVisualization->m_FreeLengthOverrideMultiplier;
    }
    bridgeEdge.m_PhysicsEdge = edge;
}

void BridgePhysics::AddHydraulics(BridgeEdge& bridgeEdge, KeloPhysics::Edge& edge) {
    const Piston* piston = Pistons::GetPistonOnEdge(&bridgeEdge);
    if (!piston) return;
    edge.enableHydraulics = true;
    edge.hydraulicsDefine.maxSpeed = Pistons::MAX_SPEED;
    edge.hydraulicsDefine.acceleration = Pistons::MAX_ACCELERATION;
    // In whole percent, like the text that the player sees.
    const float change = piston->GetTargetLengthScale() - 1.0f;
    // The scale is turned into a change relative to the built length. A scale of 1.254 is a change
    // of 0.254, rounded to 25 percent and stored as 0.25; a scale of 0.5 gives -0.5, so the piston
    // shortens.
    edge.hydraulicsDefine.targetLengthFractionDelta = engine::RoundToEven(change * 100.0f) / 100.0f;
}

void BridgePhysics::AddRope(BridgeEdge& bridgeEdge, KeloPhysics::Edge& edge) {
    if (const engine::SceneObject* prefab = Prefabs::Instance().m_PhysicsRope)
        engine::SceneObject::Copy(*prefab, &edge.Object());
    // During the run the rope is drawn as links (BridgeRope), not as one straight mesh.
    if (bridgeEdge.m_MeshRenderer) bridgeEdge.m_MeshRenderer->Object().SetActive(false);
}
