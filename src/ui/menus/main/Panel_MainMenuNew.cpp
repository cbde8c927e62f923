/*
 * Runs the main menu's entries. Created connects the buttons to their handlers and hides the
 * entries this edition doesn't offer; Update then keeps the rest current by polling: the
 * challenges entry, the hover colors and the scale. A handler such as OnCampaign plays a sound,
 * opens the next window through GameUI and closes this menu with a fade, while OnSandbox switches
 * the game state and closes at once. Opened runs before the first Update that shows the challenges
 * button, which is what lets it decide whether the button pulses.
 */
#include "ui/menus/main/Panel_MainMenuNew.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Tasks.h"
#include "engine/math/Numbers.h"
#include "engine/platform/Screen.h"
#include "engine/platform/Window.h"
#include "engine/ui/Element.h"
#include "engine/ui/Image.h"
#include "foundation/GameManager.h"
#include "foundation/GameStateManager.h"
#include "foundation/Localize.h"
#include "foundation/scene/TweenScale.h"
#include "input/PointerEvents.h"
#include "level/Sandbox.h"
#include "progress/Campaign.h"
#include "progress/Profile.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/menus/MenuKeys.h"
#include "ui/menus/campaign/Panel_Campaign.h"
#include "ui/menus/main/Panel_Credits.h"
#include "ui/menus/main/Panel_MainMenuFeaturedLevel.h"
#include "ui/online/gallery/Panel_Gallery.h"
#include "ui/online/workshop/Panel_Workshop.h"
#include "ui/online/workshop/WorkshopItemSlot.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/settings/Panel_Settings.h"
#include "view/audio/InterfaceAudio.h"

// m_CampaignButtonRectTransform and m_PreviousAspectRatio aren't listed, because Created and
// UpdateScaling set them while the game runs.
FIELDS_OF_DERIVED(Panel_MainMenuNew, MenuWindow, m_TwitchButton, m_RedditButton, m_DiscordButton,
                  m_CreditsButton, m_RedditAddress, m_DiscordAddress, m_LowerLeftBG, m_CampaignButton,
                  m_SandboxButton, m_GalleryButton, m_CommunityButton, m_Leaderboards, m_SettingsButton,
                  m_ExitButton, m_ChallengesButton, m_SettingsMobileButton, m_ExitMobileButton,
                  m_FeaturedLevelPanel, m_TitleObject, m_TitleMobileObject, m_ScalingNodes)

namespace {

constexpr float LowerLeftHeight = 90.0f;
// The links are disabled for this time, because the browser opens slowly and players would click again.
constexpr float LinkCooldownSeconds = 3.0f;
// The menu is scaled up on screens whose width / height is above the first value. It reaches MaxScale 0.5
// above that.
constexpr float MinScaledAspect = 1.3f;
constexpr float MaxScale = 1.3f;

}  // namespace

void Panel_MainMenuNew::Created() {
    ConnectEntries();
    // Kept for UpdateChallengesEntry, which resizes this element in every Update, so it has to be
    // set here first.
    m_CampaignButtonRectTransform = &m_CampaignButton.m_Button->GetElement();
    // Only the height is fixed. The width stays the preferred one.
    m_LowerLeftBG->SetSize({m_LowerLeftBG->PreferredSize().x, LowerLeftHeight});
    HideUnavailableEntries();
}

void Panel_MainMenuNew::ConnectEntries() {
    using Menu = Panel_MainMenuNew;
    // Settings and exit appear twice, since each has a normal and a mobile button with the same
    // handler. Entries that get hidden are connected too, so showing one again needs no change
    // here. A new button needs a row here, and also an entry in UpdateHoverColors if it is a
    // HoverButton.
    const std::pair<engine::Button*, void (Menu::*)()> entries[] = {
        {m_CampaignButton.m_Button, &Menu::OnCampaign},
        {m_ChallengesButton.m_Button, &Menu::OnChallenges},
        {m_SandboxButton.m_Button, &Menu::OnSandbox},
        {m_GalleryButton.m_Button, &Menu::OnGallery},
        {m_CommunityButton.m_Button, &Menu::OnWorkshop},
        {m_Leaderboards.m_Button, &Menu::OnLeaderboards},
        {m_SettingsButton.m_Button, &Menu::OnSettings},
        {m_SettingsMobileButton.m_Button, &Menu::OnSettings},
        {m_ExitButton.m_Button, &Menu::OnExitToDesktop},
        {m_ExitMobileButton.m_Button, &Menu::OnExitToDesktop},
        {m_TwitchButton, &Menu::OnTwitch},
        {m_CreditsButton, &Menu::OnCredits},
        {m_RedditButton, &Menu::OnReddit},
        {m_DiscordButton, &Menu::OnDiscord}};
    for (const auto& [button, handler] : entries) ConnectEntry(*button, handler);
}

// The normal settings and exit buttons go, and their mobile twins stay as the way to those
// handlers; the title is swapped in the same way. The challenges button isn't handled here,
// because UpdateChallengesEntry decides about it in every frame.
void Panel_MainMenuNew::HideUnavailableEntries() {
    SetShown(*m_FeaturedLevelPanel, false);
    SetButtonsShown(false, {m_GalleryButton.m_Button, m_CommunityButton.m_Button, m_Leaderboards.m_Button,
                            m_TwitchButton, m_SettingsButton.m_Button, m_ExitButton.m_Button});
    m_TitleObject->SetActive(false);
    m_TitleMobileObject->SetActive(true);
    SetShown(*m_RedditButton, !m_RedditAddress.empty());
    SetShown(*m_DiscordButton, !m_DiscordAddress.empty());
}

void Panel_MainMenuNew::Opened() {
    UpdateChallengesPulse();
}

void Panel_MainMenuNew::Open(bool) {
    FadeIn();
    // Close(true) leaves this value set in the animator, so each opening clears it. Otherwise it
    // would still hold after the menu has come back.
    m_Animator->SetBool("instant", false);
    m_FeaturedLevelRefreshed = false;
}

void Panel_MainMenuNew::Close(bool instant) {
    m_Animator->SetBool("instant", instant);
    FadeOut();
    // An instant close doesn't wait for the animation to report its end, so the final step is
    // called directly.
    if (instant) OnAnimationEventTransitionedOut();
}

void Panel_MainMenuNew::Update() {
    // The cancel key asks before it quits, while the exit buttons quit without a question.
    if (ReadsKeys() && MenuKeys::Cancels())
        PopUpMessage::Display(Localize::Get("POPUP_EXIT_GAME"), GameManager::QuitWithoutConfirmation);
    UpdateChallengesEntry();
    UpdateHoverColors();
    UpdateScaling();
    m_FeaturedLevelPanel->m_WorkshopItemSlot->m_DownloadedIcon->SetActive(false);
}

// Called on opening and again from OnChallenges. Once the player has clicked the entry, Stop and
// Reset end a running pulse and put the button back, and with m_PlayOnEnable false it doesn't
// start again when the button is next enabled.
void Panel_MainMenuNew::UpdateChallengesPulse() {
    // The search includes inactive objects, because the button may still be hidden at this moment.
    TweenScale& pulse = *m_ChallengesButton.m_Button->Object().GetBelow<TweenScale>(engine::InactiveToo);
    pulse.m_PlayOnEnable = !Profile::m_HasClickedChallenges;  // the button is activated after the menu
    pulse.Stop();
    pulse.Reset();
}

void Panel_MainMenuNew::UpdateChallengesEntry() {
    const bool isUnlocked = Campaign::IsChallengeModeUnlocked();
    SetShown(*m_ChallengesButton.m_Button, isUnlocked);
    // The narrower width frees 225 - 173 = 52 units for the challenges button. As this is checked
    // in each frame, unlocking the mode changes the layout without reopening the menu.
    const float width = isUnlocked ? CAMPAIGN_BUTTON_WIDTH_CHALLENGE : CAMPAIGN_BUTTON_WIDTH_NORMAL;
    m_CampaignButtonRectTransform->SetSize({width, m_CampaignButtonRectTransform->PreferredSize().y});
}

void Panel_MainMenuNew::UpdateHoverColors() {
    const GameUI& ui = *GameUI::m_Instance;
    for (const HoverButton* entry : {&m_CampaignButton, &m_SandboxButton, &m_GalleryButton,
                                     &m_CommunityButton, &m_Leaderboards, &m_SettingsButton, &m_ExitButton,
                                     &m_ChallengesButton, &m_SettingsMobileButton, &m_ExitMobileButton}) {
        const bool isHovering = entry->m_PointerEvents->m_IsHovering;
        engine::Color& color = entry->m_Background->m_Color;
        // The background color doubles as the memory of the last frame. If it still has the normal
        // color while the pointer is over the entry, the pointer has just arrived, so the sound
        // plays once and not in every frame. The color must therefore be compared before the next
        // line changes it.
        if (isHovering && color == ui.m_MenuSlotColor) InterfaceAudio::Play("ui_menu_hover");
        color = isHovering ? ui.m_MenuSlotHoverColor : ui.m_MenuSlotColor;
    }
}

void Panel_MainMenuNew::UpdateScaling() {
    const float aspect = engine::Screen::Aspect();
    // The previous value starts at 0, which no real screen has, so the first call sets the scale.
    // After that the nodes are touched only when the aspect changes.
    if (std::exchange(m_PreviousAspectRatio, aspect) == aspect) return;
    // The factor 2 spreads the growth over 0.5 of aspect. At 1.55, for example, the weight is 0.25
    // * 2 = 0.5 and the scale 1.15; at 1.8 the weight is 1 and the scale 1.3.
    const float scale = engine::Lerp(1.0f, MaxScale, (aspect - MinScaledAspect) * 2.0f);
    for (const auto& node : m_ScalingNodes) node->GetTransform().SetLocalScale({scale, scale, 1.0f});
}

void Panel_MainMenuNew::OnCampaign() {
    InterfaceAudio::Play("ui_menu_select");
    // OnCampaign and OnChallenges open the same window and differ in this flag and in the
    // remembered level. The flag is set before Open, so that the window opens with the right mode
    // in place.
    GameManager::m_ChallengeModeEnabled = false;
    GameUI::m_Instance->m_Campaign->Open(Profile::m_LastLoadedCampaignLevelId);
    Close(false);
}

void Panel_MainMenuNew::OnChallenges() {
    InterfaceAudio::Play("ui_menu_select");
    Profile::m_HasClickedChallenges = true;
    UpdateChallengesPulse();
    GameManager::m_ChallengeModeEnabled = true;
    GameUI::m_Instance->m_Campaign->Open(Profile::m_LastLoadedCampaignChallengeLevelId);
    Close(false);
}

void Panel_MainMenuNew::OnSandbox() {
    // The old sandbox content is cleared before the state changes, so that the sandbox state isn't
    // entered with it.
    Sandbox::Clear();
    GameManager::SetGameMode(GameMode::SANDBOX);
    GameStateManager::SwitchToStateImmediate(GameState::SANDBOX);
    // The state has already changed, so the menu goes at once instead of fading over the sandbox.
    Close(true);
}

void Panel_MainMenuNew::OnGallery() {
    InterfaceAudio::Play("ui_menu_select");
    Panel_Gallery& gallery = *GameUI::m_Instance->m_Gallery;
    gallery.OpenCampaignLevel("");
    gallery.m_ReturnToMainMenu = true;
    Close(false);
}

void Panel_MainMenuNew::OnWorkshop() {
    InterfaceAudio::Play("ui_menu_select");
    GameUI::m_Instance->m_Workshop->Open();
    Close(false);
}

void Panel_MainMenuNew::OnSettings() {
    InterfaceAudio::Play("ui_menu_select");
    GameUI::m_Instance->m_Settings->Open();
    Close(false);
}

void Panel_MainMenuNew::OnExitToDesktop() {
    GameManager::QuitWithoutConfirmation();
}

void Panel_MainMenuNew::OnTwitch() {
    InterfaceAudio::Play("ui_menu_select");
    GameUI::m_Instance->m_Settings->OpenTwitchSettings();
    Close(false);
}

// The menu isn't closed here, unlike in the handlers that lead to settings or the campaign.
void Panel_MainMenuNew::OnCredits() {
    InterfaceAudio::Play("ui_menu_select");
    GameUI::m_Instance->m_Credits->Open();
}

void Panel_MainMenuNew::OpenLink(const std::string& address) {
    InterfaceAudio::Play("ui_menu_select");
    engine::Window::OpenLink(address);
    // Both link buttons are blocked together, so a click on one also holds back the other for the
    // 3 seconds.
    EnableLinks(false);
    engine::CallAfterSeconds(
        this, LinkCooldownSeconds, [this] { EnableLinks(true); }, engine::Clock::Scaled);
}

void Panel_MainMenuNew::EnableLinks(bool enabled) {
    m_RedditButton->m_IsInteractable = m_DiscordButton->m_IsInteractable = enabled;
}
