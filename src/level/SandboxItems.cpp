#include "level/SandboxItems.h"

#include "engine/scene/SceneObject.h"
#include "level/SandboxItem.h"

SandboxItem* SandboxItems::AddSandboxItemComponent(engine::SceneObject& object, SandboxItemType type) {
    if (SandboxItem* present = object.Get<SandboxItem>()) return present;
    return &object.Add<SandboxItem>([&](SandboxItem& item) {
        item.m_Type = type;
        item.m_OriginalParent = object.Parent();
        item.m_HasOriginalParent = object.Parent() != nullptr;
    });
}

void SandboxItems::RemoveItem(engine::SceneObject& object) {
    SandboxItem* item = object.Get<SandboxItem>();
    if (!item) return;
    std::erase(m_Items, item);
    if (item->m_HasOriginalParent) object.SetParent(item->m_OriginalParent);
}
