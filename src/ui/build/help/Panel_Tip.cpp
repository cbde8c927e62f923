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
                  m_TellRest, m_NextTip, m_PreviousTip, m_OK, m_Tutorial, m_DescriptionScrollRect)

namespace {

// Shows with what this player points at the level.
void ShowPointer(engine::Image& pointer, engine::Vector2 place) {
    constexpr engine::Vector2 PictureSize{720.0f, 405.0f};
    SetShown(pointer, !(place == engine::Vector2()));
    pointer.m_Picture =
        engine::Picture::Load(engine::Input::IsFinger() ? "pictures/tips/fingertip" : "pictures/tips/arrow");
    const engine::Vector2 share{place.x / PictureSize.x, place.y / PictureSize.y};
    pointer.GetElement().SetAnchors({share, share});
}

}  // namespace

void Panel_Tip::Created() {
    ConnectEntry(*m_OK, &Panel_Tip::OnOK);
    ConnectEntry(*m_NextTip, &Panel_Tip::OnNextTip);
    ConnectEntry(*m_PreviousTip, &Panel_Tip::OnPreviousTip);
    ConnectEntry(*m_Tutorial, &Panel_Tip::OnTutorial);
    ConnectEntry(*m_Reveal, &Panel_Tip::OnReveal);
    ConnectEntry(*m_TellRest, &Panel_Tip::OnTellRest);
}

void Panel_Tip::Update() {
    using engine::KeyCode;
    if (!ReadsKeys()) return;
    if (engine::Input::WentDown(KeyCode::RightArrow)) OnNextTip();
    if (engine::Input::WentDown(KeyCode::LeftArrow)) OnPreviousTip();
    if (engine::Input::WentDown(KeyCode::Escape) || Bindings::TakeTipsKey()) OnOK();
}

void Panel_Tip::Open(const Tip& tip) {
    FadeIn();
    ApplyTip(tip);
    InterfaceAudio::Play("ui_menubar_gen_on");
    AudioMixerManager::PauseSFX();
    if (GameStateManager::GetState() == GameState::SIM) GameStateSim::Pause();
}

void Panel_Tip::Close() {
    if (!Object().IsActive()) return;
    FadeOut();
    if (GameStateManager::GetState() == GameState::SIM) GameStateSim::UnPause();
    Bridge::IsSimulationPaused() ? AudioMixerManager::UnPauseNonSimulationSFX()
                                 : AudioMixerManager::UnPauseSFX();
}

void Panel_Tip::ApplyTip(const Tip& tip) {
    m_Tip = &tip;
    RefreshTexts();
    m_Image->m_Picture = tip.m_Sprite;
    m_DescriptionScrollRect->ScrollToTop();
}

void Panel_Tip::RefreshTexts() {
    if (!m_Tip) return;
    m_Title->SetText(Localize::Get(m_Tip->m_DisplayNameLocID));
    const bool isGeneral = m_Tip->m_NudgeLocID.empty();
    const bool showsPicture = isGeneral || m_Revealed == m_Tip;
    const bool tellsAll = isGeneral || (showsPicture && m_TellsRest);
    const std::string& words = tellsAll ? m_Tip->m_DescriptionLocID : m_Tip->m_NudgeLocID;
    m_Description->SetText(TextLinks::Marked(Bindings::ReplaceTags(Localize::Get(words))));
    // While the window fades, what lies behind the cover would shine through.
    m_Image->SetEnabled(showsPicture);
    SetShown(*m_Cover, !showsPicture);
    ShowPointer(*m_Pointer, showsPicture ? m_Tip->m_Pointer : engine::Vector2());
    SetShown(*m_TellRest, showsPicture && !tellsAll);
}

void Panel_Tip::GoToTipIndex(int tipIndex) {
    TurnTo(Tips::GetTipAt(tipIndex));
}

void Panel_Tip::OnNextTip() {
    TurnTo(Tips::GetNextTip(m_Tip));
}

void Panel_Tip::OnPreviousTip() {
    TurnTo(Tips::GetPrevTip(m_Tip));
}

void Panel_Tip::TurnTo(const Tip* tip) {
    if (!tip) return;
    ApplyTip(*tip);
    InterfaceAudio::Play("ui_menu_select");
}

void Panel_Tip::OnOK() {
    InterfaceAudio::Play("ui_menu_accept");
    Close();
}

void Panel_Tip::OnReveal() {
    m_Revealed = m_Tip;
    m_TellsRest = false;
    TurnTo(m_Tip);
}

void Panel_Tip::OnTellRest() {
    m_TellsRest = true;
    TurnTo(m_Tip);
}

void Panel_Tip::OnTutorial() {
    InterfaceAudio::Play("ui_menu_accept");
    GameUI::m_Instance->m_ReplayTutorial->OpenFromTip(m_Tip);
    Close();
}
