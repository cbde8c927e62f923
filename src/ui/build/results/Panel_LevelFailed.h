#pragma once

#include <functional>
#include <string>

#include "ui/build/results/Panel_LevelEnd.h"

namespace engine {
class Element;
}

// Ends a run in which a vehicle was lost: says which one and how, and offers another try.
class Panel_LevelFailed : public Panel_LevelEnd {
    FIELDS(Panel_LevelFailed)
    engine::Ref<engine::Element> m_Root;
    engine::Ref<engine::Label> m_FailReasonText;
    engine::Ref<engine::Button> m_TipsButton;  // the run shows it to whom the same happens again

    void Created() override;
    void Update() override;

    void Open();
    void Close();
    void CloseWithMode() override { Close(); }
    void SetFailReasonText(std::function<std::string()> wording);  // asked again in a new language
    void RefreshTexts() override;
    void OnCancel();
    void OnRetry() { OnCancel(); }
    void OnTips();

  private:
    void PulseRetryInTutorial();
    void ProcessInput();

    std::function<std::string()> m_WordReason;
};
