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

// The base class of the handles by which the editor changes a custom shape.
class CustomShapeHandle : public engine::Component {
    FIELDS(CustomShapeHandle)
    engine::Ref<engine::SpriteRenderer> m_SpriteRenderer;
    engine::Ref<engine::BoxCollider> m_BoxCollider;

    void Select();
    void DeSelect();
    void InverseScale(engine::Vector3 shapeScale);  // keeps the handle's size on a scaled shape
    engine::Vector3 Position() const;

    // Returns placedAt if position differs from it only by rounding. The conversion to the local space of a
    // turned or scaled shape and back rounds a position, and otherwise a level would change a little every
    // time it is loaded and saved.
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
    engine::Vector3 m_PlacedAt;  // in world space
};

// A handle that carries an anchor of the bridge. The anchor's object is a child of the handle.
class CustomShapeAnchor : public CustomShapeHandle {
    FIELDS(CustomShapeAnchor)
    std::string m_BridgeJointGuid;
    engine::Ref<BridgeJoint> m_BridgeJoint;

    void SetBridgeJointGuid(std::string_view guid);
    BridgeJoint* FindBridgeJoint() const;
    void AttachBridgeJoint() const;  // moves the joint to the handle
};

// A side of the outline. The corners are in the order of the outline.
struct CustomShapeEdge {
    engine::Ref<CustomShapeVert> m_VertA, m_VertB;

    friend bool operator==(const CustomShapeEdge& a, const CustomShapeEdge& b) {
        return a.m_VertA.Get() == b.m_VertA.Get() && a.m_VertB.Get() == b.m_VertB.Get();
    }
};
