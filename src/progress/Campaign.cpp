/*
 * Opens campaign levels, picks the saved bridge that the player continues with, and files away the
 * cheapest bridges after passed runs. LoadLevel goes through LoadLayout, which prefers a recovered
 * bridge and otherwise may turn to the autosave, from the cloud or from the disk; both of these
 * end in OnLoadSlotComplete. m_CurrentLevel is set only once a layout has opened, and the names,
 * neighbours and played time are derived from it. A cloud download can finish long after LoadLevel
 * has returned, so its callback checks the state of the game again.
 */
#include "progress/Campaign.h"

#include <algorithm>
#include <cerrno>
#include <memory>

#include "bridge/Bridge.h"
#include "bridge/Budget.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "foundation/FileErrors.h"
#include "foundation/GameManager.h"
#include "foundation/GameStateManager.h"
#include "foundation/Localize.h"
#include "foundation/utils/Utils.h"
#include "progress/CampaignTutorial.h"
#include "progress/CampaignWorlds.h"
#include "progress/Profile.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/RecoveryCopy.h"
#include "saves/SandboxLayout.h"
#include "saves/slots/BridgeSaveSlots.h"
#include "ui/GameUI.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/popups/PopUpWarning.h"
#include "view/ScreenMessage.h"

namespace {

constexpr float LevelNameSeconds = 5.0f;

// The level puts a space after its number even when it has none, hence the trim. A null level
// gives an empty name.
std::string NumberedName(const CampaignLevel* level) {
    return level ? Utils::Trim(level->GetLocalizedDisplayNameWithPrefix()) : "";
}

}  // namespace

void Campaign::Init() {
    CampaignTutorial::Init();
}

// Played time counts only while building or simulating, without pauses, and in unscaled frame
// time, so that the speed of the simulation doesn't matter.
void Campaign::UpdateManual() {
    if (GameManager::GetGameMode() != GameMode::CAMPAIGN) return;
    CampaignTutorial::UpdateManual();
    const GameState state = GameStateManager::GetState();
    if (!m_CurrentLevel || GameManager::IsPaused() || (state != GameState::BUILD && state != GameState::SIM))
        return;
    // The entry can be missing although a level is current: ResetProgress empties the progress but
    // leaves m_CurrentLevel set.
    CampaignLevelState* level = m_CampaignProgress.GetCampaignLevelState(m_CurrentLevel->m_Id);
    if (level && !level->m_Completed) level->m_ElapsedSeconds += engine::Time::UnscaledFrameTime();
}

bool Campaign::LoadLevel(const CampaignLevel* level, OpenLevelOptions options) {
    if (!level) return false;
    // The bridge in a campaign level's file is a reference solution, which players never see. Only tutorials
    // start with it.
    options.withBridge = level->IsTutorial();
    // The level's flags can only add to what the caller asked for. A caller that wants an
    // unlimited budget keeps it when the level's flag is false.
    options.unlimitedBudget |= level->m_UnlimitedBudget;
    options.unlimitedMaterial |= level->m_UnlimitedMaterial;
    if (!LoadLayout(*level, options)) return false;
    // Until here the previous level is still the current one. That leaves it in place when loading
    // fails, and it is why LoadLayout works with its own parameter instead of m_CurrentLevel.
    m_CurrentLevel = level;
    // Gives UpdateManual an entry to count the time in. A level that was opened before keeps its
    // state.
    m_CampaignProgress.AddLevel(level->m_Id);
    if (const std::string name = NumberedName(level); !name.empty())
        ScreenMessage::Show(ScreenMessageLocation::TOP_LEFT, name, LevelNameSeconds);
    GameUI::m_Instance->m_TopBar->UpdateLevelNavButtons();
    // The campaign menu opens on the level that was loaded last. It doesn't list the tutorials.
    if (!level->IsTutorial())
        (level->m_IsChallenge ? Profile::m_LastLoadedCampaignChallengeLevelId
                              : Profile::m_LastLoadedCampaignLevelId) = level->m_Id;
    return true;
}

// A layout that neither loader finds is only logged here; the result of Sandbox::Open decides
// whether the level counts as loaded. Once it is open, the result is true whatever happens to the
// saved bridge.
bool Campaign::LoadLayout(const CampaignLevel& level, const OpenLevelOptions& options) {
    SandboxLayout::Layout layout = SandboxLayout::Load(GetLevelsPath(), level.m_Filename);
    if (!layout) layout = SandboxLayout::LoadLegacy(GetLevelsPath(), level.m_Filename);
    if (!layout) engine::LogWarning("Could not load: " + level.m_Filename);
    if (!Sandbox::Open(layout, options)) return false;
    const std::string directory = BridgeSaveSlots::GetDirectoryForLayout(level.m_Filename);
    BridgeSaveSlots::RefreshSlotsMetaData(directory);
    // The autosave would replace the bridge that is there, so it is skipped for a tutorial, which
    // starts with its own, and after a recovery.
    if (level.IsTutorial() || RecoveryCopy::RecoverBridge(directory)) return true;
    if (Profile::m_AutomatiallyLoadAutoSave) LoadAutoSave(level);
    return true;
}

void Campaign::LoadAutoSave(const CampaignLevel& level) {
    const std::string directory = BridgeSaveSlots::GetDirectoryForLayout(level.m_Filename);
    const std::string filename = BridgeSaveSlots::GetReservedSlotFilename(directory, ReservedSlot::AUTOSAVE);
    engine::LogInfo("LoadAutoSave for: " + level.m_Filename);
    engine::LogInfo("m_LastAsyncAutoSaveDirectory: " + directory);
    engine::LogInfo("m_LastAsyncAutoSaveFilename: " + filename);
    if (!BridgeSaveSlots::IsNewerInCloud(directory, filename)) return LoadLocalAutoSave(directory, filename);
    // The callback receives only the slot. OnCloudAutoSave needs these names to fall back to the
    // local file.
    m_LastAsyncAutoSaveDirectory = directory;
    m_LastAsyncAutoSaveFilename = filename;
    // Shared with the callback, which can outlive this function. It stays false during the request
    // call and turns true right after it, so the callback can tell an immediate answer from a late
    // one.
    const auto isLate = std::make_shared<bool>(false);
    const auto onLoaded = [isLate](const BridgeSaveSlotData* slot) { OnCloudAutoSave(slot, *isLate); };
    // Set before the request, because an immediate answer clears it again. Set afterwards, it
    // would stay true with nothing left to download.
    m_AutoSaveLoadingAsync = true;
    BridgeSaveSlots::LoadSlotFromCloudAsync(filename, onLoaded, [] { m_AutoSaveLoadingAsync = false; });
    *isLate = true;
}

// `isLate` is true when the cloud didn't answer within the request. By then the player may have gone on to a
// run or a menu, where the bridge must not change. (Loading another level cancels the request.)
void Campaign::OnCloudAutoSave(const BridgeSaveSlotData* slot, bool isLate) {
    // Cleared first, so that no return below leaves the download marked as running.
    m_AutoSaveLoadingAsync = false;
    const bool isBuilding =
        GameManager::GetGameMode() == GameMode::CAMPAIGN && GameStateManager::GetState() == GameState::BUILD;
    // An immediate answer is accepted in any state, because the level is still being loaded then:
    // LoadAndBuild switches to the build state only after LoadLevel has returned.
    if (isLate && !isBuilding) return;
    if (slot) return OnLoadSlotComplete(*slot);
    engine::LogInfo("AutoSaveLoadAsync failed, loading local from " + m_LastAsyncAutoSaveDirectory + " " +
                    m_LastAsyncAutoSaveFilename);
    LoadLocalAutoSave(m_LastAsyncAutoSaveDirectory, m_LastAsyncAutoSaveFilename);
}

void Campaign::LoadLocalAutoSave(const std::string& directory, const std::string& filename) {
    BridgeSaveSlotData slot;
    const engine::FileResult result = BridgeSaveSlots::LoadSlot(directory, filename, slot);
    if (result) return OnLoadSlotComplete(slot);
    // A missing file is normal for a level that has no autosave yet, so only other errors are
    // reported.
    if (result.error != ENOENT)
        PopUpWarning::Display(FileErrors::DescribeFailedOpen(Localize::Get("UI_AUTO_SAVE"), result));
}

// Common end of the cloud and the local path. The slot's unlimited budget and materials are
// applied only if its bridge could be read.
void Campaign::OnLoadSlotComplete(const BridgeSaveSlotData& slot) {
    if (Bridge::ClearAndLoadBinary(slot.m_Bridge))
        return Budget::MaybeApplyForcedBudgets(slot.m_UsingUnlimitedBudget, slot.m_UsingUnlimitedMaterials);
    PopUpWarning::Display(FileErrors::DescribeFailedOpen(slot.m_DisplayName, FileErrors::Damaged));
}

bool Campaign::LoadNextLevel() {
    return LoadAndBuild(CampaignWorlds::GetNextLevel(m_CurrentLevel));
}

bool Campaign::LoadPreviousLevel() {
    return LoadAndBuild(CampaignWorlds::GetPrevLevel(m_CurrentLevel));
}

// At either end of the sequence the neighbour is null, which LoadLevel refuses, so the current
// level and the game state stay as they are.
bool Campaign::LoadAndBuild(const CampaignLevel* level) {
    if (!LoadLevel(level)) return false;
    if (GameStateManager::GetState() != GameState::BUILD) GameStateManager::SwitchToState(GameState::BUILD);
    return true;
}

// Main levels and challenges are separate sequences, so the next level can be a challenge only
// when the current one is.
bool Campaign::IsNextLevelALockedChallenge() {
    const CampaignLevel* next = CampaignWorlds::GetNextLevel(m_CurrentLevel);
    const CampaignWorld* world = next ? CampaignWorlds::GetWorldById(next->m_WorldId) : nullptr;
    return world && next->m_IsChallenge && !world->IsChallengeModeUnlocked();
}

std::string Campaign::GetCurrentLevelId() {
    return m_CurrentLevel ? m_CurrentLevel->m_Id : "";
}

std::string Campaign::GetCurrentLayoutFilename() {
    return m_CurrentLevel ? m_CurrentLevel->m_Filename : "";
}

std::string Campaign::GetCurrentLayoutName() {
    return NumberedName(m_CurrentLevel);
}

std::string Campaign::GetPreviousLayoutName() {
    return NumberedName(CampaignWorlds::GetPrevLevel(m_CurrentLevel));
}

std::string Campaign::GetNextLayoutFilename() {
    const CampaignLevel* next = CampaignWorlds::GetNextLevel(m_CurrentLevel);
    return next ? next->m_Filename : "";
}

std::string Campaign::GetLevelsPath() {
    return engine::ContentPath("Levels");
}

// The slot BUDGET_PERFECTION holds the cheapest bridge that passed without breaks. BUDGET holds a bridge with
// breaks, and only while that is cheaper still.
void Campaign::UpdateBudgetSaves(int numBreaks) {
    const std::string directory = BridgeSaveSlots::GetDirectoryForSaveSlot();
    BridgeSaveSlots::RefreshSlotsMetaData(directory);
    // The slots' budgets are whole numbers, so the cost is rounded before it is compared with
    // them.
    const int cost = engine::RoundToInt(Budget::m_BridgeCost);
    const int withBreaks = BridgeSaveSlots::GetBudgetForReservedSlot(directory, ReservedSlot::BUDGET);
    // Say the slots hold 9000 without breaks and 8000 with breaks. A run at 9000 or more changes
    // nothing. One at 8500 with breaks is dropped below, as 8000 is cheaper; at 7500 it would
    // replace the 8000.
    if (cost >= BridgeSaveSlots::GetBudgetForReservedSlot(directory, ReservedSlot::BUDGET_PERFECTION)) return;
    if (numBreaks > 0) {
        if (cost < withBreaks) BridgeSaveSlots::SaveReserved(directory, ReservedSlot::BUDGET);
        return;
    }
    const engine::AsyncSave better =
        BridgeSaveSlots::SaveReserved(directory, ReservedSlot::BUDGET_PERFECTION);
    // With the same slots, a run without breaks at 8500 leaves the cheaper 8000 alone, while one
    // at 8000 or less makes it pointless and goes on to delete it. With an unknown budget there is
    // nothing to delete.
    if (withBreaks < cost || withBreaks == BridgeSaveSlots::UNKNOWN_BUDGET) return;
    // The bridge with breaks goes only once the better one is safely on the disk.
    BridgeSaveSlots::DeleteReserved(directory, ReservedSlot::BUDGET, better.AsPrecondition());
}

engine::AsyncSave Campaign::ResetProgress() {
    // The progress in memory is emptied first, because the saves below take no progress as an
    // argument.
    m_CampaignProgress.Reset();
    BridgeSaveSlots::DeleteAllReservedSlotSaves();
    const engine::AsyncSave progress = Profile::ReplaceCampaignProgress();
    // The settings file holds a copy of the progress. Unless that is saved too, the next start would restore
    // it.
    return Profile::Save().After(progress);
}

bool Campaign::IsChallengeModeUnlocked() {
    return std::ranges::any_of(CampaignWorlds::Instance().m_Worlds, &CampaignWorld::IsChallengeModeUnlocked);
}

// Goes by the completed flag, not by the grade, and leaves out the challenges.
bool Campaign::HasCompletedAllNonSecretLevels() {
    const auto isCompleted = [](const CampaignLevel& level) {
        return m_CampaignProgress.HasCompletedLevel(level.m_Id);
    };
    return std::ranges::all_of(CampaignWorlds::Instance().m_Worlds, [&](const CampaignWorld& world) {
        return world.IsSecretWorld() || std::ranges::all_of(world.m_Levels, isCompleted);
    });
}
