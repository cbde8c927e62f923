#include "level/SandboxItems.h"

#include <algorithm>

#include "engine/picking/BoxCollider.h"
#include "engine/scene/SceneObject.h"
#include "level/SandboxItem.h"
#include "level/SandboxItemLabel.h"

using engine::SceneObject;

namespace {

engine::Box BoxOf(const SandboxItemLabel& label) {
    return label.m_Collider ? label.m_Collider->WorldBounds() : engine::Box();
}

void RaiseAbove(const std::vector<SandboxItemLabel*>& earlier, SandboxItemLabel& label) {
    constexpr float Step = 0.05f;
    const auto covers = [&](const SandboxItemLabel* other) { return BoxOf(label).Intersects(BoxOf(*other)); };
    engine::Transform& pose = label.GetTransform();
    while (label.m_Collider && std::any_of(earlier.begin(), earlier.end(), covers)) {
        const engine::Vector3 before = pose.Position();
        pose.Translate({0.0f, Step});
        // Far from the origin a step is lost in the rounding.
        if (!(Dot(pose.Position() - before, pose.Up()) > 0.0f)) return;
    }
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
    static std::vector<SandboxItemLabel*> placed;
    placed.clear();
    for (SandboxItem* item : m_Items) {
        if (!item->m_Label) continue;
        item->m_Label->Object().SetActive(true);
        item->SetFloatingTextToDefaultPosition();
        RaiseAbove(placed, *item->m_Label);
        placed.push_back(item->m_Label);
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
