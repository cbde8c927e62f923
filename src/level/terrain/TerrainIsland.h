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

// Where a new vehicle starts on the left bank, and where its flag stands on the right one.
class TerrainIslandSpawnPoint : public engine::Component {
    FIELDS(TerrainIslandSpawnPoint)
};

// A piece of ground: a bank at one end of the level, or an island between the two. It can be raised; its
// origin rises with it, and its foot is stretched to stay at the world's height 0.
class TerrainIsland : public engine::Component {
    FIELDS(TerrainIsland)
    TerrainIslandType m_TerrainIslandType = TerrainIslandType::Bookend;
    engine::Ref<TerrainIslandSpawnPoint> m_SpawnPoint;
    bool m_Flipped = false;                            // which makes a bank the right one
    engine::Ref<engine::MeshRenderer> m_MeshRenderer;  // the ground and all that stands on it
    std::string m_MeshName;  // it is made when first needed: a level uses few of all the themes' meshes
    engine::Ref<engine::SplineCurve> m_OutlineSplineComputer;
    engine::Ref<engine::BoxCollider> m_BoxCollider;
    engine::Ref<KeloPhysics::Scene::TerrainCollisionInfo> m_CollisionInfo;
    std::vector<engine::Ref<engine::SceneObject>> m_Lights;  // what shines during a run
    engine::Ref<SandboxItem> m_SandboxItem;
    float m_HeightAdded = 0.0f;
    float m_HeightAddedRelativeToMouse = 0.0f;  // during a drag
    float m_DisplayVariantSeconds = 0.0f;       // for so long the editor shows the ground itself
    float m_RightEdgeWaterHeight = 0.0f;
    bool m_LockPosition = false;
    std::vector<KeloPhysics::PolygonShape> m_PolygonShapes;  // in the world

    void Created() override;
    void Destroyed() override;

    bool IsBookend() const { return m_TerrainIslandType == TerrainIslandType::Bookend; }
    bool WouldPassOtherBank(float x) const;
    void AddHeight(float delta);
    void SetHeightAdded(float height);  // on the grid; takes along what stands on it
    void RefreshAfterHeightChange();
    void UpdateVerticalStretch(float mouseWorldY);
    void Flip();  // once: there is no way back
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

    std::shared_ptr<engine::Mesh> m_Mesh;  // its own copy, once it has been raised
    float m_BoxColliderOriginalY = 0.0f;
    float m_BoxColliderOriginalCenterY = 0.0f;
    std::vector<size_t> m_OutlineBottomVertIndicies, m_MeshBottomVertIndicies;
};
