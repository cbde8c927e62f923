#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Quaternion.h"
#include "level/objects/LevelObject.h"
#include "level/shapes/CustomShapeHandles.h"
#include "physics/math/shapes/PolygonShape.h"

namespace engine {
class MeshRenderer;
class PolygonCollider2D;
class Texture;
}  // namespace engine
namespace KeloPhysics {
class Rigidbody;
namespace Scene {
class CustomShapeCollisionInfo;
}
}  // namespace KeloPhysics

// A body whose outline the level's author drew. It falls freely, turns about one pin, or is held by two.
// The collider holds the outline; the corner handles are a copy of it for the editor to move.
class CustomShape : public LevelObject {
    FIELDS(CustomShape)
    static constexpr int MAX_VERTS = 100;
    static constexpr float MIN_NORMALIZED_SCALE_CUSTOM_SHAPE = 0.1f;
    static constexpr float MAX_NORMALIZED_SCALE_CUSTOM_SHAPE = 10.0f;

    engine::Ref<engine::MeshRenderer> m_MeshRenderer;
    engine::Ref<engine::MeshRenderer> m_DrawingRenderer;  // on it while the player builds, in its own color
    engine::Ref<engine::PolygonCollider2D> m_PolygonCollider2D;
    engine::Ref<engine::SceneObject> m_VertsParent, m_PinsParent, m_AnchorsParent;  // at its origin
    engine::Ref<KeloPhysics::Scene::CustomShapeCollisionInfo> m_CollisionInfo;
    bool m_CollidesWithRoad = true;
    bool m_CollidesWithNodes = true;
    bool m_CollidesWithSplitNodes = false;
    engine::Color m_Color = engine::Color::White();
    engine::Color m_OriginalColor = engine::Color::White();  // its own, while another is shown
    float m_RotationDegrees = 0.0f;                          // as typed in
    float m_Mass = 0.0f;
    float m_Bounciness = 0.0f;  // only kept for the file
    float m_PinMotorStrength = 0.0f;
    float m_PinTargetVelocity = 0.0f;  // degrees per second
    engine::Ref<KeloPhysics::Rigidbody> m_PhysicsBodyIfDynamic;
    engine::Vector3 m_SpawnPos;
    engine::Quaternion m_SpawnRot;
    std::vector<engine::Ref<CustomShapeVert>> m_Verts;
    std::vector<CustomShapeEdge> m_Edges;
    std::vector<engine::Ref<CustomShapePin>> m_Pins;
    std::vector<engine::Ref<CustomShapeAnchor>> m_Anchors;
    bool m_Dirty = false;                                    // the mesh lags behind the outline
    std::vector<KeloPhysics::PolygonShape> m_PolygonShapes;  // in the world, as of the last update

    void Created() override;
    void Destroyed() override;

    // The outline.
    void InitializeFromParameters(int edgeCount, float radius, float depth, engine::Color color);
    void InitializeFromPointsList(const std::vector<engine::Vector2>& pointsLocalSpace);
    void Initialize();
    void CreateVertsAndEdges();
    void DestroyVertsAndEdges();
    CustomShapeVert* CreateVert(engine::Vector2 localPos);
    CustomShapeVert* InsertVertOnEdge(CustomShapeEdge edge, engine::Vector2 worldPos);
    void DestroyVert(CustomShapeVert* vert);
    const CustomShapeEdge* GetNearestEdge(engine::Vector3 worldPos) const;
    void RecalculatePivot();  // to be followed by RebuildCollider
    void RebuildCollider();   // from the handles
    std::vector<engine::Vector2> GetVerticesInWorldSpace() const;
    bool OverlapsPoint(engine::Vector3 pos) const;
    void UpdatePolygonShapes();
    bool OverlapsPolygonShape(const KeloPhysics::PolygonShape& shape) const;

    // Looks.
    void RebuildMesh();
    [[nodiscard]] bool MakeMeshFromPolygonCollider();  // a flat one; false leaves the mesh as it is
    void ExtrudeMesh(float distance);
    void MovePinsToFrontOfMesh();
    void SetColor(engine::Color color);
    void ShowVerts();
    void HideVerts();
    void ShowPins();
    void HidePins();
    void ShowAnchors();
    void HideAnchors();
    void ShowPinMeshes(bool show);  // or else their handles
    void ShowAnchorMeshes(bool show);
    void ShowDrawing(bool show);
    void ShowStaticPins();
    void HideStaticPins();
    void UpdateOutline();
    void DisableOutline();
    std::shared_ptr<const engine::Texture> GetOutlineTextureForBuildMode() const;

    // Each keeps its limits.
    void SetMass(float mass);
    void SetBounciness(float bounciness);
    void SetPinMotorStrength(float strength);
    void SetPinTargetVelocity(float velocity);
    void SetScale(float scale);  // a mirrored shape stays so

    // Pose and copies.
    void UpdateVisualScale();
    void Flip(bool flipped);
    void UpdateAfterRotation();
    engine::Quaternion RotationWithoutDrift() const;  // that of the spawn pose, unless it was really turned
    void UpdateSpawnTransform();
    void Restore();
    CustomShape* Duplicate(const engine::SceneObject* prefab, engine::Vector3 offset) const;
    void DuplicateDynamicAnchors(CustomShape& dest) const;

    // Pins and anchors.
    CustomShapePin* AddPin(engine::Vector3 worldPos);
    void DestroyPin(CustomShapePin* pin);
    void DestroyPins();
    void RemovePinsOutsideShape();
    CustomShapeAnchor* AddAnchor(engine::Vector3 worldPos);  // with a new joint
    static BridgeJoint* CreateStaticJoint(engine::Vector3 pos, engine::SceneObject& parent);
    void DestroyAnchor(CustomShapeAnchor* anchor);  // with its joint, and what hangs on that alone
    void DestroyAnchors();                          // the handles, with the joints that are still below them
    void RemoveAnchorsOutsideShape();
    bool ContainsAnchorGuid(std::string_view guid) const;
    bool IsStatic() const;
    bool IsDynamic() const { return !IsStatic(); }

    // A run.
    void UpdateManual();
    void EndSimulation();

  private:
    void ShowMeshes(bool shown);
    void SetStaticPinsActive(bool active);
};
