#pragma once

#include "engine/ui/Animator.h"
#include "ui/Window.h"

namespace engine {
class Button;
class TextField;
}  // namespace engine
class CustomShape;

// Makes a custom shape a regular polygon again. Its pins and anchors stay.
class Panel_CustomShapeReset : public Window, public engine::AnimatorListener {
    FIELDS(Panel_CustomShapeReset)
    engine::Ref<engine::TextField> m_NumSidesInputField, m_RadiusInputField;
    engine::Ref<engine::Button> m_OkButton, m_CancelButton;
    engine::Ref<engine::Animator> m_Animator;
    engine::Ref<CustomShape> m_CustomShape;

    void Open(CustomShape& shape);
    void Close();
    void CloseWithMode() override { Close(); }

    void Created() override;
    void Opened() override;
    void Update() override;
    void OnAnimationEventTransitionedOut() override;

  private:
    void OnOk();
    // The key of the warning, or none when the shape was made.
    [[nodiscard]] const char* TryResetShape() const;
};
