#pragma once

#include <string>
#include <string_view>

#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

class BridgeJoint;
namespace engine {
class SpriteRenderer;
}  // namespace engine

// Base class of the parts of a custom shape that can be dragged in the editor: corners, pins and anchors.
class CustomShapeHandle : public engine::Component {
    FIELDS(CustomShapeHandle)
    engine::Ref<engine::SpriteRenderer> m_SpriteRenderer;

    void Select();
    void DeSelect();
    void InverseScale(engine::Vector3 shapeScale);  // keeps the handle's size when the shape is scaled
    engine::Vector3 Position() const;

    // Returns `position` without the rounding errors that come from converting to the coordinates of a
    // rotated or scaled shape and back: `placedAt` if that is the same place. Without this, a level would
    // change a little each time it is loaded and saved.
    static engine::Vector3 WithoutDrift(engine::Vector3 position, engine::Vector3 placedAt);
};

// A corner of the outline.
class CustomShapeVert : public CustomShapeHandle {
    FIELDS(CustomShapeVert)
};

// Attaches the shape to the world. Around a single pin the shape can turn.
class CustomShapePin : public CustomShapeHandle {
    FIELDS(CustomShapePin)
    engine::Ref<engine::SceneObject> m_FrontMesh, m_BackMesh;
    engine::Vector3 m_PlacedAt;  // the world position that the pin was created with
};

// A point where the player can connect the bridge to the shape. The bridge's anchor joint is a child of this
// object, so it moves along with the shape.
class CustomShapeAnchor : public CustomShapeHandle {
    FIELDS(CustomShapeAnchor)
    std::string m_BridgeJointGuid;
    engine::Ref<BridgeJoint> m_BridgeJoint;

    void SetBridgeJointGuid(std::string_view guid);
    BridgeJoint* FindBridgeJoint() const;
    void AttachBridgeJoint() const;  // moves the joint to this handle
};

// A side of the outline. m_VertB is the corner after m_VertA.
struct CustomShapeEdge {
    engine::Ref<CustomShapeVert> m_VertA, m_VertB;

    friend bool operator==(const CustomShapeEdge& a, const CustomShapeEdge& b) {
        return a.m_VertA.Get() == b.m_VertA.Get() && a.m_VertB.Get() == b.m_VertB.Get();
    }
};
