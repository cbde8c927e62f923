#pragma once

#include <string>
#include <utility>
#include <vector>

#include "level/objects/LevelObjects.h"
#include "records/sim/WaterBlockProxy.h"
#include "sim/water/WaterBlock.h"

// The water of the level, with a WaterBlock for each gap in the terrain. The terrain to the left of a gap
// stores the height of its water. Blocks that aren't needed at the moment stay in the list, inactive.
class WaterBlocks : public LevelObjects<WaterBlock> {
  public:
    static constexpr float MIN_HEIGHT = 0.25f;
    static constexpr float MIN_WIDTH = 0.05f;
    static constexpr float DEFAULT_HEIGHT = 3.0f;
    // Least distance from the surface to the lower bank.
    static constexpr float MAX_DISTANCE_BELOW_TERRAIN = 0.5f;

    static inline std::vector<WaterBlock*>& m_WaterBlocks = m_All;

    static void UpdateManual();  // adapts the blocks to the current gaps, and boats to them
    static WaterBlock* CreateWaterBlock(const engine::SceneObject* prefab) { return Create(prefab, {}, {}); }
    // Places the water of the gap between `startX` and `endX`, to the right of `edgeStartTerrain`. Reuses the
    // block at `index` if there is one.
    static WaterBlock* CreateDynamicWaterBlock(size_t index, TerrainIsland& edgeStartTerrain, float startX,
                                               float endX);
    static void DestroyWaterBlock(WaterBlock* waterBlock);
    static void DisableAll();

    // Ignores the outer banks.
    static TerrainIsland* GetFurthestRightTerrainThatContainsPoint(engine::Vector3 pos);
    static WaterBlock* PositionInWater(engine::Vector3 pos);
    static WaterBlock* GetWaterBlockThatIntersectsVerticalLine(float x);
    static float GetWaterHeightForTerrainRightEdge(const TerrainIsland* terrain);

    static void AddToSimulation();  // WaterBlocksPhysics.cpp
    static void StartSimulation();
    static void ResetRipples();
    static void CreateWave(float x, float force);

    static void SetColor(engine::Color color);
    static void SetWaveHeight(float height);
    static void Hide(bool hidden);
    static void RebuildMesh();
    static void UpdateRulers();
    static void DisableRulers();

    static WaterBlockProxy MakeProxy(const WaterBlock& waterBlock);
    static WaterBlock* CreateWaterBlockFromProxy(const WaterBlockProxy& proxy);
    static void ApplyProxyToWaterBlock(WaterBlock& waterBlock, const WaterBlockProxy& proxy);
    static std::vector<WaterBlockProxy> Serialize() { return MakeProxies(MakeProxy); }
    static void Deserialize(const std::vector<WaterBlockProxy>& proxies);  // replaces all existing blocks
    // The water of closed gaps, which returns when they open again. Each record comes with the undo id of the
    // ground to its left.
    using HiddenWater = std::vector<std::pair<WaterBlockProxy, std::string>>;
    static HiddenWater SerializeHidden();
    static void DeserializeHidden(const HiddenWater& records);
};
