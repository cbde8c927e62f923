#pragma once

#include <span>
#include <vector>

#include "engine/math/Quaternion.h"
#include "engine/scene/Ref.h"
#include "foundation/ScopedState.h"
#include "records/level/TerrainIslandProxy.h"

class TerrainIsland;
namespace engine {
class SceneObject;
}
namespace KeloPhysics {
struct PolygonShape;
}

// All banks and islands of the level, in the order of their creation. Creates them and converts them to
// records and back.
class TerrainIslands {
  public:
    static constexpr float DEFAULT_HEIGHT = 5.0f;  // height of the surface of terrain that was not raised
    static constexpr float MIN_X = -125.0f;
    static constexpr float MAX_X = 125.0f;
    static float MAX_HEIGHT();  // limit of TerrainIsland::m_HeightAdded
    static float MAX_BOOKEND_SEPARATION();

    static inline LevelScoped<std::vector<TerrainIsland*>> m_Terrains{};
    static inline bool m_Hide = false;  // hides the terrain during runs

    static TerrainIsland* CreateTerrain(const engine::SceneObject* prefab, engine::Vector3 position,
                                        engine::Quaternion rotation = {});
    static void Register(TerrainIsland& terrain);
    static void DestroyTerrain(TerrainIsland& terrain);
    static void DestroyAll();
    static void DestroyBookends();

    static TerrainIsland* GetLeftTerrain();
    static TerrainIsland* GetRightTerrain();
    static float DistanceBetweenBookends();  // the largest float if a bank is missing
    static engine::Vector3 GetAveragePositionOfBookendSpawnPoints();
    static int GetNumMiddleIslands();

    static bool OverlapsPolygonShape(const KeloPhysics::PolygonShape& shape);
    // Whether any of the shapes reaches further down into the ground than `depth`.
    static bool OverlapsDeeperThan(float depth, std::span<const KeloPhysics::PolygonShape> shapes);
    // Lists islands before banks. The result is valid until the next call.
    static const std::vector<TerrainIsland*>& GetTerrainsThatOverlapPolygonShape(
        const KeloPhysics::PolygonShape& shape);
    static TerrainIsland* FindAtX(float x);  // the ground at `x`, or null
    static void UpdatePolygonShapes();
    static void UpdateOutlines();
    static void DisableOutlines();
    static void EnableLights();
    static void DisableLights();
    static void Hide(bool hidden);
    static void AddToSimulation();

    static TerrainIslandProxy MakeProxy(const TerrainIsland& terrain);
    static std::vector<TerrainIslandProxy> Serialize();
    static void Deserialize(const std::vector<TerrainIslandProxy>& proxies);
    static TerrainIsland* CreateTerrainFromProxy(const TerrainIslandProxy& proxy);
    static void ApplyProxyToTerrain(TerrainIsland& terrain, const TerrainIslandProxy& proxy);
};
