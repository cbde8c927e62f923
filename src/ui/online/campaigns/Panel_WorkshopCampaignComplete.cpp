/*
 * Tells the player that a workshop campaign is finished. The caller passes the campaign's title
 * and win message to Open, which fills the labels, fits the message frame to its text and shows
 * the window. The OK button and the cancel key both lead to Close. Open and Close return at once
 * if the window is already in the wanted state, so a repeated call plays no second sound.
 */
#include "ui/online/campaigns/Panel_WorkshopCampaignComplete.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/Element.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/controls/ScrollView.h"
#include "game/input/GameStateCommonInput.h"
#include "ui/PanelHelpers.h"
#include "ui/menus/MenuKeys.h"
#include "view/audio/InterfaceAudio.h"

namespace {

constexpr float MaxWinMessageHeight = 168.0f;  // a longer message scrolls

}  // namespace

FIELDS_OF_DERIVED(Panel_WorkshopCampaignComplete, Window, m_CampaignNameText, m_WinMessageText,
                  m_WinMessageTextParent, m_WinMessageDefaultText, m_OKButton)

void Panel_WorkshopCampaignComplete::Created() {
    Connect(*m_OKButton, this, &Panel_WorkshopCampaignComplete::Close);
}

void Panel_WorkshopCampaignComplete::Update() {
    if (MenuKeys::Cancels() && !GameStateCommonInput::IgnoreKeyboardInputForPanel(Object())) Close();
}

void Panel_WorkshopCampaignComplete::Open(const std::string& title, const std::string& winMessage) {
    if (IsShown(*this)) return;
    SetShown(*this, true);
    m_CampaignNameText->SetText(title);
    m_WinMessageText->SetText(winMessage);
    m_WinMessageTextParent->SetActive(!winMessage.empty());
    m_WinMessageDefaultText->SetActive(winMessage.empty());

    // The frame takes its height from the content, so the new text has to be laid out first.
    // Content 90 high gets a frame of 90; content 400 high gets 168 and scrolls.
    engine::Layout::Arrange(*Object().Get<engine::Element>());
    engine::ScrollView& frame = *m_WinMessageTextParent->Get<engine::ScrollView>();
    frame.GetElement().SetSize(
        {frame.GetElement().PreferredSize().x, std::min(frame.Content()->Size().y, MaxWinMessageHeight)});
    frame.ScrollToTop();
    InterfaceAudio::Play("ui_window_open");
}

void Panel_WorkshopCampaignComplete::Close() {
    if (!IsShown(*this)) return;
    InterfaceAudio::Play("ui_window_close");
    SetShown(*this, false);
}
