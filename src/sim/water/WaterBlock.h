#pragma once

#include <memory>
#include <optional>

#include "engine/math/Box.h"
#include "engine/math/Color.h"
#include "level/objects/LevelObject.h"
#include "sim/water/WaterGrid.h"

class TerrainIsland;
class WaterRuler;
namespace engine {
class BoxCollider;
class MeshRenderer;
class Texture;
}  // namespace engine

// The water in one gap of the terrain. Its surface is at m_Height.
class WaterBlock : public LevelObject {
    FIELDS(WaterBlock)
    engine::Ref<engine::MeshRenderer> m_MeshRenderer;
    engine::Ref<engine::BoxCollider> m_BoxCollider;  // on an object of its own, which gets scaled
    float m_Width = 0.0f;
    float m_Height = 0.0f;
    float m_HeightRelativeToMouse = 0.0f;  // when a drag began
    engine::Ref<TerrainIsland> m_LeftTerrain, m_RightTerrain;
    bool m_LockPosition = false;  // can't be dragged in the level editor
    // The water when the last edit ended, with m_RightEdgeWaterHeight of the ground to its left. `right` is
    // null if there was no gap any more, and both are null for new water. Empty if it has just been loaded.
    struct GapState {
        engine::Ref<TerrainIsland> left, right;
        float height = 0.0f, rightEdgeWaterHeight = 0.0f;
    };
    std::optional<GapState> m_BeforeEdit;
    std::optional<float> m_TargetHeight;  // what the edit that goes on has passed to SetHeight
    engine::Ref<WaterRuler> m_Ruler;
    std::optional<WaterGrid> m_WaterGrid;
    std::shared_ptr<engine::Texture> m_RippleTexture;  // one pixel for each node of m_WaterGrid; dark is high

    void Created() override;
    void Started() override;
    void Update() override;
    void Disabled() override;
    void Destroyed() override;

    void SetHeight(float height);  // also stores it in the terrain to the left
    void RefreshPosition();        // also clamps the height to its limits
    void StoreState();             // in m_BeforeEdit
    void RestoreHeight();
    // False if another piece of ground had closed the gap.
    bool WasInGap() const { return m_BeforeEdit && m_BeforeEdit->right; }
    float GetMaxHeight() const;
    static float GetMaxHeightBeside(const TerrainIsland& bank);
    void UpdateHeight(float mouseWorldY);  // calls SetHeight while the player drags the surface
    bool PositionInWater(engine::Vector3 pos) const;

    // The surface and its ripples.
    void SetColor(engine::Color color);
    void SetWaveHeight(float height);
    void RebuildMesh();  // if the size has changed
    void InitGrid();
    void UpdateTexture();
    void SetTextureToMidGray();
    void StartSimulation();
    void CreateSplash(float x, float force);

    // The ruler that the level editor shows instead of the water.
    void UpdateRuler();
    void DisableRuler();
    void InstantiateRuler();

  private:
    // The size for which RebuildMesh has made the mesh.
    float m_LastBuiltWidth = 0.0f;
    float m_LastBuiltHeight = 0.0f;
};
