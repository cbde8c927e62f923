/*
 * Runs the bar shown during autoplay: each Update fetches the title and fits the background and
 * the next button to it, while clicks are passed on to KeloTwitchAutoPlay.
 */
#include "ui/streaming/Panel_KeloTwitchAutoPlay.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/Element.h"
#include "engine/ui/Label.h"
#include "foundation/GameStateManager.h"
#include "sim/GameStateSim.h"
#include "streaming/KeloTwitch.h"
#include "streaming/KeloTwitchAutoPlay.h"
#include "ui/PanelHelpers.h"

FIELDS_OF(Panel_KeloTwitchAutoPlay, m_Title, m_Body, m_NextButton, m_MuteButton, m_Margin)

void Panel_KeloTwitchAutoPlay::Created() {
    Connect(*m_NextButton, this, &Panel_KeloTwitchAutoPlay::SkipToNextBridge);
    m_MuteButton->m_OnClick.Add(this, KeloTwitchAutoPlay::MuteCurrentSlot);
}

void Panel_KeloTwitchAutoPlay::Update() {
    m_Title->SetText(KeloTwitchAutoPlay::GetTitleText());
    PositionNextIcon();
}

// Called from Panel_KeloTwitchMain::Update, because a panel that is inactive can't count on its
// own Update to show it again.
void Panel_KeloTwitchAutoPlay::UpdateVisibility() {
    const bool isInRun =
        GameStateManager::GetState() == GameState::SIM && !GameStateSim::m_CameraInTransition;
    Object().SetActive(KeloTwitch::m_StreamStarted && KeloTwitchAutoPlay::m_Running && isInRun);
}

void Panel_KeloTwitchAutoPlay::PositionNextIcon() const {
    constexpr float Gap = 5.0f;
    if (m_Title->Text().empty()) return;
    const float width = m_Title->PreferredWidth();
    // With a title 200 wide and a margin of 10, the background becomes 220 wide, and the button is
    // placed 100 + 5 to the right of the title's position, which is taken as its middle.
    m_Body->SetSize({width + 2.0f * m_Margin, m_Body->Size().y});
    engine::Element& next = m_NextButton->GetElement();
    next.SetPosition({m_Title->GetElement().Position().x + width / 2.0f + Gap, next.Position().y});
}

void Panel_KeloTwitchAutoPlay::SkipToNextBridge() {
    if (KeloTwitchAutoPlay::m_CycleToNextLevel)
        KeloTwitchAutoPlay::MoveToNextLevel();
    else
        KeloTwitchAutoPlay::MoveToNextSuggestion();
}
