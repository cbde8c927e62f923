/*
 * Shows one tip in a window and pages to others. Paging and the requests to see more go through
 * GoToTip to ApplyTip, which stores the tip and has RefreshTexts derive the texts and the covered
 * parts from m_Tip, m_RevealedTip and m_ShowsFullText. Open pauses the sound effects and a run in
 * progress, and Close resumes them.
 */
#include "ui/build/help/Panel_Tip.h"

#include "bridge/Bridge.h"
#include "engine/content/FieldValues.h"
#include "engine/platform/Input.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/controls/ScrollView.h"
#include "foundation/GameStateManager.h"
#include "foundation/Localize.h"
#include "input/Bindings.h"
#include "sim/GameStateSim.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/help/Tips.h"
#include "ui/menus/campaign/Panel_ReplayTutorial.h"
#include "ui/widgets/TextLinks.h"
#include "view/audio/AudioMixerManager.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_Tip, MenuWindow, m_Title, m_Description, m_Image, m_Pointer, m_Cover, m_Reveal,
                  m_ShowFullText, m_NextTip, m_PreviousTip, m_OK, m_Tutorial, m_DescriptionScrollRect)

namespace {

// Shows with what this player points at the level.
void ShowPointer(engine::Image& pointer, engine::Vector2 position) {
    // Pointer positions are pixels in a picture of this size. Dividing by it gives fractions, so
    // (360, 81) becomes the anchor (0.5, 0.2).
    constexpr engine::Vector2 PictureSize{720.0f, 405.0f};
    SetShown(pointer, !(position == engine::Vector2()));
    pointer.m_Picture =
        engine::Picture::Load(engine::Input::IsFinger() ? "pictures/tips/fingertip" : "pictures/tips/arrow");
    const engine::Vector2 anchor{position.x / PictureSize.x, position.y / PictureSize.y};
    pointer.GetElement().SetAnchors({anchor, anchor});
}

}  // namespace

void Panel_Tip::Created() {
    ConnectEntry(*m_OK, &Panel_Tip::OnOK);
    ConnectEntry(*m_NextTip, &Panel_Tip::OnNextTip);
    ConnectEntry(*m_PreviousTip, &Panel_Tip::OnPreviousTip);
    ConnectEntry(*m_Tutorial, &Panel_Tip::OnTutorial);
    ConnectEntry(*m_Reveal, &Panel_Tip::OnReveal);
    ConnectEntry(*m_ShowFullText, &Panel_Tip::OnShowFullText);
}

void Panel_Tip::Update() {
    using engine::KeyCode;
    if (!ReadsKeys()) return;
    if (engine::Input::WentDown(KeyCode::RightArrow)) OnNextTip();
    if (engine::Input::WentDown(KeyCode::LeftArrow)) OnPreviousTip();
    if (engine::Input::WentDown(KeyCode::Escape) || Bindings::ConsumeTipsKey()) OnOK();
}

void Panel_Tip::Open(const Tip& tip) {
    FadeIn();
    ApplyTip(tip);
    InterfaceAudio::Play("ui_menubar_gen_on");
    AudioMixerManager::PauseSFX();
    if (GameStateManager::GetState() == GameState::SIM) GameStateSim::Pause();
}

void Panel_Tip::Close() {
    // CloseOnStateChange comes here too, whether or not the window is open. Without this check, it
    // could unpause a run that the window hadn't paused.
    if (!Object().IsActive()) return;
    FadeOut();
    if (GameStateManager::GetState() == GameState::SIM) GameStateSim::UnPause();
    // Asked after UnPause, so that the simulation's sounds stay silent if it is still paused.
    Bridge::IsSimulationPaused() ? AudioMixerManager::UnPauseNonSimulationSFX()
                                 : AudioMixerManager::UnPauseSFX();
}

void Panel_Tip::ApplyTip(const Tip& tip) {
    // Only the address is kept, so the tip must outlive its use here. It is set first because
    // RefreshTexts reads it.
    m_Tip = &tip;
    RefreshTexts();
    m_Image->m_Picture = tip.m_Sprite;
    m_DescriptionScrollRect->ScrollToTop();
}

void Panel_Tip::RefreshTexts() {
    // m_Tip is null until a tip is first applied, and a refresh of the texts may come before that.
    if (!m_Tip) return;
    m_Title->SetText(Localize::Get(m_Tip->m_DisplayNameLocID));
    // A tip with a nudge goes through three steps: the nudge with a covered picture, the nudge
    // with the picture, and the description with the picture. A tip without one starts at the last
    // step.
    const bool isGeneral = m_Tip->m_NudgeLocID.empty();
    const bool showsPicture = isGeneral || m_RevealedTip == m_Tip;
    const bool isFullText = isGeneral || (showsPicture && m_ShowsFullText);
    const std::string& key = isFullText ? m_Tip->m_DescriptionLocID : m_Tip->m_NudgeLocID;
    m_Description->SetText(TextLinks::AddLinkMarkup(Bindings::ReplaceTags(Localize::Get(key))));
    // While the window fades, what lies behind the cover would shine through.
    m_Image->SetEnabled(showsPicture);
    SetShown(*m_Cover, !showsPicture);
    ShowPointer(*m_Pointer, showsPicture ? m_Tip->m_Pointer : engine::Vector2());
    SetShown(*m_ShowFullText, showsPicture && !isFullText);
}

void Panel_Tip::GoToTipIndex(int tipIndex) {
    GoToTip(Tips::GetTipAt(tipIndex));
}

void Panel_Tip::OnNextTip() {
    GoToTip(Tips::GetNextTip(m_Tip));
}

void Panel_Tip::OnPreviousTip() {
    GoToTip(Tips::GetPrevTip(m_Tip));
}

void Panel_Tip::GoToTip(const Tip* tip) {
    if (!tip) return;
    ApplyTip(*tip);
    InterfaceAudio::Play("ui_menu_select");
}

void Panel_Tip::OnOK() {
    InterfaceAudio::Play("ui_menu_accept");
    Close();
}

void Panel_Tip::OnReveal() {
    // Both fields are set before GoToTip, since RefreshTexts works from them. Going to the same
    // tip again updates the window and scrolls to the top. Only one tip is remembered, so
    // revealing another covers this one again.
    m_RevealedTip = m_Tip;
    m_ShowsFullText = false;
    GoToTip(m_Tip);
}

void Panel_Tip::OnShowFullText() {
    m_ShowsFullText = true;
    GoToTip(m_Tip);
}

void Panel_Tip::OnTutorial() {
    InterfaceAudio::Play("ui_menu_accept");
    GameUI::m_Instance->m_ReplayTutorial->OpenFromTip(m_Tip);
    Close();
}
