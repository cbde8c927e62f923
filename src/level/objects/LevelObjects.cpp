#include "level/objects/LevelObjects.h"

#include <cmath>
#include <string>

#include "engine/core/Log.h"
#include "foundation/Prefabs.h"

engine::SceneObject* FindPrefabOfRecord(std::string_view prefabName) {
    engine::SceneObject* prefab = Prefabs::Instance().Find(prefabName);
    if (!prefab)
        engine::LogWarning("Could not find prefab " + std::string(prefabName) + " in Prefab Dictionary");
    return prefab;
}

bool AcceptRecord(bool isSound, std::string_view kind) {
    if (!isSound) engine::LogWarning("Skipped a damaged " + std::string(kind));
    return isSound;
}

bool IsSane(float value) {
    constexpr float FarBeyondAnyLevel = 1e6f;
    return std::fabs(value) <= FarBeyondAnyLevel;
}

bool IsSane(engine::Vector3 value) {
    return IsSane(value.x) && IsSane(value.y) && IsSane(value.z);
}

bool IsSane(const std::vector<engine::Vector2>& points) {
    return std::all_of(points.begin(), points.end(),
                       [](engine::Vector2 point) { return IsSane(point.x) && IsSane(point.y); });
}
