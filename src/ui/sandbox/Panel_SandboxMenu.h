#pragma once

#include <vector>

#include "engine/scene/Component.h"

class PointerEvents;
class SandboxItem;
namespace engine {
class Button;
class CanvasGroup;
}  // namespace engine

// The column beside the level that shows one panel for what is selected, and copies or deletes all of it.
class Panel_SandboxMenu : public engine::Component {
    FIELDS(Panel_SandboxMenu)
    engine::Ref<PointerEvents> m_PointerEvents;  // hovered: the pointer is not over the level
    engine::Ref<engine::CanvasGroup> m_Fade;
    engine::Ref<engine::Button> m_DuplicateButton, m_DeleteButton;
    std::vector<engine::Ref<SandboxItem>> m_DuplicatedItems;

    void Enabled() override;
    void Started() override;
    void Update() override;

    // Anything but one of its panels hides them all.
    void ActivateSandboxSubMenu(const engine::SceneObject* menuToActivate);
    void MaybeActivateEditSubmenu();  // when exactly one item is selected
    void OnSandboxEditItem();
    void CheckForMultipleSelection();
    engine::SceneObject* GetEditMenuForSelection() const;
    engine::SceneObject* GetActiveSubMenu() const;
    bool IsEditMenu(const engine::SceneObject* menu) const;

    void OnDuplicate();
    void OnDelete();
    void ConfirmOnDelete();
};
