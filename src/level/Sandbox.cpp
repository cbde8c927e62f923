/*
 * Replaces the loaded level and tracks whether it differs from what the player has saved. Open and
 * StartNewSandbox both run Clear, Load and ShowNewLevel in that order: Clear empties the managers
 * and the level-scoped state, Load fills them from a record or with two default banks, and
 * ShowNewLevel takes the undo snapshot that becomes the saved level. LoadLayout reaches Open
 * through a callback. Save writes asynchronously, and m_LevelBeingSaved ties the finished write to
 * the level it was made from.
 */
#include "level/Sandbox.h"

#include "bridge/Bridge.h"
#include "bridge/BridgeCheat.h"
#include "bridge/BridgePhysics.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "bridge/tools/selection/GroupSelect.h"
#include "bridge/tools/selectors/BridgeJointSelectors.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/content/UnusedAssets.h"
#include "engine/core/Log.h"
#include "engine/core/Tasks.h"
#include "engine/core/Time.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "foundation/FileErrors.h"
#include "foundation/GameManager.h"
#include "foundation/GameSettings.h"
#include "foundation/GameStateManager.h"
#include "foundation/Localize.h"
#include "foundation/ScopedState.h"
#include "foundation/utils/Utils.h"
#include "game/GameStateSandbox.h"
#include "game/build/GameStateBuild.h"
#include "level/SandboxItems.h"
#include "level/WorldBounds.h"
#include "level/editor/SandboxInput.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/editor/SandboxUndo.h"
#include "level/objects/FlyingObjects.h"
#include "level/objects/Pillars.h"
#include "level/objects/Platforms.h"
#include "level/objects/Rocks.h"
#include "level/objects/SupportPillars.h"
#include "level/ramps/Ramps.h"
#include "level/shapes/CustomShapes.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "level/themes/Theme.h"
#include "level/themes/ThemeStubs.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/RecoveryCopy.h"
#include "saves/SandboxLayout.h"
#include "sim/GameStateSim.h"
#include "sim/checkpoints/Checkpoints.h"
#include "sim/checkpoints/TriggerCallbackManager.h"
#include "sim/checkpoints/VehicleRestartPhases.h"
#include "sim/checkpoints/VehicleStopTriggers.h"
#include "sim/events/EventTimelines.h"
#include "sim/hydraulics/HydraulicsController.h"
#include "sim/hydraulics/HydraulicsPhases.h"
#include "sim/vehicles/Vehicles.h"
#include "sim/vehicles/ZedAxisVehicles.h"
#include "sim/water/WaterBlocks.h"
#include "sim/water/WaterSplash.h"
#include "streaming/KeloTwitch.h"
#include "ui/GameUI.h"
#include "ui/build/Panel_Recenter.h"
#include "ui/build/bars/Panel_Materials.h"
#include "ui/popups/PopUpWarning.h"
#include "ui/sandbox/Panel_SandboxResources.h"
#include "ui/sandbox/Panel_SandboxSettings.h"
#include "ui/sandbox/SandboxUI.h"
#include "ui/sandbox/events/EventEditor.h"
#include "ui/sandbox/shapes/Panel_SandboxEditCustomShapeTools.h"
#include "view/Cameras.h"
#include "view/PointsOfView.h"
#include "view/ScreenMessage.h"
#include "view/audio/AudioEmitters.h"

namespace {

constexpr float NewGapWidth = 12.0f;  // between the two banks of a new level

// An unknown theme is replaced by the default one.
void SelectTheme(const std::string& name) {
    ThemeStubs::Stub stub = ThemeStubs::GetStub(name);
    if (!stub) {
        const std::string& fallback = GameSettings::DefaultTheme();
        engine::LogWarning("Cannot find " + name + " in ThemeStubs so using default theme " + fallback);
        stub = ThemeStubs::GetStub(fallback);
    }
    Theme::m_Instance->m_ThemeStub = stub;
}

enum class Panels { All, Open };

// With Open, a panel that isn't active in the tree is skipped and keeps its old values. The lambda
// is generic because the two panels have different types.
void RefreshLevelPanels(Panels which) {
    const auto refresh = [&](auto& panel) {
        if (which == Panels::All || panel.Object().IsActiveInTree()) panel.RefreshProperties();
    };
    refresh(*GameUI::m_Instance->m_SandboxSettings);
    refresh(*GameUI::m_Instance->m_SandboxResources);
}

void NotifyLayoutLoaded() {
    GameUI::OnLayoutLoaded();
    GameStateManager::OnLayoutLoaded();
    GroupSelect::OnLayoutLoaded();
    Theme::OnLayoutLoaded();
    BridgeJointPlacement::OnLayoutLoaded();
    BridgeJointSelectors::OnLayoutLoaded();
    BridgeTrace::OnLayoutLoaded();
    GameUI::m_Instance->m_Materials->OnLayoutLoaded();
    GameUI::m_Instance->m_Recenter->OnLayoutLoaded();
    KeloTwitch::OnLayoutLoaded();
    HydraulicsController::OnLayoutLoaded();
}

void ShowNewLevel() {
    engine::WarmUpNewWorld();  // loading the level has taken long enough
    // The snapshot has to come first, since the next line takes its state as the saved level.
    // SetSavedLevel then compares the live level with that state and settles m_UnsavedChanges.
    SandboxUndo::SnapShot();
    Sandbox::SetSavedLevel(SandboxUndo::m_CurrentState->m_State);
    PointsOfView::OnLayoutLoaded();
    const GameState state = GameStateManager::GetState();
    if (state == GameState::SANDBOX) GameStateSandbox::FrameLevelBesideMenu();
    // Water properties and override colors are set here only if the level was opened in build
    // mode.
    if (state != GameState::BUILD) return;
    GameStateBuild::SetWaterProperties();
    GameStateBuild::SetOverrideColorsForBuildMode();
}

}  // namespace

void Sandbox::Init() {
    SandboxSelectionSet::Init();
    SandboxUI::Init();
    EventEditor::Init();
}

void Sandbox::UpdateManual() {
    SandboxInput::UpdateManual();
    SandboxItems::UpdateManual();
    SandboxUI::UpdateMousePointer();
    // Runs after input and items have been updated, so that the spawn transforms include the moves
    // of this frame.
    UpdateSpawnTransform();
    WaterBlocks::UpdateManual();
}

void Sandbox::UpdateSpawnTransform() {
    CustomShapes::UpdateSpawnTransform();
    Vehicles::UpdateSpawnTransform();
    ZedAxisVehicles::UpdateSpawnTransform();
}

void Sandbox::LateUpdateManual() {
    SandboxUndo::SyncSelection();
    SandboxItems::LateUpdateManual();
}

bool Sandbox::Open(const Layout& layout, const OpenLevelOptions& options) {
    // This check has to stay before Clear, because the old level can't be brought back after that.
    if (!layout || layout->m_ThemeStubKey.empty()) return false;
    Clear();
    BridgeCheat::m_ForceUnlimitedBudget = options.unlimitedBudget;
    BridgeCheat::m_ForceUnlimitedMaterial = options.unlimitedMaterial;
    Load(options.theme.empty() ? layout->m_ThemeStubKey : options.theme, layout, options.withBridge);
    ShowNewLevel();
    // Free the assets that only the previous level used. This starts after the new level has been shown, and
    // frees one asset per frame, so that no frame takes long.
    engine::CallAfterSeconds(nullptr, 0.5f, [] { engine::CallEveryFrame(nullptr, engine::FreeUnusedAsset); });
    return true;
}

void Sandbox::Clear() {
    RecoveryCopy::DeleteLevel();
    // If a run is still going on, record its result now, and don't restore the bridge when it ends.
    if (GameStateManager::GetState() == GameState::SIM) {
        GameStateSim::SaveResult();
        GameStateSim::m_SkipBridgeRestoreOnExit = true;
    }
    GameStateBuild::ClearFirstBreakEdge();
    SandboxSelectionSet::CancelSelection();
    EventEditor::Clear();
    Bridge::Clear();
    BridgeJoints::DestroyAll();
    TriggerCallbackManager::DestroyAll();
    Checkpoints::DestroyAll();
    CustomShapes::DestroyAll();
    Vehicles::DestroyAll();
    VehicleStopTriggers::DestroyAll();
    VehicleRestartPhases::DestroyAll();
    ZedAxisVehicles::Disable();
    ZedAxisVehicles::DestroyAll();
    HydraulicsPhases::DestroyAll();
    HydraulicsController::DestroyAll();
    Pillars::DestroyAll();
    Platforms::DestroyAll();
    Ramps::DestroyAll();
    Rocks::DestroyAll();
    SupportPillars::DestroyAll();
    FlyingObjects::DestroyAll();
    TerrainIslands::DestroyAll();
    WaterBlocks::DestroyAll();
    WaterSplash::DestroyAll();
    // This also empties the names, the hash, m_SavedLevel and m_LevelBeingSaved. A save of the old
    // level that is still being written then finds a different pointer in its callback and skips
    // OnSaved, so it can't give its name to the next level.
    ResetScopedState(StateScope::Level);
}

void Sandbox::Load(const std::string& themeName, Layout layoutData, bool loadBridge) {
    AudioEmitters::Clear();
    // The theme is selected before anything is built, because CreateRandomBookends asks Theme for
    // the prefabs of the banks.
    SelectTheme(themeName);
    if (layoutData) {
        SandboxLayout::DeserializeFromProxies(*layoutData, loadBridge);
        RefreshLevelPanels(Panels::Open);
    } else {
        // Banks that are already in the scene are adopted first. Only if that leaves the list of
        // terrains empty are two banks created, and only then are the default anchors added.
        RegisterBookendTerrains();
        if (TerrainIslands::m_Terrains.empty()) {
            CreateRandomBookends();
            CreateDefaultAnchors();
        }
    }
    // The hash has to be computed before the next line, which moves the pointer away and leaves
    // layoutData null. A level without a record gets an empty hash.
    m_CurrentLayoutHash = layoutData ? Utils::MD5HashFor(layoutData->SerializeWithoutBridgeBinary()) : "";
    m_CurrentLayoutData = std::move(layoutData);

    // Comes after the objects and m_CurrentLayoutData have been set, so that the listeners find
    // the new level and not the old one.
    NotifyLayoutLoaded();
    WorldBounds::CenterBetweenBookends();
    Cameras::AbortRecording();
    SandboxItems::ResolveOverlappingFloatingText();
    WaterBlocks::UpdateManual();
    // Reset at the end, so that whatever the steps above have flagged doesn't count as a change by
    // the player.
    m_UnsavedChanges = false;
}

// Nothing calls this at present.
void Sandbox::LoadLegacy(const SandboxLayoutData* layoutData) {
    SelectTheme(GameSettings::DefaultTheme());
    CreateRandomBookends();
    if (layoutData) {
        BridgeJoints::Deserialize(layoutData->m_BridgeJoints);
        BridgeEdges::Deserialize(layoutData->m_BridgeEdges);
    }
    RefreshLevelPanels(Panels::All);
    GameUI::OnLayoutLoaded();
    GameStateManager::OnLayoutLoaded();
    GroupSelect::OnLayoutLoaded();
    Theme::OnLayoutLoaded();
    BridgeJointPlacement::OnLayoutLoaded();
    BridgeTrace::OnLayoutLoaded();
    GameUI::m_Instance->m_Materials->OnLayoutLoaded();
    KeloTwitch::OnLayoutLoaded();
}

void Sandbox::StartNewSandbox(const std::string& themeName) {
    Clear();
    // The timeline is created before ShowNewLevel takes its snapshot, so that it belongs to the
    // starting state of the new level.
    EventTimelines::CreateTimeline();
    // The null record makes Load take its branch with the default banks. There is no stored bridge
    // to build, hence false.
    Load(themeName, nullptr, false);
    ShowNewLevel();
    TerrainIslands::UpdateOutlines();
    ScreenMessage::m_TopLeft->UnpinMessage();
    // Without a record, Load refreshes neither panel. Both are refreshed here, even while hidden.
    RefreshLevelPanels(Panels::All);
}

// The bridge's physics, colors and transforms are reset first, then each manager puts back its own
// objects. Another kind of object that a run changes would need its call here too.
void Sandbox::Restore() {
    BridgePhysics::Reset();
    BridgeEdges::SetDefaultColors();
    BridgeEdges::UpdateTransforms();
    CustomShapes::Restore();
    Vehicles::Restore();
    ZedAxisVehicles::Restore();
    TriggerCallbackManager::Restore();
    VehicleStopTriggers::Restore();
    Checkpoints::Restore();
    EventTimelines::Restore();
}

engine::AsyncSave Sandbox::Save(const std::string& filename, const std::string& displayName) {
    // Closing the tools for custom shapes removes pins and anchors outside the outline. They aren't saved.
    Panel_SandboxEditCustomShapeTools& tools = *GameUI::m_Instance->m_SandboxEditCustomShapeTools;
    if (tools.Object().IsActiveInTree()) tools.ExitCustomShapeEditToolsMode();
    // An unfinished drag or edit is completed before anything is serialized, so that the file and
    // m_LevelBeingSaved both contain its result.
    SandboxInput::FinalizeDrag();
    SandboxUndo::FinishEdit();
    const engine::AsyncSave saving = SandboxLayout::Save(filename, displayName);
    // Taken in the same call that starts the write, before the player can edit again. The pointer
    // also identifies this save: a second Save replaces m_LevelBeingSaved, so the callback of the
    // first one finds a mismatch and does nothing.
    const Layout level = SandboxLayout::SerializeToProxies();
    m_LevelBeingSaved = level;
    // The callback may run after Save has returned, so it captures copies of both names and of the
    // level. The static m_LevelBeingSaved isn't captured but read when the callback runs.
    return saving.Then([=](engine::FileResult result) {
        if (!result) return PopUpWarning::Display(FileErrors::DescribeFailedSave(displayName, result));
        // Ignore this save if the player has meanwhile left the level or saved it again.
        if (m_LevelBeingSaved == level) OnSaved(filename, displayName);
    });
}

void Sandbox::OnSaved(const std::string& filename, const std::string& displayName) {
    RecoveryCopy::DeleteLevel();
    // If the level was opened from a copy that had outlived the game, the copy isn't needed any more.
    if (RecoveryCopy::IsCopy(m_CurrentLayoutName))
        SandboxLayout::Delete(m_CurrentLayoutFileName, m_CurrentLayoutName);
    // The names may change only after the check above, which needs the old ones to find the copy.
    m_CurrentLayoutFileName = filename;
    m_CurrentLayoutName = displayName;
    // Passes the level as it was when the save began, not as it is now. Edits made while the file
    // was being written therefore still count as unsaved.
    SetSavedLevel(m_LevelBeingSaved);
    ScreenMessage::Show(ScreenMessageLocation::TOP_LEFT, Localize::Get("UI_SAVING_LEVEL", displayName), 1.0f);
}

void Sandbox::SetSavedLevel(Layout level) {
    // The parameter is a copy of the shared pointer, so RefreshUnsavedChanges can pass
    // m_SavedLevel itself.
    m_SavedLevel = std::move(level);
    // Without a saved level everything counts as unsaved, and the null pointer isn't dereferenced.
    // Otherwise the serialized bytes decide: if the player moves something and then puts it back
    // exactly, the level counts as saved again. Each call serializes the whole level, which makes
    // it costlier than setting the flag.
    m_UnsavedChanges = !m_SavedLevel || SandboxLayout::SerializeToProxies()->SerializeBinary() !=
                                            m_SavedLevel->SerializeBinary();
    if (!m_UnsavedChanges) RecoveryCopy::DeleteLevel();
}

void Sandbox::DiscardUnsavedChanges() {
    // m_SavedLevel stays as it is, so a later RefreshUnsavedChanges compares again and can set the
    // flag back to true.
    m_UnsavedChanges = false;
    RecoveryCopy::DeleteLevel();
}

void Sandbox::OnBridgeChanged() {
    BridgeCheat::OnBridgeChanged();
    // Raises the flag without comparing, so it is set even if the bridge ends up as it was saved.
    // The next SetSavedLevel corrects that. In other game modes a change of the bridge doesn't
    // touch the flag.
    if (GameManager::GetGameMode() == GameMode::SANDBOX) m_UnsavedChanges = true;
}

// Nothing calls this at present.
std::string Sandbox::GetCurrentLayoutFilename() {
    return SandboxLayout::AddFileExtension(m_CurrentLayoutName);
}

void Sandbox::LoadLayout(const std::string& layoutFilename, const std::string& displayName) {
    // Both callbacks capture displayName by copy, because they may run some frames later, when the
    // caller's string no longer exists.
    SandboxLayout::LoadAsync(
        SandboxLayout::GetSavePath(), layoutFilename, displayName,
        [displayName](const std::string& filename, Layout data) {
            OnLoadAsyncComplete(filename, displayName, std::move(data));
        },
        [displayName](engine::FileResult result) {
            PopUpWarning::Display(FileErrors::DescribeFailedOpen(displayName, result));
        });
}

void Sandbox::OnLoadAsyncComplete(const std::string& layoutFilename, const std::string& displayName,
                                  Layout data) {
    if (!data) return engine::LogWarning("Could not load Sandbox Layout: " + layoutFilename);
    // The names are set only after Open. If Open throws, the incomplete level has no name, so saving it can't
    // overwrite the old level or the new one.
    if (!Open(data, {.withBridge = true}))
        return PopUpWarning::Display(FileErrors::DescribeFailedOpen(displayName, FileErrors::Damaged));
    m_CurrentLayoutFileName = layoutFilename;
    m_CurrentLayoutName = displayName;
}

// Serves both Load, when there is no record, and CreateRandomBookends, when the theme has no
// prefabs for banks. Terrain of other types in the scene is left alone.
void Sandbox::RegisterBookendTerrains() {
    for (TerrainIsland* terrain : engine::Scene::FindAll<TerrainIsland>()) {
        if (!terrain->IsBookend()) continue;
        TerrainIslands::Register(*terrain);
        terrain->Object().SetParent(&SandboxItems::GetSandboxContainerTransform());
    }
}

void Sandbox::CreateRandomBookends() {
    constexpr TerrainIslandType Bookend = TerrainIslandType::Bookend;
    if (Theme::GetNumTerrainIslandPrefabs(Bookend) == 0) return RegisterBookendTerrains();
    const int left = Theme::GetRandomBookendVariant();
    // Leaves out the variant chosen for the left side, so that the two banks differ where the
    // theme has several.
    const int right = Theme::GetRandomBookendVariantWithExclusion(left);
    TerrainIslands::CreateTerrain(Theme::GetTerrainIslandPrefab(Bookend, left), {});
    // If the theme has only one kind of bank, both sides use it.
    const engine::SceneObject* other = Theme::GetBestTerrainIslandPrefabMatch(Bookend, right);
    // The left bank is at the origin and this one at x = 12, so the gap lies between them. Flip
    // turns it to face the other way. If no terrain was created, there is nothing to flip.
    if (TerrainIsland* bank = TerrainIslands::CreateTerrain(other, {NewGapWidth, 0.0f})) bank->Flip();
    // Has to follow Flip, so that the shapes match the final placement of both banks.
    TerrainIslands::UpdatePolygonShapes();
}

void Sandbox::CreateDefaultAnchors() {
    // These are the x positions that CreateRandomBookends gives to the banks, 0 and 12. Both
    // places use NewGapWidth, so the anchors stay with the banks if the gap is changed. Each
    // anchor gets an id of its own.
    for (const float x : {0.0f, NewGapWidth})
        BridgeJoints::CreateAnchor({x, TerrainIslands::DEFAULT_HEIGHT}, Utils::GenerateUniqueId());
}
