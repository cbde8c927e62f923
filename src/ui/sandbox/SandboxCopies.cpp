/*
 * Moves new copies to the right in steps of 0.5 until none of their active joints coincides with a
 * joint outside the copies, then finishes their movement.
 */
#include "ui/sandbox/SandboxCopies.h"

#include <algorithm>

#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/scene/SceneObject.h"
#include "level/SandboxItem.h"

void SandboxCopies::FinalizePlacement(const std::vector<engine::Ref<SandboxItem>>& copies) {
    std::vector<const BridgeJoint*> copied, others;
    for (const BridgeJoint* joint : BridgeJoints::m_Joints) {
        // A joint counts as copied if it belongs to a copy's item or its object is below the copy.
        // Copied joints aren't tested against each other.
        const bool isCopied = std::ranges::any_of(copies, [&](const SandboxItem* copy) {
            return joint->m_SandboxItem == copy || joint->Object().IsBelow(copy->Object());
        });
        if (joint->IsActive()) (isCopied ? copied : others).push_back(joint);
    }
    const auto overlapsOther = [&](const BridgeJoint* joint) {
        return std::ranges::any_of(others, [&](const BridgeJoint* other) {
            return BridgeJoints::AreCoincident(joint->Position(), other->Position());
        });
    };
    // All copies move by the same step, which keeps their arrangement. Positions are read anew in
    // each round.
    while (std::ranges::any_of(copied, overlapsOther))
        for (const SandboxItem* copy : copies)
            copy->GetTransform().SetPosition(copy->GetTransform().Position() + engine::Vector3(0.5f, 0.0f));
    // Copied ground must be where it belongs before a vehicle is lifted out of it.
    for (SandboxItem* copy : copies) copy->UpdatePolygonShapes();
    for (SandboxItem* copy : copies) copy->FinalizeMovement();
}
