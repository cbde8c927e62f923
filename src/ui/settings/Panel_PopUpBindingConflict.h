#pragma once

#include <functional>
#include <vector>

#include "engine/platform/Input.h"
#include "ui/Window.h"

namespace engine {
class Button;
class Label;
}  // namespace engine
class BindingSlot;

// Tells the player which actions already use a key, and offers to take the key from them.
class Panel_PopUpBindingConflict : public Window {
    FIELDS(Panel_PopUpBindingConflict)
    using OnOkDelegate = std::function<void()>;

    OnOkDelegate m_OnOkDelegate;
    engine::Ref<engine::Label> m_Line1;
    engine::Ref<engine::Label> m_Line2;
    engine::Ref<engine::Button> m_CancelButton;
    engine::Ref<engine::Button> m_OkButton;

    void Display(const BindingSlot& edited, engine::KeyCode key, const std::vector<BindingSlot*>& holders,
                 OnOkDelegate okDelegate);
    void OnOk();
    void OnCancel();

    void Created() override;
    void Update() override;
};
