#pragma once

#include "level/objects/LevelObjects.h"
#include "records/sim/WaterBlockProxy.h"
#include "sim/water/WaterBlock.h"

// The water of the level: a block in every gap of the terrain. Each piece of terrain remembers how high it
// stands on its right. Blocks that no gap needs stay listed, switched off.
class WaterBlocks : public LevelObjects<WaterBlock> {
  public:
    static constexpr float MIN_HEIGHT = 0.25f;
    static constexpr float MIN_WIDTH = 0.05f;
    static constexpr float DEFAULT_HEIGHT = 3.0f;
    static constexpr float MAX_DISTANCE_BELOW_TERRAIN = 0.5f;  // the surface stays at least so far below

    static inline std::vector<WaterBlock*>& m_WaterBlocks = m_All;

    static void UpdateManual();  // fills the gaps as they are now
    static WaterBlock* CreateWaterBlock(const engine::SceneObject* prefab) { return Create(prefab, {}, {}); }
    static WaterBlock* CreateDynamicWaterBlock(size_t index, TerrainIsland& edgeStartTerrain, float startX,
                                               float endX);
    static void DestroyWaterBlock(WaterBlock* waterBlock);
    static void DisableAll();

    static TerrainIsland* GetFurthestRightTerrainThatContainsPoint(engine::Vector3 pos);  // no bookend
    static WaterBlock* PositionInWater(engine::Vector3 pos);
    static WaterBlock* GetWaterBlockThatIntersectsVerticalLine(float x);
    static float GetWaterHeightForTerrainRightEdge(const TerrainIsland* terrain);

    static void AddToSimulation();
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
    static void Deserialize(const std::vector<WaterBlockProxy>& proxies);  // in place of all that there are
};
