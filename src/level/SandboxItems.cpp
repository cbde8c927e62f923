#include "level/SandboxItems.h"

#include <algorithm>
#include <cmath>

#include "engine/picking/BoxCollider.h"
#include "engine/scene/SceneObject.h"
#include "level/SandboxItem.h"
#include "level/SandboxItemLabel.h"

using engine::SceneObject;

namespace {

// Raises `box` in steps of 0.05 until it is just above `other`. At very large coordinates, rounding makes a
// step disappear; the second condition of the loop ends it then.
void RaiseAbove(engine::Box& box, const engine::Box& other) {
    constexpr float Step = 0.05f;
    box.center.y += std::floor((other.Max().y - box.Min().y) / Step) * Step;
    while (box.Intersects(other) && box.center.y + Step > box.center.y) box.center.y += Step;
}

// Moves the label up until it overlaps none of `placed`, and adds its box to them. They are sorted by height,
// lowest first, so a label that was raised above one box can't collide with it again.
void RaiseAboveOthers(SandboxItemLabel& label, std::vector<engine::Box>& placed) {
    const engine::Box start = label.m_Collider->WorldBounds();
    engine::Box box = start;
    for (const engine::Box& other : placed)
        if (box.Intersects(other)) RaiseAbove(box, other);
    label.GetTransform().SetPosition(label.GetTransform().Position() + (box.center - start.center));
    const auto isHigher = [&](const engine::Box& other) { return other.center.y > box.center.y; };
    placed.insert(std::ranges::find_if(placed, isHigher), box);
}

}  // namespace

void SandboxItems::UpdateManual() {
    if (SandboxItem* item = m_NewUnPlacedItem) {
        MoveUnplacedItemWithPointer(*item);
        // After a click without a drag, terrain and rocks stay below the pointer. The other kinds go to a
        // default place, and would only flash up here.
        const bool showsAtOnce =
            item->m_Type == SandboxItemType::ROCK || item->m_Type == SandboxItemType::TERRAIN;
        if (showsAtOnce || NewUnPlacedItemHasMoved()) item->Object().SetActive(true);
    }
    for (SandboxItem* item : m_Items) item->UpdateManual();
    m_Hover = GetHoverItem();
}

void SandboxItems::LateUpdateManual() {
    for (SandboxItem* item : m_Items) item->LateUpdateManual();
}

void SandboxItems::ResolveOverlappingFloatingText() {
    static std::vector<engine::Box> placed;
    placed.clear();
    for (SandboxItem* item : m_Items) {
        if (!item->m_Label) continue;
        item->m_Label->Object().SetActive(true);
        item->SetFloatingTextToDefaultPosition();
        if (item->m_Label->m_Collider) RaiseAboveOthers(*item->m_Label, placed);
    }
}

void SandboxItems::DisableFloatingText() {
    for (SandboxItem* item : m_Items) item->DisableFloatingText();
}

void SandboxItems::EnableOutlines() {
    for (SandboxItem* item : m_Items) item->EnableOutline();
}

void SandboxItems::DisableOutlines() {
    for (SandboxItem* item : m_Items) item->DisableOutline();
}

SandboxItem* SandboxItems::FindByGuid(std::string_view guid) {
    for (SandboxItem* item : m_Items)
        if (item->m_UndoGuid == guid) return item;
    return nullptr;
}

SandboxItem* SandboxItems::AddSandboxItemComponent(SceneObject& object, SandboxItemType itemType) {
    if (SandboxItem* present = object.Get<SandboxItem>()) return present;
    return &object.Add<SandboxItem>([&](SandboxItem& item) {
        item.m_Type = itemType;
        item.m_OriginalParent = object.Parent();
    });
}

void SandboxItems::RemoveItem(SceneObject& object) {
    SandboxItem* item = object.Get<SandboxItem>();
    if (!item) return;
    std::erase(m_Items, item);
    if (item->m_OriginalParent) object.SetParent(item->m_OriginalParent);
}

void SandboxItems::DeleteItem(SceneObject& object) {
    SandboxItem* item = object.Get<SandboxItem>();
    if (!item) return;
    std::erase(m_Items, item);
    object.Destroy();
}

SceneObject& SandboxItems::GetSandboxContainerTransform() {
    if (!m_SandboxItemContainer) m_SandboxItemContainer = &SceneObject::Make("CurrentLevel");
    return *m_SandboxItemContainer;
}
