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

// A solid shape whose outline was drawn in the level editor. Without pins it falls freely, with one pin it
// turns about it, and with two it is fixed. The outline is stored in m_PolygonCollider2D; the corner handles
// are a copy of it, which the editor moves.
class CustomShape : public LevelObject {
    FIELDS(CustomShape)
    static constexpr int MAX_VERTS = 100;
    static constexpr float MIN_NORMALIZED_SCALE_CUSTOM_SHAPE = 0.1f;
    static constexpr float MAX_NORMALIZED_SCALE_CUSTOM_SHAPE = 10.0f;

    engine::Ref<engine::MeshRenderer> m_MeshRenderer;
    // Draws the shape in its own color while the player builds.
    engine::Ref<engine::MeshRenderer> m_DrawingRenderer;
    engine::Ref<engine::PolygonCollider2D> m_PolygonCollider2D;
    // All at the shape's origin.
    engine::Ref<engine::SceneObject> m_VertsParent, m_PinsParent, m_AnchorsParent;
    engine::Ref<KeloPhysics::Scene::CustomShapeCollisionInfo> m_CollisionInfo;
    bool m_CollidesWithRoad = true;
    bool m_CollidesWithNodes = true;
    bool m_CollidesWithSplitNodes = false;
    engine::Color m_Color = engine::Color::White();
    // The shape's own color while another one is shown.
    engine::Color m_OriginalColor = engine::Color::White();
    float m_RotationDegrees = 0.0f;  // as typed in the editor
    float m_Mass = 0.0f;
    float m_Bounciness = 0.0f;  // not used by the game, but kept in files
    float m_PinMotorStrength = 0.0f;
    float m_PinTargetVelocity = 0.0f;  // degrees per second
    engine::Ref<KeloPhysics::Rigidbody> m_PhysicsBodyIfDynamic;
    engine::Vector3 m_SpawnPos;
    engine::Quaternion m_SpawnRot;
    std::vector<engine::Ref<CustomShapeVert>> m_Verts;
    std::vector<CustomShapeEdge> m_Edges;
    std::vector<engine::Ref<CustomShapePin>> m_Pins;
    std::vector<engine::Ref<CustomShapeAnchor>> m_Anchors;
    bool m_Dirty = false;  // the outline has changed since the mesh was built
    // In world space, as of the last call of UpdatePolygonShapes.
    std::vector<KeloPhysics::PolygonShape> m_PolygonShapes;

    void Created() override;
    void Destroyed() override;

    // Functions for the outline: CustomShapeOutline.cpp.
    void InitializeFromParameters(int edgeCount, float radius, float depth, engine::Color color);
    void InitializeFromPointsList(const std::vector<engine::Vector2>& pointsLocalSpace);
    void Initialize();
    void CreateVertsAndEdges();
    void DestroyVertsAndEdges();
    CustomShapeVert* CreateVert(engine::Vector2 localPos);
    CustomShapeVert* InsertVertOnEdge(CustomShapeEdge edge, engine::Vector2 worldPos);
    void DestroyVert(CustomShapeVert* vert);
    const CustomShapeEdge* GetNearestEdge(engine::Vector3 worldPos) const;
    void RecalculatePivot();  // call RebuildCollider afterwards
    void RebuildCollider();   // from the corner handles
    std::vector<engine::Vector2> GetVerticesInWorldSpace() const;
    bool OverlapsPoint(engine::Vector3 pos) const;
    void UpdatePolygonShapes();
    bool OverlapsPolygonShape(const KeloPhysics::PolygonShape& shape) const;

    // Functions for the looks: CustomShapeLooks.cpp.
    void RebuildMesh();
    // Makes a flat mesh; if that fails, returns false and keeps the old one.
    [[nodiscard]] bool MakeMeshFromPolygonCollider();
    void ExtrudeMesh(float distance);
    void MovePinsToFrontOfMesh();
    void SetColor(engine::Color color);
    void ShowVerts();
    void HideVerts();
    void ShowPins();
    void HidePins();
    void ShowAnchors();
    void HideAnchors();
    void ShowPinMeshes(bool show);  // shows either the meshes of the pins or their handles
    void ShowAnchorMeshes(bool show);
    void ShowDrawing(bool show);
    void ShowStaticPins();
    void HideStaticPins();
    void UpdateOutline();
    void DisableOutline();
    std::shared_ptr<const engine::Texture> GetOutlineTextureForBuildMode() const;

    // Each setter clamps to its limits.
    void SetMass(float mass);
    void SetBounciness(float bounciness);
    void SetPinMotorStrength(float strength);
    void SetPinTargetVelocity(float velocity);
    void SetScale(float scale);  // a mirrored shape stays mirrored

    // Pose and copies.
    void UpdateVisualScale();
    void Flip(bool flipped);
    void UpdateAfterRotation();
    // The rotation of the spawn pose if the difference is only rounding.
    engine::Quaternion RotationWithoutDrift() const;
    void UpdateSpawnTransform();
    void Restore();
    CustomShape* Duplicate(const engine::SceneObject* prefab, engine::Vector3 offset) const;
    void DuplicateDynamicAnchors(CustomShape& dest) const;

    // Functions for pins and anchors: CustomShapePins.cpp.
    CustomShapePin* AddPin(engine::Vector3 worldPos);
    void DestroyPin(CustomShapePin* pin);
    void DestroyPins();
    void RemovePinsOutsideShape();
    CustomShapeAnchor* AddAnchor(engine::Vector3 worldPos);  // also creates the bridge joint
    static BridgeJoint* CreateStaticJoint(engine::Vector3 pos, engine::SceneObject& parent);
    // Also destroys its joint, and bridge pieces that hang on nothing else.
    void DestroyAnchor(CustomShapeAnchor* anchor);
    void DestroyAnchors();  // destroys the handles and the joints that are still their children
    void RemoveAnchorsOutsideShape();
    bool ContainsAnchorGuid(std::string_view guid) const;
    bool IsStatic() const;
    bool IsDynamic() const { return !IsStatic(); }

    // Functions for a run.
    void UpdateManual();
    void EndSimulation();

  private:
    void ShowMeshes(bool shown);
    void SetStaticPinsActive(bool active);
};
