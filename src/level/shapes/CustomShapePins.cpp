/*
 * Manages the pins and anchors of a shape, which are placed in world coordinates and kept in
 * m_Pins and m_Anchors. An anchor is tied to a bridge joint by its guid, and the joint is a child
 * of the anchor's object. After the outline changes, RemoveHandlesOutsideShape drops the handles
 * that are no longer on it. It tests both the collider and the edges, so RebuildCollider has to
 * run first.
 */
#include <algorithm>

#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "foundation/utils/Utils.h"
#include "level/SandboxItems.h"
#include "level/shapes/CustomShape.h"
#include "level/shapes/CustomShapes.h"
#include "view/ScreenMessage.h"

using engine::Vector3;

// The part of CustomShape for its pins and anchors.

CustomShapePin* CustomShape::AddPin(Vector3 worldPos) {
    // Doesn't check that the position is inside the outline; that is up to the caller.
    CustomShapePin* pin = CustomShapes::CreatePin(worldPos, m_PinsParent, GetTransform().LocalScale());
    if (pin) m_Pins.emplace_back(pin);
    return pin;
}

void CustomShape::DestroyPin(CustomShapePin* pin) {
    if (!pin) return;
    std::erase(m_Pins, pin);
    pin->Object().Discard();
}

void CustomShape::DestroyPins() {
    for (const CustomShapePin* pin : m_Pins) pin->Object().Discard();
    m_Pins.clear();
}

void CustomShape::RemovePinsOutsideShape() {
    // Goes backwards because DestroyPin shortens the list. If pin 1 of 3 goes, pin 2 takes its
    // index but has already been checked.
    for (size_t i = m_Pins.size(); i-- > 0;)
        if (!OverlapsPoint(m_Pins[i]->Position())) DestroyPin(m_Pins[i]);
}

CustomShapeAnchor* CustomShape::AddAnchor(Vector3 worldPos) {
    auto* anchor = CustomShapes::CreateAnchor(worldPos, m_AnchorsParent, GetTransform().LocalScale());
    if (!anchor) return nullptr;
    m_Anchors.emplace_back(anchor);
    // The joint needs the handle as its parent, so the handle is created first. It is kept even if
    // no joint could be made.
    if (const BridgeJoint* joint = CreateStaticJoint(anchor->Position(), anchor->Object()))
        anchor->SetBridgeJointGuid(joint->m_Guid);
    anchor->AttachBridgeJoint();
    return anchor;
}

BridgeJoint* CustomShape::CreateStaticJoint(Vector3 pos, engine::SceneObject& parent) {
    BridgeJoint* joint = BridgeJoints::CreateAnchor(pos, Utils::GenerateUniqueId());
    if (!joint) return nullptr;
    SandboxItems::AddSandboxItemComponent(joint->Object(), SandboxItemType::ANCHOR);
    joint->Object().SetParent(&parent);
    return joint;
}

void CustomShape::DestroyAnchor(CustomShapeAnchor* anchor) {
    if (!anchor) return;
    // The joint is removed through BridgeJoints while its parent, the handle, still exists.
    if (BridgeJoint* joint = anchor->FindBridgeJoint()) {
        std::vector<BridgeJoint*> joints{joint};
        BridgeJoints::DestroyAnchors(joints);
    }
    std::erase(m_Anchors, anchor);
    anchor->Object().Discard();
}

// Unlike DestroyAnchor, this doesn't go through BridgeJoints: joints that are still children go
// with their handles.
void CustomShape::DestroyAnchors() {
    for (const CustomShapeAnchor* anchor : m_Anchors) anchor->Object().Discard();
    m_Anchors.clear();
}

void CustomShape::RemoveAnchorsOutsideShape() {
    for (size_t i = m_Anchors.size(); i-- > 0;)
        if (!OverlapsPoint(m_Anchors[i]->Position())) DestroyAnchor(m_Anchors[i]);
}

bool CustomShape::RemoveHandlesOutsideShape() {
    const size_t before = m_Pins.size() + m_Anchors.size();
    RemovePinsOutsideShape();
    RemoveAnchorsOutsideShape();
    const bool hasRemoved = m_Pins.size() + m_Anchors.size() < before;
    if (hasRemoved) ScreenMessage::ShowEditorHint("UI_SHAPE_LOSES_HANDLES");
    return hasRemoved;
}

bool CustomShape::ContainsAnchorGuid(std::string_view guid) const {
    return std::ranges::any_of(
        m_Anchors, [&](const CustomShapeAnchor* anchor) { return anchor->m_BridgeJointGuid == guid; });
}

bool CustomShape::IsStatic() const {
    // One pin leaves the shape free to turn, and a pin outside the outline doesn't count as
    // holding it.
    return m_Pins.size() == 2 && OverlapsPoint(m_Pins[0]->Position()) && OverlapsPoint(m_Pins[1]->Position());
}
