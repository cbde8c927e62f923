#pragma once

#include <vector>

#include "engine/scene/Component.h"

class PointerEvents;
class SandboxItem;
namespace engine {
class Button;
class CanvasGroup;
}  // namespace engine

// The menu at the side of the level editor. It shows the panel for the selected object, and has buttons that
// duplicate and delete the selection.
class Panel_SandboxMenu : public engine::Component {
    FIELDS(Panel_SandboxMenu)
    engine::Ref<PointerEvents> m_PointerEvents;  // tells whether the pointer is over the menu
    engine::Ref<engine::CanvasGroup> m_Fade;
    engine::Ref<engine::Button> m_DuplicateButton, m_DeleteButton;
    std::vector<engine::Ref<SandboxItem>> m_DuplicatedItems;
    engine::Ref<SandboxItem> m_LastItem;  // the panels of another item begin at their top
    engine::Vector3 m_LastPosition;

    void Enabled() override;
    void Started() override;
    void Update() override;
    void LateUpdate() override;

    // Shows this panel and hides the others. Hides all if `menuToActivate` isn't one of the menu's panels.
    void ActivateSandboxSubMenu(const engine::SceneObject* menuToActivate);
    void MaybeActivateEditSubmenu();  // does nothing unless exactly one item is selected
    void OnSandboxEditItem();
    void CheckForMultipleSelection();
    void ScrollToTopOfAnotherItem();
    engine::SceneObject* GetEditMenuForSelection() const;
    engine::SceneObject* GetActiveSubMenu() const;
    bool IsEditMenu(const engine::SceneObject* menu) const;

    void OnDuplicate();
    void OnDelete();
    void ConfirmOnDelete();
};
