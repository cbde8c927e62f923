/*
 * Switches the workshop window between its tabs and decides when their pages load again. SelectTab
 * records the tab and updates buttons and tab objects, and RefreshCurrentTab then opens the panel
 * that belongs to it, so they run in this order. The two kinds of campaigns share one tab and one
 * panel, told apart by the static flag m_ShowClassicCampaigns. A single campaign is shown over
 * that tab, with its data passed through CampaignWorkshop::m_CampaignData.
 */
#include "ui/online/workshop/Panel_Workshop.h"

#include "engine/content/FieldValues.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/ui/Picture.h"
#include "foundation/GameManager.h"
#include "foundation/GameStateManager.h"
#include "game/input/GameStateCommonInput.h"
#include "online/campaigns/CampaignWorkshop.h"
#include "online/workshop/WorkshopCaches.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/menus/MenuKeys.h"
#include "ui/menus/main/Panel_MainMenuNew.h"
#include "ui/online/campaigns/Panel_WorkshopCampaign.h"
#include "ui/online/campaigns/Panel_WorkshopCampaignItem.h"
#include "ui/online/campaigns/Panel_WorkshopCampaignPickLevel.h"
#include "ui/online/campaigns/Panel_WorkshopMyCampaigns.h"
#include "ui/online/campaigns/WorkshopCampaignSlotGrid.h"
#include "ui/online/workshop/Panel_WorkshopBrowse.h"
#include "ui/online/workshop/Panel_WorkshopFeatured.h"
#include "ui/online/workshop/Panel_WorkshopItem.h"
#include "ui/widgets/Panel_TabButton.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_Workshop, MenuWindow, m_WorkshopCampaignItemPanel, m_PickLevelPanel, m_OfflineText,
                  m_CancelButton, m_ClassicCampaignsLinkButton, m_FeaturedTabButton, m_LevelsTabButton,
                  m_CampaignTabButton, m_ClassicCampaignsTabButton, m_MyCampaignsTabButton, m_FeaturedTab,
                  m_LevelsTab, m_CampaignTab, m_MyCampaignsTab, m_WorkshopFeaturedPanel,
                  m_WorkshopBrowsePanel, m_WorkshopCampaignPanel, m_WorkshopMyCampaignsPanel, m_Sprites)

void Panel_Workshop::Created() {
    ConnectEntry(*m_CancelButton, &Panel_Workshop::OnCancel);
    ConnectEntry(*m_FeaturedTabButton->m_Button, &Panel_Workshop::OnFeaturedTab);
    ConnectEntry(*m_LevelsTabButton->m_Button, &Panel_Workshop::OnLevelsTab);
    ConnectEntry(*m_CampaignTabButton->m_Button, &Panel_Workshop::OnCampaignsTab);
    ConnectEntry(*m_ClassicCampaignsTabButton->m_Button, &Panel_Workshop::OnClassicCampaignsTab);
    // The link shares the tab button's handler, so both set the flag for classic campaigns before
    // the tab opens.
    ConnectEntry(*m_ClassicCampaignsLinkButton, &Panel_Workshop::OnClassicCampaignsTab);
    ConnectEntry(*m_MyCampaignsTabButton->m_Button, &Panel_Workshop::OnMyCampaignsTab);
}

void Panel_Workshop::Opened() {
    m_OfflineText->SetActive(GameManager::IsOffline());
    m_Animator->SetBool("visible", true);
}

// The pages may be outdated when the window opens again, because the player may publish or solve a level
// before.
void Panel_Workshop::Closed() {
    WorkshopCaches::ClearAll();
}

void Panel_Workshop::Update() {
    CloseOnEscapeIn(Object());
    const bool offline = GameManager::IsOffline();
    m_OfflineText->SetActive(offline);
    // The exchange stores the new state and yields the old one, so the tab is refreshed once for
    // each change, in either direction. As m_Offline starts as false, a first Update without a
    // connection refreshes, too.
    if (std::exchange(m_Offline, offline) != offline) RefreshCurrentTab();
}

void Panel_Workshop::CloseOnEscapeIn(const engine::SceneObject& panel) {
    // The panel passed in is the one whose right to the keyboard is checked. While the window is
    // closing, Escape does nothing, so the sound and the main menu aren't triggered twice.
    if (MenuKeys::Cancels() && !IsClosing() && !GameStateCommonInput::IgnoreKeyboardInputForPanel(panel))
        Close(false);
}

void Panel_Workshop::Open() {
    // Returning from a level may have left a campaign open over another tab.
    if (!m_CampaignTab->IsActive()) SetShown(*m_WorkshopCampaignItemPanel, false);
    FadeIn();
    WorkshopCaches::ClearAll();  // a page may have arrived after the window was closed
    // Only the first opening picks a tab. Later ones return to the tab the player left.
    if (!std::exchange(m_TabHasBeenSelected, true)) SelectTab(WorkshopTab::FEATURED);
    // Without a connection the window moves on to the levels, where Panel_WorkshopBrowse can still
    // list those played recently.
    if (m_CurrentTab == WorkshopTab::FEATURED && GameManager::IsOffline()) SelectTab(WorkshopTab::LEVELS);
    RefreshCurrentTab();
}

// The level may have been started from a grid, which leaves no campaign to show, or even from the gallery,
// before this window had a tab.
void Panel_Workshop::OpenCampaign(const std::shared_ptr<ResponseData::Campaign>& campaignData) {
    // This is a reference to the shared static pointer, so the assignment below changes what the
    // campaign panels see.
    auto& shown = CampaignWorkshop::m_CampaignData;
    // A campaign with the same id keeps the object that is already there.
    if (!shown || shown->id != campaignData->id) shown = campaignData;
    // FadeIn alone leaves tab and pages as they were. Open is needed the first time, because no
    // tab is selected yet.
    m_TabHasBeenSelected ? FadeIn() : Open();
    // Must follow Open, which hides this panel when it selects the first tab.
    SetShown(*m_WorkshopCampaignItemPanel, true);
}

void Panel_Workshop::Close(bool suppressMainMenu) {
    InterfaceAudio::Play("ui_menu_cancel");
    FadeOut();
    // The main menu returns only in its own game state, so closing the window elsewhere doesn't
    // bring it up. Callers can also suppress it.
    if (GameStateManager::GetState() == GameState::MAIN_MENU && !suppressMainMenu)
        GameUI::m_Instance->m_MainMenuNew->Open(false);
}

void Panel_Workshop::SelectTab(WorkshopTab tab) {
    m_CurrentTab = tab;
    switch (tab) {
        case WorkshopTab::FEATURED:
            return AcvitateTabUI(*m_FeaturedTabButton);
        case WorkshopTab::LEVELS:
            return AcvitateTabUI(*m_LevelsTabButton);
        case WorkshopTab::CAMPAIGNS:
            return AcvitateTabUI(*m_CampaignTabButton);
        case WorkshopTab::CLASSIC_CAMPAIGNS:
            return AcvitateTabUI(*m_ClassicCampaignsTabButton);
        case WorkshopTab::MY_CAMPAIGNS:
            return AcvitateTabUI(*m_MyCampaignsTabButton);
    }
    // Every named tab returns above, so only a value outside the enumeration gets here. It is
    // already stored in m_CurrentTab by then, and RefreshCurrentTab does nothing for it.
    engine::LogWarning("Unrecognized tab in SelecTab: " + engine::NameOf(tab));
}

// Buttons are compared by address, so the argument must be one of the five fields. For any other
// button, all would be deselected and every tab switched off. The tab objects are then derived
// from m_Selected, which is why the loop comes first.
void Panel_Workshop::AcvitateTabUI(const Panel_TabButton& button) {
    for (const auto& each : {m_FeaturedTabButton, m_LevelsTabButton, m_CampaignTabButton,
                             m_ClassicCampaignsTabButton, m_MyCampaignsTabButton})
        each->SetSelected(each.Get() == &button);
    m_FeaturedTab->SetActive(m_FeaturedTabButton->m_Selected);
    m_LevelsTab->SetActive(m_LevelsTabButton->m_Selected);
    m_MyCampaignsTab->SetActive(m_MyCampaignsTabButton->m_Selected);
    // Two buttons share this tab, and switching it off and on restarts it for the other one.
    m_CampaignTab->SetActive(false);
    // A campaign opened earlier would otherwise still cover the newly chosen tab.
    SetShown(*m_WorkshopCampaignItemPanel, false);
    m_CampaignTab->SetActive(m_CampaignTabButton->m_Selected || m_ClassicCampaignsTabButton->m_Selected);
}

void Panel_Workshop::RefreshCurrentTab() {
    switch (m_CurrentTab) {
        case WorkshopTab::FEATURED:
            return m_WorkshopFeaturedPanel->Open();
        case WorkshopTab::LEVELS:
            return m_WorkshopBrowsePanel->Open();
        case WorkshopTab::CAMPAIGNS:
        case WorkshopTab::CLASSIC_CAMPAIGNS:
            return m_WorkshopCampaignPanel->Open();
        case WorkshopTab::MY_CAMPAIGNS:
            return m_WorkshopMyCampaignsPanel->Open();
    }
}

void Panel_Workshop::OpenTab(WorkshopTab tab) {
    SelectTab(tab);
    RefreshCurrentTab();
}

void Panel_Workshop::OnFeaturedTab() {
    OpenTab(WorkshopTab::FEATURED);
}

void Panel_Workshop::OnLevelsTab() {
    OpenTab(WorkshopTab::LEVELS);
}

void Panel_Workshop::OnCampaignsTab() {
    // Slots made for classic campaigns are destroyed only when the flag really changes. A second
    // click on the same tab keeps them.
    if (std::exchange(Panel_WorkshopCampaign::m_ShowClassicCampaigns, false))
        m_WorkshopCampaignPanel->m_WorkshopCampaignSlotGrid->DestroySlots();
    OpenTab(WorkshopTab::CAMPAIGNS);
}

void Panel_Workshop::OnClassicCampaignsTab() {
    // Set before OpenTab, so that the flag is in place when the shared panel opens.
    Panel_WorkshopCampaign::m_ShowClassicCampaigns = true;
    OpenTab(WorkshopTab::CLASSIC_CAMPAIGNS);
}

void Panel_Workshop::OnMyCampaignsTab() {
    OpenTab(WorkshopTab::MY_CAMPAIGNS);
}
