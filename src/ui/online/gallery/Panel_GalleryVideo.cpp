/*
 * Shows one gallery entry in large, with its details, and plays its video. A tile hands over its
 * entry, which the window keeps until it is hidden, so the tile may change meanwhile. Stepping to
 * a neighbour on the same page reuses the open window. At the edge of a page the window closes
 * instead, and when it has faded out, the gallery turns the page and opens it again for the first
 * or last tile. Pressing the player's or the level's name sets the gallery's filter and closes the
 * window as well.
 */
#include "ui/online/gallery/Panel_GalleryVideo.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "engine/net/VideoPlayer.h"
#include "engine/platform/Input.h"
#include "engine/render/Texture.h"
#include "engine/text/TextMarkup.h"
#include "engine/ui/Element.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/RawImage.h"
#include "foundation/Localize.h"
#include "foundation/Prefabs.h"
#include "foundation/utils/UtilsFormat.h"
#include "input/GameInput.h"
#include "online/gallery/Gallery.h"
#include "online/rankings/WeeklyChallenges.h"
#include "online/workshop/Workshop.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/menus/ActivePanels.h"
#include "ui/menus/MenuKeys.h"
#include "ui/online/common/WebPanelHelpers.h"
#include "ui/online/gallery/GallerySlot.h"
#include "ui/online/gallery/GalleryThumbnailPlayer.h"
#include "ui/online/gallery/Panel_Gallery.h"
#include "ui/online/gallery/PlayReplayButton.h"
#include "ui/online/workshop/Panel_Workshop.h"
#include "ui/online/workshop/Panel_WorkshopItem.h"
#include "ui/online/workshop/WorkshopItemSlot.h"
#include "ui/popups/Panel_Status.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/widgets/TwoStateButton.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_GalleryVideo, MenuWindow, m_PlayButton, m_NextButton, m_PrevButton, m_CancelButton,
                  m_DuckingButton, m_TrashButton, m_WorkshopButton, m_ClipboardButton, m_RawImage,
                  m_PlayFromImage, m_WaitAnimation, m_Progress, m_WinIcon, m_LoseIcon, m_CreatedByText,
                  m_NameText, m_WorldText, m_BudgetText, m_MaxStressText, m_RankText, m_DurationText,
                  m_CounterText, m_DateText, m_VideoPlayer, Optional, m_CreatedByTextSystemFont,
                  m_NameTextSystemFont)

namespace {

Panel_Gallery& GalleryWindow() {
    return *GameUI::m_Instance->m_Gallery;
}

// Converts an index in the whole list into a tile index: with 20 entries per page, 43 becomes 3. A
// page size of 0 is caught because the remainder would be undefined.
int IndexOnPage(int videoIndex) {
    const int pageSize = Gallery::GetNumItemsPerPages();
    return pageSize == 0 ? videoIndex : videoIndex % pageSize;
}

// Levels of the weekly challenges also come as workshop items and are recognised by the prefix of
// their id. They get neither the workshop's name as their world nor the button that leads to it.
bool IsOfWorkshopLevel(const ResponseData::GalleryItem& entry) {
    return entry.workshopItem && !entry.workshopItem->id.starts_with(WeeklyChallenges::LEVEL_ID_PREFIX);
}

std::string WorldTextOf(const ResponseData::GalleryItem& entry) {
    if (!entry.workshopItem) return entry.GetWorldName();
    return IsOfWorkshopLevel(entry) ? Localize::Get("UI_WORKSHOP") : "";
}

// Lets the arrow keys obey the same limits as the buttons: at either end of the list and under the
// workshop view they do nothing.
bool CanBePressed(const engine::Button& button) {
    return IsShown(button) && button.m_IsInteractable;
}

}  // namespace

void Panel_GalleryVideo::Init() {
    using Self = Panel_GalleryVideo;
    m_VideoPlayer->prepareCompleted.Add(this, [this] { PrepareCompleted(); });
    m_VideoPlayer->loopPointReached.Add(this, [this] { LoopPointReached(); });
    // One texture serves every entry that is shown. OpenInternal therefore has to overwrite the
    // last picture of the previous video.
    m_RenderTexture =
        std::make_shared<engine::Texture>(Gallery::VIDEO_PREVIEW_WIDTH, Gallery::VIDEO_PREVIEW_HEIGHT);
    m_Progress->m_Fill = 0.0f;
    ConnectEntry(*m_PlayButton->m_Button, &Self::OnPlay);
    ConnectEntry(*m_PlayFromImage->m_Button, &Self::OnPlay);
    ConnectEntry(*m_CancelButton, &Self::Close);
    ConnectEntry(*m_DuckingButton, &Self::OnDuckingClicked);
    ConnectEntry(*m_TrashButton, &Self::OnTrash);
    ConnectEntry(*m_WorkshopButton, &Self::OnWorkshop);
    ConnectEntry(*m_ClipboardButton, &Self::OnClipboard);
    ConnectEntry(*m_NextButton, &Self::OnNext);
    ConnectEntry(*m_PrevButton, &Self::OnPrev);
    SetShown(*m_ClipboardButton, false);  // this edition doesn't offer it
}

void Panel_GalleryVideo::Update() {
    // There is no entry before the first Open and after Closed, and the methods called below read
    // it.
    if (!m_Entry) return;
    if (ReadsKeys()) ProcessInput();
    // A key may just have closed the window, and the steps below would undo what Close has set,
    // such as the hidden wait animation.
    if (IsClosing()) return;
    UpdateWaitAnimation();
    if (m_VideoPlayer->IsPlaying()) {
        // OpenInternal disables the picture if the entry has no preview. It must appear at the
        // latest when the video runs.
        m_RawImage->SetEnabled(true);
        UpdateProgress();
    }
    // The workshop view lies on top of this window. Hiding the buttons also blocks the arrow keys,
    // because CanBePressed checks for it.
    SetButtonsShown(!WorkshopPanelActive(), {m_NextButton, m_PrevButton});
    if (GameInput::GetMouseButtonDown(0)) OnNamePressed();
}

void Panel_GalleryVideo::ProcessInput() {
    if (MenuKeys::Cancels())
        Close();
    else if (engine::Input::WentDown(engine::KeyCode::RightArrow) && CanBePressed(*m_NextButton))
        OnNext();
    else if (engine::Input::WentDown(engine::KeyCode::LeftArrow) && CanBePressed(*m_PrevButton))
        OnPrev();
}

void Panel_GalleryVideo::Closed() {
    m_VideoPlayer->Stop();
    // The tile made for the workshop view belongs to this window, so it must go along with the
    // entry.
    ReleaseWorkshopSlot();
    m_Entry = nullptr;
    m_JumpToPageAfterClose = PageJump::None;
}

void Panel_GalleryVideo::Open(GallerySlot& slot, int videoIndex, int numVideos) {
    if (IsShown(*this)) return engine::LogInfo("Video player already open");
    // Comes before OpenInternal, which calls Close for a tile without an entry, and Close does
    // nothing unless the window is shown.
    FadeIn();
    OpenInternal(slot, videoIndex, numVideos);
}

// Sets the window up for a tile, both on opening and when stepping to a neighbour. It must
// therefore reset whatever the previous entry may have left behind.
void Panel_GalleryVideo::OpenInternal(GallerySlot& slot, int videoIndex, int numVideos) {
    if (!slot.GalleryItem()) {
        engine::LogWarning("Gallery item no longer available, closing");
        return Close();
    }
    m_Entry = slot.GalleryItem();
    m_VideoIndex = videoIndex;
    m_NumVideos = numVideos;
    // Otherwise OnWorkshop would find the tile of the previous entry and open the wrong level.
    ReleaseWorkshopSlot();
    UpdateVideoFooter(slot);
    m_CounterText->SetText(std::to_string(videoIndex + 1) + " / " + std::to_string(numVideos));
    // The indexes run from 0, so of 5 videos the one with index 4 has no next one.
    m_NextButton->m_IsInteractable = videoIndex < numVideos - 1;
    m_PrevButton->m_IsInteractable = videoIndex > 0;

    m_PlayButton->TurnOn();
    m_WaitingForPrepare = true;
    m_NumSecondsWaitingForPrepare = 0.0f;
    // Reset before UpdateProgress, so that the bar and the time don't show the previous video's
    // values.
    m_FrameCount = 0;
    m_LengthSeconds = 0.0;
    UpdateProgress();
    m_RawImage->m_Texture = m_RenderTexture;
    // Without a preview the picture stays hidden until Update sees the video playing.
    m_RawImage->SetEnabled(m_Entry->previewTexture != nullptr);
    GalleryThumbnailPlayer::FillWithPreview(m_Entry->previewTexture.get(), *m_RenderTexture);
    OnPlay();
}

void Panel_GalleryVideo::UpdateVideoFooter(const GallerySlot& slot) {
    const ResponseData::GalleryItem& entry = *slot.GalleryItem();
    GameUI::SetAndEnableText(*m_CreatedByText, m_CreatedByTextSystemFont, entry.ownedBy.displayName);
    GameUI::SetAndEnableText(*m_NameText, m_NameTextSystemFont, entry.GetLevelName());
    m_WorldText->SetText(WorldTextOf(entry));
    m_MaxStressText->SetText(
        slot.HasBreaks()
            ? Localize::Get("UI_HAS_BREAKS")
            : Localize::Get("UI_MAX_STRESS", Utils::FormatOneDecimalPlace_Floor(entry.maxStress)));
    // Taken from the tile, so that both places show the same text.
    m_BudgetText->SetText(slot.m_BudgetText->Text());
    m_DateText->SetText(slot.m_DateText->Text());
    m_RankText->SetText("");  // not used in this edition
    SetShown(*m_WinIcon, IsShown(*slot.m_WinIcon));
    SetShown(*m_LoseIcon, false);  // not used in this edition
    SetShown(*m_TrashButton, IsLocalPlayer(entry.ownedBy));
    SetShown(*m_WorkshopButton, IsOfWorkshopLevel(entry));
}

void Panel_GalleryVideo::Close() {
    // A second call during the fade would play the sound again and restart the fade.
    if (!IsShown(*this) || IsClosing()) return;
    // Only the video ends here. The entry is kept until Closed, because its details stay visible
    // during the fade.
    m_VideoPlayer->Stop();
    m_WaitAnimation->SetActive(false);
    InterfaceAudio::Play("ui_window_close");
    FadeOut();
}

void Panel_GalleryVideo::OnAnimationEventTransitionedOut() {
    const PageJump jump = m_JumpToPageAfterClose;  // Closed() resets it when the window is hidden
    // The window has to be hidden before the calls below: the gallery lights no tile while it is
    // shown, and Open refuses to run. If the new page is cached, Open is called within the page
    // turn itself.
    SetShown(*this, false);
    GalleryWindow().RefreshHover();
    if (jump == PageJump::Forward) GalleryWindow().PageForwardAndLoadSlotIndex(0);
    // Going back continues with the last tile of the previous page, which is its index 19 if there
    // are 20 per page.
    if (jump == PageJump::Backward)
        GalleryWindow().PageBackwardAndLoadSlotIndex(Gallery::GetNumItemsPerPages() - 1);
}

void Panel_GalleryVideo::OnDuckingClicked() {
    if (!WorkshopPanelActive()) Close();
}

void Panel_GalleryVideo::OnNext() {
    // With 20 entries per page, index 19 is the last tile, as 19 + 1 equals 20, so the next video
    // is on another page.
    if (IndexOnPage(m_VideoIndex) + 1 == Gallery::GetNumItemsPerPages() && !GalleryWindow().OnLastPage())
        return JumpToPage(PageJump::Forward);
    ShowNeighbour(m_VideoIndex + 1);
}

void Panel_GalleryVideo::OnPrev() {
    // Index 20 is the first tile of its page, as 20 % 20 is 0, so the previous video is on the
    // page before.
    if (IndexOnPage(m_VideoIndex) == 0 && !GalleryWindow().OnFirstPage())
        return JumpToPage(PageJump::Backward);
    ShowNeighbour(m_VideoIndex - 1);
}

// Closes this view, so that the player sees the page turn. The view opens again once the new page is there.
void Panel_GalleryVideo::JumpToPage(PageJump jump) {
    m_JumpToPageAfterClose = jump;
    Close();
}

void Panel_GalleryVideo::ShowNeighbour(int videoIndex) {
    GallerySlot* slot = GalleryWindow().GetSlotForIndex(IndexOnPage(videoIndex));
    // An index of -1 stays -1 after the remainder, so a step before the first video ends here with
    // a beep.
    if (!slot) return InterfaceAudio::PlayErrorBeep();
    // The old video has to end before its texture is filled with the new preview.
    m_VideoPlayer->Stop();
    OpenInternal(*slot, videoIndex, m_NumVideos);
}

bool Panel_GalleryVideo::IsPointerOverCreatedByName() const {
    return IsPointerOver(*m_CreatedByText, m_CreatedByTextSystemFont);
}

bool Panel_GalleryVideo::IsPointerOverLevelName() const {
    return IsPointerOver(*m_NameText, m_NameTextSystemFont);
}

// True only over the letters, and only if no other window is on top.
bool Panel_GalleryVideo::IsPointerOver(const engine::Label& gameFontText,
                                       const engine::Label* systemFontText) const {
    if (!m_Entry || !ActivePanels::IsTopPanel(Object())) return false;
    // Of the two labels for the same text only one is visible. The system font's label is
    // optional, and without it the game font's label is tested even if hidden.
    return IsPointerOverLetters(IsShown(gameFontText) || !systemFontText ? gameFontText : *systemFontText);
}

std::string Panel_GalleryVideo::GetCreatedByToolTipText() const {
    // The name was typed by a player, so its markup characters are escaped and show up as plain
    // text in the tooltip.
    return Localize::Get("UI_CLICK_TO_VIEW_ALL_VIDEOS_BY", engine::EscapeMarkup(m_CreatedByText->Text()));
}

std::string Panel_GalleryVideo::GetLevelNameToolTipText() const {
    return Localize::Get("UI_CLICK_TO_VIEW_ALL_VIDEOS", engine::EscapeMarkup(m_NameText->Text()));
}

// Changes only the gallery's lists. The gallery compares its filter again once this window is
// hidden, and then requests the matching replays.
void Panel_GalleryVideo::OnNamePressed() {
    if (IsPointerOverCreatedByName())
        GalleryWindow().DownloadAllItemsByOwnerIdAsync(m_Entry->ownedBy.id, m_Entry->ownedBy.displayName);
    else if (!IsPointerOverLevelName())
        return;
    else if (m_Entry->workshopItem)
        GalleryWindow().SetWorkshopItem(m_Entry->workshopItem);
    else
        GalleryWindow().SetLevelFilterByName(m_Entry->GetLevelName());
    Close();
}

void Panel_GalleryVideo::OnTrash() {
    // The id is copied into the callback, because the window may have closed or moved to another
    // entry before the player answers.
    PopUpMessage::AskBeforeLoss(Localize::Get("POPUP_GALLERY_DELETE"),
                                [this, id = m_Entry->id] { OnTrashConfirm(id); });
}

void Panel_GalleryVideo::OnTrashConfirm(const std::string& entryId) {
    GameUI::m_Instance->m_Status->Open(Localize::Get("UI_DELETING_GALLERY_ITEM"));
    // The callback is bound to no window object, so it can run after this window has closed. It
    // gets what it needs through GameUI.
    Gallery::DeleteEntryAsync(entryId, OnGalleryDeleteComplete);
    Close();
}

void Panel_GalleryVideo::OnGalleryDeleteComplete(const std::string& failureMessage) {
    Panel_Status& status = *GameUI::m_Instance->m_Status;
    // An empty message means success. Only then is the page requested again.
    if (failureMessage.empty()) {
        status.Complete(Localize::Get("UI_GALLERY_ITEM_DELETED"));
        return GalleryWindow().OnEntryDeleted();
    }
    status.Complete(Localize::Get("UI_GALLERY_ITEM_DELETE_FAIL", failureMessage));
    engine::LogWarning("Gallery Item Delete Failure: " + failureMessage);
}

bool Panel_GalleryVideo::WorkshopPanelActive() {
    return GameUI::m_Instance->m_Workshop->m_WorkshopItemPanel->IsActiveAndEnabled();
}

// The level's view needs the tile from which it was opened, so an invisible one is made.
void Panel_GalleryVideo::OnWorkshop() {
    // A tile made by an earlier press is reused for as long as the same entry is shown.
    if (!m_WorkshopSlot && m_Entry->workshopItem) {
        m_WorkshopSlot =
            engine::SceneObject::Copy(*Prefabs::Instance().m_WorkshopItemSlotPrefab).Get<WorkshopItemSlot>();
        m_WorkshopSlot->m_Item = m_Entry->workshopItem;
        m_WorkshopSlot->UpdateFooter();
        m_Entry->workshopItem->LoadPreviewImageAsync();
    }
    if (!m_WorkshopSlot) return;
    // Keeps the video from running on behind the workshop view.
    if (m_VideoPlayer->IsPlaying()) PausePlayback();
    // Without a grid, and as item 0 of 1, the level has no neighbours to step to.
    GameUI::m_Instance->m_Workshop->m_WorkshopItemPanel->Open(nullptr, m_WorkshopSlot, m_WorkshopSlot->m_Item,
                                                              0, 1);
}

void Panel_GalleryVideo::ReleaseWorkshopSlot() {
    if (m_WorkshopSlot) m_WorkshopSlot->Object().Destroy();
    // Cleared so that OnWorkshop makes a new tile for the next entry, and so that a second call
    // does nothing.
    m_WorkshopSlot = nullptr;
}

void Panel_GalleryVideo::OnClipboard() {
    CopyWithSound(Gallery::FormatURL(m_Entry->id));
}
