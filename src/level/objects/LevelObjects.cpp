/*
 * Helpers for building level objects from records that may be damaged: they look up templates,
 * preload meshes, check numbers and limit sizes. Each failed check logs a warning or returns
 * false, so the caller can skip one record and go on with the rest.
 */
#include "level/objects/LevelObjects.h"

#include <cmath>
#include <string>
#include <utility>

#include "engine/core/Log.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Renderer.h"
#include "foundation/Prefabs.h"

engine::SceneObject* FindPrefabOfRecord(std::string_view prefabName) {
    engine::SceneObject* prefab = Prefabs::Instance().Find(prefabName);
    if (!prefab)
        engine::LogWarning("Could not find prefab " + std::string(prefabName) + " in Prefab Dictionary");
    return prefab;
}

void PreloadMeshes(const engine::SceneObject& object) {
    if (!engine::HasWindow()) return;
    object.VisitBelow<engine::MeshRenderer>([](const engine::MeshRenderer& renderer) { renderer.Preload(); });
}

bool AcceptRecord(bool isIntact, std::string_view kind) {
    if (!isIntact) engine::LogWarning("Skipped a damaged " + std::string(kind));
    return isIntact;
}

bool IsSane(float value) {
    constexpr float MaxCoordinate = 1e6f;  // far beyond any level; the comparison is also false for NaN
    // Infinity fails as well, and the absolute value makes the limit hold for negative numbers.
    return std::fabs(value) <= MaxCoordinate;
}

bool IsSane(engine::Vector3 value) {
    return IsSane(value.x) && IsSane(value.y) && IsSane(value.z);
}

bool IsSane(const std::vector<engine::Vector2>& points) {
    // An empty list passes.
    return std::ranges::all_of(points,
                               [](engine::Vector2 point) { return IsSane(point.x) && IsSane(point.y); });
}

bool SizeQuota::TryUse(float size) {
    // With a usual size of 20, a size of 50 takes 30 from the quota and a size of 15 takes
    // nothing. NaN also counts as no excess, so callers have to check for it separately.
    const float excess = size > m_UsualSize ? size - m_UsualSize : 0.0f;
    // An object without excess passes even when nothing remains. A refused one takes nothing, so a
    // smaller one may still fit.
    if (excess <= m_Remaining) {
        m_Remaining -= excess;
        return true;
    }
    if (!std::exchange(m_HasWarned, true))
        engine::LogWarning("Skipped more " + std::string(m_Kind) + " than a level can hold");
    return false;
}
