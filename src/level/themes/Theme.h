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

// The theme of the loaded level: has the templates of its terrain, and sets up sky, lights and ambient sound.
class Theme : public engine::Component {
    FIELDS(Theme)
    static inline engine::Ref<Theme> m_Instance;
    static inline bool m_GreenScreen = false;
    static constexpr engine::Color m_GreenScreenColor = engine::Color::FromBytes(0, 177, 64);

    std::shared_ptr<const ThemeStub> m_ThemeStub;
    engine::Ref<engine::SceneObject> m_CurrentLevel, m_PrevLevel, m_NextLevel;  // for ThemeTransition
    engine::Ref<engine::Light> m_SunLight, m_BridgeLight, m_BuildModeLight;
    std::shared_ptr<const engine::PostProcessingProfile> m_BuildModePostProcessingProfile;
    // Planes behind and in front of the level. Ships and aircraft are only drawn between them.
    engine::Ref<engine::SceneObject> m_CuttingPlaneNorth, m_CuttingPlaneSouth;

    void Created() override;
    void Started() override;

    static const ThemeStub& Stub();  // an empty theme if no level was loaded yet

    static int GetNumTerrainIslandPrefabs(TerrainIslandType type);
    static engine::SceneObject* GetTerrainIslandPrefab(TerrainIslandType type, int index);
    static int GetTerrainPrefabIndex(TerrainIslandType type, std::string_view name);  // -1 if there is none
    // Falls back to the first template if `index` is out of range.
    static engine::SceneObject* GetBestTerrainIslandPrefabMatch(TerrainIslandType type, int index);
    // The two GetRandomBookendVariant functions return -1 if there is no such bank.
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
