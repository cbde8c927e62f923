#pragma once

#include <vector>

#include "engine/scene/Component.h"

class PointerEvents;
class SandboxItem;
namespace engine {
class Button;
class CanvasGroup;
}  // namespace engine

// The editor's menu at the right edge of the screen. It shows the edit panel of the selected item, or buttons
// that copy and delete all selected items.
class Panel_SandboxMenu : public engine::Component {
    FIELDS(Panel_SandboxMenu)
    engine::Ref<PointerEvents> m_PointerEvents;  // tells whether the pointer is over the menu
    engine::Ref<engine::CanvasGroup> m_Fade;
    engine::Ref<engine::Button> m_DuplicateButton, m_DeleteButton;
    std::vector<engine::Ref<SandboxItem>> m_DuplicatedItems;

    void Enabled() override;
    void Started() override;
    void Update() override;

    // Shows this panel and hides the others. Null hides all of them.
    void ActivateSandboxSubMenu(const engine::SceneObject* menuToActivate);
    void MaybeActivateEditSubmenu();  // does nothing unless exactly one item is selected
    void OnSandboxEditItem();
    void CheckForMultipleSelection();
    engine::SceneObject* GetEditMenuForSelection() const;
    engine::SceneObject* GetActiveSubMenu() const;
    bool IsEditMenu(const engine::SceneObject* menu) const;

    void OnDuplicate();
    void OnDelete();
    void ConfirmOnDelete();
};
