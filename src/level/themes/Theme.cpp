/*
 * Applies the loaded theme to the scene's sky, lights, sound and background, and looks up its
 * terrain templates. The settings come from Stub(), which falls back to an empty theme, so that
 * lookups then find no templates. OnLayoutLoaded has to run after the level's terrain was created,
 * because the first piece in the list decides the sky. It leaves sun and bridge light off or
 * untouched; the two lighting functions then choose which lights are on.
 */
#include "level/themes/Theme.h"

#include <algorithm>
#include <span>

#include "bridge/actuators/BridgeSprings.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/content/FieldValues.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/PostProcessing.h"
#include "engine/render/Sky.h"
#include "foundation/GameStateManager.h"
#include "foundation/Localize.h"
#include "foundation/utils/UtilsNumbers.h"
#include "level/terrain/TerrainIslands.h"
#include "level/themes/ThemeAudio.h"
#include "ui/GameUI.h"
#include "ui/sandbox/Panel_SandboxSettings.h"
#include "view/Cameras.h"
#include "view/GameUIBase.h"
#include "view/audio/AudioMixerManager.h"

using engine::SceneObject;

FIELDS_OF(Theme, m_ThemeStub, m_CurrentLevel, m_PrevLevel, m_NextLevel, m_SunLight, m_BridgeLight,
          m_BuildModeLight, m_BuildModePostProcessingProfile, m_CuttingPlaneNorth, m_CuttingPlaneSouth)

namespace {

// A theme may have several skies, with different mountains. The variant of the level's left bank decides
// which of them is used, so a level always has the same sky.
const engine::SkyLook& SkyOfLevel() {
    const ThemeStub& theme = Theme::Stub();
    if (TerrainIslands::m_Terrains.empty()) return theme.m_GameSkyMaterial;
    // A negative index is raised to 0, since the cast to size_t below would turn it into a huge
    // number.
    const int bank =
        std::max(0, TerrainIslands::MakeProxy(*TerrainIslands::m_Terrains.front()).m_VariantIndex);
    // Choice 0 is the main sky, and the others are shifted by one. With two alternatives, bank 4
    // gives 4 % 3 = 1 and so m_OtherSkies[0]. Adding a sky to a theme changes the divisor, and
    // with it the sky of existing levels.
    const size_t choice = static_cast<size_t>(bank) % (theme.m_OtherSkies.size() + 1);
    return choice == 0 ? theme.m_GameSkyMaterial : theme.m_OtherSkies[choice - 1];
}

// The span refers to the theme's own lists and must not outlive them. It is empty if the theme has
// no templates or the type is neither of the two.
std::span<const TerrainTemplate> PrefabsOf(TerrainIslandType type) {
    const engine::LazyAsset<TerrainTemplates>& templates = Theme::Stub().m_TerrainTemplates;
    if (templates && type == TerrainIslandType::Bookend) return templates->m_BookendPrefabs;
    if (templates && type == TerrainIslandType::Middle) return templates->m_MiddleIslandPrefabs;
    return {};
}

void ShowSky(bool shown) {
    if (Cameras::m_Instance && Cameras::m_Instance->m_GradientSky)
        Cameras::m_Instance->m_GradientSky->m_IsDrawn = shown;
}

void SetLightActive(engine::Light* light, bool on) {
    if (light) light->Object().SetActive(on);
}

// Leaves out the rotation, which RefreshLights sets for the sun alone.
void CopyLight(const ThemeLight& from, engine::Light& to) {
    to.m_Color = from.m_Color;
    to.m_Intensity = from.m_Intensity;
}

}  // namespace

// The static functions reach the lights through m_Instance, so they act on the theme that was
// created last.
void Theme::Created() {
    m_Instance = this;
}

void Theme::Started() {
    if (!GameUI::m_Instance) return;
    Panel_SandboxSettings& settings = *GameUI::m_Instance->m_SandboxSettings;
    settings.PopulateThemeDropdown();
    if (settings.Object().IsActiveInTree()) settings.RefreshProperties();
}

const ThemeStub& Theme::Stub() {
    // Static because the function returns a reference, which has to stay valid after the call.
    static const ThemeStub plain;
    return m_Instance && m_Instance->m_ThemeStub ? *m_Instance->m_ThemeStub : plain;
}

std::string Theme::GetDisplayName() {
    return Localize::Get(Stub().m_DisplayNameLocID);
}

int Theme::GetNumTerrainIslandPrefabs(TerrainIslandType type) {
    return static_cast<int>(PrefabsOf(type).size());
}

SceneObject* Theme::GetTerrainIslandPrefab(TerrainIslandType type, int index) {
    // Checked before the cast to size_t and before Get(), so a bad index neither wraps around nor
    // loads a template.
    if (index < 0 || index >= GetNumTerrainIslandPrefabs(type)) return nullptr;
    return PrefabsOf(type)[static_cast<size_t>(index)].Get();
}

int Theme::GetTerrainPrefabIndex(TerrainIslandType type, std::string_view name) {
    const std::span<const TerrainTemplate> prefabs = PrefabsOf(type);
    // Both passes share this comparison and differ only in the getter. Entries for which the
    // getter gives null are skipped, and among equal names the first one wins.
    const auto find = [&](auto get) {
        const auto found = std::ranges::find_if(prefabs, [&](const TerrainTemplate& prefab) {
            const SceneObject* original = (prefab.*get)();
            return original && original->name == name;
        });
        return found == prefabs.end() ? -1 : static_cast<int>(found - prefabs.begin());
    };
    // The template of a piece that stands in the level has been read.
    const int index = find(&TerrainTemplate::GetIfLoaded);
    // Only if no loaded template has the name does the second pass load the others, one by one
    // until one matches. An unknown name therefore loads the whole list.
    return index >= 0 ? index : find(&TerrainTemplate::Get);
}

SceneObject* Theme::GetBestTerrainIslandPrefabMatch(TerrainIslandType type, int index) {
    SceneObject* exact = GetTerrainIslandPrefab(type, index);
    // Still null if the theme has no template of this type at all, so callers have to check.
    return exact ? exact : GetTerrainIslandPrefab(type, 0);
}

int Theme::GetRandomBookendVariant() {
    const size_t count = PrefabsOf(TerrainIslandType::Bookend).size();
    return count == 0 ? -1 : static_cast<int>(Utils::RandomIndex(count));
}

int Theme::GetRandomBookendVariantWithExclusion(int excluded) {
    // With a single bank the loop below would never end if that bank is the excluded one.
    if (PrefabsOf(TerrainIslandType::Bookend).size() < 2) return -1;
    // Starting with the excluded value forces at least one draw. If `excluded` is no valid index,
    // such as -1, the first draw is taken.
    int variant = excluded;
    while (variant == excluded) variant = GetRandomBookendVariant();
    return variant;
}

void Theme::OnLayoutLoaded() {
    const GameState state = GameStateManager::GetState();
    if (engine::Sky* sky = Cameras::m_Instance->m_GradientSky) sky->m_Look = SkyOfLevel();
    if (state != GameState::BUILD) {
        // This switches off sun and bridge light during SIM as well, so EnableSimModeLighting has
        // to come after it.
        m_Instance->RefreshLights();
        Cameras::SetThemePostProcessingProfile(Stub().m_PostProcessingProfile);
    }
    if (state == GameState::SIM) {
        BridgeEdges::EnableJointCaps();
        Pistons::EnablePinions();
    }
    if (state == GameState::BUILD || state == GameState::SANDBOX) TerrainIslands::DisableLights();
    // While the player builds, the new level's sliders have to be there at once.
    if (state != GameState::BUILD) {
        Pistons::HideAllUI();
        BridgeSprings::HideAllUI();
    }
    if (state == GameState::SANDBOX)
        BridgeJoints::MakeGreyScale();
    else
        BridgeJoints::MakeDefaultColor();
}

// Takes over the theme's lights. Leaves sun and bridge light switched off.
void Theme::RefreshLights() {
    const ThemeStub& stub = Stub();
    if (m_SunLight) {
        CopyLight(stub.m_SunLight, *m_SunLight);
        m_SunLight->GetTransform().SetRotation(stub.m_SunLight.m_Rotation);
    }
    // Without a bridge light in the theme, the previous colour and intensity remain, but they
    // don't show: EnableSimModeLighting then keeps the light off.
    if (m_BridgeLight && stub.m_BridgeLight) CopyLight(*stub.m_BridgeLight, *m_BridgeLight);
    SetLightActive(m_BridgeLight, false);
    SetLightActive(m_SunLight, false);
}

void Theme::EnableBuildModeLighting() {
    SetLightActive(m_Instance->m_BuildModeLight, true);
    SetLightActive(m_Instance->m_SunLight, false);
    SetLightActive(m_Instance->m_BridgeLight, false);
}

void Theme::EnableSimModeLighting() {
    // Has to come first, because it switches off the two lights that are switched on below.
    m_Instance->RefreshLights();
    SetLightActive(m_Instance->m_BuildModeLight, false);
    SetLightActive(m_Instance->m_SunLight, true);
    SetLightActive(m_Instance->m_BridgeLight, Stub().m_BridgeLight.has_value());
}

void Theme::EnableSky() {
    ShowSky(true);
}

void Theme::DisableSky() {
    ShowSky(false);
}

void Theme::EnablePostProcessing() {
    Cameras::EnableThemePostProcessing(Stub().m_PostProcessingProfile);
}

void Theme::GreenScreenOn() {
    ShowSky(false);
    Cameras::MainCamera()->m_BackgroundColor = m_GreenScreenColor;
}

// Goes back to the build mode's background and a visible sky, whatever was set before
// GreenScreenOn.
void Theme::GreenScreenOff() {
    ShowSky(true);
    Cameras::MainCamera()->m_BackgroundColor = GameUIBase::m_Instance->m_BuildModeBackgroundColor;
}

void Theme::PlayAmbientAudio() {
    ThemeAudio::Play(Stub().m_AmbientAudio);
}

void Theme::StopAmbientAudio() {
    ThemeAudio::Stop();
    // Otherwise a stop after MuffleAmbientAudio would leave the lowpass on for later sounds.
    AudioMixerManager::SetSFXLowpassLevel(false, 0.0f);
}

void Theme::MuffleAmbientAudio() {
    AudioMixerManager::SetSFXLowpassLevel(true, 0.1f);
}

void Theme::UnmuffleAmbientAudio() {
    AudioMixerManager::SetSFXLowpassLevel(false, 0.5f);
}
