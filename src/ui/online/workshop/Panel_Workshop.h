#pragma once

#include <memory>
#include <vector>

#include "online/client/ResponseData.h"
#include "ui/menus/MenuWindow.h"

namespace engine {
struct Picture;
}
class Panel_TabButton;
class Panel_WorkshopBrowse;
class Panel_WorkshopCampaign;
class Panel_WorkshopCampaignItem;
class Panel_WorkshopCampaignPickLevel;
class Panel_WorkshopFeatured;
class Panel_WorkshopItem;
class Panel_WorkshopMyCampaigns;

enum class WorkshopTab : int { FEATURED, LEVELS, CAMPAIGNS, CLASSIC_CAMPAIGNS, MY_CAMPAIGNS };

// The workshop's window: tabs with other players' levels and campaigns. The workshop's panels reach each
// other through its fields.
class Panel_Workshop : public MenuWindow {
    FIELDS(Panel_Workshop)
    static constexpr float CONTENT_GRID_WIDTH = 780.0f, CONTENT_GRID_WIDTH_OFFLINE = 1020.0f;
    static constexpr float CONTENT_GRID_PADDING_LEFT = 30.0f, CONTENT_GRID_PADDING_LEFT_OFFLINE = 50.0f;

    // Set by GameUI, because it is also shown over the gallery.
    engine::Ref<Panel_WorkshopItem> m_WorkshopItemPanel;
    engine::Ref<Panel_WorkshopCampaignItem> m_WorkshopCampaignItemPanel;
    engine::Ref<Panel_WorkshopCampaignPickLevel> m_PickLevelPanel;
    engine::Ref<engine::SceneObject> m_OfflineText;
    engine::Ref<engine::Button> m_CancelButton, m_ClassicCampaignsLinkButton;
    engine::Ref<Panel_TabButton> m_FeaturedTabButton, m_LevelsTabButton, m_CampaignTabButton,
        m_ClassicCampaignsTabButton, m_MyCampaignsTabButton;
    engine::Ref<engine::SceneObject> m_FeaturedTab, m_LevelsTab, m_CampaignTab, m_MyCampaignsTab;
    engine::Ref<Panel_WorkshopFeatured> m_WorkshopFeaturedPanel;
    engine::Ref<Panel_WorkshopBrowse> m_WorkshopBrowsePanel;
    engine::Ref<Panel_WorkshopCampaign> m_WorkshopCampaignPanel;
    engine::Ref<Panel_WorkshopMyCampaigns> m_WorkshopMyCampaignsPanel;
    // One for each of the WorkshopWinRateBuckets.
    std::vector<std::shared_ptr<const engine::Picture>> m_Sprites;

    WorkshopTab m_CurrentTab = WorkshopTab::FEATURED;

    void Created() override;
    void Opened() override;
    void Closed() override;
    void Update() override;

    void Open();
    void Reopen() { FadeIn(); }  // shows the window unchanged, even if it is still closing
    void OpenCampaign(const std::shared_ptr<ResponseData::Campaign>& campaignData);
    void Close(bool suppressMainMenu);
    // For tabs that take the keyboard from this window.
    void CloseOnEscapeIn(const engine::SceneObject& panel);

    void SelectTab(WorkshopTab tab);
    void RefreshCurrentTab();

  private:
    void AcvitateTabUI(const Panel_TabButton& button);
    void OnFeaturedTab();
    void OnLevelsTab();
    void OnCampaignsTab();
    void OnClassicCampaignsTab();
    void OnMyCampaignsTab();
    void OnCancel() { Close(false); }
    void OpenTab(WorkshopTab tab);

    bool m_TabHasBeenSelected = false;
    bool m_Offline = false;
};
