/*
 * Creates, finds, saves and destroys the edges of the bridge, and passes the calls of each frame
 * on to them. Two collections are shared by all functions here: m_Edges, the list that the
 * searches walk through, and m_EdgeDictionary, which finds edges by GUID. A deleted edge stays in
 * the list as inactive until it is destroyed, which is why many loops test IsActive. New edges,
 * whether built, loaded or debris, go through CreateEdge. Loading needs the joints first, because
 * a saved edge names them by GUID.
 */
#include "bridge/edges/BridgeEdges.h"

#include <algorithm>

#include "bridge/Bridge.h"
#include "bridge/BridgeMaterials.h"
#include "bridge/BridgePhysics.h"
#include "bridge/CreationOrder.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/edges/BeamBatch.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/selectors/BridgeJointSelector.h"
#include "engine/core/Log.h"
#include "engine/picking/Collider.h"
#include "foundation/scene/Visibility.h"
#include "foundation/utils/Utils.h"
#include "foundation/utils/UtilsFormat.h"
#include "foundation/utils/UtilsLayers.h"
#include "input/GameInput.h"
#include "physics/bodies/EdgeMaterial.h"
#include "physics/glue/Edge.h"
#include "progress/CampaignTutorial.h"
#include "sim/hydraulics/HydraulicsController.h"
#include "view/Cameras.h"
#include "view/UtilsPicking.h"

namespace {

// Walks through the list in its order, so if several edges fit, the earliest one wins. Returns
// null if none fits.
template <class Fits>
BridgeEdge* FindFirst(Fits fits) {
    for (BridgeEdge* edge : BridgeEdges::m_Edges)
        if (fits(*edge)) return edge;
    return nullptr;
}

// `active` chooses between edges in use and deleted ones that can still be brought back. A null
// joint gives null, which also covers callers whose GUID search has found no joint.
BridgeEdge* FindByJoints(const BridgeJoint* a, const BridgeJoint* b, BridgeMaterialType type, bool active) {
    if (!a || !b) return nullptr;
    return FindFirst([&](const BridgeEdge& edge) {
        return edge.IsActive() == active && edge.MatchesJoints(a, b) && edge.GetMaterialType() == type;
    });
}

template <class Fits>
void DestroyEdges(Fits fits) {
    for (BridgeEdge* edge : BridgeEdges::m_Edges)  // they stay in the list until the frame ends
        if (fits(*edge)) edge->Object().Destroy();
}

// Files can contain any number; an unknown part counts as part A.
SplitJointPart KnownPart(SplitJointPart part) {
    return part == SplitJointPart::B || part == SplitJointPart::C ? part : SplitJointPart::A;
}

}  // namespace

// Nothing to prepare: ShowStress looks up the ids of its material values at its first call.
void BridgeEdges::Init() {}

// The batch lets go of its unsimulated edges first, so that the loop already updates them in this
// call.
void BridgeEdges::UpdateManual() {
    BeamBatch::RemoveUnsimulated();
    // UpdateManual may disable the edge, but that doesn't change the list.
    for (BridgeEdge* edge : m_Edges)
        if (!edge->m_IsBatched) edge->UpdateManual();
}

void BridgeEdges::UpdateManualOutsideSim() {
    for (BridgeEdge* edge : m_Edges)
        if (edge->IsActive()) edge->UpdateManualOutsideSim();
    // Comes after the loop, so the updates above don't see the flag that this call sets.
    HighlightEdgesWhenMouseOverJointSelector();
}

// Only ever sets the flag, on the one edge whose selector is hit first. While a slider follows the
// mouse, no edge is marked, even if the pointer crosses a selector.
void BridgeEdges::HighlightEdgesWhenMouseOverJointSelector() {
    if (!Cameras::MainCamera()) return;
    const engine::Collider* hit =
        Utils::GetClosestRaycastHit(GameInput::GetMousePosition(), Utils::JOINT_SELECTOR_LAYER_MASK);
    const auto* selector = hit ? hit->Object().Get<BridgeJointSelector>() : nullptr;
    if (selector && selector->m_Edge && !SliderDrag::m_SliderFollowingMouse)
        selector->m_Edge->m_MouseHoveringOverJointSelector = true;
}

void BridgeEdges::UpdateTransforms() {
    for (BridgeEdge* edge : m_Edges)
        if (edge->IsActive()) edge->UpdateTransform();
}

// Returns null if the GUID is taken, the material has no prefab or the prefab has no BridgeEdge.
// The GUID is checked before anything is copied, so a refused duplicate leaves no object behind.
BridgeEdge* BridgeEdges::CreateEdge(BridgeJoint* jointA, BridgeJoint* jointB, BridgeMaterialType materialType,
                                    std::string_view guid, KeloPhysics::Edge* physicsEdge) {
    if (!guid.empty() && FindByGuid(guid)) {
        engine::LogWarning("Skipped a second edge with GUID " + std::string(guid));
        return nullptr;
    }
    const engine::SceneObject* prefab = Bridge::GetPrefabFromBridgeMaterial(materialType);
    if (!prefab) return nullptr;
    auto* edge = engine::SceneObject::Copy(*prefab, &GetEdgesContainerTransform()).Get<BridgeEdge>();
    if (!edge) return nullptr;
    if (!guid.empty()) {
        edge->m_Guid = guid;
        // Must run while the new edge is still the last in the list, so before anything else can
        // be added.
        CreationOrder::MoveLastIntoOrder(m_Edges);
        m_EdgeDictionary[edge->m_Guid] = edge;
    }
    // Both pairs start out equal. A run may change the first pair, and RememberFirstBreak relies
    // on the second.
    edge->m_JointA = edge->m_StartSimJointA = jointA;
    edge->m_JointB = edge->m_StartSimJointB = jointB;
    edge->m_Material = BridgeMaterials::GetMaterial(materialType);
    // CalculateJointPart needs the edge's position.
    edge->UpdateTransform();
    // This is the default part, from the side on which the edge lies. CreateEdgeFromProxy
    // overwrites it with the saved one.
    if (jointA) edge->m_JointAPart = edge->CalculateJointPart(*jointA);
    if (jointB) edge->m_JointBPart = edge->CalculateJointPart(*jointB);
    edge->m_PhysicsEdge = physicsEdge;
    // Debris is created during a run and so gets no selectors.
    if (!Bridge::IsSimulating()) edge->MaybeCreateJointSelectors();
    return edge;
}

// For edges that are newly built, not loaded: the edge gets a fresh GUID, and a piston or coil is
// made along with it. CreateEdgeFromProxy makes neither.
BridgeEdge* BridgeEdges::CreateEdgeWithPistonOrSpring(BridgeJoint* jointA, BridgeJoint* jointB,
                                                      BridgeMaterialType materialType) {
    BridgeEdge* edge = CreateEdge(jointA, jointB, materialType, Utils::GenerateUniqueId(), nullptr);
    if (edge && materialType == BridgeMaterialType::HYDRAULICS) {
        // The piston is tied to the edge through the same two joints, and has a GUID of its own.
        Piston* piston =
            Pistons::CreatePiston(edge->m_JointA, edge->m_JointB, 0.0f, Utils::GenerateUniqueId());
        if (piston) HydraulicsController::AddPistonToAllPhasesAcceptingNewAdditions(piston);
    }
    if (edge && materialType == BridgeMaterialType::SPRING) edge->CreateSpringVisualization();
    if (CampaignTutorial::IsRunning()) CampaignTutorial::CreatedNewEdge(jointA, jointB, materialType);
    return edge;
}

BridgeEdge* BridgeEdges::CreateEdgeFromProxy(const BridgeEdgeProxy& proxy) {
    BridgeJoint* jointA = BridgeJoints::FindByGuid(proxy.m_NodeA_Guid);
    BridgeJoint* jointB = BridgeJoints::FindByGuid(proxy.m_NodeB_Guid);
    // Skips edges whose joints weren't loaded, and those that would start and end at the same
    // joint.
    if (!jointA || !jointB || jointA == jointB) return nullptr;
    // Relies on ROAD being the lowest and SPRING the highest value of the enum. A new material has
    // to lie between them, or its edges are dropped on loading.
    if (proxy.m_Material < BridgeMaterialType::ROAD || proxy.m_Material > BridgeMaterialType::SPRING) {
        engine::LogWarning("Skipped an edge of an unknown material");
        return nullptr;
    }
    BridgeEdge* edge = CreateEdge(jointA, jointB, proxy.m_Material, proxy.m_Guid, nullptr);
    if (!edge) return nullptr;
    edge->m_JointAPart = KnownPart(proxy.m_JointAPart);
    edge->m_JointBPart = KnownPart(proxy.m_JointBPart);
    // CreateEdge may have made selectors that still show the default parts.
    edge->RefreshJointSelectorNumbers();
    return edge;
}

// Refers to joints by GUID instead of by pointer, so the proxy stays usable after the edge and its
// joints are gone. The values must stand in the order of the proxy's fields.
BridgeEdgeProxy BridgeEdges::MakeProxy(const BridgeEdge& edge) {
    return {edge.GetMaterialType(),
            edge.m_Guid,
            edge.m_JointA ? edge.m_JointA->m_Guid : "",
            edge.m_JointB ? edge.m_JointB->m_Guid : "",
            edge.m_JointAPart,
            edge.m_JointBPart};
}

// Deleted edges are left out, so they don't come back on loading.
std::vector<BridgeEdgeProxy> BridgeEdges::Serialize() {
    std::vector<BridgeEdgeProxy> proxies;
    for (const BridgeEdge* edge : m_Edges)
        if (edge->IsActive()) proxies.push_back(MakeProxy(*edge));
    return proxies;
}

// The joints must exist by now. An edge that can't be created is skipped, and the others still
// load.
void BridgeEdges::Deserialize(const std::vector<BridgeEdgeProxy>& proxies) {
    for (const BridgeEdgeProxy& proxy : proxies) CreateEdgeFromProxy(proxy);
}

// Doesn't test IsActive: a deleted edge with an entry is still found, and its GUID still counts as
// taken in CreateEdge.
BridgeEdge* BridgeEdges::FindByGuid(std::string_view guid) {
    const auto found = m_EdgeDictionary.find(std::string(guid));
    return found == m_EdgeDictionary.end() ? nullptr : found->second;
}

BridgeEdge* BridgeEdges::FindByPhysicsEdge(const KeloPhysics::Edge* physicsEdge) {
    // Without this check, null would match the first active edge that has no physics edge, as is
    // the case for edges outside a run.
    if (!physicsEdge) return nullptr;
    return FindFirst(
        [&](const BridgeEdge& edge) { return edge.IsActive() && edge.m_PhysicsEdge.Get() == physicsEdge; });
}

BridgeEdge* BridgeEdges::FindEnabledEdgeByJoints(const BridgeJoint* a, const BridgeJoint* b,
                                                 BridgeMaterialType type) {
    return FindByJoints(a, b, type, true);
}

BridgeEdge* BridgeEdges::FindDisabledEdgeByJoints(const BridgeJoint* a, const BridgeJoint* b,
                                                  BridgeMaterialType type) {
    return FindByJoints(a, b, type, false);
}

BridgeEdge* BridgeEdges::FindEnabledEdgeByJointGuids(std::string_view a, std::string_view b,
                                                     BridgeMaterialType type) {
    return FindByJoints(BridgeJoints::FindByGuid(a), BridgeJoints::FindByGuid(b), type, true);
}

BridgeEdge* BridgeEdges::FindDisabledEdgeByJointGuids(std::string_view a, std::string_view b,
                                                      BridgeMaterialType type) {
    return FindByJoints(BridgeJoints::FindByGuid(a), BridgeJoints::FindByGuid(b), type, false);
}

// Ignores the material, unlike FindEnabledEdgeByJoints.
BridgeEdge* BridgeEdges::GetEdgeFromJoints(const BridgeJoint* a, const BridgeJoint* b) {
    if (!a || !b) return nullptr;
    return FindFirst([&](const BridgeEdge& edge) { return edge.IsActive() && edge.MatchesJoints(a, b); });
}

// Compares just the joints, so a road and a beam between the same two joints count as duplicates.
bool BridgeEdges::EdgesAreDuplicated(const BridgeEdge& a, const BridgeEdge& b) {
    return a.MatchesJoints(b.m_JointA, b.m_JointB);
}

bool BridgeEdges::EdgeIsConnectedToJoint(const BridgeJoint* joint) {
    return FindFirst([&](const BridgeEdge& edge) { return edge.IsActive() && edge.HasJoint(joint); });
}

// Returns a list of its own, so a caller can go through it while edges are added to m_Edges.
std::vector<BridgeEdge*> BridgeEdges::GetEdgesConnectedToJoint(const BridgeJoint* joint) {
    std::vector<BridgeEdge*> edges;
    for (BridgeEdge* edge : m_Edges)
        if (edge->IsActive() && edge->HasJoint(joint)) edges.push_back(edge);
    return edges;
}

// Uses the same test as GetEdgesConnectedToJoint, but builds no list. The two must stay in step.
int BridgeEdges::GetNumEdgesConnectedToJoint(const BridgeJoint* joint) {
    return static_cast<int>(std::count_if(m_Edges.begin(), m_Edges.end(), [&](const BridgeEdge* edge) {
        return edge->IsActive() && edge->HasJoint(joint);
    }));
}

int BridgeEdges::GetNumActiveEdges() {
    return static_cast<int>(std::count_if(m_Edges.begin(), m_Edges.end(),
                                          [](const BridgeEdge* edge) { return edge->IsActive(); }));
}

void BridgeEdges::DestroyAll() {
    for (BridgeEdge* edge : m_Edges) {
        // Destroy takes effect at the end of the frame, so the edge is disabled first to be out of
        // use at once.
        edge->ForceDisable();
        edge->Object().Destroy();
    }
    m_Edges.clear();
    m_EdgeDictionary.clear();
}

// After this, undo can no longer bring the deleted edges back as the same objects.
void BridgeEdges::DestroyInactiveEdges() {
    DestroyEdges([](const BridgeEdge& edge) { return !edge.IsActive(); });
}

// Takes deleted edges too, so none is left that refers to the joint.
void BridgeEdges::DestroyEdgesConnectedToJoint(const BridgeJoint* joint) {
    DestroyEdges([&](const BridgeEdge& edge) { return edge.HasJoint(joint); });
}

void BridgeEdges::ClampJointSelectorsToTwoWay() {
    for (BridgeEdge* edge : m_Edges)
        if (edge->IsActive()) edge->ClampJointSelectorsToTwoWay();
}

// Includes inactive edges, and leaves the parts chosen for the ends as they are.
void BridgeEdges::HideJointSelectorUI() {
    for (BridgeEdge* edge : m_Edges) {
        if (edge->m_JointSelectorA) edge->m_JointSelectorA->Object().SetActive(false);
        if (edge->m_JointSelectorB) edge->m_JointSelectorB->Object().SetActive(false);
    }
}

// Only switches caps on. One edge whose material shows caps is enough for a joint, and an anchor
// with any active edge gets its cap whatever the material.
void BridgeEdges::EnableJointCaps() {
    for (BridgeEdge* edge : m_Edges) {
        if (!edge->IsActive()) continue;
        for (BridgeJoint* joint : {edge->m_JointA.Get(), edge->m_JointB.Get()})
            if (joint && (edge->ShouldShowJointCaps() || joint->m_IsAnchor)) SetVisible(joint->m_Cap, true);
    }
}

// Covers deleted edges as well, so one that is brought back doesn't return highlighted.
void BridgeEdges::UnHightlightAllEdges() {
    for (BridgeEdge* edge : m_Edges) edge->UnHighlight();
}

void BridgeEdges::DebugDisplayStrengths() {
    for (const BridgeEdge* edge : m_Edges) {
        if (!edge->IsActive() || !edge->m_PhysicsEdge || !edge->m_PhysicsEdge->material) continue;
        engine::LogInfo(edge->Object().name + " : " +
                        Utils::FormatShortest(edge->m_PhysicsEdge->material->strength));
    }
}

// The parent object of created edges is made when it is first needed.
engine::SceneObject& BridgeEdges::GetEdgesContainerTransform() {
    if (!m_EdgesContainer) m_EdgesContainer = &engine::SceneObject::Make("CreatedEdges");
    return *m_EdgesContainer;
}

void BridgeEdges::RemoveFromDictionary(BridgeEdge& edge) {
    const auto found = m_EdgeDictionary.find(edge.m_Guid);
    // The entry may belong to another edge by now. After DestroyAll and a reload in the same
    // frame, an old edge can be destroyed when a new one with its GUID is already registered, and
    // that entry must stay.
    if (found != m_EdgeDictionary.end() && found->second == &edge) m_EdgeDictionary.erase(found);
}

// Deleted edges get no physics edge and so carry no load in the run.
void BridgeEdges::AddToSimulation() {
    for (BridgeEdge* edge : m_Edges)
        if (edge->IsActive()) BridgePhysics::AddEdge(*edge);
}
