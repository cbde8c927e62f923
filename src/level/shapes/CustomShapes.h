#pragma once

#include <string>
#include <string_view>

#include "level/objects/LevelObjects.h"
#include "level/shapes/CustomShape.h"
#include "records/level/CustomShapeProxy.h"

// All custom shapes of the level. Creates them, their pins and anchors, and converts shapes to records. The
// anchors that shapes carry are called dynamic, because they move with their shape.
class CustomShapes : public LevelObjects<CustomShape> {
  public:
    static constexpr float DEFAULT_MASS = CustomShapeProxy::DEFAULT_MASS;
    static constexpr float MIN_MASS = 4.0f;
    static constexpr float MAX_MASS = 2000.0f;
    static constexpr float DEFAULT_BOUNCINESS = CustomShapeProxy::DEFAULT_BOUNCINESS;
    static constexpr float DEFAULT_PIN_MOTOR_STRENGTH = CustomShapeProxy::DEFAULT_PIN_MOTOR_STRENGTH;
    static constexpr float DEFAULT_PIN_TARGET_VELOCITY = CustomShapeProxy::DEFAULT_PIN_TARGET_VELOCITY;
    static constexpr float MAX_PIN_MOTOR_STRENGTH = 1000.0f;
    static constexpr float MAX_PIN_TARGET_VELOCITY = 1000.0f;
    static constexpr float DEFAULT_DEPTH = 2.7f;
    static constexpr int DEFAULT_NUM_EDGES = 5;
    static constexpr float DEFAULT_RADIUS = 1.0f;

    static inline std::vector<CustomShape*>& m_Shapes = m_All;

    static CustomShape* CreateCustomShape(const engine::SceneObject* prefab, engine::Vector3 pos,
                                          engine::Quaternion rot);
    static void DestroyCustomShape(CustomShape* shape);  // also destroys the bridge's anchors on it
    static void DestroyAll();
    static CustomShapePin* CreatePin(engine::Vector3 pos, engine::SceneObject* parent,
                                     engine::Vector3 shapeScale);
    static CustomShapeAnchor* CreateAnchor(engine::Vector3 pos, engine::SceneObject* parent,
                                           engine::Vector3 shapeScale);

    static void UpdatePolygonShapes() { ForEachActive(&CustomShape::UpdatePolygonShapes); }
    static bool OverlapsPolygonShape(const KeloPhysics::PolygonShape& shape);
    static bool OverlapsPolygonShapeBlockingRoad(const KeloPhysics::PolygonShape& shape);
    static bool OverlapsPolygonShapeBlockingNodes(const KeloPhysics::PolygonShape& shape);
    static bool AnchorUsedByShape(std::string_view bridgeGuid);

    // Gives the meshes of all shapes this color while the player builds. Players then see a drawing in front
    // of the mesh, in the shape's own color (CustomShape::ShowDrawing).
    static void OverrideColor(engine::Color color);
    static void RemoveOverrideColor();
    // The pins of shapes with two pins, which can't move. They are hidden during a run.
    static void ShowStaticPins() { ForEachActive(&CustomShape::ShowStaticPins); }
    static void HideStaticPins() { ForEachActive(&CustomShape::HideStaticPins); }

    static void UpdateSpawnTransform() { ForEachActive(&CustomShape::UpdateSpawnTransform); }
    static void RemoveDrift() { ForEachActive(&CustomShape::RemoveDrift); }
    static void AddToSimulation();
    static void UpdateManual() { ForEachActive(&CustomShape::UpdateManual); }
    static void FixedUpdateManual() {}  // nothing to do: the physics world moves the shapes
    static void Restore();
    static void ReattachAnchorsToCustomShapes();

    // Records and files, in CustomShapesRecords.cpp.
    static CustomShapeProxy MakeProxy(const CustomShape& shape);
    static CustomShape* CreateCustomShapeFromProxy(const CustomShapeProxy& proxy);
    // Doesn't set the rotation. Destroys the shape's old anchors and the joints that are their children; call
    // UnParentDynamicAnchors first for joints that have to survive.
    static void ApplyProxyToCustomShape(CustomShape& shape, const CustomShapeProxy& proxy);
    // Attaches an existing joint to the shape, so that it moves along. The joint may be outside the outline.
    static void AttachAnchor(CustomShape& shape, const std::string& guid);
    static void UnParentDynamicAnchors(const std::vector<std::string>& guids);
    static std::vector<CustomShapeProxy> Serialize() { return MakeProxies(MakeProxy); }
    static void Deserialize(const std::vector<CustomShapeProxy>& proxies);
    // Write and read a single shape as a JSON file in the player's folder.
    static void Export(const CustomShape& shape, std::string_view filename);
    static void Import(std::string_view filename);
};
