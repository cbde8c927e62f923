#include "level/SandboxItems.h"

#include "engine/picking/BoxCollider.h"
#include "engine/scene/SceneObject.h"
#include "level/SandboxItem.h"
#include "level/SandboxItemLabel.h"

using engine::SceneObject;

namespace {

// Step by step, until it has been clear of all in a row. Gives the place that it then takes up.
engine::Box RaiseAbove(const std::vector<engine::Box>& taken, SandboxItemLabel& label) {
    constexpr float Step = 0.05f;
    const engine::Box start = label.m_Collider->WorldBounds();
    engine::Box box = start;
    for (size_t i = 0, clear = 0; clear < taken.size();) {
        const float raised = box.center.y + Step;
        if (!box.Intersects(taken[i])) {
            i = (i + 1) % taken.size();
            clear++;
        } else if (raised > box.center.y) {
            box.center.y = raised;
            clear = 0;
        } else {
            break;  // far from the origin a step is lost in the rounding
        }
    }
    label.GetTransform().SetPosition(label.GetTransform().Position() + (box.center - start.center));
    return box;
}

}  // namespace

void SandboxItems::UpdateManual() {
    if (SandboxItem* item = m_NewUnPlacedItem) {
        MoveUnplacedItemWithPointer(*item);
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
    static std::vector<engine::Box> taken;
    taken.clear();
    for (SandboxItem* item : m_Items) {
        if (!item->m_Label) continue;
        item->m_Label->Object().SetActive(true);
        item->SetFloatingTextToDefaultPosition();
        if (item->m_Label->m_Collider) taken.push_back(RaiseAbove(taken, *item->m_Label));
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
