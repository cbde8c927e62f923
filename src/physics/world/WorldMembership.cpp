/*
 * Turns the requests to join or leave, which components have filed in their Registry, into changes
 * of the world's lists. AddRemoveWorldObjects takes one type after another, nodes before edges and
 * bodies before joints, because an edge or joint can join only when its ends are there. A
 * reconcile method compares what is wanted with what is there and picks an Add or Remove method.
 * For nodes and edges these go on to the overloads for handles, which change the records, hand the
 * shape to the collision module and tell the listeners. Removal starts with whatever depends on
 * the member and ends with its record.
 */
#include <ranges>

#include "engine/core/Assert.h"
#include "engine/core/Log.h"
#include "foundation/ListExtension.h"
#include "foundation/Registry.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/EdgeMaterial.h"
#include "physics/bodies/Joint.h"
#include "physics/bodies/Node.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/collision/Collide.h"
#include "physics/collision/FastAabbTrigger.h"
#include "physics/debug/DeterminismLog.h"
#include "physics/glue/CollisionLayerManager.h"
#include "physics/glue/Edge.h"
#include "physics/glue/WorldSyncUtil.h"
#include "physics/joints/DynamicAnchorJoint.h"
#include "physics/joints/HydraulicController.h"
#include "physics/math/shapes/AabbShape.h"
#include "physics/world/Action.h"
#include "physics/world/IActionListener.h"
#include "physics/world/IEdgeListener.h"
#include "physics/world/INodeListener.h"
#include "physics/world/IShapeListener.h"
#include "physics/world/World.h"

// The part of World that adds and removes nodes, edges, bodies, joints and the shapes for contacts.
namespace KeloPhysics {

using Common::Base2::Registry;
using Common::Base2::RegistryOp;
using Common::Extension::RemoveAtAndSwap;
using Kelo::Physics::EdgeDefinition;
using Kelo::Physics::FastAabbTrigger;
using Kelo::Physics::IEdgeListener;
using Kelo::Physics::INodeListener;
using Kelo::Physics::IShapeListener;
using Kelo::Physics::ShapeHandleIndex;
using Kelo::Physics::Solver::SolverEdge;
namespace WorldSyncUtil = Kelo::Physics::Scene::WorldSyncUtil;

namespace {

// The last member moves into the gap and gets its index.
template <class T>
void RemoveFromList(std::vector<engine::StrongRef<T>>& list, T& member) {
    // Index and world are saved first, since leaving sets them to -1 and null. With five members
    // and gap 1, the one at 4 moves to 1 and is renumbered; with gap 4 the list shrinks to four
    // and nobody has moved.
    const int gap = member.worldIdx;
    ASSERT(gap >= 0 && gap < static_cast<int>(list.size()) && list[gap].Get() == &member);
    World* world = member.world;
    RemoveAtAndSwap(list, gap);
    member.SetWorldAndIndex(nullptr, -1);
    if (gap < static_cast<int>(list.size())) list[gap]->SetWorldAndIndex(world, gap);
}

// Adds the item to the world or removes it, unless it is there (or isn't) already as wanted.
template <class T>
void AddOrRemove(bool isWanted, bool isThere, World& world, T& item, void (World::*add)(T&),
                 void (World::*remove)(T&)) {
    // Asking twice for the same thing is harmless, because nothing is called when the state fits
    // already. An add can still be refused, for example by a full list, and then the item stays
    // outside.
    if (isWanted != isThere) (world.*(isWanted ? add : remove))(item);
}

}  // namespace

// Adds and removes the components of one type that have asked for it. Requests that come in meanwhile wait
// for the next call.
template <class T>
void World::ApplyEvents(void (World::*reconcile)(T&)) {
    if (Registry<T>::EventCount() == 0) return;
    // This is a copy, so the registry can be emptied before the loop. Clearing it afterwards would
    // also drop the requests that come in while the loop runs.
    const auto events = Registry<T>::SortAndGetEvents();
    Registry<T>::Clear();
    for (const auto& event : events) {
        // Set before the call, as the reconcile methods read the flag to learn what is wanted.
        event.item->isRegistered = event.type == RegistryOp::Add;
        (this->*reconcile)(*event.item);
    }
}

void World::AddRemoveWorldObjects() {
    // A node that leaves takes its edges and anchors along, and one that arrives brings in the
    // edges that have waited for it.
    ApplyEvents(&World::AddRemoveSingleNode);
    // This has to happen while the new edges are still in the registry and have no handle, so
    // before the next line.
    if (fixEdgeDirectionality) FixDirectionOfNewEdges();
    ApplyEvents(&World::AddRemoveSingleEdge);
    if (Registry<Rigidbody>::EventCount() > 0) {
        ApplyEvents(&World::AddRemoveSingleBody);
        // The collision group of a body follows from its index, which changes when another one leaves.
        for (const auto& body : bodies) body->ApplyCollisionGroup();
    }
    // Both kinds of joints come after nodes and bodies, because they are turned down as long as an
    // end is outside the world.
    ApplyEvents(&World::AddRemoveSingleDynamicAnchorJoint);
    ApplyEvents(&World::AddRemoveSingleJoint);
    ApplyEvents(&World::AddRemoveSingleAction);
}

void World::AddRemoveSingleNode(Node& n) {
    // A node without a handle exploded in an earlier step.
    AddOrRemove(n.isRegistered && n.handle, n.isAddedToWorld(), *this, n, &World::AddNodeImmediately,
                &World::RemoveNode);
}

void World::AddRemoveSingleEdge(Edge& e) {
    // An edge that comes before its nodes is not lost: it stays registered, and AddNodeImmediately
    // asks for it again when a node arrives.
    const bool haveNodes = e.node0 && e.node0->isAddedToWorld() && e.node1 && e.node1->isAddedToWorld();
    AddOrRemove(e.isRegistered && haveNodes, e.isAddedToWorld(), *this, e, &World::AddEdge,
                &World::RemoveEdge);
}

void World::AddRemoveSingleBody(Rigidbody& b) {
    AddOrRemove(b.isRegistered, b.isAddedToWorld(), *this, b, &World::AddBody, &World::RemoveBody);
}

void World::AddRemoveSingleDynamicAnchorJoint(DynamicAnchorJoint& j) {
    const bool haveEnds =
        j.body() && j.body()->isAddedToWorld() && j.connectedNode && j.connectedNode->isAddedToWorld();
    AddOrRemove(j.isRegistered && haveEnds, j.isAddedToWorld(), *this, j, &World::AddDynamicAnchorJoint,
                &World::RemoveDynamicAnchorJoint);
}

void World::AddRemoveSingleJoint(Joint& j) {
    // A joint may do without a connected body, but if it names one, that body has to be in the
    // world.
    const bool haveBodies =
        j.body() && j.body()->isAddedToWorld() && (!j.connectedBody || j.connectedBody->isAddedToWorld());
    AddOrRemove(j.isRegistered && haveBodies, j.isAddedToWorld(), *this, j, &World::AddJoint,
                &World::RemoveJoint);
}

void World::AddRemoveSingleAction(Action& a) {
    AddOrRemove(a.isRegistered, a.isAddedToWorld(), *this, a, &World::AddAction, &World::RemoveAction);
}

// The first node of an edge becomes the lower one. So it makes no difference from which end it was drawn.
void World::FixDirectionOfNewEdges() {
    for (const auto& event : Registry<Edge>::GetAllEvents_DontModify()) {
        Edge& edge = *event.item;
        // Edges that are leaving, are destroyed or have a handle keep their direction; a handle
        // has been built with the nodes in their present order.
        if (event.type != RegistryOp::Add || !event.item.IsAlive() || edge.handle) continue;
        // A negative result means that the second node is the lower one, so the two change places.
        // Nodes that compare as equal stay as they are.
        if (!edge.node0 || !edge.node1 || edge.node1->CompareTo(*edge.node0) >= 0) continue;
        edge.SwapNodes();
        edge.areNodesReversedInPhysics = true;
    }
}

void World::AddNodeImmediately(Node& node) {
    ASSERT(node.handle && !node.isAddedToWorld());
    // Mass and kinematic state are set before the node joins, because AddNodeRecord derives
    // `massWithoutEdges` from the handle at that moment.
    node.handle->SetKinematic(node.define.isKinematic);
    // With the alternative settings, nearly all weight comes from the edges (EdgeMassManager).
    node.handle->SetMass(useAlternativeStrengthSettings ? 0.001f : node.define.mass);
    // The split may have put the node into the world already, so it is added as a whole only if
    // that did not happen. If it is still outside after that, there was no room, and its edges go
    // on waiting.
    SplitMultiPartNode_IfNeeded(node);
    if (!node.isAddedToWorld()) AddNodeHandle_Full(node);
    if (!node.isAddedToWorld()) return;
    // Edges that were enabled before this node have waited for it.
    const std::vector<Edge*> waiting = node.edges;
    // The loop runs over a copy, so `node.edges` may change meanwhile. An edge whose other node is
    // missing is turned down again and waits for that one.
    for (Edge* edge : waiting)
        if (edge->isRegistered) AddRemoveSingleEdge(*edge);
    WorldSyncUtil::SetObjectVisible(node.Object(), showNodes);
    DeterminismLog::LogEvent(&node, EventType::AddToWorld);
}

void World::AddNodeHandle_Full(Node& node) {
    // The layer manager hears only of nodes that really got in.
    if (!AddNode(node.handle)) return;
    if (node.willSplit && layerManager) layerManager->RegisterSplittableNode(node.handle);
}

void World::RemoveNode(Node& node) {
    if (!node.isAddedToWorld()) return;
    // The flag is up just while the handle leaves, which includes the calls to the listeners.
    // Unlike an edge, the node keeps its handle, and can join with it again later.
    node.doNotDestroy = true;
    RemoveNode(node.handle);
    node.doNotDestroy = false;
}

void World::AddEdge(Edge& edge) {
    // An edge that still has a handle skips the creation and only gets its material and visibility
    // refreshed.
    if (!edge.handle) {
        const EdgePtr handle = CreateEdgeHandle_Full(edge);
        handle->userData = edge.userData;
        // The two are tied together before the edge joins, because AddEdge tells the listeners,
        // and AddPiston below needs the handle in the component.
        WorldSyncUtil::Bind(handle, edge);
        // The length is not measured again, as that would undo an override: with an override of 3
        // and nodes 5 apart, true would make it 5. If the world is full, the steps above are
        // undone, so the component is left without a handle.
        if (!AddEdge(handle, false)) {
            WorldSyncUtil::Unbind(*handle, edge);
            DestroyEdge(*handle);
            return;
        }
        if (edge.enableHydraulics) AddPiston(edge);
    }
    edge.UpdateRendererMaterial();
    WorldSyncUtil::SetObjectVisible(edge.Object(), showEdges);
    DeterminismLog::LogEvent(&edge, EventType::AddToWorld);
}

void World::AddPiston(const Edge& edge) {
    if (hydraulicController) return hydraulicController->RegisterHydro(edge.handle, edge.hydraulicsDefine);
    static bool isReported = false;
    // The exchange returns the old value, so only the first call warns. The flag is static and
    // lasts for the whole run, also across scenes.
    if (!std::exchange(isReported, true))
        engine::LogWarning("The scene has no hydraulic controller: its pistons are plain edges");
}

void World::RemoveEdge(Edge& edge) {
    // This copy keeps the handle alive through Unbind until DestroyEdge is done with it.
    const EdgePtr handle = edge.handle;
    if (!handle) return;
    edge.doNotDestroy = true;
    // The edge leaves before it is destroyed, because RemoveEdgeRecord still needs both nodes to
    // strike it from their lists. If the handle has left the world already, this call does
    // nothing, and the untying below still happens.
    RemoveEdge(handle);
    edge.doNotDestroy = false;
    WorldSyncUtil::Unbind(*handle, edge);
    DestroyEdge(*handle);
}

World::EdgePtr World::CreateEdgeHandle_Full(Edge& edge) {
    EdgeDefinition define;
    define.material = edge.material;
    define.lengthOverride = edge.freeLengthOverride;
    const EdgePtr handle = CreateEdge_Inner(edge.node0->handle, edge.node1->handle, define);
    // The shape definition is made from the finished handle. Until AddShapeOfEdge passes it on,
    // the shape's handle waits in the edge.
    if (edge.enableCollision())
        handle->SetShape(Kelo::Physics::CreateShapeAndHandle(edge.CreateShapeDefinition(*handle)));
    return handle;
}

bool World::AddNode(const NodePtr& node) {
    if (nodeHandles.size() >= MaxMembers) return false;
    // The record comes first because the shape stores the node's index. The listeners come last,
    // and so find a node that is complete.
    AddNodeRecord(node);
    AddShapeOfNode(*node);
    for (INodeListener* listener : nodeListeners) listener->OnNodeAdded(*node);
    return true;
}

// The pointer is taken by value, so the node outlives the lists that drop it here.
void World::RemoveNode(NodePtr node) {
    if (!node->isAddedToWorld()) return;
    for (INodeListener* listener : nodeListeners) listener->OnNodeRemoved(*node);
    RemoveAnchorsOf(*node);
    // RemoveEdge strikes each edge from `node->edges`, so a loop over that list itself would
    // break. All of them have to go, as RemoveNodeRecord insists on a node without edges.
    const std::vector<EdgePtr> attached = node->edges;
    for (const EdgePtr& edge : std::views::reverse(attached)) RemoveEdge(edge);
    RemoveShapeOfNode(*node);
    RemoveNodeRecord(*node);
}

void World::RemoveAndDestroyNode(const NodePtr& node) {
    // The edges are noted before the removal empties the node's list, and are untied from their
    // nodes only after they have left the world.
    const std::vector<EdgePtr> attached = node->edges;
    RemoveNode(node);
    for (const EdgePtr& edge : attached) DestroyEdge(*edge);
    NodeHandle::DestroyNode(node);
}

namespace {

float RestLength(const Kelo::Physics::NodeHandle& node0, const Kelo::Physics::NodeHandle& node1,
                 const EdgeDefinition& define) {
    // A negative override means that there is none, while zero counts as a length. With nodes at
    // (0, 0) and (3, 4), an override of -1 gives 5 and an override of 0 gives 0.
    return define.lengthOverride >= 0.0f ? define.lengthOverride : Distance(node0.pos(), node1.pos());
}

// Gives an edge the strength of its material, and makes it a rope if the material is one. SolverNode.h says
// why a force times the squared time is an impulse.
void ApplyMaterial(Kelo::Physics::EdgeHandle& edge, float deltaTime) {
    edge.UpdateCachedStrength();
    SolverEdge& record = edge.solverEdge();
    if (edge.material) record.isRope = edge.material->isRope;
    // For example, a force of 1000 and a step of 0.02 give 1000 * 0.0004 = 0.4. An infinite force
    // stays infinite, so it sets no limit.
    record.maxImpulsePerIntegration = edge.maxForce() * deltaTime * deltaTime;
}

}  // namespace

World::EdgePtr World::CreateEdge_Inner(const NodePtr& node0, const NodePtr& node1,
                                       const EdgeDefinition& define) {
    ASSERT(node0 && node1);
    const EdgePtr edge = std::make_shared<EdgeHandle>(node0, node1);
    // The defaults come first, or they would overwrite the length. The edge is not in the world
    // yet, so all this goes into the record that it carries itself, which AddEdgeRecord copies
    // later.
    edge->solverEdge().InitDefaults();
    edge->solverEdge().length = RestLength(*node0, *node1, define);
    edge->material = edge->originalMaterial = define.material;
    return edge;
}

bool World::AddEdge(const EdgePtr& edge, bool recalcLength) {
    if (edgeHandles.size() >= MaxMembers) return false;
    // From here on the edge has its place in the world's arrays, and the values below are written
    // there.
    AddEdgeRecord(edge);
    if (recalcLength) edge->solverEdge().length = Distance(edge->node0->pos(), edge->node1->pos());
    ApplyMaterial(*edge, settings.deltaTimeForVelocityEdge);
    edge->solverEdge().virtualMass = EdgeHandle::VirtualMassBetween(*edge->node0, *edge->node1);
    AddShapeOfEdge(*edge);
    for (IEdgeListener* listener : edgeListeners) listener->OnEdgeAdded(*edge);
    return true;
}

void World::RemoveEdge(EdgePtr edge) {
    // An edge can be taken out by its component or along with a node, so a second call has to be
    // harmless.
    if (!edge->isAddedToWorld()) return;
    for (IEdgeListener* listener : edgeListeners) listener->OnEdgeRemoved(*edge);
    // The shape leaves first: RemoveEdgeRecord demands that the edge has no segment any more.
    RemoveShapeOfEdge(*edge);
    RemoveEdgeRecord(*edge);
}

// Gives an edge new properties without taking it out: the handle keeps its index and its shape,
// and no listener is told of a removal or an addition.
void World::ReCreateEdge_InWorld_CopyPasted(EdgeHandle& edge, NodeHandle& node0, NodeHandle& node1,
                                            const EdgeDefinition& define) {
    ASSERT(edge.world == this && node0.world == this && node1.world == this);
    SolverEdge& record = edge.solverEdge();
    record.InitDefaults();
    record.nodeIdxA = node0.worldIdx;
    record.nodeIdxB = node1.worldIdx;
    record.length = RestLength(node0, node1, define);
    record.virtualMass = EdgeHandle::VirtualMassBetween(node0, node1);
    edge.material = edge.originalMaterial = define.material;
    // The force limit has an array of its own, which InitDefaults does not reach. It is lifted
    // here so that the old material's limit does not carry over.
    edge.SetMaxForce(std::numeric_limits<float>::infinity());
    ApplyMaterial(edge, settings.deltaTimeForVelocityEdge);
    AddDirtyEdge(edge);
    // An edge need not have a component in the scene; then there is nothing to show.
    Edge* sceneEdge = edge.sceneEdgeComponent;
    if (!sceneEdge) return;
    sceneEdge->material = edge.material;
    sceneEdge->UpdateRendererMaterial();
}

void World::AddBody(Rigidbody& body) {
    if (!HasRoomForMotion()) return;
    // The simulation body is made first, because its state is copied into the list next. State and
    // body are then appended together, which gives them the same index.
    body.CreateSimulationBody(*this);
    bodyStates.push_back(body.state());
    bodies.push_back(&body);
    body.SetWorldAndIndex(this, static_cast<int>(bodies.size()) - 1);
}

void World::RemoveBody(Rigidbody& body) {
    ASSERT(body.world == this && body.isAddedToWorld());
    // The joints go while the body still has its index and its simulation body.
    RemoveJointsOf(body);
    body.DestroySimulationBody();
    // The state has to go before the body, since RemoveFromList sets `worldIdx` to -1. Both
    // removals move the last member into the gap, so the two lists stay in the same order.
    RemoveAtAndSwap(bodyStates, body.worldIdx);
    RemoveFromList(bodies, body);
}

void World::AddDynamicAnchorJoint(DynamicAnchorJoint& joint) {
    ASSERT(!joint.isAddedToWorld() && joint.body() && joint.connectedNode);
    if (dynamicAnchorJoints.size() >= MaxMembers) return;
    // The ends are noted here, and removal compares these copies. So a joint is still found if the
    // component's own settings have changed since.
    joint.body0 = joint.body();
    joint.node1 = joint.connectedNode->handle;
    dynamicAnchorStates.emplace_back();
    dynamicAnchorJoints.push_back(&joint);
    joint.SetWorldAndIndex(this, static_cast<int>(dynamicAnchorJoints.size()) - 1);
    // The anchor is worked out last, when the joint has its ends, its state and its index.
    joint.CalcAnchorAndPivot();
}

void World::RemoveDynamicAnchorJoint(DynamicAnchorJoint& joint) {
    ASSERT(joint.world == this && joint.isAddedToWorld());
    RemoveAtAndSwap(dynamicAnchorStates, joint.worldIdx);
    RemoveFromList(dynamicAnchorJoints, joint);
    joint.body0 = nullptr;
    // Letting go of the node's handle matters, because a shared pointer would keep it alive.
    joint.node1.reset();
}

void World::AddJoint(Joint& joint) {
    ASSERT(!joint.isAddedToWorld() && joint.body() && joint.body()->isAddedToWorld());
    if (joints.size() >= MaxMembers) return;
    joint.body0 = joint.body();
    joint.body1 = joint.connectedBody;
    jointStates.emplace_back();
    joints.push_back(&joint);
    joint.SetWorldAndIndex(this, static_cast<int>(joints.size()) - 1);
    // If both are set, the joint's own anchor is the one that is configured. The pivots come
    // afterwards, so that they see the new anchor.
    if (joint.autoConfigureThisAnchor)
        joint.CalcConnectedAnchor(true);
    else if (joint.autoConfigureConnectedAnchor)
        joint.CalcConnectedAnchor(false);
    joint.CalcPivots();
}

void World::RemoveJoint(Joint& joint) {
    ASSERT(joint.world == this && joint.isAddedToWorld());
    // As with bodies, the state goes while `worldIdx` is still valid.
    RemoveAtAndSwap(jointStates, joint.worldIdx);
    RemoveFromList(joints, joint);
    joint.body0 = joint.body1 = nullptr;
}

// A joint that lost one of its ends cannot be solved any more.
void World::RemoveJointsOf(const Rigidbody& body) {
    // The loop runs backwards because a removal moves the last joint into the gap. If joint 1 of
    // four leaves, joint 3 takes its place, and that one has been looked at already; a forward
    // loop would skip it. The extra StrongRef keeps the joint alive when the list lets go of it.
    for (size_t i = joints.size(); i-- > 0;)
        if (joints[i]->body0 == &body || joints[i]->body1 == &body)
            RemoveJoint(*engine::StrongRef(joints[i]));
    // Only the first end is a body here; the other one is a node, which RemoveAnchorsOf deals
    // with.
    for (size_t i = dynamicAnchorJoints.size(); i-- > 0;)
        if (dynamicAnchorJoints[i]->body0 == &body)
            RemoveDynamicAnchorJoint(*engine::StrongRef(dynamicAnchorJoints[i]));
}

void World::RemoveAnchorsOf(const NodeHandle& node) {
    for (size_t i = dynamicAnchorJoints.size(); i-- > 0;)
        if (dynamicAnchorJoints[i]->node1.get() == &node)
            RemoveDynamicAnchorJoint(*engine::StrongRef(dynamicAnchorJoints[i]));
}

void World::AddAction(Action& a) {
    ASSERT(!a.isAddedToWorld());
    if (actions.size() >= MaxMembers) return;
    actions.push_back(&a);
    a.SetWorldAndIndex(this, static_cast<int>(actions.size()) - 1);
    // The action is told before the listeners, and both find it with its world and index set.
    a.OnAddedToWorld();
    for (IActionListener* listener : actionListeners) listener->OnActionAdded(a);
}

void World::RemoveAction(Action& a) {
    ASSERT(a.world == this && a.isAddedToWorld());
    // The listeners are told while the action still has its index.
    for (IActionListener* listener : actionListeners) listener->OnActionRemoved(a);
    RemoveFromList(actions, a);
}

// Bodies and colliding edges share one array of motions, which is indexed by 16-bit numbers.
bool World::HasRoomForMotion() const {
    return bodies.size() + edgesWithMotions.size() < MaxMembers;
}

void World::AddShapeOfNode(NodeHandle& node) {
    if (!node.shapeHandle) return;
    const ShapeHandleIndex index = collide->AddShapeHandle(*node.shapeHandle);
    // If the collision module takes no more shapes, the node stays in the world without one and
    // keeps the shape's handle.
    if (!index.isValid()) return;
    node.UpdateShapeHandleIndex(-1, index);
    node.shapeHandle.reset();
    // The shape is completed in the collision module's storage, before the listeners get to see
    // it.
    index.Get().nodeIdx = node.worldIdx;
    index.Get().CacheTransform2(settings.nodeToMotionVelocityMultiplier);
    for (IShapeListener* listener : shapeListeners) listener->OnShapeAdded(index);
}

void World::RemoveShapeOfNode(NodeHandle& node) {
    const ShapeHandleIndex index = node.shapeHandleIndex;
    if (!index.isValid()) return;
    // The handle is copied back before its slot is given up, so the node can bring the same shape
    // along when it joins again. The listeners are told while the index can still be used.
    node.shapeHandle = index.Get();
    for (IShapeListener* listener : shapeListeners) listener->OnShapeRemoved(index);
    collide->RemoveShapeHandle(index);
    node.shapeHandleIndex = -1;
}

void World::AddShapeOfEdge(EdgeHandle& edge) {
    // When there is no room for another motion, the edge still joins, but touches nothing.
    if (!edge.shapeHandle || !HasRoomForMotion()) return;
    const ShapeHandleIndex index = collide->AddShapeHandle(*edge.shapeHandle);
    if (!index.isValid()) return;
    edge.shapeHandle.reset();
    // An edge has a segment record just as long as its shape is in the collision module;
    // RemoveShapeOfEdge ends both.
    AddSegmentRecord(edge.shared_from_this());
    edge.UpdateShapeHandleIndex(-1, index);
    index.Get().CacheTransform2(settings.nodeToMotionVelocityMultiplier);
    for (IShapeListener* listener : shapeListeners) listener->OnShapeAdded(index);
}

void World::RemoveShapeOfEdge(EdgeHandle& edge) {
    const ShapeHandleIndex index = edge.shapeHandleIndex;
    if (!index.isValid()) return;
    edge.shapeHandle = index.Get();
    for (IShapeListener* listener : shapeListeners) listener->OnShapeRemoved(index);
    collide->RemoveShapeHandle(index);
    edge.shapeHandleIndex = -1;
    RemoveSegmentRecord(edge);
}

bool World::AddFastTrigger(const std::shared_ptr<FastAabbTrigger>& t) {
    ASSERT(!t->isAddedToWorld());
    if (fastTriggers.size() >= MaxMembers) return false;
    AddShapeOfFastTrigger(*t);
    // The index is taken before the trigger is appended, so it is the present size, without the -1
    // needed elsewhere.
    t->SetWorldAndIndex(this, static_cast<int>(fastTriggers.size()));
    fastTriggers.push_back(t);
    return true;
}

void World::RemoveFastTrigger(FastAabbTrigger& t) {
    if (!t.isAddedToWorld()) return;
    const int gap = t.worldIdx;
    RemoveShapeOfFastTrigger(t);
    t.SetWorldAndIndex(nullptr, -1);
    // The last trigger takes the place of the leaving one, which is held here because the list may
    // have been its last owner. If it is the last one itself, it is swapped with itself, popped,
    // and nobody is renumbered.
    const std::shared_ptr<FastAabbTrigger> keptAlive = std::exchange(fastTriggers[gap], fastTriggers.back());
    fastTriggers.pop_back();
    if (gap < static_cast<int>(fastTriggers.size())) fastTriggers[gap]->SetWorldAndIndex(this, gap);
}

void World::AddShapeOfFastTrigger(FastAabbTrigger& t) {
    if (t.shapeHandleIndex.isValid()) return;
    Kelo::Physics::NewShape made{std::make_unique<AabbShape>(t.bounds), {}};
    // The plain pointer stays valid when `made` is moved into the trigger, because moving the
    // unique_ptr leaves the shape where it is.
    made.handle.shape = made.shape.get();
    made.handle.layer = t.layer;
    made.handle.isTrigger = true;
    t.SetShape(std::move(made));
    t.shapeHandleIndex = collide->AddShapeHandle(*t.shapeHandle);
}

void World::RemoveShapeOfFastTrigger(FastAabbTrigger& t) {
    if (!t.shapeHandleIndex.isValid()) return;
    // Nothing is copied back, because the trigger has kept its handle, and AddShapeOfFastTrigger
    // builds a new shape from the bounds anyway.
    collide->RemoveShapeHandle(t.shapeHandleIndex);
    t.shapeHandleIndex = -1;
}

void World::ModifyShapeOfNode(NodeHandle& node) {
    // The caller has changed the shape; this only passes the news on, and a node without a shape
    // in the world has none to pass on.
    if (!node.shapeHandleIndex.isValid()) return;
    for (IShapeListener* listener : shapeListeners) listener->OnShapeModified(node.shapeHandleIndex);
}

void World::ModifyShapeOfEdge(EdgeHandle& edge) {
    if (!edge.shapeHandleIndex.isValid()) return;
    for (IShapeListener* listener : shapeListeners) listener->OnShapeModified(edge.shapeHandleIndex);
}

}  // namespace KeloPhysics
