/*
 * Ties an item to the editor through the life cycle of its component. Enabled and Disabled add it
 * to and remove it from SandboxItems::m_Items, and Destroyed takes it out of the selection. The
 * first collider determines where the label goes.
 */
#include "level/SandboxItem.h"

#include "engine/content/FieldValues.h"
#include "engine/picking/Collider.h"
#include "engine/picking/PolygonCollider2D.h"
#include "engine/ui/Picture.h"
#include "foundation/utils/Utils.h"
#include "level/SandboxItemLabel.h"
#include "level/SandboxItems.h"
#include "level/editor/SandboxSelectionSet.h"

FIELDS_OF(SandboxItem, m_Type, m_Colliders, m_Sprite, m_Label)

void SandboxItem::Created() {
    engine::Collider* own = Object().Get<engine::Collider>();
    if (m_Colliders.empty() && own) m_Colliders = {own};
    SetFloatingTextToDefaultPosition();
    m_UndoGuid = Utils::GenerateUniqueId();
    m_OriginalLayer = Object().layer;
}

void SandboxItem::Enabled() {
    SandboxItems::m_Items.push_back(this);
}

void SandboxItem::Started() {
    m_OffsetFromPointer = {};
    // An object that already has a parent keeps it.
    if (!Object().Parent()) SetParent();
}

void SandboxItem::Disabled() {
    std::erase(SandboxItems::m_Items, this);
    DisableOutline();
}

void SandboxItem::Destroyed() {
    SandboxSelectionSet::DeSelectItem(this);
    DestroyOutline();
}

void SandboxItem::SetParent() {
    Object().SetParent(&SandboxItems::GetSandboxContainerTransform());
}

engine::Box SandboxItem::Bounds() const {
    if (const auto* outline = Object().Get<engine::PolygonCollider2D>()) return outline->WorldBounds();
    // The first reference can be empty although the list isn't, so both are checked. The result is
    // then an empty box.
    return m_Colliders.empty() || !m_Colliders.front() ? engine::Box() : m_Colliders.front()->WorldBounds();
}

void SandboxItem::LateUpdateManual() {
    if (!m_Label) return;
    const bool isVehicle = m_Type == SandboxItemType::VEHICLE || m_Type == SandboxItemType::ZED_AXIS_VEHICLE;
    // A vehicle that is new and not yet placed gets an empty text.
    m_Label->UpdateManual(isVehicle && SandboxItems::IsNewUnplacedItem(this) ? "" : GetTextMeshString());
    m_Label->SetDesaturated(m_Desaturated);
    if (m_Label->Object().IsActive() && !m_Colliders.empty() && m_Colliders.front())
        m_Label->MoveToFreeSpot(*m_Colliders.front());
}

void SandboxItem::SetFloatingTextToDefaultPosition() {
    if (!m_Label || m_Colliders.empty() || !m_Colliders.front()) return;
    const engine::Box box = m_Colliders.front()->Bounds();
    // The extents count from the center: a box centered at y = 5 with extents.y = 2 puts the label
    // at 7 plus the default offset.
    const engine::Vector3 above(0.0f, box.extents.y + SandboxItems::DEFAULT_FLOATING_TEXT_YOFFSET,
                                SandboxItems::DEFAULT_FLOATING_TEXT_Z);
    m_Label->GetTransform().SetPosition(box.center + above);
}

void SandboxItem::DisableFloatingText() {
    if (m_Label) m_Label->Object().SetActive(false);
}
