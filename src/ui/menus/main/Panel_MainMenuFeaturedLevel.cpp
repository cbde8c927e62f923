/*
 * Shows a weekly challenge as a tile in the main menu and opens it when pressed. Init picks the
 * item and starts loading its preview, and Update keeps checking until the tile can replace the
 * waiting animation. OnView then closes the main menu, opens the challenge's window and records
 * the item in the profile, which is what ends its "new" banner.
 */
#include "ui/menus/main/Panel_MainMenuFeaturedLevel.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/Label.h"
#include "engine/ui/RawImage.h"
#include "input/GameInput.h"
#include "online/rankings/WeeklyChallenges.h"
#include "progress/Profile.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/menus/ActivePanels.h"
#include "ui/menus/main/Panel_MainMenuNew.h"
#include "ui/online/rankings/Panel_WeeklyChallenges.h"
#include "ui/online/workshop/WorkshopItemSlot.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF(Panel_MainMenuFeaturedLevel, m_WorkshopItemSlot, m_WaitingAnimation, m_NewBanner, m_ErrorText,
          m_ThumbnailButton)

void Panel_MainMenuFeaturedLevel::Created() {
    Connect(*m_ThumbnailButton, this, &Panel_MainMenuFeaturedLevel::OnView);
}

void Panel_MainMenuFeaturedLevel::Init(const std::string& itemId) {
    // An unknown id gives a null item. Update then returns early every time, and the waiting
    // animation stays.
    m_WorkshopItemSlot->m_Item = WeeklyChallenges::GetWeeklyChallengeByItemId(itemId);
    if (m_WorkshopItemSlot->m_Item) m_WorkshopItemSlot->m_Item->LoadPreviewImageAsync();
    ShowTile(false);
    RefreshNewBannerState(itemId);
}

void Panel_MainMenuFeaturedLevel::RefreshNewBannerState(const std::string& itemId) {
    // The banner shows for as long as the profile's set lacks this id; OnView adds it there.
    m_NewBanner->SetActive(!Profile::m_OpenedWeeklyChallengeItemIds.contains(itemId));
}

void Panel_MainMenuFeaturedLevel::ShowTile(bool isReady) {
    SetShown(*m_WorkshopItemSlot, isReady);
    m_WaitingAnimation->SetActive(!isReady);
    SetShown(*m_ErrorText, false);  // not used in this edition
}

void Panel_MainMenuFeaturedLevel::Update() {
    WorkshopItemSlot& tile = *m_WorkshopItemSlot;
    // The order matters: m_Item is tested for null before its loading flag is read. Until all
    // three conditions are met, the tile doesn't react to the pointer here either.
    if (!WeeklyChallenges::IsDownloaded() || !tile.m_Item || tile.m_Item->m_PreviewLoading) return;
    tile.m_RawImage->m_Texture = tile.m_Item->m_PreviewTexture;
    // A preview that has finished loading without a texture hides only the picture; the tile
    // itself still appears and can be opened.
    SetShown(*tile.m_RawImage, tile.m_Item->m_PreviewTexture != nullptr);
    ShowTile(true);
    tile.UpdateFooter();
    // PointerOver also finds the panel behind another window, such as the pause menu.
    const bool isCovered = !ActivePanels::IsTopPanel(GameUI::m_Instance->m_MainMenuNew->Object());
    if (GameInput::GetMouseButtonDown(0) && GameUI::PointerOver(Type()) && !isCovered) OnView();
}

void Panel_MainMenuFeaturedLevel::LateUpdate() {
    m_WorkshopItemSlot->m_Border->SetActive(GameUI::PointerOver(Type()));
    m_WorkshopItemSlot->m_DownloadedIcon->SetActive(false);
}

void Panel_MainMenuFeaturedLevel::OnView() {
    const GameUI& ui = *GameUI::m_Instance;
    const auto& item = m_WorkshopItemSlot->m_Item;
    // One press calls this function twice: from Update when the button goes down, and from the thumbnail's
    // click.
    if (!item || ui.m_MainMenuNew->m_Animator->IsClosing()) return;
    InterfaceAudio::Play("ui_menu_select");
    // Has to happen in the first of the two calls, because the check above recognises the second
    // one by the menu already closing.
    ui.m_MainMenuNew->Close(false);
    ui.m_WeeklyChallenges->Open(item);
    // insert reports true only for an id that wasn't in the set, so viewing the same item again
    // doesn't save the profile again.
    if (Profile::m_OpenedWeeklyChallengeItemIds.insert(item->id).second) Profile::Save();
}
