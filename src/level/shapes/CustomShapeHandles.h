#pragma once

#include <string>
#include <string_view>

#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

class BridgeJoint;
namespace engine {
class BoxCollider;
class SpriteRenderer;
}  // namespace engine

// A point of a custom shape that the editor can grab.
class CustomShapeHandle : public engine::Component {
    FIELDS(CustomShapeHandle)
    engine::Ref<engine::SpriteRenderer> m_SpriteRenderer;
    engine::Ref<engine::BoxCollider> m_BoxCollider;

    void Select();
    void DeSelect();
    void InverseScale(engine::Vector3 shapeScale);  // so that it keeps its size
    engine::Vector3 Position() const;

    // The way into a turned or scaled shape and back rounds a position. What has not really moved is saved
    // as it came, or a level would change a little with every load.
    static engine::Vector3 WithoutDrift(engine::Vector3 position, engine::Vector3 placedAt);
};

// A corner of the outline.
class CustomShapeVert : public CustomShapeHandle {
    FIELDS(CustomShapeVert)
};

// A hinge between the shape and the world.
class CustomShapePin : public CustomShapeHandle {
    FIELDS(CustomShapePin)
    engine::Ref<engine::SceneObject> m_FrontMesh, m_BackMesh;
    engine::Vector3 m_PlacedAt;  // in the world
};

// Carries an anchor of the bridge, which is its child.
class CustomShapeAnchor : public CustomShapeHandle {
    FIELDS(CustomShapeAnchor)
    std::string m_BridgeJointGuid;
    engine::Ref<BridgeJoint> m_BridgeJoint;

    void SetBridgeJointGuid(std::string_view guid);
    BridgeJoint* FindBridgeJoint() const;
    void AttachBridgeJoint() const;  // right at the handle, wherever it was
};

// A side of the outline, in the direction of the ring.
struct CustomShapeEdge {
    engine::Ref<CustomShapeVert> m_VertA, m_VertB;

    friend bool operator==(const CustomShapeEdge& a, const CustomShapeEdge& b) {
        return a.m_VertA.Get() == b.m_VertA.Get() && a.m_VertB.Get() == b.m_VertB.Get();
    }
};
