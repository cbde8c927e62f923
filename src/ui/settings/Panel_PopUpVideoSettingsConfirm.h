#pragma once

#include "ui/Window.h"

namespace engine {
class Button;
class Label;
}  // namespace engine

// Asks whether to keep a new screen mode. Without an answer, the old mode returns after some seconds, because
// the new one may show nothing.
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
