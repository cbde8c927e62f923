/*
 * Switches the preview of a joint between its states, with an icon each for bad and merging and
 * none for normal.
 */
#include "bridge/tools/clipboard/ClipboardJoint.h"

#include "bridge/joints/BridgeJoint.h"
#include "engine/content/FieldValues.h"
#include "foundation/scene/Visibility.h"

FIELDS_OF(ClipboardJoint, m_IconRight, m_BadIcon, m_MergeIcon)

void ClipboardJoint::DrawAsSplitJoint() {
    if (m_IconRight) m_IconRight->m_Color.a = 1.0f;
}

void ClipboardJoint::SetState(State state, BridgeJoint* merged) {
    m_State = state;
    // SetNormal and SetBad pass no joint, so null is stored here and the partner of an earlier
    // merge is forgotten.
    m_MergeBridgeJoint = merged;
    SetVisible(m_BadIcon, state == State::Bad);
    SetVisible(m_MergeIcon, state == State::Merge);
}

engine::Vector2 ClipboardJoint::Position() const {
    return GetTransform().Position().XY();
}
