#pragma once

#include <vector>

#include "engine/math/Vector3.h"
#include "engine/scene/Ref.h"

class SandboxItem;
namespace engine {
class SceneObject;
}

// What is selected in the level editor. It cannot be dragged or deleted yet.
class SandboxSelectionSet {
  public:
    static constexpr engine::Vector3 m_DuplicateOffset{2.0f, 0.0f, 0.0f};

    static inline std::vector<engine::Ref<SandboxItem>> m_Items;  // in the order of selecting
    static inline bool m_CancelSelectionAfterFinalizeMovement = false;
    static inline bool m_SelectionFollowsMouse = false;

    static void Init() {}
    static bool IsEmpty() { return m_Items.empty(); }
    static bool MultipleItemsSelected() { return m_Items.size() > 1; }
    static bool SelectionFollowsMouse() { return m_SelectionFollowsMouse; }
    static bool IsSelected(const SandboxItem* item);
    static void SelectItem(SandboxItem* item);
    static void DeSelectItem(const SandboxItem* item);
    static void ForceSelection(SandboxItem* pendingSelection);
    static void CancelSelection();

    // None unless exactly one item is selected.
    static SandboxItem* GetSelectedItem() { return m_Items.size() == 1 ? m_Items[0].Get() : nullptr; }
    static engine::SceneObject* GetSelectedGameObject();
};
