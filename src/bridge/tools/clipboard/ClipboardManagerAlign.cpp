/*
 * Fits the floating copy to the bridge below it. One shift of the whole container can put a copied
 * joint exactly on a joint of the bridge within reach; after that, the copied joints are marked by
 * their place and by the length of their edges. The passes depend on their order: a place can be
 * judged only once the container has stopped moving, and the edge check must know which joints
 * merge.
 */
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/clipboard/ClipboardEdge.h"
#include "bridge/tools/clipboard/ClipboardJoint.h"
#include "bridge/tools/clipboard/ClipboardManager.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "game/GameSettings.h"

// How the copy fits the bridge below it.

using engine::Vector2;

namespace {

float Gap(const ClipboardJoint& copy, const BridgeJoint& joint) {
    return Distance(copy.Position(), joint.Position().XY());
}

// The shift moves the whole copy, not just this joint. A gap equal to `reach` still snaps.
void TrySnapContainerAnchorToJoint(ClipboardJoint& copy, BridgeJoint& joint, float reach) {
    if (Gap(copy, joint) > reach) return;
    ClipboardManager::ShiftContainerPosition(joint.Position().XY() - copy.Position());
    copy.SetMerge(joint);
}

// Every joint that touches one of the bridge is bad, until it turns out to lie on it.
void SnapToNearestJoint(float reach) {
    ClipboardJoint* nearestCopy = nullptr;
    BridgeJoint* nearestJoint = nullptr;
    for (ClipboardJoint* copy : ClipboardManager::GetJoints()) {
        const bool isFree = BridgeJoints::SphereOverlapsJoint(copy->Position(), GameSettings::NodeRadius());
        BridgeJoint* joint = isFree ? nullptr : BridgeJoints::FindClosestJoint(copy->Position());
        if (!joint) {
            copy->SetNormal();
            continue;
        }
        copy->SetBad();
        if (nearestCopy && Gap(*copy, *joint) >= Gap(*nearestCopy, *nearestJoint)) continue;
        nearestCopy = copy;
        nearestJoint = joint;
    }
    // Snapping waits for the end of the loop, because a shift would spoil the gaps compared so
    // far.
    if (nearestCopy) TrySnapContainerAnchorToJoint(*nearestCopy, *nearestJoint, reach);
}

// A joint that gets neither mark here keeps the one from the snap pass.
void MarkByPlace(ClipboardJoint& copy) {
    const Vector2 place = copy.Position();
    if (BridgeJoint* joint = BridgeJoints::FindClosestJointWithin(place, GameSettings::NodeRadius()))
        copy.SetMerge(*joint);
    else if (!BridgeJointPlacement::IsInsideWorldOrShowBounds(place) ||
             BridgeJoints::NodeLocationOverlapsBlockingPolygonShape(place))
        copy.SetBad();
}

// Merging stretches an edge. When that is too much, the end that was pulled further gives up.
void MarkJointBadIfInvalidEdge(ClipboardJoint& copy, const BridgeEdge& source) {
    // `copy` must be merging, since its m_MergeBridgeJoint is dereferenced below; MarkByEdges
    // checks that before each call.
    const BridgeJoint* otherSource = source.OtherJoint(copy.m_SourceBridgeJoint);
    ClipboardJoint* other = ClipboardManager::FindClipboardJointMatchingSourceJoint(otherSource);
    if (!other) return;
    const Vector2 otherEnd =
        other->WillMerge() ? other->m_MergeBridgeJoint->Position().XY() : other->Position();
    const float length = Distance(copy.m_MergeBridgeJoint->Position().XY(), otherEnd);
    if (BridgeEdges::IsValidEdgeLength(length, GameSettings::NodeDiameter(), source.GetMaxLength())) return;
    // With `copy` pulled by 0.1 and the other end by 0.2, the other end turns bad. It also does so
    // on a tie, but if it has no joint to merge with, `copy` gives up.
    const bool otherGivesUp = other->m_MergeBridgeJoint &&
                              Gap(copy, *copy.m_MergeBridgeJoint) <= Gap(*other, *other->m_MergeBridgeJoint);
    (otherGivesUp ? *other : copy).SetBad();
}

void MarkByEdges(ClipboardJoint& copy) {
    for (const ClipboardEdge* edge : ClipboardManager::GetEdges()) {
        // Asked again for each edge, because the check of the previous edge may have turned this
        // joint bad.
        if (!copy.WillMerge()) return;
        const BridgeEdge* source = edge->m_SourceBridgeEdge;
        if (source && source->HasJoint(copy.m_SourceBridgeJoint)) MarkJointBadIfInvalidEdge(copy, *source);
    }
}

void Align(float reach) {
    SnapToNearestJoint(reach);
    for (ClipboardJoint* copy : ClipboardManager::GetJoints()) MarkByPlace(*copy);
    for (ClipboardJoint* copy : ClipboardManager::GetJoints()) MarkByEdges(*copy);
}

}  // namespace

void ClipboardManager::AlignClipboardAnchors() {
    Align(GameSettings::NodeRadius());
}

// One step of the grid beside the bridge, a paste would leave out half of the copy.
void ClipboardManager::AlignWhenLetGo() {
    Align(GameSettings::NodeDiameter());
}
