/*
 * Drives a window with two states, waiting and complete. Open starts the waiting state with a text
 * and an animation, and Complete replaces them with the result, an optional path and one of two
 * buttons. A caller that wants Cancel instead of OK must set `m_ShowCancelWhenComplete` between
 * the two calls, because Open resets it and Complete reads it.
 */
#include "ui/online/gallery/Panel_ShareReplayStatus.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/Label.h"
#include "foundation/Localize.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/menus/MenuKeys.h"
#include "ui/online/common/WebPanelHelpers.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_ShareReplayStatus, MenuWindow, m_Title, m_URL, m_Link, m_CopyToClipboardButton, m_OK,
                  m_Cancel, m_WaitingAnimation)

void Panel_ShareReplayStatus::Created() {
    ConnectEntry(*m_OK, &Panel_ShareReplayStatus::OnOK);
    ConnectEntry(*m_Cancel, &Panel_ShareReplayStatus::OnOK);
    ConnectEntry(*m_CopyToClipboardButton, &Panel_ShareReplayStatus::OnCopyToClipboard);
}

void Panel_ShareReplayStatus::Update() {
    // While the window waits the cancel key does nothing, and Open has hidden both buttons.
    if (ReadsKeys() && !IsWaiting() && MenuKeys::Cancels()) Close();
}

void Panel_ShareReplayStatus::Open(const std::string& text) {
    m_Title->SetText(text);
    m_WaitingAnimation->SetActive(true);
    m_Link->SetActive(false);
    SetButtonsShown(false, {m_OK, m_Cancel});
    m_ShowCancelWhenComplete = false;
    FadeIn();
}

void Panel_ShareReplayStatus::Complete(const std::string& title, const std::string& url,
                                       const std::string& urlToCopy, OnChoiceDelegate okCallback) {
    m_Title->SetText(title);
    m_URL->SetText(Localize::Get("UI_SETTINGS_REPLAY_MOVIE_PATH") + ": " + url);
    m_URLToCopy = urlToCopy;
    // With an empty path the whole line is hidden, including the label text set above.
    m_Link->SetActive(!url.empty());
    m_WaitingAnimation->SetActive(false);
    SetShown(*m_OK, !m_ShowCancelWhenComplete);
    SetShown(*m_Cancel, m_ShowCancelWhenComplete);
    m_OnOkDelegate = std::move(okCallback);
}

bool Panel_ShareReplayStatus::IsWaiting() const {
    // The animation object itself holds the state, so there is no separate flag to keep in step.
    return m_WaitingAnimation->IsActive();
}

void Panel_ShareReplayStatus::OnOK() {
    InterfaceAudio::Play("ui_menu_accept");
    // Closes first, so a callback that opens the window again isn't undone. The callback may be
    // empty, and calling an empty `std::function` would throw.
    Close();
    if (m_OnOkDelegate) m_OnOkDelegate();
}

void Panel_ShareReplayStatus::OnCopyToClipboard() {
    CopyWithSound(m_URLToCopy);
}
