#pragma once

#include "ui/Window.h"

namespace engine {
class Button;
class Label;
}  // namespace engine

// Asks whether a new screen mode may stay. Who can't see the question gets the old mode back by waiting.
class Panel_PopUpVideoSettingsConfirm : public Window {
    FIELDS(Panel_PopUpVideoSettingsConfirm)
    static constexpr float NUM_SECONDS_TO_CONFIRM = 10.0f;

    engine::Ref<engine::Label> m_TimerText;
    engine::Ref<engine::Button> m_CancelButton;
    engine::Ref<engine::Button> m_OkButton;

    void OnOk();
    void OnCancel();
    void Close();

    void Created() override;
    void Opened() override;
    void Update() override;
    void Closed() override;

  private:
    void RevertAndClose();
    void ShowSecondsLeft() const;

    float m_SecondsLeft = 0.0f;
};
