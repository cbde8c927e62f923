/*
 * Shows the weekly challenge chosen in a drop-down list, with its picture, countdown and
 * leaderboard, and starts its level. m_Item follows the list: Update compares the two in each
 * frame and then redraws through ShowChallenge. Two waits are kept in fields. m_WaitingForBuckets
 * holds the leaderboard back until Update sees the bucket download end, while
 * m_ItemsWaitingForPayload and m_PlayAfterDownload carry a click on the play button through the
 * level's download to OnPayloadDownloadComplete.
 */
#include "ui/online/rankings/Panel_WeeklyChallenges.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/Label.h"
#include "engine/ui/RawImage.h"
#include "foundation/Localize.h"
#include "foundation/LocalizeTime.h"
#include "game/build/GameStateBuild.h"
#include "online/client/ResponseData.h"
#include "online/rankings/LeaderboardBuckets.h"
#include "online/rankings/LeaderboardCaches.h"
#include "online/rankings/WeeklyChallenges.h"
#include "online/workshop/PersistentWorkshopItems.h"
#include "online/workshop/Workshop.h"
#include "online/workshop/WorkshopLevelDownload.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/menus/MenuKeys.h"
#include "ui/menus/main/Panel_MainMenuNew.h"
#include "ui/online/common/EmptyListMessage.h"
#include "ui/online/common/WebPanelHelpers.h"
#include "ui/online/common/WebPicture.h"
#include "ui/online/gallery/Panel_Gallery.h"
#include "ui/online/rankings/Panel_LeaderboardExtended.h"
#include "ui/popups/Panel_Status.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_WeeklyChallenges, LeaderboardWindow, m_WorkshopItemParent,
                  m_WaitingForDownloadAnimation, m_Countdown, m_Title, m_Preview, m_GalleryButton,
                  m_PlayButton)

void Panel_WeeklyChallenges::Created() {
    ConnectEntry(*m_CancelButton, &Panel_WeeklyChallenges::Close);
    ConnectEntry(*m_GalleryButton, &Panel_WeeklyChallenges::OnGallery);
    ConnectEntry(*m_PlayButton, &Panel_WeeklyChallenges::OnPlay);
}

void Panel_WeeklyChallenges::Closed() {
    LeaderboardWindow::Closed();
    // Nobody waits for the buckets any more, so close the status dialog.
    if (const GameUI* ui = GameUI::m_Instance; ui && ui->IsActiveAndEnabled()) StopWaitingForBuckets();
}

void Panel_WeeklyChallenges::Open(const Challenge& item) {
    if (!item) return;
    FadeIn();
    m_Item = item;
    m_Item->LoadPreviewImageAsync();
    // Drops an earlier wish to play, so that a download still running doesn't start a level in the
    // newly opened window.
    m_PlayAfterDownload = false;
    // The list has to be filled before an entry can be selected by its id.
    PopulateLevelDropdown();
    SelectLevelWithId(item->id);
    ShowChallenge();
    // Scores of a live challenge still change, so its cached lists are dropped before the
    // leaderboard opens.
    if (WeeklyChallenges::IsALiveWeeklyChallenge(item->id)) LeaderboardCaches::ClearCache(item->id);
    m_WaitingForBuckets = LeaderboardBuckets::CacheIsEmpty(item->id);
    if (!m_WaitingForBuckets) return m_LeaderboardExtended->Open(item->id);
    // A bucket download that is already running is simply awaited. Update opens the leaderboard
    // when it ends.
    if (!LeaderboardBuckets::IsDownloading()) LeaderboardBuckets::DownloadWeeklyChallengesBucketsAsync();
    GameUI::m_Instance->m_Status->Open(Localize::Get("UI_WORKSHOPITEM_DOWNLOADING"));
}

void Panel_WeeklyChallenges::Close() {
    FadeOut();
    InterfaceAudio::Play("ui_menu_cancel");
    GameUI::m_Instance->m_MainMenuNew->Open(false);
    StopWaitingForBuckets();
}

void Panel_WeeklyChallenges::StopWaitingForBuckets() {
    // Several paths end the wait, and the exchange lets just the first of them close the dialog.
    // Without a wait of its own, this window leaves the dialog alone.
    if (std::exchange(m_WaitingForBuckets, false)) GameUI::m_Instance->m_Status->Close();
}

void Panel_WeeklyChallenges::PopulateLevelDropdown() {
    // The same week filters the options and is remembered, so Update can tell when the list is
    // outdated.
    const int thisWeek = m_LevelDropdownPopulatedToWeek =
        WeeklyChallengesCalendar::GetWeekRelativeToBaseline();
    std::vector<Option> options;
    for (const Challenge& challenge : WeeklyChallenges::GetAllWeeklyChallenges()) {
        // Challenges of later weeks stay out of the list. In week 40, number 41 is skipped, 40
        // appears with its title and the mark for the current one, and 39 only with its week
        // number.
        if (challenge->week > thisWeek) continue;
        options.push_back(
            {challenge->week == thisWeek
                 ? challenge->GetTitle() + " (" + Localize::Get("UI_CURRENT_WEEKLY_CHALLENGE") + ")"
                 : Localize::Get("UI_WEEK", std::to_string(challenge->week)),
             challenge->id});
    }
    SetOptions(options);
}

void Panel_WeeklyChallenges::Update() {
    m_WorkshopItemParent->SetActive(!IsShown(*GameUI::m_Instance->m_Gallery));
    if (m_WaitingForBuckets) {
        // This return also skips the cancel key and the refreshes below for as long as the wait
        // lasts.
        if (LeaderboardBuckets::IsDownloading()) return;
        StopWaitingForBuckets();
        // Opens the leaderboard even if the download brought no buckets, since only its end is
        // checked.
        return m_LeaderboardExtended->Open(m_Item->id);
    }
    if (ReadsKeys() && MenuKeys::Cancels()) Close();
    if (WeeklyChallengesCalendar::GetWeekRelativeToBaseline() != m_LevelDropdownPopulatedToWeek) {
        const std::string chosen = ChosenLevelId();  // the new week moves the chosen one down by one
        PopulateLevelDropdown();
        SelectLevelWithId(chosen);
    }
    // Runs before ShowChallenge, so that a new choice is drawn in the same frame.
    MaybeRefreshCurrentChallenge();
    MaybeRefreshLeaderboard();
    ShowChallenge();
}

void Panel_WeeklyChallenges::MaybeRefreshCurrentChallenge() {
    const std::string id = ChosenLevelId();
    // Comparing ids keeps this cheap in every frame and asks for the preview picture only when the
    // choice changes.
    if (m_Item && m_Item->id == id) return;
    m_Item = WeeklyChallenges::GetWeeklyChallengeByItemId(id);
    if (m_Item) m_Item->LoadPreviewImageAsync();
}

void Panel_WeeklyChallenges::ShowChallenge() {
    const bool isLive = m_Item && WeeklyChallenges::IsALiveWeeklyChallenge(m_Item->id);
    const bool isDownloading = m_Item && m_ItemsWaitingForPayload.contains(m_Item->id);
    m_Title->SetText(m_Item ? m_Item->GetTitle() : "");
    m_Countdown->SetText(isLive   ? Localize::Get("UI_WEEKLY_CHALLENGE_ENDS", GetCoutdownText())
                         : m_Item ? Localize::Get("UI_WEEKLY_CHALLENGE_CLOSED")
                                  : "");
    // Read afresh on each call, because the picture loads asynchronously and may arrive after the
    // challenge was selected.
    m_Preview->m_RawImage->m_Texture = m_Item ? m_Item->m_PreviewTexture : nullptr;
    m_WaterMark->SetActive(m_Item && !isLive);
    m_WaitingForDownloadAnimation->SetActive(isDownloading);
    SetShown(*m_PlayButton, m_Item && !isDownloading);
    SetShown(*m_GalleryButton, m_Item != nullptr);
}

bool Panel_WeeklyChallenges::IsLeaderboardShowing() const {
    return !m_LeaderboardExtended->DownloadInProgress() &&
           !IsShown(*m_LeaderboardExtended->m_FailedToLoadText);
}

WeeklyChallengesCalendar::Day Panel_WeeklyChallenges::GetNextMonday() {
    using namespace std::chrono;
    const sys_days tomorrow = WeeklyChallengesCalendar::DayOf(WeeklyChallengesCalendar::Now()) + days(1);
    // The weekday difference is 0 to 6 days, and counting from tomorrow keeps today out. On a
    // Sunday it is 0, which gives tomorrow. On a Monday, tomorrow is a Tuesday and the difference
    // is 6, which gives the Monday a week from today.
    return tomorrow + (Monday - weekday(tomorrow));
}

std::string Panel_WeeklyChallenges::GetCoutdownText() {
    const auto now = WeeklyChallengesCalendar::Now();
    return Localize::GetTimeLeft(GetNextMonday() - now);
}

void Panel_WeeklyChallenges::OnGallery() {
    if (!m_Item) return;
    m_PlayAfterDownload = false;  // otherwise the level would start under the gallery
    GameUI::m_Instance->m_Gallery->OpenWorkshopItem(m_Item);
}

void Panel_WeeklyChallenges::OnPlay() {
    if (!m_Item) return;
    InterfaceAudio::Play("ui_menu_select");
    if (PersistentWorkshopItems::Exists(m_Item->id)) return Play();
    m_PlayAfterDownload = true;
    DownloadPayloadAsync(m_Item);
    // Hides the play button and shows the waiting animation at once, without waiting for the next
    // Update.
    ShowChallenge();
}

void Panel_WeeklyChallenges::Play() {
    // Checked again because this is also reached after a download, which may report no failure and
    // still leave no stored level.
    if (!PersistentWorkshopItems::Exists(m_Item->id)) return DisplayDownloadFailedPopup();
    // If the level doesn't start, the window stays open and the item isn't marked as played.
    if (!Workshop::PlayLevel(m_Item)) return;
    // The state BUILD does this, too, but begins only in the next frame.
    GameStateBuild::SetWaterProperties();
    PersistentWorkshopItems::SetItemAsPlayed(m_Item->id);
    CloseAfterPlay();
}

void Panel_WeeklyChallenges::DownloadPayloadAsync(const Challenge& item) {
    m_ItemsWaitingForPayload.insert(item->id);
    // The lambda holds its own pointer to the item, which keeps it alive, and tests the window's
    // reference before using it, since the download may outlast the window.
    WorkshopLevelDownload::Start(item, [self = engine::Ref(this), item](const std::string& failure) {
        if (self) self->OnPayloadDownloadComplete(item, failure);
    });
}

// The level is stored in any case, but only the challenge that is still selected starts or reports a failure.
void Panel_WeeklyChallenges::OnPayloadDownloadComplete(const Challenge& item, const std::string& failure) {
    // Comes before the check of the selection, so that a challenge the player has left doesn't
    // count as downloading for good.
    m_ItemsWaitingForPayload.erase(item->id);
    WorkshopLevelDownload::LogOutcome(failure);
    if (item != m_Item) return;
    if (!failure.empty()) return DisplayDownloadFailedPopup();
    if (m_PlayAfterDownload && IsActiveAndEnabled() && !IsClosing()) Play();
}

void Panel_WeeklyChallenges::DisplayDownloadFailedPopup() {
    WarnOfFailedLevelDownload();
}
