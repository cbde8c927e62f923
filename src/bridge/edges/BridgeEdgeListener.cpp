/*
 * Turns a break reported by the physics world into debris that can be seen, and into a reason for
 * the player. OnEdgeBroken finds the bridge edge that belongs to the physics edge, notes the first
 * break and hands over to CreateDebris, which breaks the physics edge and lets ShowPieces build
 * joints, edges and visuals around the halves. Position, break point and rope nodes are read
 * before BreakApart, because it can change them. The result travels back to the world and says
 * whether it may remove the broken edge or must keep it as the first piece.
 */
#include "bridge/edges/BridgeEdgeListener.h"

#include "bridge/BridgeMaterial.h"
#include "bridge/actuators/BridgeHydraulicEdgeVisualization.h"
#include "bridge/actuators/BridgeSpring.h"
#include "bridge/actuators/BridgeSpringSlider.h"
#include "bridge/actuators/BridgeSprings.h"
#include "bridge/edges/BeamBatch.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/render/MeshRenderer.h"
#include "game/build/GameStateBuild.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/EdgeMaterial.h"
#include "physics/bodies/Node.h"
#include "physics/bodies/Rope.h"
#include "physics/debug/DeterminismLog.h"
#include "physics/glue/Edge.h"
#include "physics/joints/HydraulicController.h"
#include "physics/world/World.h"
#include "sim/GameStateSim.h"
#include "sim/vehicles/CrashListener.h"
#include "ui/GameUI.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "view/audio/BridgeAudio.h"

namespace Kelo::Physics::Scene {

using KeloPhysics::Edge;
using KeloPhysics::Node;
using KeloPhysics::Rope;
using KeloPhysics::RopeNode;

FIELDS_OF_DERIVED(BridgeEdgeListener, DebrisListener, debrisSize, ropeOrCableMaterialForDebris,
                  debug_notifyOnFirstBreak)

namespace {

BreakReason FindReason(float signedStress) {
    if (*CrashListener::m_Latest.m_Text) return CrashListener::m_Latest;
    if (signedStress == 0.0f) return {};  // something other than its load has broken the edge
    const HydraulicController* controller = HydraulicController::instance();
    if (controller && controller->IsBridgeResisting()) return {"UI_PISTONS_MOVED"};
    return {signedStress < 0.0f ? "UI_WAS_PULLED" : "UI_WAS_PUSHED"};
}

// Stores the edge with the joints it was built with: during the run, hydraulics may have moved its ends to
// other joints.
void RememberFirstBreak(const BridgeEdge& edge, float signedStress) {
    // Edges that broke so far below the level, in metres, are of no interest.
    constexpr float MinHeight = -200.0f;
    // Later breaks return here, so the first one stays on record until GameStateBuild resets it.
    if (GameStateBuild::FirstBreakHasBeenSet() || edge.GetTransform().Position().y <= MinHeight) return;
    BridgeEdgeProxy proxy = BridgeEdges::MakeProxy(edge);
    // MakeProxy has filled in the current joints. An end without a start joint keeps that GUID.
    if (edge.m_StartSimJointA) proxy.m_NodeA_Guid = edge.m_StartSimJointA->m_Guid;
    if (edge.m_StartSimJointB) proxy.m_NodeB_Guid = edge.m_StartSimJointB->m_Guid;
    GameStateBuild::SetFirstBreakEdge(proxy, FindReason(signedStress));
}

// Tells whether joint B, not joint A, sits at the first physics node. An edge without a physics
// edge counts as not reversed.
bool IsReversed(const BridgeEdge& edge) {
    return edge.m_PhysicsEdge && edge.m_PhysicsEdge->areNodesReversedInPhysics;
}

// Whether a piston's sleeve sits at the first node.
bool IsSleeveFirst(const BridgeEdge& edge) {
    // Two reversals cancel out: if both flags are true, the sleeve is at joint B and joint B is
    // the first node. If just one is true, the sleeve is at the second node. The visualization
    // must exist, so callers test for a piston first.
    return edge.m_HydraulicEdgeVisualization->isReversed == IsReversed(edge);
}

// Does nothing if there is no controller or if it doesn't know this edge. Must run before
// BreakApart, while the handle still stands for the whole piston.
void StopPiston(const EdgeHandle& e) {
    HydraulicController* controller = HydraulicController::instance();
    if (const Hydraulics* piston = controller ? controller->GetHydro(e) : nullptr)
        controller->RemoveFromSets(*piston);
}

// The sleeve keeps the length it had on the whole piston, whatever the length of its piece. If the
// piece has no visualization below it, its reference becomes null.
void SetUpPistonPieces(float basePartLength, BridgeEdge& withSleeve, BridgeEdge& rod) {
    rod.CreateHydraulicVisualization();
    auto* sleeve = withSleeve.Object().GetBelow<BridgeHydraulicEdgeVisualization>(engine::InactiveToo);
    withSleeve.m_HydraulicEdgeVisualization = sleeve;
    if (sleeve) sleeve->basePartLength = basePartLength;
}

// Gives a piece of a spring a coil of its own length. If the broken edge lives on as this piece, it has one.
void CreatePieceCoil(BridgeEdge& piece, const BridgeEdge& brokenEdge) {
    // The reused edge has the coil of the whole spring, which only needs adapting to the shorter
    // length.
    if (&piece == &brokenEdge) return piece.TryRecreateSpringVisualization();
    // Reads the GUID from the broken edge's coil, so this may be called for springs only, as
    // SetUpPieceVisuals does.
    const BridgeSpring* spring =
        BridgeSprings::CreateSpring(piece, 0.5f, brokenEdge.m_SpringCoilVisualization->m_Guid);
    if (spring && spring->m_Slider) spring->m_Slider->Object().SetActive(false);
}

// A rope or a coil is drawn by its links, and the piece's own mesh is hidden. `rope` is null for other edges.
void SetUpPieceVisuals(BridgeEdge& piece, const BridgeEdge& brokenEdge, Rope* rope) {
    // Asks the broken edge, because a newly created piece has no coil yet.
    const bool isSpring = static_cast<bool>(brokenEdge.m_SpringCoilVisualization);
    if (piece.m_MeshRenderer) piece.m_MeshRenderer->Object().SetActive(!rope && !isSpring);
    // Replaces the broken edge, which SplitRope has entered as a placeholder.
    if (rope) rope->userData = &piece;
    if (isSpring) CreatePieceCoil(piece, brokenEdge);
}

std::vector<RopeNode> RopeNodesOf(const Edge& sceneEdge) {
    Rope* rope = sceneEdge.Object().GetBelow<Rope>();
    return rope ? rope->CalcNodesForCopying() : std::vector<RopeNode>();
}

// The edge is deactivated first, so that it no longer counts as an active edge at its joints when
// they decide about their caps.
void HideWithUnusedCaps(const BridgeEdge& edge) {
    edge.Object().SetActive(false);
    for (BridgeJoint* joint : {edge.m_JointA.Get(), edge.m_JointB.Get()})
        if (joint) joint->HideCapIfNoConnectedEdges();
}

// Leaving the run has to wait, because the world is still in the middle of the step that broke the
// edge. The exchange clears the flag, so the run is ended once, and not at all if the flag was
// cleared before.
void EndRunAfterStep(KeloPhysics::World& world) {
    BridgeEdgeListener::debug_edgeBroke = true;
    world.afterNextStep = [] {
        if (std::exchange(BridgeEdgeListener::debug_edgeBroke, false))
            GameUI::m_Instance->m_TopBar->OnExitSim();
    };
}

}  // namespace

// Returns false, and changes nothing, if breaking is switched off or no active bridge edge belongs
// to the physics edge.
bool BridgeEdgeListener::OnEdgeBroken(EdgeHandle& e) {
    if (!allowBreaking || !e.sceneEdgeComponent) return false;
    BridgeEdge* bridgeEdge = BridgeEdges::FindByPhysicsEdge(e.sceneEdgeComponent);
    if (!bridgeEdge) return false;
    // The transform of a batched edge isn't kept up to date during the run. It must be refreshed
    // here, since the height check for the first break and the placing of the debris read it.
    if (bridgeEdge->m_IsBatched) {
        BeamBatch::Remove(*bridgeEdge);
        bridgeEdge->UpdateTransform();
    }
    RememberFirstBreak(*bridgeEdge, e.stressNormalizedSigned());
    KeloPhysics::DeterminismLog::LogEvent(e.sceneEdgeComponent, KeloPhysics::EventType::EdgeBreak);
    const bool canRemove = CreateDebris(e, *bridgeEdge);
    if (GameStateSim::IsSimulatingWithoutPassOrFail()) GameStateSim::m_NumBridgeBreaks++;
    return canRemove;
}

// Where the edge breaks: 0 is its first node, 1 its second. A piston breaks where its rod leaves the sleeve.
float BridgeEdgeListener::BreakFraction(const EdgeHandle& e, const BridgeEdge& brokenEdge) const {
    const BridgeHydraulicEdgeVisualization* piston = brokenEdge.m_HydraulicEdgeVisualization;
    if (!piston) return debrisSize;
    // Written as a negation so that NaN ends up here too, and the division below can't be by zero.
    if (!(e.length() > 0.0f)) return 0.5f;
    // With a sleeve of 3 m in a piston of 4 m the fraction is 0.75, or 0.25 if the sleeve is at
    // the second node. At a length of 8 m, 0.375 is raised to 0.5.
    const float sleeve = engine::Clamp(piston->basePartLength / e.length(), 0.5f, 1.0f);
    return IsSleeveFirst(brokenEdge) ? sleeve : 1.0f - sleeve;
}

bool BridgeEdgeListener::CreateDebris(EdgeHandle& e, BridgeEdge& brokenEdge) {
    auto& world = *static_cast<KeloPhysics::World*>(e.world);
    world.ModifyShapeOfNode(*e.node0);
    world.ModifyShapeOfNode(*e.node1);
    const float t = BreakFraction(e, brokenEdge);
    if (brokenEdge.m_HydraulicEdgeVisualization) StopPiston(e);

    // BreakApart can move the edge and its rope, so note where they are.
    const engine::Vector3 position = brokenEdge.GetTransform().Position();
    const std::vector<RopeNode> ropeNodes = RopeNodesOf(*e.sceneEdgeComponent);
    // With the alternative settings, nearly all weight comes from the edges (EdgeMassManager).
    const float nodeMass = world.useAlternativeStrengthSettings ? 0.001f : debrisNodeBaseMass;
    const bool isRope = e.material && e.material->isRope;
    const auto pieces =
        BreakApart(e, t, nodeMass, isRope ? ropeOrCableMaterialForDebris : DebrisMaterialOf(e));
    // If this is false, the broken edge lives on as the first piece and must stay visible.
    const bool canRemove = CanRemove(e, pieces);

    // The rope is split before ShowPieces runs, because its halves are handed to the new edges
    // there. Without pieces nothing is shown, but the edge still counts as broken.
    if (pieces) ShowPieces(*pieces, brokenEdge, !canRemove, SplitRope(brokenEdge, t, *pieces, ropeNodes));
    brokenEdge.m_IsBroken = true;
    if (canRemove) HideWithUnusedCaps(brokenEdge);
    if (brokenEdge.m_Material) BridgeAudio::PlayBreakEdge(brokenEdge.m_Material->m_MaterialType, position);
    if (std::exchange(debug_notifyOnFirstBreak, false)) EndRunAfterStep(world);
    return canRemove;
}

// Returns the two halves of the edge's rope, or nothing if it has none.
std::vector<Rope*> BridgeEdgeListener::SplitRope(BridgeEdge& brokenEdge, float t, const Pieces& pieces,
                                                 const std::vector<RopeNode>& ropeNodes) {
    if (!pieces.SceneEdge(0) || !pieces.SceneEdge(1)) return {};
    // Uses the nodes noted before the break, since the rope may have moved by now.
    std::vector<Rope*> halves =
        MaybeSplitRope(*brokenEdge.m_PhysicsEdge, t, *pieces.SceneEdge(0), *pieces.SceneEdge(1), &ropeNodes);
    for (Rope* half : halves) {
        half->userData = &brokenEdge;  // until ShowPieces creates the half's own edge
        half->visualize = false;
    }
    return halves;
}

void BridgeEdgeListener::ShowPieces(const Pieces& pieces, BridgeEdge& brokenEdge, bool isReused,
                                    const std::vector<Rope*>& ropes) const {
    const BridgeMaterialType type = brokenEdge.GetMaterialType();
    const bool isReversed = IsReversed(brokenEdge);
    // Ordered by physics node, so that index i fits SceneNode(i) and SceneEdge(i). These are
    // copies: if the edge is reused, the first pass of the loop replaces its joint at the second
    // node, which the second pass still needs.
    const engine::Ref<BridgeJoint> oldJoints[2] = {isReversed ? brokenEdge.m_JointB : brokenEdge.m_JointA,
                                                   isReversed ? brokenEdge.m_JointA : brokenEdge.m_JointB};
    const float z = brokenEdge.GetTransform().Position().z;
    const BridgeHydraulicEdgeVisualization* piston = brokenEdge.m_HydraulicEdgeVisualization;
    const int withSleeve = piston && IsSleeveFirst(brokenEdge) ? 0 : 1;
    const float basePartLength = piston ? piston->basePartLength : 0.0f;

    BridgeEdge* shown[2];
    for (int i : {0, 1}) {
        BridgeJoint* end = CreateBridgeJointFromNode(pieces.SceneNode(i), z);
        // The reused edge keeps its joint at the first node. Its other end moves to the new joint
        // at the break, which is joint A if the edge is reversed, otherwise B.
        if (i == 0 && isReused) {
            shown[0] = &brokenEdge;
            (isReversed ? brokenEdge.m_JointA : brokenEdge.m_JointB) = end;
            (isReversed ? brokenEdge.m_JointAPart : brokenEdge.m_JointBPart) = SplitJointPart::A;
        } else {
            shown[i] = CreateBridgeEdgeFromEdge(oldJoints[i], end, pieces.SceneEdge(i), type);
        }
        if (shown[i]) SetUpPieceVisuals(*shown[i], brokenEdge, ropes.empty() ? nullptr : ropes[i]);
    }
    // The sleeve goes to one piece and the rod to the other, so both must exist.
    if (piston && shown[0] && shown[1])
        SetUpPistonPieces(basePartLength, *shown[withSleeve], *shown[1 - withSleeve]);
}

// Takes x and y from the physics node but z from the broken edge, which keeps the debris in the
// plane of that edge.
BridgeJoint* BridgeEdgeListener::CreateBridgeJointFromNode(Node* node, float z) {
    if (!node) return nullptr;
    const engine::Vector3 position = node->GetTransform().Position();
    BridgeJoint* joint = BridgeJoints::CreateDebris({position.x, position.y, z});
    if (!joint) return nullptr;
    joint->m_IsDebris = true;
    joint->m_PhysicsNode = node;
    return joint;
}

BridgeEdge* BridgeEdgeListener::CreateBridgeEdgeFromEdge(BridgeJoint* A, BridgeJoint* B, Edge* physicsEdge,
                                                         BridgeMaterialType materialType) {
    // A missing joint or physics edge means that this piece isn't shown. The other piece doesn't
    // depend on it.
    if (!A || !B || !physicsEdge) return nullptr;
    // Debris gets no GUID, so CreateEdge leaves it out of the dictionary.
    BridgeEdge* edge = BridgeEdges::CreateEdge(A, B, materialType, "", physicsEdge);
    if (!edge) return nullptr;
    edge->m_IsDebris = true;
    edge->Object().name += " (Debris)";
    return edge;
}

}  // namespace Kelo::Physics::Scene
