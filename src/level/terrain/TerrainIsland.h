#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/math/Rect.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"
#include "physics/math/shapes/PolygonShape.h"
#include "records/level/TerrainIslandType.h"

class SandboxItem;
namespace engine {
class BoxCollider;
class MeshRenderer;
class SplineCurve;
}  // namespace engine
namespace KeloPhysics::Scene {
class TerrainCollisionInfo;
}

// Marks the default place of new vehicles on the left bank, and of their flags on the right bank.
class TerrainIslandSpawnPoint : public engine::Component {
    FIELDS(TerrainIslandSpawnPoint)
};

// A piece of ground: a bank at one end of the level, or an island between the two banks. When it is raised,
// its origin moves up, and the lowest points of its mesh are stretched down to stay at y = 0.
class TerrainIsland : public engine::Component {
    FIELDS(TerrainIsland)
    TerrainIslandType m_TerrainIslandType = TerrainIslandType::Bookend;
    engine::Ref<TerrainIslandSpawnPoint> m_SpawnPoint;
    bool m_Flipped = false;  // a flipped bank is the right one
    engine::Ref<engine::MeshRenderer> m_MeshRenderer;
    // Name of the mesh, which is created at its first use: a level needs only a few of all meshes.
    std::string m_MeshName;
    engine::Ref<engine::SplineCurve> m_OutlineSplineComputer;
    engine::Ref<engine::BoxCollider> m_BoxCollider;
    engine::Ref<KeloPhysics::Scene::TerrainCollisionInfo> m_CollisionInfo;
    std::vector<engine::Ref<engine::SceneObject>> m_Lights;  // only switched on during a run
    engine::Ref<SandboxItem> m_SandboxItem;
    float m_HeightAdded = 0.0f;
    float m_HeightAddedRelativeToMouse = 0.0f;  // difference to the pointer's height when a drag starts
    // For this long, the editor shows the mesh and not only the outline, so that the author sees what was
    // placed or chosen.
    float m_DisplayVariantSeconds = 0.0f;
    float m_RightEdgeWaterHeight = 0.0f;   // height of the water to the right of this piece
    float m_WaterHeightBeforeEdit = 0.0f;  // the same before the edit that goes on, see WaterBlocks
    bool m_LockPosition = false;
    std::vector<KeloPhysics::PolygonShape> m_PolygonShapes;  // in world coordinates

    void Created() override;
    void Destroyed() override;

    bool IsBookend() const { return m_TerrainIslandType == TerrainIslandType::Bookend; }
    bool WouldPassOtherBookend(float x) const;
    // No height exceeds TerrainIslands::MAX_HEIGHT. SetHeightAdded rounds to the grid and moves the objects
    // on the ground along. AddHeight does neither.
    void AddHeight(float delta);
    void SetHeightAdded(float height);
    void RefreshAfterHeightChange();                // fits mesh, outline and colliders to m_HeightAdded
    void UpdateVerticalStretch(float mouseWorldY);  // follows the pointer during a drag
    void Flip();                                    // can't be reversed
    TerrainIsland* Duplicate(const engine::SceneObject* prefab, engine::Vector3 offset) const;

    void UpdateOutline();
    void DisableOutline();
    void EnableLights();
    void DisableLights();

    void UpdatePolygonShapes();
    bool OverlapsPolygonShape(const KeloPhysics::PolygonShape& shape) const;
    bool OverlapsCircle(const KeloPhysics::PolygonShape& shape) const { return OverlapsPolygonShape(shape); }
    bool OverlapsRect(const engine::Rect& rect) const;

  private:
    void SnapHeightTo(float height);  // rounds to the grid; objects on the ground stay
    void StretchOutline();
    void AlignOutline();
    void ShowMesh(bool shown);

    float m_BoxColliderOriginalY = 0.0f;
    float m_BoxColliderOriginalCenterY = 0.0f;
    std::vector<size_t> m_OutlineBottomVertIndicies;
};
