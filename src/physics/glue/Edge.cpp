/*
 * Keeps an edge's scene object, its two nodes and its handle in step. An edge is listed at its
 * ends in two ways: scene nodes list the Edge, and node handles list its handle while that is in
 * the world. Code that moves an end to another node therefore takes the edge out of the lists
 * while the old nodes can still be reached, then sets the fields and registers it again. For each
 * drawn frame the object is placed between its nodes, and its line is tinted by stress, starting
 * from the colors that UpdateRendererMaterial stored.
 */
#include "physics/glue/Edge.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/core/Assert.h"
#include "engine/math/Numbers.h"
#include "engine/render/MeshRenderer.h"
#include "foundation/Registry.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/EdgeMaterial.h"
#include "physics/bodies/Node.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/world/EdgeVersioning.h"
#include "physics/world/VerletEditor.h"
#include "physics/world/World.h"

namespace KeloPhysics {

using Kelo::Math::Vec2;
using Kelo::Physics::EdgeHandle;
using Kelo::Physics::EdgePtr;
using Kelo::Physics::NodePtr;
using Kelo::Physics::ShapeDefinition;

FIELDS_OF(NodePart, node, part)
FIELDS_OF_DERIVED(Edge, LoggingWorldObject, enableHydraulics, hydraulicsDefine, freeLengthOverride, node0,
                  partOn0, node1, partOn1, collisionGroup, layer, material, sVersion, nodePart0, nodePart1)

void Edge::Created() {
    LoggingWorldObject::Created();
    EdgeVersioning::Version(*this);
    // The line is found even if it is switched off. LateUpdate_Manual checks each time whether it
    // is active.
    m_Line = Object().GetBelow<engine::MeshRenderer>(engine::InactiveToo);
}

void Edge::Enabled() {
    LoggingWorldObject::Enabled();
    Common::Base2::Registry<Edge>::Add(this);
    RegisterWithConnectedSceneNodes();
}

void Edge::Disabled() {
    LoggingWorldObject::Disabled();
    Common::Base2::Registry<Edge>::Remove(this);
    UnregisterWithConnectedSceneNodes();
}

void Edge::InitBeforeStart(Node& newNode0, Node& newNode1) {
    // This has to come before the fields are overwritten, or the old nodes would go on listing the
    // edge.
    UnregisterWithConnectedSceneNodes();
    node0 = nodePart0.node = &newNode0;
    node1 = nodePart1.node = &newNode1;
    if (IsActiveAndEnabled()) RegisterWithConnectedSceneNodes();
}

// `n` must be one of the two ends, since anything other than node0 is taken for node1.
void Edge::SetPartOnNode_Once(Node& n, Part newPart) {
    (&n == node0.Get() ? partOn0 : partOn1) = newPart;
    if (newPart == Part::B) n.willSplit = true;
}

void Edge::ReplaceNodePart(Node& oldNode, NodePart newNodePart) {
    ASSERT((&oldNode == node0.Get() || &oldNode == node1.Get()) && newNodePart.node);
    UnregisterWithConnectedNodes();
    UnregisterWithConnectedSceneNodes();
    const bool isFirst = &oldNode == node0.Get();
    (isFirst ? node0 : node1) = newNodePart.node;
    (isFirst ? partOn0 : partOn1) = newNodePart.part;
    // The handle follows the scene nodes. The solver's record refers to nodes by index, so the
    // indices must be set again once the handles have changed.
    if (handle) {
        handle->node0 = node0->handle;
        handle->node1 = node1->handle;
        handle->ResetNodeIndices();
    }
    RegisterWithConnectedNodes();
    if (IsActiveAndEnabled()) RegisterWithConnectedSceneNodes();
}

// Needs no new registration, because a node's list doesn't say which end of the edge it holds. The
// handle keeps its own order.
void Edge::SwapNodes() {
    std::swap(node0, node1);
    std::swap(partOn0, partOn1);
    std::swap(nodePart0, nodePart1);
}

// Adds without looking for an existing entry, so each call must be paired with
// UnregisterWithConnectedNodes. WorldValidator expects the edge exactly once at each node.
void Edge::RegisterWithConnectedNodes() {
    if (!isAddedToWorld()) return;
    for (const NodePtr& node : {handle->node0, handle->node1})
        if (node) node->edges.push_back(handle);
}

void Edge::UnregisterWithConnectedNodes() {
    if (!isAddedToWorld()) return;
    for (const NodePtr& node : {handle->node0, handle->node1})
        if (node) std::erase(node->edges, handle);
}

// Can be called repeatedly, as a node that already lists the edge is skipped. An end that isn't
// set is skipped too.
void Edge::RegisterWithConnectedSceneNodes() {
    for (Node* node : {node0.Get(), node1.Get()})
        if (node && std::find(node->edges.begin(), node->edges.end(), this) == node->edges.end())
            node->edges.push_back(this);
}

void Edge::UnregisterWithConnectedSceneNodes() {
    for (Node* node : {node0.Get(), node1.Get()})
        if (node) std::erase(node->edges, this);
}

bool Edge::enableCollision() const {
    return material && material->enableCollision;
}

float Edge::collisionRadius() const {
    return material ? material->collisionRadius : 0.0f;
}

bool Edge::isAddedToWorld() const {
    return handle && handle->isAddedToWorld();
}

float Edge::smoothedStressNormalized() const {
    return handle ? handle->smoothedStress() : lastStress;
}

Edge::Ends Edge::smoothEnds() const {
    // Outside the world there is no solver record to read, so the scene nodes answer, and both
    // must be set.
    if (!isAddedToWorld()) return {node0->smoothPos(), node1->smoothPos()};
    // Every drawn frame calls this for every edge, and the world's arrays are faster to read than the scene.
    const World& world = static_cast<const World&>(*handle->world);
    const Kelo::Physics::Solver::SolverEdge& record = handle->solverEdge();
    const float fraction = world.currentFractionOfFixedFrame();
    return {world.SmoothNodePosition(record.nodeIdxA, fraction),
            world.SmoothNodePosition(record.nodeIdxB, fraction)};
}

Vec2 Edge::direction_slow() const {
    return (Vec2(node1->GetTransform().Position()) - Vec2(node0->GetTransform().Position())).normalized();
}

// Without a material the shape has no collision and radius 0. The length comes from the handle,
// not from the scene nodes.
ShapeDefinition Edge::CreateShapeDefinition(const EdgeHandle& edgeHandle) const {
    ShapeDefinition define;
    define.enableCollision = enableCollision();
    define.type = Shape::Type::Segment;
    define.radius = collisionRadius();
    define.physicsMaterial = material ? material->physicsMaterial : nullptr;
    define.collisionGroup = static_cast<int16_t>(collisionGroup);
    define.layer = layer;
    define.recollisionType = RecollisionType::Full_RoadSegment;
    define.lengthX = edgeHandle.length();
    return define;
}

void Edge::LateUpdate_Manual(bool showEdges) {
    // Without a handle the scene nodes are needed below, so an edge that has lost one of them is
    // left where it is.
    if (!handle && Update_ShouldDestroySelf()) return;
    const Vec2 from = handle ? handle->node0->pos() : Vec2(node0->GetTransform().Position());
    const Vec2 to = handle ? handle->node1->pos() : Vec2(node1->GetTransform().Position());
    const Vec2 middle = (from + to) * 0.5f;
    // For ends at (0, 0) and (2, 2), the object sits at (1, 1) and is turned by 45 degrees.
    const float angle = engine::Atan2(to.y - from.y, to.x - from.x) * engine::RadiansToDegrees;
    GetTransform().SetPositionAndRotation({middle.x, middle.y}, engine::Quaternion::AboutZ(angle));
    if (showEdges && m_Line && m_Line->IsActiveAndEnabled()) DrawLine(Distance(from, to));
}

void Edge::UpdateRendererMaterial() {
    const VerletEditor* editor = m_Line ? VerletEditor::instance() : nullptr;
    if (!editor || !material) return;
    m_Line->m_Material = enableCollision() ? editor->solidEdgeMaterial : editor->nonsolidEdgeMaterial;
    if (!m_Line->m_Material) return;
    // The unstressed colors are stored because DrawLine starts from them each time. Tinting the
    // previous result instead would make the red pile up from frame to frame.
    m_BaseEmission = m_Line->m_Material->m_EmissionColor;
    m_BaseColor = material->color;
    m_Line->OwnMaterial().m_Color = m_BaseColor;
}

namespace {

// The color of an edge that carries the fraction `stress` of what would break it: the more, the redder.
engine::Color Redden(engine::Color color, float stress, bool isSaturated) {
    // Hue 0 is red. At stress 0.5, a hue of 0.6 becomes 0.3, a saturation of 0.4 becomes 0.7 and a
    // value of 0.5 becomes 0.75. With `isSaturated`, a black emission, which has no saturation,
    // glows in full color instead of a pale one.
    float hue, saturation, value;
    color.ToHsv(hue, saturation, value);
    return engine::Color::FromHsv(engine::Lerp(hue, 0.0f, stress),
                                  isSaturated ? 1.0f : engine::Lerp(saturation, 1.0f, stress),
                                  engine::Lerp(value, 1.0f, stress))
        .WithAlpha(color.a);
}

}  // namespace

void Edge::DrawLine(float length) {
    const float minWidth = enableCollision() ? 0.12f : 0.08f;
    // The radius gives half the width. Edges without one get a minimum width so that they can
    // still be seen, with road edges a little thicker.
    const float width = collisionRadius() > 0.0f ? 2.0f * collisionRadius() : minWidth;
    m_Line->GetTransform().SetLocalScale({length, width, width});
    if (!handle) return;
    const float stress = handle->stressNormalized();
    engine::Material& own = m_Line->OwnMaterial();
    own.m_Color = Redden(m_BaseColor, stress, false);
    own.m_EmissionColor = Redden(m_BaseEmission, stress, true);
}

int Edge::CompareTo(const Edge& other) const {
    const bool isWhole = node0 && node1, isOtherWhole = other.node0 && other.node1;
    // An edge that lacks a node sorts before a whole one, and two such edges count as equal. The
    // comparisons below can then rely on all four nodes.
    if (!isWhole || !isOtherWhole) return int(isWhole) - int(isOtherWhole);
    const auto highestFirst = [](const Edge& edge) {
        return edge.node0->CompareTo(*edge.node1) < 0 ? std::pair(edge.node1.Get(), edge.node0.Get())
                                                      : std::pair(edge.node0.Get(), edge.node1.Get());
    };
    // Ordering the ends first makes the result independent of which node is node0. If the nodes
    // ranked 5 and 2 in one edge and 3 and 5 in the other, the higher ones tie, and 2 against 3
    // puts the first edge lower.
    const auto [high, low] = highestFirst(*this);
    const auto [otherHigh, otherLow] = highestFirst(other);
    const int byHigh = high->CompareTo(*otherHigh);
    return byHigh != 0 ? byHigh : low->CompareTo(*otherLow);
}

}  // namespace KeloPhysics
