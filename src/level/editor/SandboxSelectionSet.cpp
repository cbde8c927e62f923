#include "level/editor/SandboxSelectionSet.h"

#include <algorithm>

#include "level/SandboxItem.h"

bool SandboxSelectionSet::IsSelected(const SandboxItem* item) {
    return item && std::find(m_Items.begin(), m_Items.end(), item) != m_Items.end();
}

void SandboxSelectionSet::SelectItem(SandboxItem* item) {
    if (item && !IsSelected(item)) m_Items.emplace_back(item);
}

void SandboxSelectionSet::DeSelectItem(const SandboxItem* item) {
    std::erase(m_Items, item);
}

void SandboxSelectionSet::ForceSelection(SandboxItem* pendingSelection) {
    if (!pendingSelection) return;
    CancelSelection();
    SelectItem(pendingSelection);
}

void SandboxSelectionSet::CancelSelection() {
    m_Items.clear();
    m_SelectionFollowsMouse = false;
}

engine::SceneObject* SandboxSelectionSet::GetSelectedGameObject() {
    const SandboxItem* item = GetSelectedItem();
    return item ? &item->Object() : nullptr;
}
