#include "bridge/edges/BridgeEdgeListener.h"

#include "bridge/BridgeMaterial.h"
#include "bridge/actuators/BridgeHydraulicEdgeVisualization.h"
#include "bridge/actuators/BridgeSpring.h"
#include "bridge/actuators/BridgeSpringSlider.h"
#include "bridge/actuators/BridgeSprings.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/edges/RunningBeams.h"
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

// Stores the edge with the joints it was built with: during the run, hydraulics may have moved its ends to
// other joints.
void RememberFirstBreak(const BridgeEdge& edge, float signedStress) {
    // Edges that broke so far below the level, in metres, are of no interest.
    constexpr float LowestWorthShowing = -200.0f;
    if (GameStateBuild::FirstBreakHasBeenSet() || edge.GetTransform().Position().y <= LowestWorthShowing)
        return;
    BridgeEdgeProxy proxy = BridgeEdges::MakeProxy(edge);
    if (edge.m_StartSimJointA) proxy.m_NodeA_Guid = edge.m_StartSimJointA->m_Guid;
    if (edge.m_StartSimJointB) proxy.m_NodeB_Guid = edge.m_StartSimJointB->m_Guid;
    GameStateBuild::SetFirstBreakEdge(proxy, signedStress);
    CrashListener::m_BeforeFirstBreak = CrashListener::m_Latest;
}

bool IsReversed(const BridgeEdge& edge) {
    return edge.m_PhysicsEdge && edge.m_PhysicsEdge->areNodesReversedInPhysics;
}

// Whether a piston's sleeve sits at the first node.
bool IsSleeveFirst(const BridgeEdge& edge) {
    return edge.m_HydraulicEdgeVisualization->isReversed == IsReversed(edge);
}

void StopPiston(const EdgeHandle& e) {
    HydraulicController* controller = HydraulicController::instance();
    if (const Hydraulics* piston = controller ? controller->GetHydro(e) : nullptr)
        controller->RemoveFromSets(*piston);
}

void ShareSleeve(float basePartLength, BridgeEdge& withSleeve, BridgeEdge& rod) {
    rod.CreateHydraulicVisualization();
    auto* sleeve = withSleeve.Object().GetBelow<BridgeHydraulicEdgeVisualization>(engine::InactiveToo);
    withSleeve.m_HydraulicEdgeVisualization = sleeve;
    if (sleeve) sleeve->basePartLength = basePartLength;
}

void WindSpring(BridgeEdge& piece, const std::string& guid) {
    const BridgeSpring* spring = BridgeSprings::CreateSpring(piece, 0.5f, guid);
    if (spring && spring->m_Slider) spring->m_Slider->Object().SetActive(false);
}

}  // namespace

bool BridgeEdgeListener::OnEdgeBroken(EdgeHandle& e) {
    if (!allowBreaking || !e.sceneEdgeComponent) return false;
    BridgeEdge* bridgeEdge = BridgeEdges::FindByPhysicsEdge(e.sceneEdgeComponent);
    if (!bridgeEdge) return false;
    if (bridgeEdge->m_IsResting) {
        RunningBeams::Wake(*bridgeEdge);
        bridgeEdge->UpdateTransform();
    }
    RememberFirstBreak(*bridgeEdge, e.stressNormalizedSigned());
    KeloPhysics::DeterminismLog::LogEvent(e.sceneEdgeComponent, KeloPhysics::EventType::EdgeBreak);
    const bool mayGo = CreateDebris(e, *bridgeEdge);
    if (GameStateSim::IsSimulatingWithoutPassOrFail()) GameStateSim::m_NumBridgeBreaks++;
    return mayGo;
}

// Where the edge breaks: 0 is its first node, 1 its second. A piston breaks where its rod leaves the sleeve.
float BridgeEdgeListener::BreakPoint(const EdgeHandle& e, const BridgeEdge& brokenEdge) const {
    const BridgeHydraulicEdgeVisualization* piston = brokenEdge.m_HydraulicEdgeVisualization;
    if (!piston) return debrisSize;
    if (!(e.length() > 0.0f)) return 0.5f;
    const float sleeve = engine::Clamp(piston->basePartLength / e.length(), 0.5f, 1.0f);
    return IsSleeveFirst(brokenEdge) ? sleeve : 1.0f - sleeve;
}

bool BridgeEdgeListener::CreateDebris(EdgeHandle& e, BridgeEdge& brokenEdge) {
    auto& world = *static_cast<KeloPhysics::World*>(e.world);
    world.ModifyShapeOfNode(*e.node0);
    world.ModifyShapeOfNode(*e.node1);
    const float t = BreakPoint(e, brokenEdge);
    if (brokenEdge.m_HydraulicEdgeVisualization) StopPiston(e);

    Edge& sceneEdge = *e.sceneEdgeComponent;
    const engine::Vector3 position = brokenEdge.GetTransform().Position();
    Rope* rope = sceneEdge.Object().GetBelow<Rope>();
    const std::vector<RopeNode> ropeNodes = rope ? rope->CalcNodesForCopying() : std::vector<RopeNode>();
    const bool isRope = e.material && e.material->isRope;
    // With the alternative settings, nearly all weight comes from the edges (EdgeMassManager).
    const float nodeMass = world.useAlternativeStrengthSettings ? 0.001f : debrisNodeBaseMass;
    const auto pieces =
        BreakApart(e, t, nodeMass, isRope ? ropeOrCableMaterialForDebris : DebrisMaterialOf(e));
    const bool mayGo = MayGo(e, pieces);

    if (pieces) {
        std::vector<Rope*> ropes;
        if (pieces->SceneEdge(0) && pieces->SceneEdge(1))
            ropes = MaybeSplitRope(sceneEdge, t, *pieces->SceneEdge(0), *pieces->SceneEdge(1), &ropeNodes);
        for (Rope* half : ropes) {
            half->userData = &brokenEdge;
            half->visualize = false;
        }
        ShowPieces(*pieces, brokenEdge, !mayGo, ropes);
    }
    brokenEdge.m_IsBroken = true;
    if (mayGo) {
        brokenEdge.Object().SetActive(false);
        for (BridgeJoint* joint : {brokenEdge.m_JointA.Get(), brokenEdge.m_JointB.Get()})
            if (joint) joint->HideCapIfNoConnectedEdges();
    }
    if (brokenEdge.m_Material) BridgeAudio::PlayBreakEdge(brokenEdge.m_Material->m_MaterialType, position);
    if (std::exchange(debug_notifyOnFirstBreak, false)) {
        debug_edgeBroke = true;
        world.afterNextStep = [] {
            if (std::exchange(debug_edgeBroke, false)) GameUI::m_Instance->m_TopBar->OnExitSim();
        };
    }
    return mayGo;
}

void BridgeEdgeListener::ShowPieces(const Pieces& pieces, BridgeEdge& brokenEdge, bool isReused,
                                    const std::vector<Rope*>& ropes) const {
    const BridgeMaterialType type = brokenEdge.GetMaterialType();
    const bool isReversed = IsReversed(brokenEdge);
    const engine::Ref<BridgeJoint> oldJoints[2] = {isReversed ? brokenEdge.m_JointB : brokenEdge.m_JointA,
                                                   isReversed ? brokenEdge.m_JointA : brokenEdge.m_JointB};
    const float z = brokenEdge.GetTransform().Position().z;
    const BridgeHydraulicEdgeVisualization* piston = brokenEdge.m_HydraulicEdgeVisualization;
    const int withSleeve = piston && IsSleeveFirst(brokenEdge) ? 0 : 1;
    const float basePartLength = piston ? piston->basePartLength : 0.0f;

    BridgeEdge* shown[2];
    for (int i : {0, 1}) {
        BridgeJoint* end = CreateBridgeJointFromNode(pieces.SceneEnd(i), z);
        if (i == 0 && isReused) {
            shown[0] = &brokenEdge;
            (isReversed ? brokenEdge.m_JointA : brokenEdge.m_JointB) = end;
            (isReversed ? brokenEdge.m_JointAPart : brokenEdge.m_JointBPart) = SplitJointPart::A;
        } else {
            shown[i] = CreateBridgeEdgeFromEdge(oldJoints[i], end, pieces.SceneEdge(i), type);
        }
        if (!shown[i]) continue;
        const bool isDrawnByLinks = !ropes.empty() || brokenEdge.m_SpringCoilVisualization;
        if (shown[i]->m_MeshRenderer) shown[i]->m_MeshRenderer->Object().SetActive(!isDrawnByLinks);
        if (!ropes.empty()) ropes[i]->userData = shown[i];
        if (!brokenEdge.m_SpringCoilVisualization) continue;
        if (shown[i] == &brokenEdge)
            brokenEdge.TryRecreateSpringVisualization();
        else
            WindSpring(*shown[i], brokenEdge.m_SpringCoilVisualization->m_Guid);
    }
    if (piston && shown[0] && shown[1])
        ShareSleeve(basePartLength, *shown[withSleeve], *shown[1 - withSleeve]);
}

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
    if (!A || !B || !physicsEdge) return nullptr;
    BridgeEdge* edge = BridgeEdges::CreateEdge(A, B, materialType, "", physicsEdge);
    if (!edge) return nullptr;
    edge->m_IsDebris = true;
    edge->Object().name += " (Debris)";
    return edge;
}

}  // namespace Kelo::Physics::Scene
