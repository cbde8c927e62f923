#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"
#include "level/themes/ThemeStub.h"
#include "records/level/TerrainIslandType.h"

namespace engine {
class Light;
}

// The theme in use: it hands out its pieces of ground, and sets the sky and the lights.
class Theme : public engine::Component {
    FIELDS(Theme)
    static inline engine::Ref<Theme> m_Instance;
    static inline bool m_GreenScreen = false;
    static constexpr engine::Color m_GreenScreenColor = engine::Color::FromBytes(0, 177, 64);

    std::shared_ptr<const ThemeStub> m_ThemeStub;
    engine::Ref<engine::SceneObject> m_CurrentLevel, m_PrevLevel, m_NextLevel;  // for ThemeTransition
    engine::Ref<engine::Light> m_SunLight, m_BridgeLight, m_BuildModeLight;
    std::shared_ptr<const engine::PostProcessingProfile> m_BuildModePostProcessingProfile;
    // Behind and in front of the level: ships and aircraft are seen only between the two.
    engine::Ref<engine::SceneObject> m_CuttingPlaneNorth, m_CuttingPlaneSouth;

    void Created() override;
    void Started() override;

    static const ThemeStub& Stub();  // a plain one while no level was loaded

    static int GetNumTerrainIslandPrefabs(TerrainIslandType type);
    static engine::SceneObject* GetTerrainIslandPrefab(TerrainIslandType type, int index);
    static int GetTerrainPrefabIndex(TerrainIslandType type, std::string_view name);  // or -1, as below
    static engine::SceneObject* GetBestTerrainIslandPrefabMatch(TerrainIslandType type, int index);
    static int GetRandomBookendVariant();
    static int GetRandomBookendVariantWithExclusion(int excluded);

    static void OnLayoutLoaded();
    static void EnableSky();
    static void DisableSky();
    static void EnablePostProcessing();
    static void EnableBuildModeLighting();
    static void EnableSimModeLighting();
    static void GreenScreenOn();
    static void GreenScreenOff();

    static void PlayAmbientAudio();
    static void StopAmbientAudio();
    static void MuffleAmbientAudio();
    static void UnmuffleAmbientAudio();

    static std::string GetDisplayName();
    static engine::Color GetDefaultCustomShapeColor() { return Stub().m_CustomShapeDefaultColor; }

  private:
    void RefreshLights();
};
