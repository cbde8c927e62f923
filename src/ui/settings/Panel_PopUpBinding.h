#pragma once

#include <string>
#include <vector>

#include "ui/Window.h"
#include "ui/settings/BindingSlot.h"

// Waits for the player to press the new key for an action. The window has no buttons, because a mouse button
// is a possible key, too.
class Panel_PopUpBinding : public Window {
    FIELDS(Panel_PopUpBinding)
    engine::Ref<engine::Label> m_PromptBindingText;
    engine::Ref<engine::Label> m_CurrentBindingText;

    void Display(BindingSlot& slot, PopUpBindingType which);
    static bool IsBindableKeyCode(engine::KeyCode key);

    void Update() override;

  private:
    std::string DescribeCurrentKeys() const;
    std::vector<BindingSlot*> ConflictsFor(engine::KeyCode key) const;
    void OnKey(engine::KeyCode key);
    void OnKeyConflictPopupOK();
    void ApplyKeyBindingChange(engine::KeyCode key);

    engine::Ref<BindingSlot> m_BindingSlot;
    PopUpBindingType m_PopupBindingType = PopUpBindingType::PRIMARY;
    engine::KeyCode m_ConflictKeyCode = engine::KeyCode::None;
};
