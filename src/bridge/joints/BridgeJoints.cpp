/*
 * Creates, registers, finds, removes and records the joints of a level. Creation always ends up in
 * CreateJoint, which adds the joint to m_Joints and, if it has a guid, to the dictionary; anchors,
 * debris and joints from a record build on it. Removal has two forms: deactivated joints stay in
 * the list and can come back through undo, while destroyed ones are gone for good, so functions
 * that destroy what the undo history may refer to clear it. For a run, AddToSimulation passes the
 * active joints to the physics, and ApplySimulationResults copies the positions back.
 */
#include "bridge/joints/BridgeJoints.h"

#include <algorithm>
#include <unordered_set>

#include "bridge/BridgePhysics.h"
#include "bridge/CreationOrder.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/tools/history/BridgeActions.h"
#include "bridge/tools/history/BridgeUndoRedo.h"
#include "engine/core/Log.h"
#include "foundation/GameStateManager.h"
#include "foundation/Prefabs.h"
#include "foundation/scene/Visibility.h"
#include "level/shapes/CustomShape.h"
#include "physics/bodies/Node.h"
#include "records/RecordArchive.h"
#include "sim/hydraulics/HydraulicsController.h"

using engine::Vector3;

namespace {

// The proxies keep the order of m_Joints, and CreateJoints goes through them in that order, so a
// record also preserves the order of creation.
template <class Fits>
std::vector<BridgeJointProxy> MakeProxies(Fits fits) {
    std::vector<BridgeJointProxy> proxies;
    for (const BridgeJoint* joint : BridgeJoints::m_Joints) {
        // A destroyed joint stays in the list until the end of the frame.
        if (joint->Object().IsDestroyed()) continue;
        // The anchors of a custom shape belong to the level even while the editor hides them.
        const bool belongs = joint->IsActive() || joint->Object().GetInParents<CustomShapeAnchor>();
        if (belongs && fits(joint)) proxies.push_back(BridgeJoints::MakeProxy(*joint));
    }
    return proxies;
}

template <class Fits>
void CreateJoints(const std::vector<BridgeJointProxy>& proxies, Fits fits) {
    for (const BridgeJointProxy& proxy : proxies)
        if (fits(proxy)) BridgeJoints::CreateJointFromProxy(proxy);
}

template <class Fits>
void DestroyJoints(Fits fits) {
    for (BridgeJoint* joint : BridgeJoints::m_Joints)  // they stay in the list until the frame ends
        if (fits(joint)) joint->Destroy();
}

template <class Fits>
int CountActive(Fits fits) {
    const auto& joints = BridgeJoints::m_Joints;
    return static_cast<int>(std::ranges::count_if(
        joints, [&](const BridgeJoint* joint) { return joint->IsActive() && fits(joint); }));
}

bool IsAnchor(const BridgeJoint* joint) {
    return joint->m_IsAnchor;
}
bool IsNoAnchor(const BridgeJoint* joint) {
    return !joint->m_IsAnchor;
}

}  // namespace

// Returns null for a guid that is already in use, or if the prefab is not set or has no
// BridgeJoint. Callers have to check for this.
BridgeJoint* BridgeJoints::CreateJoint(Vector3 position, std::string_view guid) {
    // A damaged or forged file may contain a guid twice. The second joint would replace the first one in the
    // dictionary.
    if (!guid.empty() && FindByGuid(guid)) {
        engine::LogWarning("Skipped a second joint with GUID " + std::string(guid));
        return nullptr;
    }
    const engine::SceneObject* prefab = Prefabs::Instance().m_Joint;
    if (!prefab) return nullptr;
    engine::SceneObject& object =
        engine::SceneObject::CopyAt(*prefab, position, {}, &GetJointsContainerTransform());
    auto* joint = object.Get<BridgeJoint>();
    if (!joint) return nullptr;
    // Without a guid the joint gets no entry in the dictionary, so any number of such joints can
    // exist side by side.
    if (!guid.empty()) {
        joint->m_Guid = guid;
        m_JointDictionary[joint->m_Guid] = joint;
    }
    // MakeProxy later compares the position of an anchor on a custom shape with this one to remove
    // the drift.
    joint->m_BuildPos = position;
    SetVisible(joint->m_HoverFX, false);
    SetVisible(joint->m_SelectedInnerFX, false);
    SetVisible(joint->m_InSelectionSetFX, false);
    SetVisible(joint->m_Cap, false);
    // The number is the current size of the list, so names can repeat: with joints 0 to 4,
    // removing one and adding another gives a second "Joint 4" unless that was the one removed.
    // Don't identify joints by name.
    object.name = "Joint " + std::to_string(m_Joints.size());
    m_Joints.push_back(joint);
    // Works on the last element, so it has to follow the push_back directly.
    CreationOrder::MoveLastIntoOrder(m_Joints);
    return joint;
}

BridgeJoint* BridgeJoints::CreateAnchor(Vector3 position, std::string_view guid) {
    BridgeJoint* joint = CreateJoint(position, guid);
    if (joint) joint->MakeAnchor();
    return joint;
}

// Debris passes an empty guid and so is not registered for FindByGuid.
BridgeJoint* BridgeJoints::CreateDebris(Vector3 position) {
    BridgeJoint* joint = CreateJoint(position, "");
    if (!joint) return nullptr;
    SetVisible(joint->m_FX, false);
    SetVisible(joint->m_Cap, false);
    joint->Object().name += " (Debris)";
    return joint;
}

BridgeJointProxy BridgeJoints::MakeProxy(const BridgeJoint& joint) {
    const bool isCarried = joint.Object().GetInParents<CustomShapeAnchor>();
    // A custom shape moves its anchors by rounding errors, which must not get into the record.
    const Vector3 position =
        isCarried ? CustomShapeHandle::WithoutDrift(joint.Position(), joint.m_BuildPos) : joint.Position();
    return {position, joint.m_IsAnchor, joint.m_IsSplit, joint.m_Guid};
}

BridgeJoint* BridgeJoints::CreateJointFromProxy(const BridgeJointProxy& proxy) {
    // Checked before anything is created, so that a bad position reaches neither the scene nor the
    // physics.
    if (!RecordArchive::HasOnlyFiniteNumbers(proxy)) {
        engine::LogWarning("Skipped a joint whose position is no number");
        return nullptr;
    }
    BridgeJoint* joint =
        proxy.m_IsAnchor ? CreateAnchor(proxy.m_Pos, proxy.m_Guid) : CreateJoint(proxy.m_Pos, proxy.m_Guid);
    if (!joint) return nullptr;
    // Comes after CreateAnchor, because Split chooses the sprites by m_IsAnchor.
    if (proxy.m_IsSplit) joint->Split();
    const bool simulating = GameStateManager::GetState() == GameState::SIM;
    // Replaces the visibility that CreateJoint has set: a joint made during a run shows its cap,
    // and at other times its icons.
    SetVisible(joint->m_FX, !simulating);
    SetVisible(joint->m_Cap, simulating);
    return joint;
}

BridgeJoint* BridgeJoints::FindByGuid(std::string_view guid) {
    const auto found = m_JointDictionary.find(std::string(guid));
    return found == m_JointDictionary.end() ? nullptr : found->second;
}

void BridgeJoints::RemoveFromDictionary(BridgeJoint& joint) {
    const auto found = m_JointDictionary.find(joint.m_Guid);
    // The pointer is compared as well, so a joint can't remove the entry of another one that is
    // registered under the same guid.
    if (found != m_JointDictionary.end() && found->second == &joint) m_JointDictionary.erase(found);
}

engine::SceneObject& BridgeJoints::GetJointsContainerTransform() {
    // Made on first use, and again whenever the reference is empty.
    if (!m_JointsContainer) m_JointsContainer = &engine::SceneObject::Make("CreatedJoints");
    return *m_JointsContainer;
}

int BridgeJoints::GetNumActiveAnchorJoints() {
    return CountActive(IsAnchor);
}
int BridgeJoints::GetNumActiveNonAnchorJoints() {
    return CountActive(IsNoAnchor);
}

int BridgeJoints::GetNumSplitJoints() {
    return static_cast<int>(GetSplitjoints().size());
}

int BridgeJoints::GetNumThreeWaySplitJoints() {
    return CountActive([](const BridgeJoint* joint) { return joint->IsThreeWaySplitJoint(); });
}

std::vector<BridgeJoint*> BridgeJoints::GetSplitjoints() {
    std::vector<BridgeJoint*> joints;
    for (BridgeJoint* joint : m_Joints)
        if (joint->IsActive() && joint->m_IsSplit) joints.push_back(joint);
    return joints;
}

// Inactive joints are not in the list used here, so a deleted split joint stays split.
void BridgeJoints::UnSplitAllJoints() {
    for (BridgeJoint* joint : GetSplitjoints()) joint->UnSplit();
}

// Anchors count here too, unlike in GetOrphanedJoints.
bool BridgeJoints::IsOrphanedJoint(const BridgeJoint& joint) {
    return joint.IsActive() && !BridgeEdges::EdgeIsConnectedToJoint(&joint);
}

std::vector<BridgeJoint*> BridgeJoints::GetOrphanedJoints() {
    // Collecting the connected joints once avoids a search through the edges for each joint. With
    // 1000 joints and 2000 edges, that is about 3000 steps instead of up to 2 million. The set is
    // only used for lookups, so the result keeps the order of m_Joints.
    std::unordered_set<const BridgeJoint*> connected;
    for (const BridgeEdge* edge : BridgeEdges::m_Edges)
        if (edge->IsActive()) connected.insert({edge->m_JointA, edge->m_JointB});
    std::vector<BridgeJoint*> orphans;
    for (BridgeJoint* joint : m_Joints)
        if (!joint->m_IsAnchor && joint->IsActive() && !connected.contains(joint)) orphans.push_back(joint);
    return orphans;
}

void BridgeJoints::DeleteOrphanedJoints() {
    for (BridgeJoint* joint : GetOrphanedJoints()) {
        // The joint stays in m_Joints and in the dictionary, and its guid remains taken.
        joint->Object().SetActive(false);
        if (BridgeActions::IsRecording()) BridgeActions::Delete(*joint);
    }
}

void BridgeJoints::DestroyOrphanedJoints() {
    for (BridgeJoint* joint : GetOrphanedJoints()) joint->Destroy();
}

void BridgeJoints::DestroyAnchors(std::vector<BridgeJoint*>& joints) {
    if (joints.empty()) return;  // nothing changes, so the undo history has to stay
    for (BridgeJoint* joint : joints) {
        HydraulicsController::RemoveSplitJointFromAllPhases(joint);
        joint->Destroy();
    }
    BridgeEdges::UpdateManual();  // disables the edges that have lost a joint, which can leave orphans
    for (BridgeJoint* orphan : GetOrphanedJoints()) {
        orphan->Destroy();
        // Tells the caller which other joints are gone, and lets the loop below handle their edges
        // too.
        joints.push_back(orphan);
    }
    // Runs over the extended list. The pointers to destroyed joints can still be used here,
    // because the joints last until the end of the frame.
    for (const BridgeJoint* joint : joints) BridgeEdges::DestroyEdgesConnectedToJoint(joint);
    // Entries of the history could refer to joints and edges that no longer exist.
    BridgeUndoRedo::ClearHistory();
}

int BridgeJoints::DeleteInvalidAnchorEdges(BridgeJoint& anchor) {
    int count = 0;
    for (BridgeEdge* edge : BridgeEdges::GetEdgesConnectedToJoint(&anchor)) {
        if (edge->IsValidLength()) continue;
        edge->ForceDisable();
        count++;
    }
    // Without an invalid edge nothing has changed, and the undo history is kept.
    if (count == 0) return 0;
    // The edges have to be updated before the search for orphans, as in DestroyAnchors.
    BridgeEdges::UpdateManual();
    DeleteOrphanedJoints();
    BridgeUndoRedo::ClearHistory();
    return count;
}

void BridgeJoints::DestroyAll() {
    DestroyJoints([](const BridgeJoint*) { return true; });
    // Cleared at once, without waiting for the end of the frame. Otherwise CreateJoint would
    // refuse the guids of the old joints if a bridge were loaded in the same frame.
    m_Joints.clear();
    m_JointDictionary.clear();
}

// Unlike DestroyAll, this leaves the list and the dictionary alone, so the destroyed joints can
// still be found in the list during this frame.
void BridgeJoints::DestroyAllExceptAnchors() {
    DestroyJoints(IsNoAnchor);
}
void BridgeJoints::DestroyAllAnchors() {
    DestroyJoints(IsAnchor);
}

void BridgeJoints::DestroyInactiveJoints() {
    DestroyJoints([](const BridgeJoint* joint) { return !joint->IsActive(); });
}

// Goes by the order of the list, which the results of the physics depend on.
void BridgeJoints::AddToSimulation() {
    for (BridgeJoint* joint : m_Joints)
        if (joint->IsActive()) BridgePhysics::AddNode(*joint);
}

void BridgeJoints::ApplySimulationResults() {
    for (BridgeJoint* joint : m_Joints) {
        const KeloPhysics::Node* node = joint->m_PhysicsNode;
        // A joint without a node in the physics world keeps its position.
        if (!joint->IsActive() || !node || !node->isAddedToWorld()) continue;
        const Kelo::Math::Vec2 position = node->smoothPos();
        // Only the transform moves. m_BuildPos keeps the place where the joint was built.
        joint->GetTransform().SetPosition({position.x, position.y});
    }
}

std::vector<BridgeJointProxy> BridgeJoints::Serialize() {
    return MakeProxies([](const BridgeJoint*) { return true; });
}

std::vector<BridgeJointProxy> BridgeJoints::SerializeNoAnchors() {
    return MakeProxies(IsNoAnchor);
}
// Keeps the split flag of the anchors, which SerializeAnchors clears.
std::vector<BridgeJointProxy> BridgeJoints::SerializeAnchorsForBridge() {
    return MakeProxies(IsAnchor);
}

std::vector<BridgeJointProxy> BridgeJoints::SerializeAnchors() {
    std::vector<BridgeJointProxy> proxies = MakeProxies(IsAnchor);
    // Changes only the copies; the joints themselves stay split.
    for (BridgeJointProxy& proxy : proxies) proxy.m_IsSplit = false;
    return proxies;
}

// Adds to the joints that exist already. A proxy whose guid is still registered is skipped, so the
// old joints have to be cleared first if the record is to replace them.
void BridgeJoints::Deserialize(const std::vector<BridgeJointProxy>& proxies) {
    CreateJoints(proxies, [](const BridgeJointProxy&) { return true; });
}

// For a record whose anchors are there already or are created separately through
// DeserializeAnchors.
void BridgeJoints::DeserializeSkipAnchors(const std::vector<BridgeJointProxy>& proxies) {
    CreateJoints(proxies, [](const BridgeJointProxy& proxy) { return !proxy.m_IsAnchor; });
}

void BridgeJoints::DeserializeAnchors(const std::vector<BridgeJointProxy>& proxies) {
    CreateJoints(proxies, [](const BridgeJointProxy& proxy) { return proxy.m_IsAnchor; });
}
