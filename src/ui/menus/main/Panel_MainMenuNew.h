#pragma once

#include <string>
#include <vector>

#include "ui/menus/MenuWindow.h"
#include "ui/widgets/HoverButton.h"

namespace engine {
class Element;
}
class Panel_MainMenuFeaturedLevel;

// The title and the ways into the game, over a level that plays by itself.
class Panel_MainMenuNew : public MenuWindow {
    FIELDS(Panel_MainMenuNew)
    static constexpr float CAMPAIGN_BUTTON_WIDTH_NORMAL = 225.0f;
    static constexpr float CAMPAIGN_BUTTON_WIDTH_CHALLENGE = 173.0f;  // the challenges stand beside it

    engine::Ref<engine::Button> m_TwitchButton, m_RedditButton, m_DiscordButton, m_CreditsButton;
    std::string m_RedditAddress, m_DiscordAddress;  // a link without one isn't shown
    engine::Ref<engine::Element> m_LowerLeftBG;
    HoverButton m_CampaignButton, m_SandboxButton, m_GalleryButton, m_CommunityButton, m_Leaderboards,
        m_SettingsButton, m_ExitButton, m_ChallengesButton, m_SettingsMobileButton, m_ExitMobileButton;
    engine::Ref<Panel_MainMenuFeaturedLevel> m_FeaturedLevelPanel;
    engine::Ref<engine::SceneObject> m_TitleObject, m_TitleMobileObject;
    std::vector<engine::Ref<engine::Element>> m_ScalingNodes;  // these grow on wide screens
    bool m_FeaturedLevelRefreshed = false;

    void Open(bool instant);  // it always comes in with its animation
    void Close(bool instant);
    void ForceWeeklyChallengeRefresh() { m_FeaturedLevelRefreshed = false; }

    void Created() override;
    void Opened() override;
    void Update() override;

  private:
    void ConnectEntries();
    void HideUnofferedEntries();
    void UpdateChallengesPulse();
    void UpdateChallengesEntry();
    void UpdateHoverColors();
    void UpdateScaling();

    void OnCampaign();
    void OnChallenges();
    void OnSandbox();
    void OnGallery();
    void OnWorkshop();
    void OnLeaderboards() {}  // their window is reached from nowhere in this edition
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
