#include "level/themes/Theme.h"

#include "engine/content/FieldValues.h"
#include "engine/render/Light.h"
#include "foundation/Localize.h"
#include "foundation/utils/UtilsNumbers.h"

using engine::SceneObject;

FIELDS_OF(Theme, m_ThemeStub, m_CurrentLevel, m_PrevLevel, m_NextLevel, m_SunLight, m_BridgeLight,
          m_BuildModeLight, m_CuttingPlaneNorth, m_CuttingPlaneSouth)

namespace {

std::span<const engine::Ref<SceneObject>> PrefabsOf(TerrainIslandType type) {
    if (type == TerrainIslandType::Bookend) return Theme::Stub().m_BookendPrefabs;
    if (type == TerrainIslandType::Middle) return Theme::Stub().m_MiddleIslandPrefabs;
    return {};
}

}  // namespace

void Theme::Created() {
    m_Instance = this;
}

void Theme::Started() {}

const ThemeStub& Theme::Stub() {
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
    if (index < 0 || index >= GetNumTerrainIslandPrefabs(type)) return nullptr;
    return PrefabsOf(type)[static_cast<size_t>(index)];
}

int Theme::GetTerrainPrefabIndex(TerrainIslandType type, std::string_view name) {
    for (int i = 0; i < GetNumTerrainIslandPrefabs(type); i++)
        if (const SceneObject* prefab = GetTerrainIslandPrefab(type, i); prefab && prefab->name == name)
            return i;
    return -1;
}

SceneObject* Theme::GetBestTerrainIslandPrefabMatch(TerrainIslandType type, int index) {
    SceneObject* exact = GetTerrainIslandPrefab(type, index);
    return exact ? exact : GetTerrainIslandPrefab(type, 0);
}

int Theme::GetRandomBookendVariant() {
    const size_t count = Stub().m_BookendPrefabs.size();
    return count == 0 ? -1 : static_cast<int>(Utils::RandomIndex(count));
}

int Theme::GetRandomBookendVariantWithExclusion(int excluded) {
    if (Stub().m_BookendPrefabs.size() < 2) return -1;
    int variant = excluded;
    while (variant == excluded) variant = GetRandomBookendVariant();
    return variant;
}
