/*
 * Fetches a few replays of a level and shows them as a row of slots, or a text if there are none.
 * Download notes the level and Load takes its slots from the cache or sends a command, whose reply
 * creates hidden slots. These wait in m_PendingSlots until Update finds that each has its picture
 * and moves them to m_Slots. The player's setting to hide other solutions is kept in the profile;
 * it stops the loading and switches off the root object. The cache shares its slot objects with
 * both lists, so slots are hidden rather than destroyed.
 */
#include "ui/online/gallery/Panel_LevelCompleteGallery.h"

#include <algorithm>
#include <utility>

#include "engine/content/FieldValues.h"
#include "engine/ui/Label.h"
#include "foundation/GameManager.h"
#include "online/client/TnManager.h"
#include "online/gallery/Gallery.h"
#include "online/rankings/WeeklyChallenges.h"
#include "progress/Profile.h"
#include "ui/PanelHelpers.h"
#include "ui/online/gallery/GallerySlot.h"
#include "ui/online/gallery/GalleryThumbnailPlayer.h"

FIELDS_OF(Panel_LevelCompleteGallery, m_SlotPrefab, m_WaitAnimation, m_Root, m_HiddenText, m_HeaderText,
          m_NoReplaysText, m_HideButton, m_GalleryButton, m_EyeOn, m_EyeOff, m_ThumbnailPlayer)

void Panel_LevelCompleteGallery::Created() {
    Connect(*m_GalleryButton, this, &Panel_LevelCompleteGallery::OnGallery);
    Connect(*m_HideButton, this, &Panel_LevelCompleteGallery::OnHide);
}

void Panel_LevelCompleteGallery::Update() {
    // The test for empty is needed because the check of the pictures is also true for an empty
    // list.
    if (!m_PendingSlots.empty() && AllPendingSlotsHaveVideoPreviewLoaded()) TransferPendingSlotsToSlots();
    const bool isHidden = HideOtherPlayerSolutions();
    m_Root->SetActive(!isHidden);
    m_HiddenText->SetActive(isHidden);
    if (isHidden)
        m_NoReplaysText->SetText("");
    else if (IsShown(*m_NoReplaysText))
        m_NoReplaysText->SetKey(GameManager::IsOffline()   ? "UI_WORKSHOP_OFFLINE"
                                : m_State == State::Failed ? "UI_WEB_FAILED"
                                                           : "UI_NO_REPLAYS_FOUND");
}

void Panel_LevelCompleteGallery::Download(const std::string& levelId) {
    DestroySlots();
    SetShown(*m_HeaderText, true);
    SetShown(*m_HideButton, true);
    SetShown(*m_GalleryButton, false);
    ShowState(State::Idle);
    // Weekly challenges can be played in workshop mode too, but keep their own id, by which
    // GetDownloadThreeCommand recognizes them. Another workshop level "123" becomes "WI.123".
    const bool isWorkshopLevel =
        GameManager::GetGameMode() == GameMode::WORKSHOP && !WeeklyChallenges::IsAWeeklyChallenge(levelId);
    m_LevelId = isWorkshopLevel ? std::string(WORKSHOP_ITEM_LEVEL_ID_PREFIX) + levelId : levelId;
    // If replays are hidden, nothing is requested now, but m_LevelId is already set, so OnHide can
    // load them when the player shows them again.
    if (!HideOtherPlayerSolutions()) Load(m_LevelId);
}

void Panel_LevelCompleteGallery::Open() {
    SetShown(*this, true);
    SetShown(*m_GalleryButton, GameManager::GameModeIsCampaignOrWorkshop());
    RefreshHideButtonImage();
    m_Root->SetActive(!HideOtherPlayerSolutions());
}

void Panel_LevelCompleteGallery::Close() {
    m_WaitAnimation->SetActive(false);
    // A reply that comes after closing is then refused by AcceptReply and creates no slots.
    m_WaitingForDownload = false;
    DestroySlots();
    m_ThumbnailPlayer->Stop();
}

void Panel_LevelCompleteGallery::DestroySlots() {
    for (Slots* slots : {&m_Slots, &m_PendingSlots})
        for (const GallerySlot* slot : std::exchange(*slots, {})) SetShown(*slot, false);
}

bool Panel_LevelCompleteGallery::HideOtherPlayerSolutions() {
    return Profile::m_HideOtherPlayerSolutions;
}

// Failed and NoReplays both show the same label; Update picks its words from m_State.
void Panel_LevelCompleteGallery::ShowState(State state) {
    m_State = state;
    m_WaitAnimation->SetActive(state == State::Waiting);
    SetShown(*m_NoReplaysText, state == State::NoReplays || state == State::Failed);
}

void Panel_LevelCompleteGallery::RefreshHideButtonImage() {
    m_EyeOn->SetActive(!HideOtherPlayerSolutions());
    m_EyeOff->SetActive(HideOtherPlayerSolutions());
}

// Hiding needs no work on the slots, because Update switches off m_Root. Showing loads the current
// level again, which does nothing if no level has been set yet.
void Panel_LevelCompleteGallery::OnHide() {
    Profile::m_HideOtherPlayerSolutions = !HideOtherPlayerSolutions();
    Profile::Save();
    RefreshHideButtonImage();
    if (!HideOtherPlayerSolutions()) Load(m_LevelId);
}

void Panel_LevelCompleteGallery::OnGallery() {
    Gallery::LaunchForCurrentLevel();
}

void Panel_LevelCompleteGallery::OnHoverChange(GallerySlot& slot, bool hover) {
    slot.SetHovered(hover);
    m_ThumbnailPlayer->Hover(hover ? &slot : nullptr);
}

void Panel_LevelCompleteGallery::Load(const std::string& levelId) {
    if (levelId.empty()) return;
    DestroySlots();  // slots may be left from before the player hid the replays
    m_LevelId = levelId;
    // Only levels whose replays arrived are in the cache, so a level with a failed or empty reply
    // is requested again.
    m_Cache.contains(levelId) ? LoadFromCache(levelId) : LoadAsync(levelId);
}

void Panel_LevelCompleteGallery::LoadFromCache(const std::string& levelId) {
    // Drops a request that is still under way, since its reply would add further slots to the
    // cached ones.
    m_WaitingForDownload = false;
    // The slots go through the pending list again, so Update moves them to m_Slots and numbers
    // them just like new ones.
    m_PendingSlots = m_Cache.at(levelId);
    // Unlike new slots, these are shown at once, because they usually have their pictures already.
    for (const GallerySlot* slot : m_PendingSlots) SetShown(*slot, true);
    ShowState(AllPendingSlotsHaveVideoPreviewLoaded() ? State::Idle : State::Waiting);
}

void Panel_LevelCompleteGallery::LoadAsync(const std::string& levelId) {
    // Without a sign-in no command is sent, and the player sees the text for no replays, or the
    // offline text if the game is offline.
    if (!TnManager::IsSignedIn()) return ShowState(State::NoReplays);
    Command command = GetDownloadThreeCommand(levelId);
    command.OnCommandFinished.Add(this, [this](const Command& sent, const Command::Response& response, long) {
        DownloadThreeComplete(sent, response);
    });
    command.OnCommandFailed.Add(
        this, [this](const Command& sent, const Command::Response&, long) { DownloadThreeFailed(sent); });
    TnManager::Send(std::move(command));
    ShowState(State::Waiting);
    m_WaitingForDownload = true;
}

// The prefix of the id selects the kind of list: "WI.123" asks for "items" with "123", a weekly
// challenge has its id converted, and any other id goes unchanged to "leaderboard". AcceptReply
// calls this again to compare parameters, so equal ids must give equal commands.
Command Panel_LevelCompleteGallery::GetDownloadThreeCommand(const std::string& levelId) {
    constexpr Command::Action Action = Command::Action::GalleryDownloadThree;
    if (levelId.starts_with(WeeklyChallenges::LEVEL_ID_PREFIX))
        return Command(Action, "weekly_challenge", WeeklyChallenges::ConvertWeeklyChallengeLevelId(levelId));
    if (levelId.starts_with(WORKSHOP_ITEM_LEVEL_ID_PREFIX))
        return Command(Action, "items", levelId.substr(WORKSHOP_ITEM_LEVEL_ID_PREFIX.size()));
    return Command(Action, "leaderboard", levelId);
}

// Returns false if nobody waits for this reply any more, for example because another level was passed since.
bool Panel_LevelCompleteGallery::AcceptReply(const Command& command) {
    if (command.parameters() != GetDownloadThreeCommand(m_LevelId).parameters()) return false;
    // Clearing the flag lets only one reply through. If the player hides and shows the replays
    // during a request, a second equal one is sent, and whichever reply comes later is ignored.
    return std::exchange(m_WaitingForDownload, false);
}

void Panel_LevelCompleteGallery::DownloadThreeComplete(const Command& command,
                                                       const Command::Response& responseData) {
    if (!AcceptReply(command)) return;
    const auto list = responseData.As<ResponseData::GalleryItemList>();
    if (!list) return ShowState(State::Failed);
    if (list->data.empty()) return ShowState(State::NoReplays);
    // A list of five entries gives three slots, a list of two gives two. The state stays Waiting
    // until the pictures are there.
    for (size_t i = 0; i < std::min(MAX_SLOTS, list->data.size()); i++) CreatePendingSlot(list->data[i]);
    // Stored after the loop, so that the entry holds the whole set, and before Update empties
    // m_PendingSlots.
    m_Cache.emplace(m_LevelId, m_PendingSlots);
}

void Panel_LevelCompleteGallery::DownloadThreeFailed(const Command& command) {
    if (AcceptReply(command)) ShowState(State::Failed);
}

void Panel_LevelCompleteGallery::CreatePendingSlot(const std::shared_ptr<ResponseData::GalleryItem>& entry) {
    GallerySlot& slot = *engine::SceneObject::Copy(*m_SlotPrefab, m_Root).Get<GallerySlot>();
    slot.SetDisplayedItem(entry);
    slot.m_OnHoverChangeCallback.Add(
        this, [this](GallerySlot& hovered, bool hover) { OnHoverChange(hovered, hover); });
    // Stays hidden until TransferPendingSlotsToSlots, so that the new slots appear together.
    SetShown(slot, false);
    m_PendingSlots.emplace_back(&slot);
}

bool Panel_LevelCompleteGallery::AllPendingSlotsHaveVideoPreviewLoaded() const {
    return std::ranges::all_of(m_PendingSlots, [](const GallerySlot* slot) { return slot->HasTexture(); });
}

void Panel_LevelCompleteGallery::TransferPendingSlotsToSlots() {
    for (GallerySlot* slot : std::exchange(m_PendingSlots, {})) {
        SetShown(*slot, true);
        // The index is the size before the slot is added, so three slots get 0, 1 and 2 in an
        // empty list.
        slot->m_SlotIndex = static_cast<int>(m_Slots.size());
        m_Slots.emplace_back(slot);
    }
    m_WaitAnimation->SetActive(false);
}
