#pragma once

#include "engine/ui/Animator.h"
#include "ui/Window.h"

namespace engine {
class Button;
class TextField;
}  // namespace engine
class CustomShape;

// The window that turns a custom shape back into a regular polygon. Its pins and anchors stay.
class Panel_CustomShapeReset : public Window, public engine::AnimatorListener {
    FIELDS(Panel_CustomShapeReset)
    engine::Ref<engine::TextField> m_NumSidesInputField, m_RadiusInputField;
    engine::Ref<engine::Button> m_OkButton, m_CancelButton;
    engine::Ref<engine::Animator> m_Animator;
    engine::Ref<CustomShape> m_CustomShape;

    void Open(CustomShape& shape);
    void Close();
    void CloseOnStateChange() override { Close(); }

    void Created() override;
    void Opened() override;
    void Update() override;
    void OnAnimationEventTransitionedOut() override;

  private:
    void OnOk();
    // Returns null on success, otherwise the text key of a warning.
    [[nodiscard]] const char* TryResetShape() const;
};
