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

// A solid object with an outline of up to 100 corners, which the level's author draws in the editor. Without
// a pin it falls freely, with one pin it turns around it, with two pins it is fixed. The collider has the
// outline; the handles in m_Verts are a copy of its corners, which the editor moves.
class CustomShape : public LevelObject {
    FIELDS(CustomShape)
    static constexpr int MAX_VERTS = 100;
    static constexpr float MIN_NORMALIZED_SCALE_CUSTOM_SHAPE = 0.1f;
    static constexpr float MAX_NORMALIZED_SCALE_CUSTOM_SHAPE = 10.0f;

    engine::Ref<engine::MeshRenderer> m_MeshRenderer;
    engine::Ref<engine::MeshRenderer> m_DrawingRenderer;  // draws the shape on the build mode's paper
    engine::Ref<engine::PolygonCollider2D> m_PolygonCollider2D;
    // The parents of the handles. All three are at the shape's origin.
    engine::Ref<engine::SceneObject> m_VertsParent, m_PinsParent, m_AnchorsParent;
    engine::Ref<KeloPhysics::Scene::CustomShapeCollisionInfo> m_CollisionInfo;
    bool m_CollidesWithRoad = true;
    bool m_CollidesWithNodes = true;
    bool m_CollidesWithSplitNodes = false;
    engine::Color m_Color = engine::Color::White();
    engine::Color m_OriginalColor = engine::Color::White();  // chosen by the author; see OverrideColor
    float m_RotationDegrees = 0.0f;                          // as shown in the shape's panel
    float m_Mass = 0.0f;
    float m_Bounciness = 0.0f;  // saved with the level, but not used by the physics
    float m_PinMotorStrength = 0.0f;
    float m_PinTargetVelocity = 0.0f;                            // degrees per second
    engine::Ref<KeloPhysics::Rigidbody> m_PhysicsBodyIfDynamic;  // null except during a run
    // The pose to which Restore returns after a run.
    engine::Vector3 m_SpawnPos;
    engine::Quaternion m_SpawnRot;
    std::vector<engine::Ref<CustomShapeVert>> m_Verts;
    std::vector<CustomShapeEdge> m_Edges;
    std::vector<engine::Ref<CustomShapePin>> m_Pins;
    std::vector<engine::Ref<CustomShapeAnchor>> m_Anchors;
    bool m_Dirty = false;                                    // the outline has changed: call RebuildMesh
    std::vector<KeloPhysics::PolygonShape> m_PolygonShapes;  // for collisions, in world coordinates

    void Created() override;
    void Destroyed() override;

    // The outline, in CustomShapeOutline.cpp.
    // InitializeFromParameters makes a regular polygon (`depth` is ignored), InitializeFromPointsList any
    // outline. Both then call Initialize, which builds handles and mesh from the collider's outline.
    void InitializeFromParameters(int edgeCount, float radius, float depth, engine::Color color);
    void InitializeFromPointsList(const std::vector<engine::Vector2>& pointsLocalSpace);
    void Initialize();
    void CreateVertsAndEdges();
    void DestroyVertsAndEdges();
    CustomShapeVert* CreateVert(engine::Vector2 localPos);
    CustomShapeVert* InsertVertOnEdge(CustomShapeEdge edge, engine::Vector2 worldPos);
    void DestroyVert(CustomShapeVert* vert);
    const CustomShapeEdge* GetNearestEdge(engine::Vector3 worldPos) const;
    void RecalculatePivot();  // moves the origin to the center; call RebuildCollider afterwards
    void RebuildCollider();   // copies the outline from the corner handles to the collider
    std::vector<engine::Vector2> GetVerticesInWorldSpace() const;
    bool OverlapsPoint(engine::Vector3 pos) const;
    void UpdatePolygonShapes();  // computes the collision polygons in world coordinates
    bool OverlapsPolygonShape(const KeloPhysics::PolygonShape& shape) const;

    // Looks, in CustomShapeLooks.cpp.
    void RebuildMesh();
    // Makes a flat mesh of the outline. Returns false and keeps the old mesh if the outline crosses itself.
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
    // Show what players see of pins and anchors. If `show` is false, the editor's handles appear instead.
    void ShowPinMeshes(bool show);
    void ShowAnchorMeshes(bool show);
    void ShowDrawing(bool show);
    void ShowStaticPins();  // only affects shapes with two pins, as does HideStaticPins
    void HideStaticPins();
    void UpdateOutline();
    void DisableOutline();
    std::shared_ptr<const engine::Texture> GetOutlineTextureForBuildMode() const;

    // These setters clamp the value to its limits.
    void SetMass(float mass);
    void SetBounciness(float bounciness);
    void SetPinMotorStrength(float strength);
    void SetPinTargetVelocity(float velocity);
    void SetScale(float scale);  // a flipped shape stays flipped, and a thin one thin

    // Pose and copies.
    void UpdateVisualScale();  // keeps the size of the handles when the shape is scaled
    void Flip(bool flipped);
    void UpdateAfterRotation();  // keeps the anchors and pins upright
    // Returns the exact rotation of the spawn pose if the current one differs only by rounding errors.
    engine::Quaternion RotationWithoutDrift() const;
    void UpdateSpawnTransform();
    void Restore();
    // Puts the shape, its pins and its anchors where loading their records would put them. They may be off by
    // rounding errors after an edit, and a run that starts from other numbers can end differently.
    void RemoveDrift();
    CustomShape* Duplicate(const engine::SceneObject* prefab, engine::Vector3 offset) const;
    void DuplicateDynamicAnchors(CustomShape& dest) const;

    // Pins and anchors, in CustomShapePins.cpp.
    CustomShapePin* AddPin(engine::Vector3 worldPos);
    void DestroyPin(CustomShapePin* pin);
    void DestroyPins();
    void RemovePinsOutsideShape();
    CustomShapeAnchor* AddAnchor(engine::Vector3 worldPos);  // also creates the bridge's joint on it
    static BridgeJoint* CreateStaticJoint(engine::Vector3 pos, engine::SceneObject& parent);
    // Destroys the anchor, its joint, and the pieces of the bridge that were connected only to it.
    void DestroyAnchor(CustomShapeAnchor* anchor);
    void DestroyAnchors();  // destroys all handles and the joints that are still their children
    void RemoveAnchorsOutsideShape();
    // Removes pins and anchors. If there were any outside, tells the player and returns true.
    bool RemoveHandlesOutsideShape();
    bool ContainsAnchorGuid(std::string_view guid) const;
    bool IsStatic() const;
    bool IsDynamic() const { return !IsStatic(); }

    // During a run.
    void UpdateManual();
    void EndSimulation();

  private:
    void ShowMeshes(bool shown);
    void SetStaticPinsActive(bool active);
};
