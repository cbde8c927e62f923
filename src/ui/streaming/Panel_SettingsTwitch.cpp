/*
 * Links the game to the Twitch integration by a key that the player pastes, and starts or stops a
 * stream session. Init comes first; then OnEnableManual and OnDisableManual enclose each opening,
 * with UpdateManual in between to read the state of KeloTwitch and Profile afresh. A key goes from
 * OnKeyLink into a server command, whose answer arrives in LinkWithKeloTwitchFinished or
 * LinkWithKeloTwitchFailed. Both close with EndLinking. Meanwhile m_KeyFromUser holds the key, and
 * its being set marks the request as pending.
 */
#include "ui/streaming/Panel_SettingsTwitch.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "engine/core/Utf8.h"
#include "engine/platform/Window.h"
#include "engine/ui/Element.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/TextField.h"
#include "foundation/Localize.h"
#include "foundation/utils/Utils.h"
#include "input/GameInput.h"
#include "input/PointerEvents.h"
#include "online/client/ResponseData.h"
#include "online/client/TnManager.h"
#include "online/client/WebAddresses.h"
#include "progress/Profile.h"
#include "streaming/KeloTwitch.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/popups/PopUpWarning.h"
#include "view/audio/InterfaceAudio.h"

namespace {

constexpr int MaxKeyLength = 100;  // characters

std::string YesOrNo(bool yes) {
    return GameUI::MarkupForYellow(Localize::Get(yes ? "UI_YES" : "UI_NO"));
}

// The text of a button that switches something off if it is on, and otherwise on.
std::string SwitchText(bool isOn, std::string_view offKey, std::string_view onKey) {
    return isOn ? GameUI::MarkupForRed(Localize::Get(offKey)) : GameUI::MarkupForGreen(Localize::Get(onKey));
}

void ReportLinkFailure(long responseCode) {
    PopUpWarning::Display(Localize::Get("WARN_KELOTWITCH_LINK_FAIL"));
    engine::LogWarning("Twitch integration failed to enable: " + std::to_string(responseCode));
}

}  // namespace

FIELDS_OF(Panel_SettingsTwitch, m_URL, m_LinkNotEnabledParent, m_KeyInputField, m_KeyInputFieldPointerEvents,
          m_KeyLinkButton, m_LinkingAnimation, m_EnableIntegrationStatusText, m_TwitchUserName,
          m_TwitchUserNameSystemFont, m_LinkEnabledParent, m_EnableIntegrationButton,
          m_EnableIntegrationButtonText, m_SessionContainer, m_SessionActive, m_StartingSessionText,
          m_StartSessionButton, m_StartSessionButtonText)

void Panel_SettingsTwitch::Init() {
    m_SessionContainer->SetActive(false);
    m_KeyInputField->m_CharacterLimit = MaxKeyLength;
    m_KeyInputField->m_CaretWidth = 1.0f;
    m_KeyInputField->m_SelectionColor = GameUI::m_Instance->m_InputFieldSelectColor;
    m_KeyInputField->SetText("");
    // This button is connected once and for good, unlike the two that OnEnableManual connects at
    // each opening.
    Connect(*m_KeyLinkButton, this, &Panel_SettingsTwitch::OnKeyLink);
    ShowLinkState();
}

void Panel_SettingsTwitch::OnEnableManual() {
    // The window may be told to open while it is open, and a button must not be connected twice.
    OnDisableManual();
    Connect(*m_StartSessionButton, this, &Panel_SettingsTwitch::OnStartSession);
    Connect(*m_EnableIntegrationButton, this, &Panel_SettingsTwitch::OnEnableIntegration);
    ShowLinkState();
    UpdateManual();
}

// A pending request isn't cancelled by closing. m_KeyFromUser stays set, so ShowLinkState brings
// the animation back at the next opening if the answer is still awaited.
void Panel_SettingsTwitch::OnDisableManual() {
    m_StartSessionButton->m_OnClick.RemoveAll();
    m_EnableIntegrationButton->m_OnClick.RemoveAll();
    m_LinkingAnimation->SetActive(false);
}

// This polls presses of the mouse buttons, so it has to run in every frame while the tab is open.
// OnEnableManual calls it as well, so that the texts are right from the start.
void Panel_SettingsTwitch::UpdateManual() {
    MaybePasteKey();
    UpdateURL();
    ShowStatus();
}

// The button that links a key is hidden while m_KeyFromUser is set. So there is only one request at a time,
// even if the window was closed and opened again meanwhile.
void Panel_SettingsTwitch::ShowLinkState() const {
    const bool isLinked = KeloTwitch::m_Authorized, isLinking = !m_KeyFromUser.empty();
    m_LinkEnabledParent->SetActive(isLinked);
    // While a key is being checked, this parent stays visible and just the link button gives way
    // to the animation.
    m_LinkNotEnabledParent->SetActive(!isLinked);
    m_LinkingAnimation->SetActive(isLinking);
    SetShown(*m_KeyLinkButton, !isLinked && !isLinking);
}

void Panel_SettingsTwitch::ShowStatus() const {
    const bool isLinked = KeloTwitch::m_Authorized, isStarted = KeloTwitch::m_StreamStarted;
    const std::string& name = Profile::m_TwitchUsername;
    m_EnableIntegrationStatusText->SetText(YesOrNo(isLinked));
    m_EnableIntegrationButtonText->SetText(SwitchText(isLinked, "UI_UNLINK", "UI_ENABLE"));
    // The name "viewer" is shown as " [viewer]", while an empty name gives an empty text rather
    // than a pair of brackets.
    GameUI::SetAndEnableText(*m_TwitchUserName, m_TwitchUserNameSystemFont,
                             name.empty() ? "" : " [" + name + "]");

    m_SessionContainer->SetActive(isLinked);
    m_SessionActive->SetText(YesOrNo(isStarted));
    // The text and the button replace each other, so the session can't be started a second time
    // while it is still starting.
    SetShown(*m_StartingSessionText, KeloTwitch::m_StreamStarting);
    SetShown(*m_StartSessionButton, !KeloTwitch::m_StreamStarting);
    m_StartSessionButtonText->SetText(
        SwitchText(isStarted, "UI_SETTINGS_TWITCH_STOP_SESSION", "UI_SETTINGS_TWITCH_START_SESSION"));
}

void Panel_SettingsTwitch::MaybePasteKey() const {
    if (!GameInput::GetMouseButtonDown(1) || !m_KeyInputFieldPointerEvents->m_IsHovering) return;
    const std::string text = engine::Window::ClipboardText();
    // The clipboard replaces the whole content of the field instead of being inserted. Of 130
    // characters the first 100 are kept, and an empty clipboard leaves the field alone.
    if (!text.empty()) m_KeyInputField->SetText(std::string(engine::CutToCharacters(text, MaxKeyLength)));
}

void Panel_SettingsTwitch::UpdateURL() {
    const bool isHovered = IsPointerOverURL();
    // m_URLIsUnderlined still holds the state of the last call here, so the sound plays once as
    // the pointer enters, not in each frame. It must be updated after this test.
    if (isHovered && !m_URLIsUnderlined) InterfaceAudio::Play("ui_menu_hover");
    m_URLIsUnderlined = isHovered;
    const std::string text = Localize::Get("UI_SETTINGS_TWITCH_GET_KEY");
    m_URL->SetText(isHovered ? "<u>" + text + "</u>" : text);
    if (!isHovered || !GameInput::GetMouseButtonDown(0)) return;
    InterfaceAudio::Play("ui_menu_select");
    engine::Window::OpenLink(WebAddresses::Get().m_StreamDashboard);
}

// The pop-ups of this tab open right above the link, so clicks in them must not reach it.
bool Panel_SettingsTwitch::IsPointerOverURL() const {
    // The area of the text is tested by position alone, so a link that is hidden has to be ruled
    // out first.
    return m_URL->Object().IsActiveInTree() && !GameUI::PopupIsActive() &&
           m_URL->GetElement().Contains(GameInput::GetMousePosition());
}

void Panel_SettingsTwitch::OnKeyLink() {
    if (!TnManager::IsSignedIn()) return PopUpWarning::Display(Localize::Get("WARN_KELOTWITCH_AUTH"));
    // Spaces around a pasted key are dropped, so "  abc " is sent as "abc", and a field with
    // nothing but spaces counts as empty.
    const std::string key(Utils::Trim(m_KeyInputField->Text()));
    if (key.empty()) return PopUpWarning::Display(Localize::Get("WARN_KELOTWITCH_PASTE_KEY"));
    LinkWithKeloTwitchAsync(key);
    // The request has set m_KeyFromUser by now, so this hides the button and shows the animation.
    ShowLinkState();
}

void Panel_SettingsTwitch::LinkWithKeloTwitchAsync(const std::string& key) {
    engine::HttpForm form;
    form.AddField("twitch_integration_key", key);
    Command command(Command::Action::LinkToKeloTwitch, std::move(form));
    // The reply is owned by the converted response, so LinkWithKeloTwitchFinished must not keep
    // the pointer after it returns.
    command.OnCommandFinished.Add(this, [this](const Command&, const Command::Response& response, long code) {
        LinkWithKeloTwitchFinished(response.As<ResponseData::LinkToKeloTwitch>().get(), code);
    });
    command.OnCommandFailed.Add(this, [this](const Command&, const Command::Response&, long code) {
        LinkWithKeloTwitchFailed(code);
    });
    // The key is set before sending. If a handler ran within Send, it would need the key, and
    // setting it afterwards would undo EndLinking and leave the button hidden.
    m_KeyFromUser = key;
    TnManager::Send(std::move(command));
}

void Panel_SettingsTwitch::LinkWithKeloTwitchFinished(const ResponseData::LinkToKeloTwitch* reply,
                                                      long responseCode) {
    // A request can finish and still bring no usable reply. That counts as a failure, and the
    // stored user name stays unchanged.
    if (reply) {
        OnLinkSuccess();
        Profile::m_TwitchUsername = reply->twitch_username;
        Profile::Save();
    } else {
        ReportLinkFailure(responseCode);
    }
    EndLinking();
}

// While the client is forced offline, the key is accepted unchecked, because the stream service checks it
// anyway.
void Panel_SettingsTwitch::LinkWithKeloTwitchFailed(long responseCode) {
    if (responseCode == TnManager::FORCED_OFFLINE_CODE)
        OnLinkSuccess();
    else
        ReportLinkFailure(responseCode);
    EndLinking();
}

void Panel_SettingsTwitch::OnLinkSuccess() const {
    PopUpWarning::DisplayGoodNews(Localize::Get("WARN_KELOTWITCH_LINK_SUCCESS"));
    // This reads m_KeyFromUser, so callers must not run EndLinking until it has returned.
    KeloTwitch::AuthorizeWithKey(m_KeyFromUser);
    KeloTwitch::SaveCachedKey();
}

// Each outcome of a request has to come through here. As long as m_KeyFromUser is set,
// ShowLinkState keeps the link button hidden and no other key can be tried.
void Panel_SettingsTwitch::EndLinking() {
    m_KeyFromUser.clear();
    m_KeyInputField->SetText("");
    ShowLinkState();
}

void Panel_SettingsTwitch::OnEnableIntegration() {
    if (!KeloTwitch::m_Authorized) return;
    // A running stream is stopped while the authorization still stands, and only then is that
    // given up. Deleting the cached token as well keeps the unlinking from being limited to the
    // current state in memory.
    if (KeloTwitch::m_StreamStarted) KeloTwitch::StopStream();
    KeloTwitch::DeAuthorize();
    KeloTwitch::DeleteCachedToken();
    ShowLinkState();
}

void Panel_SettingsTwitch::OnStartSession() {
    // The same button serves both directions. ShowStatus picks its text from the same flag, so the
    // text and the action agree.
    if (KeloTwitch::m_StreamStarted)
        KeloTwitch::StopStream();
    else
        KeloTwitch::StartStream();
}
