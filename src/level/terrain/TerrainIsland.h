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
class Mesh;
class MeshRenderer;
class SplineCurve;
}  // namespace engine
namespace KeloPhysics::Scene {
class TerrainCollisionInfo;
}

// Marks where a new vehicle starts on the left bank, or where its flag stands on the right bank.
class TerrainIslandSpawnPoint : public engine::Component {
    FIELDS(TerrainIslandSpawnPoint)
};

// A piece of ground: a bank at the end of the level, or an island between the banks. When it is raised, its
// origin moves up, and its foot is stretched so that it stays at the height 0.
class TerrainIsland : public engine::Component {
    FIELDS(TerrainIsland)
    TerrainIslandType m_TerrainIslandType = TerrainIslandType::Bookend;
    engine::Ref<TerrainIslandSpawnPoint> m_SpawnPoint;
    bool m_Flipped = false;                            // a flipped bank is the right one
    engine::Ref<engine::MeshRenderer> m_MeshRenderer;  // the ground and its scenery
    // The mesh is made when it is first needed, because a level uses only a few of them.
    std::string m_MeshName;
    engine::Ref<engine::SplineCurve> m_OutlineSplineComputer;
    engine::Ref<engine::BoxCollider> m_BoxCollider;
    engine::Ref<KeloPhysics::Scene::TerrainCollisionInfo> m_CollisionInfo;
    std::vector<engine::Ref<engine::SceneObject>> m_Lights;  // lamps that shine during a run
    engine::Ref<SandboxItem> m_SandboxItem;
    float m_HeightAdded = 0.0f;
    float m_HeightAddedRelativeToMouse = 0.0f;  // set when a drag begins
    // The editor shows the mesh for this time, and then only the outline again.
    float m_DisplayVariantSeconds = 0.0f;
    float m_RightEdgeWaterHeight = 0.0f;
    bool m_LockPosition = false;
    std::vector<KeloPhysics::PolygonShape> m_PolygonShapes;  // in world space

    void Created() override;
    void Destroyed() override;

    bool IsBookend() const { return m_TerrainIslandType == TerrainIslandType::Bookend; }
    bool WouldPassOtherBank(float x) const;
    void AddHeight(float delta);
    void SetHeightAdded(float height);  // snaps to the grid; raises or lowers what stands on the ground
    void RefreshAfterHeightChange();
    void UpdateVerticalStretch(float mouseWorldY);
    void Flip();  // can be called only once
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
    void RiseTo(float height);
    void StretchMesh();
    void StretchOutline();
    void AlignOutline();
    void ShowMesh(bool shown);

    std::shared_ptr<engine::Mesh> m_Mesh;  // a copy for this piece of ground, once its height has changed
    float m_BoxColliderOriginalY = 0.0f;
    float m_BoxColliderOriginalCenterY = 0.0f;
    std::vector<size_t> m_OutlineBottomVertIndicies, m_MeshBottomVertIndicies;
};
