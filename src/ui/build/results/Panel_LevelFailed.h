#pragma once

#include <functional>
#include <string>

#include "ui/build/results/Panel_LevelEnd.h"

namespace engine {
class Element;
}

// The dialog after a run in which a vehicle was lost: says which one and why, and offers another try.
class Panel_LevelFailed : public Panel_LevelEnd {
    FIELDS(Panel_LevelFailed)
    engine::Ref<engine::Element> m_Root;
    engine::Ref<engine::Label> m_FailReasonText;
    engine::Ref<engine::Button> m_TipsButton;  // the run shows this button when the player fails repeatedly

    void Created() override;
    void Update() override;

    void Open();
    void Close();
    void CloseOnStateChange() override { Close(); }
    void SetFailReasonText(std::function<std::string()> getText);  // called again when the language changes
    void RefreshTexts() override;
    void OnCancel();
    void OnRetry() { OnCancel(); }
    void OnTips();

  private:
    void UpdateRetryPulse();
    void ProcessInput();

    std::function<std::string()> m_GetReasonText;
};
