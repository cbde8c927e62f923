/*
 * Shows why a run failed and sends the player back for another try. The reason arrives as a
 * function, which is called at once and again by each RefreshTexts, so whatever it captures must
 * live as long as the dialog keeps it. The cancel and retry buttons, Return and the retry keys all
 * end in OnCancel, which leaves the run and closes the dialog.
 */
#include "ui/build/results/Panel_LevelFailed.h"

#include <utility>

#include "engine/content/FieldValues.h"
#include "engine/platform/Input.h"
#include "engine/ui/Element.h"
#include "engine/ui/Label.h"
#include "foundation/scene/TweenScale.h"
#include "input/Bindings.h"
#include "progress/CampaignTutorial.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/build/results/Panel_LevelEnd.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_LevelFailed, Panel_LevelEnd, m_Root, m_FailReasonText, m_TipsButton)

namespace {
constexpr float FailedHeight = 200.0f;
}

void Panel_LevelFailed::Created() {
    Panel_LevelEnd::Created();
    Connect(*m_CancelButton, this, &Panel_LevelFailed::OnCancel);
    Connect(*m_RetryButton, this, &Panel_LevelFailed::OnRetry);
    Connect(*m_TipsButton, this, &Panel_LevelFailed::OnTips);
}

void Panel_LevelFailed::Open() {
    if (m_Open) return;
    m_Height = FadeIn() ? HeightWithReplay : FailedHeight;
    FitHeightToTexts(*m_Root);
    MoveToFreeCorner(*m_Root);
    UpdateRetryPulse();
    m_Open = true;
}

void Panel_LevelFailed::Close() {
    if (std::exchange(m_Open, false)) FadeOut();
}

void Panel_LevelFailed::SetFailReasonText(std::function<std::string()> getText) {
    m_GetReasonText = std::move(getText);
    // The dialog isn't fitted to the new text here, so call this before Open, which does that.
    m_FailReasonText->SetText(m_GetReasonText());
}

void Panel_LevelFailed::RefreshTexts() {
    Panel_LevelEnd::RefreshTexts();
    // Empty until the first SetFailReasonText, and calling an empty std::function throws.
    if (m_GetReasonText) m_FailReasonText->SetText(m_GetReasonText());
    FitHeightToTexts(*m_Root);
}

void Panel_LevelFailed::UpdateRetryPulse() {
    auto* pulse = m_RetryButton->Object().Get<TweenScale>();
    if (!pulse) return;
    if (CampaignTutorial::IsRunning()) return pulse->Play();
    // Stop alone could leave the button at a size from the middle of a pulse, so Reset follows.
    pulse->Stop();
    pulse->Reset();
}

void Panel_LevelFailed::Update() {
    SetShown(*m_Root, !IsSharing());
    if (ReadsKeys()) ProcessInput();
}

void Panel_LevelFailed::ProcessInput() {
    if (Bindings::ConsumeTipsKey()) return OnTips();
    // Return needs a visible retry button, while the keys of RetryKeyWentDown work without one.
    const bool confirms = engine::Input::WentDown(engine::KeyCode::Return) && IsShown(*m_RetryButton);
    if (confirms || RetryKeyWentDown()) OnCancel();
}

void Panel_LevelFailed::OnTips() {
    GameUI::m_Instance->m_TopBar->OnTips();
}

void Panel_LevelFailed::OnCancel() {
    LeaveRun();
    InterfaceAudio::Play("ui_window_close");
    Close();
}
