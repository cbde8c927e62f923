/*
 * Shows the result of a passed run with its marks, costs, stress and endorsements, and leads on to
 * a retry, the exit or the next level. Open first copies the run's results into members, then
 * calls FadeIn, which builds the texts from them through the virtual RefreshTexts. Once open,
 * Update hides the dialog behind other panels and turns keys into the same handlers that the
 * buttons use. Handlers that leave the level go through ShowUnlockMessage, so their work may wait
 * for a pop-up.
 */
#include "ui/build/results/Panel_LevelComplete.h"

#include <utility>

#include "bridge/BridgeCheat.h"
#include "bridge/Budget.h"
#include "bridge/edges/StressSamples.h"
#include "engine/content/FieldValues.h"
#include "engine/platform/Input.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Element.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/GameManager.h"
#include "foundation/Localize.h"
#include "foundation/utils/UtilsFormat.h"
#include "online/campaigns/CampaignWorkshop.h"
#include "online/campaigns/ClassicCampaigns.h"
#include "online/rankings/LeaderBoards.h"
#include "online/workshop/Workshop.h"
#include "progress/Campaign.h"
#include "progress/CampaignLevelStatus.h"
#include "sim/GameStateSim.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "sim/vehicles/ZedAxisVehicle.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/results/Panel_LevelEnd.h"
#include "ui/online/campaigns/Panel_WorkshopCampaignComplete.h"
#include "ui/online/gallery/Panel_LevelCompleteGallery.h"
#include "ui/online/rankings/Panel_LevelCompleteLeaderboard.h"
#include "ui/popups/PopUpMessage.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_LevelComplete, Panel_LevelEnd, m_Root, m_WorkshopCampaignComplete, m_GalleryPanel,
                  m_LeaderboardPanel, m_LevelCompleteRectTransform, m_MaxStress, m_EndorsementsText,
                  m_EndorseIcon, m_PassIcon, m_UnderBudgetIcon, m_UnderBudgetUnbreakingIcon,
                  m_AltCancelButton, m_NextLevelButton, m_EndorseButton)

namespace {

constexpr float CompleteHeight = 220.0f;
constexpr float CompleteHeightWithLeaderboard = 320.0f;

bool IsBudgetUnlimited() {
    return Budget::m_CashBudget == Budget::UNLIMITED_CASH_BUDGET;
}

std::string DescribeCost(CampaignLevelStatus status, int overspent) {
    if (IsBudgetUnlimited()) return Localize::Get("UI_DOESNT_COUNT_BUDGET");
    if (status == CampaignLevelStatus::UNDER_BUDGET)
        return Localize::Get("TOOLTIP_LEVEL_COMPLETED_UNDER_BUDGET");
    if (status == CampaignLevelStatus::UNDER_BUDGET_NO_BREAKS)
        return Localize::Get("TOOLTIP_LEVEL_COMPLETED_UNDER_BUDGET_UNBREAKING");
    // Reached by every status other than the two above, where overspent is expected to be
    // positive: 12500 spent on a budget of 10000 gives 2500.
    return Localize::Get("UI_SPENT_TOO_MUCH", Utils::FormatCash(overspent));
}

std::string DescribeStress(int numBreaks, float peakStress) {
    // A stress figure appears only if nothing broke: a peak of 0.75 is handed on as 75. After a
    // break, the number of breaks takes its place.
    if (numBreaks == 0)
        return Localize::Get("UI_MAX_STRESS", Utils::FormatOneDecimalPlace_Floor(peakStress * 100.0f));
    return numBreaks == 1 ? Localize::Get("UI_ONE_BREAK")
                          : Localize::Get("UI_SEVERAL_BREAKS", std::to_string(numBreaks));
}

std::string DescribeUnstartedVehicle(const ZedAxisVehicle* vehicle) {
    // Returns nothing at all for null, not even the line break, so RefreshTexts can append the
    // result without leaving a blank line.
    if (!vehicle) return "";
    const std::string name = Localize::Get(vehicle->m_DisplayNameLocKey) + " " + vehicle->GetTextMeshString();
    return "\n" + Localize::Get("UI_COMES_TOO_LATE", GameUI::MarkupForYellow(name));
}

// The vehicle has reached its flag, so the run counts as passed although the vehicle was lost afterwards.
std::string DescribeLostVehicle(const Vehicle* vehicle) {
    return vehicle ? "\n" + Localize::Get("UI_CELEBRATED_TOO_HARD",
                                          GameStateSim::GetVehicleNameColorized(*vehicle))
                   : "";
}

bool HasNextLevel() {
    // In a workshop campaign, the item's place in it decides alone. A single workshop level falls
    // through to the test below, which fails because the mode isn't CAMPAIGN.
    if (const auto& item = Workshop::m_LastPlayedWorkshopItem; item && CampaignWorkshop::IsPlayingACampaign())
        return !CampaignWorkshop::IsLastLevel(item->id);
    return GameManager::GetGameMode() == GameMode::CAMPAIGN && !Campaign::GetNextLayoutFilename().empty() &&
           !Campaign::IsNextLevelALockedChallenge();
}

// Calls `proceed`, but first tells the player what the run has opened in the campaign.
void ShowUnlockMessage(std::function<void()> proceed) {
    // Without a message, proceed runs before this function returns. Otherwise the pop-up receives
    // it, so callers must put everything that has to wait into proceed and nothing after the call.
    const std::string message = GameStateSim::ConsumeUnlockMessage();
    message.empty() ? proceed() : PopUpMessage::DisplayOkOnly(message, std::move(proceed));
}

}  // namespace

void Panel_LevelComplete::Created() {
    Panel_LevelEnd::Created();
    Connect(*m_CancelButton, this, &Panel_LevelComplete::OnCancel);
    Connect(*m_AltCancelButton, this, &Panel_LevelComplete::OnCancel);
    Connect(*m_RetryButton, this, &Panel_LevelComplete::OnRetry);
    Connect(*m_NextLevelButton, this, &Panel_LevelComplete::OnNextLevel);
    Connect(*m_EndorseButton, this, &Panel_LevelComplete::OnEndorse);
}

void Panel_LevelComplete::Open() {
    // A second Open would replace the stored results with values that the run has changed since.
    if (m_Open) return;
    // These values must be set before FadeIn, because its call of RefreshTexts reads them.
    // m_UnstartedVehicle isn't set here, so the run has to set it before it calls Open.
    m_Status = GameStateSim::GetLevelStatusFromSimulationResults();
    m_PeakStress = StressSamples::m_MaxStressNormalized;
    m_NumBreaks = GameStateSim::m_NumBridgeBreaks;
    m_Overspent = GameStateSim::m_BudgetUsed - Budget::m_CashBudget;
    m_EarnsMarks = !BridgeCheat::m_Cheated;
    m_LostVehicle = Vehicles::FindLost();
    SetShown(*m_WorkshopCampaignComplete, false);  // may still be open from the run before
    const bool hasReplay = FadeIn();
    const float plainHeight =
        LeaderBoards::CurrentLevelAllowsLeaderboards() ? CompleteHeightWithLeaderboard : CompleteHeight;
    m_Height = hasReplay ? HeightWithReplay : plainHeight;
    // FadeIn has already fitted the dialog, but with the m_Height of an earlier opening. The fit
    // has to be repeated before MoveToFreeCorner, which measures the dialog.
    FitHeightToTexts(*m_LevelCompleteRectTransform);
    m_LevelCompleteRectTransform->SetPosition({});
    MoveToFreeCorner(*m_LevelCompleteRectTransform);
    SetShown(*m_NextLevelButton, HasNextLevel());
    // Gives the accent to the button that the Return key triggers in ProcessInput.
    SetAccent(*m_RetryButton, !IsShown(*m_NextLevelButton));
    SetShown(*m_AltCancelButton, true);
    SetShown(*m_GalleryPanel, false);
    SetShown(*m_LeaderboardPanel, false);

    SetProgressIcons(m_Status);
    ShowWinMessageOnce();
    ShowEndorsements();
    m_Open = true;
}

void Panel_LevelComplete::RefreshTexts() {
    Panel_LevelEnd::RefreshTexts();
    m_MaxStress->SetText(m_EarnsMarks ? DescribeCost(m_Status, m_Overspent) + "\n" +
                                            DescribeStress(m_NumBreaks, m_PeakStress) +
                                            DescribeUnstartedVehicle(m_UnstartedVehicle) +
                                            DescribeLostVehicle(m_LostVehicle)
                                      : BridgeCheat::DescribeBrokenRule());
    FitHeightToTexts(*m_LevelCompleteRectTransform);
}

void Panel_LevelComplete::Close() {
    // Clears the flag and tests its old value in one step, so a second Close, or one without an
    // Open, does nothing.
    if (!std::exchange(m_Open, false)) return;
    if (GameManager::GameModeIsCampaignOrWorkshop()) {
        m_GalleryPanel->Close();
        m_LeaderboardPanel->Close();
    }
    FadeOut();
}

void Panel_LevelComplete::Update() {
    // Worked out anew in each frame, so the dialog comes back by itself once the win message or
    // the share panel closes.
    m_Root->SetActive(!IsShown(*m_WorkshopCampaignComplete) && !IsSharing());
    if (ReadsKeys()) ProcessInput();
}

void Panel_LevelComplete::ProcessInput() {
    // Tested before Return, so if Return is bound to START_SIM, it retries rather than moving on.
    if (RetryKeyWentDown()) return OnRetry();
    if (!engine::Input::WentDown(engine::KeyCode::Return)) return;
    if (IsShown(*m_NextLevelButton))
        OnNextLevel();
    else if (IsShown(*m_RetryButton))
        OnRetry();
}

void Panel_LevelComplete::SetProgressIcons(CampaignLevelStatus status) {
    m_PassIcon->SetActive(true);
    // Relies on the order of the enum: UNDER_BUDGET_NO_BREAKS must rank above UNDER_BUDGET, or a
    // run without breaks would lose this icon.
    m_UnderBudgetIcon->SetActive(status >= CampaignLevelStatus::UNDER_BUDGET);
    m_UnderBudgetUnbreakingIcon->SetActive(status == CampaignLevelStatus::UNDER_BUDGET_NO_BREAKS);
    // After cheating, the marks don't count.
    for (const engine::SceneObject* icon :
         {m_PassIcon.Get(), m_UnderBudgetIcon.Get(), m_UnderBudgetUnbreakingIcon.Get()})
        icon->Get<engine::CanvasGroup>()->m_Alpha = m_EarnsMarks ? 1.0f : 0.25f;
}

// The text that a workshop campaign's author has written for its end.
void Panel_LevelComplete::ShowWinMessageOnce() {
    if (!CampaignWorkshop::IsPlayingACampaign() || CampaignWorkshop::IsPlayingAClassicCampaignLevel()) return;
    const auto& campaign = *Workshop::m_LastPlayedCampaign;
    // Needs the result of this run to be recorded already, or the level just passed would not
    // count as completed.
    if (!CampaignWorkshop::HasCompletedAllLevels(campaign) || CampaignWorkshop::WinMessageHasBeenShown())
        return;
    m_WorkshopCampaignComplete->Open(campaign.title, campaign.winMessage);
    CampaignWorkshop::MarkWinMessageAsShown();
}

void Panel_LevelComplete::ShowEndorsements() {
    // CameFromWorkshop also checks that there is an item, so it has to stand before the
    // dereference.
    const bool canEndorse =
        CameFromWorkshop() && !ClassicCampaigns::IsAuthor(Workshop::m_LastPlayedWorkshopItem->ownedBy);
    SetShown(*m_EndorsementsText, canEndorse);
    if (!canEndorse) return;
    const auto& item = *Workshop::m_LastPlayedWorkshopItem;
    UpdateEndorsements(item.endorsments, Workshop::IsItemEndorsed(item.id));
}

void Panel_LevelComplete::UpdateEndorsements(int numEndorsements, bool hasPlayerEndorsed) {
    m_EndorsementsText->SetText(Workshop::FormatNumEndorsements(numEndorsements));
    // With a total of 0, the icon takes the colour of a level that isn't endorsed, even if the
    // player is listed as having endorsed it.
    m_EndorseIcon->m_Color = Workshop::GetEndorsementIconColor(hasPlayerEndorsed && numEndorsements > 0);
}

void Panel_LevelComplete::OnEndorse() {
    if (GameManager::GetGameMode() != GameMode::WORKSHOP || !Workshop::m_LastPlayedWorkshopItem) return;
    auto& item = *Workshop::m_LastPlayedWorkshopItem;
    Workshop::ToggleEndorsement(item);
    InterfaceAudio::Play("ui_settings_toggle");
    UpdateEndorsements(item.endorsments, Workshop::IsItemEndorsed(item.id));
}

void Panel_LevelComplete::OnCancel() {
    ShowUnlockMessage([this] {
        FadeOut();
        LeaveRun();
        InterfaceAudio::Play("ui_menu_cancel");
    });
}

void Panel_LevelComplete::OnRetry() {
    ShowUnlockMessage([this] {
        FadeOut();
        LeaveRun();
        InterfaceAudio::Play("ui_fail_tryAgain");
    });
}

void Panel_LevelComplete::OnExit() {
    // The qualified name calls the base version. A plain OnExit would call this override again
    // without end.
    ShowUnlockMessage([this] { Panel_LevelEnd::OnExit(); });
}

void Panel_LevelComplete::OnNextLevel() {
    // The unlock message comes first, then the question whether to leave the level.
    // MoveToNextLevel is handed on to the second step and doesn't run before it.
    ShowUnlockMessage([this] { MaybeConfirmLeaveLevel([this] { MoveToNextLevel(); }); });
}

void Panel_LevelComplete::MoveToNextLevel() {
    if (!CampaignWorkshop::IsPlayingACampaign()) return MoveToNextLevelCampaign();
    if (const auto& item = Workshop::m_LastPlayedWorkshopItem) CampaignWorkshop::LoadNextLevel(item->id);
}

void Panel_LevelComplete::MoveToNextLevelCampaign() {
    // If loading fails, the dialog stays open, so the player can still retry or exit.
    if (!Campaign::LoadNextLevel()) return InterfaceAudio::PlayErrorBeep();
    FadeOut();
    InterfaceAudio::Play("ui_window_close");
}
