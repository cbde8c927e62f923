#include "bridge/tools/clipboard/ClipboardJoint.h"

#include "bridge/joints/BridgeJoint.h"
#include "engine/content/FieldValues.h"
#include "foundation/scene/Show.h"

FIELDS_OF(ClipboardJoint, m_IconRight, m_BadIcon, m_MergeIcon)

void ClipboardJoint::DrawAsSplitJoint() {
    if (m_IconRight) m_IconRight->m_Color.a = 1.0f;
}

void ClipboardJoint::SetMerge(BridgeJoint& joint) {
    ShowIcons(false, true);
    if (m_MergeIcon) m_MergeBridgeJoint = &joint;
}

void ClipboardJoint::ShowIcons(bool bad, bool merge) {
    Show(m_BadIcon, bad);
    Show(m_MergeIcon, merge);
}

bool ClipboardJoint::IsBad() const {
    return IsShown(m_BadIcon);
}

bool ClipboardJoint::WillMerge() const {
    return IsShown(m_MergeIcon) && m_MergeBridgeJoint;
}

engine::Vector2 ClipboardJoint::Position() const {
    return GetTransform().Position().XY();
}
