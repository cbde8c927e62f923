#pragma once

#include <string>
#include <vector>

#include "ui/menus/MenuWindow.h"
#include "ui/widgets/HoverButton.h"

namespace engine {
class Element;
}
class Panel_MainMenuFeaturedLevel;

// The main menu: the title and the entries, in front of a level that plays by itself.
class Panel_MainMenuNew : public MenuWindow {
    FIELDS(Panel_MainMenuNew)
    static constexpr float CAMPAIGN_BUTTON_WIDTH_NORMAL = 225.0f;
    // Leaves room for the button of the challenges beside it.
    static constexpr float CAMPAIGN_BUTTON_WIDTH_CHALLENGE = 173.0f;

    engine::Ref<engine::Button> m_TwitchButton, m_RedditButton, m_DiscordButton, m_CreditsButton;
    std::string m_RedditAddress, m_DiscordAddress;  // an empty address hides its button
    engine::Ref<engine::Element> m_LowerLeftBG;
    HoverButton m_CampaignButton, m_SandboxButton, m_GalleryButton, m_CommunityButton, m_Leaderboards,
        m_SettingsButton, m_ExitButton, m_ChallengesButton, m_SettingsMobileButton, m_ExitMobileButton;
    engine::Ref<Panel_MainMenuFeaturedLevel> m_FeaturedLevelPanel;
    engine::Ref<engine::SceneObject> m_TitleObject, m_TitleMobileObject;
    std::vector<engine::Ref<engine::Element>> m_ScalingNodes;  // scaled up on wide screens
    bool m_FeaturedLevelRefreshed = false;

    void Open(bool instant);  // `instant` has no effect: the menu always fades in
    void Close(bool instant);
    void ForceWeeklyChallengeRefresh() { m_FeaturedLevelRefreshed = false; }

    void Created() override;
    void Opened() override;
    void Update() override;

  private:
    void ConnectEntries();
    void HideUnavailableEntries();
    void UpdateChallengesPulse();
    void UpdateChallengesEntry();
    void UpdateHoverColors();
    void UpdateScaling();

    void OnCampaign();
    void OnChallenges();
    void OnSandbox();
    void OnGallery();
    void OnWorkshop();
    void OnLeaderboards() {}  // this edition has no way to open the leaderboards
    void OnSettings();
    void OnExitToDesktop();
    void OnTwitch();
    void OnCredits();
    void OnReddit() { OpenLink(m_RedditAddress); }
    void OnDiscord() { OpenLink(m_DiscordAddress); }
    void OpenLink(const std::string& address);
    void EnableLinks(bool enabled);

    engine::Ref<engine::Element> m_CampaignButtonRectTransform;
    float m_PreviousAspectRatio = 0.0f;
};
