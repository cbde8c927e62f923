#include "bridge/Bridge.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/platform/Quality.h"
#include "engine/render/Camera.h"
#include "engine/render/Sky.h"
#include "foundation/scene/Visibility.h"
#include "foundation/utils/UtilsColors.h"
#include "foundation/utils/UtilsLayers.h"
#include "game/build/GameStateBuild.h"
#include "level/objects/Pillars.h"
#include "level/shapes/CustomShapes.h"
#include "level/terrain/TerrainIslands.h"
#include "level/themes/Theme.h"
#include "progress/Profile.h"
#include "sim/vehicles/ZedAxisVehicles.h"
#include "sim/water/WaterBlocks.h"
#include "view/Cameras.h"
#include "view/GameUIBase.h"

// The part of GameStateBuild for the look of the level: the landscape is drawn without color, like on paper,
// so that the bridge stands out.

namespace {

// Only the main camera's picture loses its color, so that camera draws the landscape, and others draw the
// rest.
void SetBuildCullingMasks() {
    using namespace Utils;
    constexpr uint32_t Landscape = SCENEGEO_LAYER_MASK | SCENEGEOSTATIC_LAYER_MASK |
                                   CUSTOM_SHAPE_PIN_LAYER_MASK | TERRAIN_LAYER_MASK | WATER_LAYER_MASK |
                                   SKY_LAYER_MASK;
    constexpr uint32_t Rest =
        ~(Landscape | OUTLINE_LAYER_MASK | BRIDGE_PREVIEW_LAYER_MASK | RENDER_LAST_LAYER_MASK);
    Cameras::SetCullingMasks(Landscape, OUTLINE_LAYER_MASK, Rest);
    // Only runs are recorded for replays.
    Cameras::ReplayCamera()->m_CullingMask = {0};
}

}  // namespace

void GameStateBuild::DoActionsRegardlessOfTransition() {
    SetBuildCullingMasks();
    SetVisible(GameUIBase::m_Grid, Profile::m_GridEnabled);
    Cameras::EnableDesaturationPostFX();
    BridgeJoints::MakeDefaultColor();
    Cameras::EnableThemePostProcessing(Theme::m_Instance->m_BuildModePostProcessingProfile);
    Cameras::TurnOffMSAA();
    Theme::EnableBuildModeLighting();
    TerrainIslands::DisableLights();
    SetOverrideColorsForBuildMode();
    engine::Sky::SetAmbient(Utils::RGBToColor(130.0f, 130.0f, 130.0f));
    SetWaterProperties();
    ShowFirstBreak();
}

void GameStateBuild::DoActionsWhenTransitionCompleted() {
    DoActionsRegardlessOfTransition();
    Bridge::UnHideAllUI();
    Theme::DisableSky();
    ZedAxisVehicles::Enable();
    engine::Quality::SetShadows(false);
}

void GameStateBuild::SetWaterProperties() {
    WaterBlocks::SetColor(GameUIBase::m_Instance->m_BuildModeWaterColor);
    WaterBlocks::SetWaveHeight(0.0f);
}

void GameStateBuild::SetOverrideColorsForBuildMode() {
    CustomShapes::OverrideColor({0.0f, 0.0f, 1.0f});
    Pillars::OverrideColor(m_PillarTopColorInBuildMode, m_PillarColorInBuildMode);
}
