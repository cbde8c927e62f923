/*
 * Shows one level in a window and keeps it up to date while it is open. Open stores the level with
 * its tile, grid and index, and fills the header and the footer from it. Update then handles keys
 * and clicks on the author's name, and follows the values of the shared item that can change
 * later, such as its picture and download count. The button handlers work on the same stored
 * level, so they rely on Open having been called.
 */
#include "ui/online/workshop/Panel_WorkshopItem.h"

#include "bridge/BridgeMaterials.h"
#include "engine/content/FieldValues.h"
#include "engine/platform/Input.h"
#include "engine/text/TextMarkup.h"
#include "engine/ui/Element.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/controls/ScrollView.h"
#include "foundation/Localize.h"
#include "foundation/utils/Utils.h"
#include "foundation/utils/UtilsFonts.h"
#include "input/GameInput.h"
#include "input/PointerEvents.h"
#include "online/campaigns/ClassicCampaigns.h"
#include "online/workshop/Workshop.h"
#include "online/workshop/WorkshopFollowing.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/menus/ActivePanels.h"
#include "ui/menus/MenuKeys.h"
#include "ui/online/common/WebPanelHelpers.h"
#include "ui/online/workshop/Panel_Workshop.h"
#include "ui/online/workshop/Panel_WorkshopBrowse.h"
#include "ui/online/workshop/Panel_WorkshopSearch.h"
#include "ui/online/workshop/Panel_WorkshopUpdateItem.h"
#include "ui/online/workshop/WorkshopSlotGrid.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_WorkshopItem, MenuWindow, m_NextButton, m_PrevButton, m_ImageButton, m_CancelButton,
                  m_DuckingButton, m_EndorseButton, m_FollowButton, m_EndorseIcon, m_FollowIcon,
                  m_HeartOutlineSprite, m_HeartSolidSprite, m_Title, m_TitleSystemFont, m_CreatedByName,
                  m_CreatedByNameSystemFont, m_Endorsements, m_WaitingAnimation, m_PlayEditButtons,
                  m_PlayButton, m_EditButton, m_TrashButton, m_GalleryButton, m_CopyToClipboardButton,
                  m_Description, m_DescriptionSystemFont, m_DescriptionScrollRect, m_AutoplayText, m_Budget,
                  m_Resources, m_WinRateText, m_LevelIDText, m_NumDownloadsText, m_WinRateIcon,
                  m_WinRateIconPointerEvents, m_RawImage)

void Panel_WorkshopItem::Created() {
    using Self = Panel_WorkshopItem;
    // Pairs the buttons with their handlers, so that one loop connects them all. A new button
    // needs a row here.
    const std::pair<engine::Button*, void (Self::*)()> entries[] = {
        {m_CancelButton, &Self::Close},      {m_DuckingButton, &Self::OnDuckingClicked},
        {m_EndorseButton, &Self::OnEndorse}, {m_FollowButton, &Self::OnFollow},
        {m_GalleryButton, &Self::OnGallery}, {m_CopyToClipboardButton, &Self::OnCopyToClipboard},
        {m_EditButton, &Self::OnEdit},       {m_TrashButton, &Self::OnTrash},
        {m_NextButton, &Self::OnNext},       {m_PrevButton, &Self::OnPrev},
        {m_PlayButton, &Self::OnPlay},       {m_ImageButton, &Self::OnImage}};
    for (const auto& [button, handler] : entries) ConnectEntry(*button, handler);
}

// The update dialog and the gallery bring this panel back by activating its object.
void Panel_WorkshopItem::Opened() {
    FadeIn();
    // A click from before the panel was hidden must not count as the first half of a double click.
    m_LastClickTime.Reset();
}

void Panel_WorkshopItem::Update() {
    // There is no level until the first call of Open, and everything below dereferences m_Item.
    if (!m_Item) return;
    // This may close the panel or switch to a neighbouring level. The steps below then work with
    // whatever level m_Item holds by now.
    if (ReadsKeys()) ProcessInput();
    UpdateSubscribersCount();
    ProcessHeader();
    if (m_WinRateIconPointerEvents->m_IsHovering)
        GameUI::ToolTipEnable(Workshop::GetTooltipForWinRate(m_Item->CalculateWinRate()));
    // Open clears the picture. Reading it again in each frame makes it appear as soon as the item
    // has a texture, and the empty image stays hidden until then.
    m_RawImage->m_Texture = m_Item->m_PreviewTexture;
    SetShown(*m_RawImage, m_RawImage->m_Texture != nullptr);
}

void Panel_WorkshopItem::OnAnimationEventTransitionedOut() {
    MenuWindow::OnAnimationEventTransitionedOut();
    SetShown(*m_WorkshopUpdateItemPanel, false);
}

// Also called while the panel is already open, to switch to a neighbouring level. That is why it
// resets what the previous level may have left behind: the waiting animation, the scroll position,
// the picture and the update dialog.
void Panel_WorkshopItem::Open(WorkshopSlotGrid* slotGrid, WorkshopItemSlot* slot, Item item, int itemIndex,
                              int numItems) {
    FadeIn();
    m_SlotGrid = slotGrid;
    m_Slot = slot;
    m_Item = std::move(item);
    m_ItemIndex = itemIndex;
    m_NumItems = numItems;
    // If the same level is opened again while its download is running, the download then ends
    // without starting the level.
    m_PlayAfterDownload = false;
    m_FollowStatusOnOpen = WorkshopFollowing::IsFollowingUserId(m_Item->ownedBy.id);

    SetWaiting(false);
    m_DescriptionScrollRect->ScrollToTop();
    UpdateHeader();
    UpdateFooter();
    m_RawImage->m_Texture = nullptr;
    SetShown(*m_RawImage, false);
    SetShown(*m_WorkshopUpdateItemPanel, false);
}

void Panel_WorkshopItem::Close() {
    // Compares with the status stored by the last Open, so following and unfollowing the same
    // author again doesn't cause a call here.
    if (m_Item && WorkshopFollowing::IsFollowingUserId(m_Item->ownedBy.id) != m_FollowStatusOnOpen)
        WorkshopFollowing::SyncToBackEnd();
    FadeOut();
    InterfaceAudio::Play("ui_window_close");
}

bool Panel_WorkshopItem::IsEditing() const {
    return IsShown(*m_WorkshopUpdateItemPanel);
}

// The arrow keys do what the buttons do, and only while the matching button is shown and can be
// clicked. At most one action is taken per frame.
void Panel_WorkshopItem::ProcessInput() {
    const auto canClick = [](const engine::Button& button) {
        return IsShown(button) && button.IsInteractable();
    };
    if (MenuKeys::Cancels()) return Close();
    if (engine::Input::WentDown(engine::KeyCode::RightArrow) && canClick(*m_NextButton)) return OnNext();
    if (engine::Input::WentDown(engine::KeyCode::LeftArrow) && canClick(*m_PrevButton)) OnPrev();
}

void Panel_WorkshopItem::ProcessHeader() {
    if (!GameInput::GetMouseButtonDown(0) || !IsPointerOverCreatedByName()) return;
    Close();
    Panel_Workshop& window = *GameUI::m_Instance->m_Workshop;
    // Closing keeps m_Item, so the author can still be read here. FilterByUser sets up the side
    // bar itself if needed, which lets it run before the tab is selected.
    window.m_WorkshopBrowsePanel->m_WorkshopSearchPanel->FilterByUser(m_Item->ownedBy);
    if (window.m_CurrentTab != WorkshopTab::LEVELS) window.SelectTab(WorkshopTab::LEVELS);
}

// The author's name isn't a widget that receives clicks, so another window on top has to be checked for here.
bool Panel_WorkshopItem::IsPointerOverCreatedByName() const {
    if (!m_Item || IsClosing() || !ActivePanels::IsTopPanel(Object())) return false;
    // The name is in one of two labels, depending on whether it needs the system font. The one
    // that is shown is tested.
    return IsPointerOverLetters(IsShown(*m_CreatedByName) ? *m_CreatedByName : *m_CreatedByNameSystemFont);
}

std::string Panel_WorkshopItem::GetCreatedByToolTipText() const {
    // Escaped, so that markup characters in a player's name appear as plain text.
    return Localize::Get("UI_WORKSHOPITEM_VIEW", engine::EscapeMarkup(m_Item->ownedBy.displayName));
}

void Panel_WorkshopItem::UpdateHeader() {
    const std::string& author = m_Item->ownedBy.displayName;
    const char* by = Utils::StringNeedsSystemFont(author) ? "UI_WORKSHOP_BY" : "UI_WORKSHOPITEM_BY_NAME";
    GameUI::SetAndEnableText(*m_Title, m_TitleSystemFont, m_Item->GetTitle());
    GameUI::SetAndEnableText(*m_CreatedByName, m_CreatedByNameSystemFont, Localize::Get(by, author));
    // Levels by the authors of the classic campaigns can be neither endorsed nor followed from
    // here.
    SetButtonsShown(!ClassicCampaigns::IsAuthor(m_Item->ownedBy), {m_EndorseButton, m_FollowButton});
    UpdateEndorsements(m_Item->endorsments, Workshop::IsItemEndorsed(m_Item->id));
    RefreshFollowButtonIcon();
}

void Panel_WorkshopItem::UpdateFooter() {
    const ResponseData::Item& item = *m_Item;
    GameUI::SetAndEnableText(*m_Description, m_DescriptionSystemFont,
                             Utils::ReplaceAll(item.description, "\\n", "\n"));
    SetShown(*m_AutoplayText, item.autoplay);
    m_Budget->SetText(item.GetFormattedBudget());
    const std::string resources = BridgeMaterials::LocalizeResources(item.metadata.GetValue("resources"));
    // The localized list is separated by a comma and a space, which some languages write
    // differently.
    m_Resources->SetText(Utils::ReplaceAll(resources, ", ", Localize::Get("LIST_COMMA")));
    SetButtonsShown(IsLocalPlayer(item.ownedBy), {m_EditButton, m_TrashButton});
    // Forces the text to be written again, even if this level has as many downloads as the one
    // shown before.
    m_ShownDownloads.reset();
    UpdateSubscribersCount();
    m_LevelIDText->SetText(Localize::Get("UI_WORKSHOPITEM_LEVELID", item.id));
    m_WinRateIcon->m_Picture = Workshop::GetSpriteForWinRate(item.CalculateWinRate());
    // 12 scores and 40 downloads are shown as "12 / 40".
    m_WinRateText->SetText(std::to_string(item.scoreCount) + " / " + std::to_string(item.subcribers));
}

void Panel_WorkshopItem::UpdateSubscribersCount() {
    // An empty m_ShownDownloads equals no number, so the first call after UpdateFooter's reset
    // sets the text. Later calls in each frame return here until the count changes.
    if (m_ShownDownloads == m_Item->subcribers) return;
    m_ShownDownloads = m_Item->subcribers;
    m_NumDownloadsText->SetText(FormatNumDownloads());
}

std::string Panel_WorkshopItem::FormatNumDownloads() const {
    return Localize::Get("UI_NUM_DOWNLOADS", std::to_string(m_Item->subcribers));
}

void Panel_WorkshopItem::UpdateEndorsements(int numEndorsements, bool hasPlayerEndorsed) {
    m_Endorsements->SetText(Workshop::FormatNumEndorsements(numEndorsements));
    // With a count of zero the icon keeps its plain colour, even if the player's endorsement is on
    // record.
    m_EndorseIcon->m_Color = Workshop::GetEndorsementIconColor(hasPlayerEndorsed && numEndorsements > 0);
}

void Panel_WorkshopItem::RefreshFollowButtonIcon() {
    const bool follows = WorkshopFollowing::IsFollowingUserId(m_Item->ownedBy.id);
    m_FollowIcon->m_Picture = follows ? m_HeartSolidSprite : m_HeartOutlineSprite;
}

// The animation takes the place of the buttons, so a second download can't be started with them.
// OnImage checks the same object to block the double click as well.
void Panel_WorkshopItem::SetWaiting(bool isWaiting) {
    m_WaitingAnimation->SetActive(isWaiting);
    m_PlayEditButtons->SetActive(!isWaiting);
}
