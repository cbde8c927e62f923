#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Quaternion.h"
#include "engine/scene/Component.h"

class CustomShape;
namespace KeloPhysics {
class Rigidbody;
}

// A point of a custom shape that carries a joint of the bridge.
class CustomShapeAnchor : public engine::Component {
    FIELDS(CustomShapeAnchor)
    std::string m_BridgeJointGuid;
};

// A hinge between a custom shape and the world.
class CustomShapePin : public engine::Component {
    FIELDS(CustomShapePin)
};

// A body that the player drew.
class CustomShape : public engine::Component {
    FIELDS(CustomShape)
    std::vector<engine::Vector2> m_Vertices;  // in its own space
    std::vector<engine::Ref<CustomShapePin>> m_Pins;
    std::vector<engine::Ref<CustomShapeAnchor>> m_Anchors;
    bool m_IsStatic = false;
    float m_Mass = 1.0f;
    float m_PinMotorStrength = 0.0f;
    float m_PinTargetVelocity = 0.0f;  // degrees per second
    bool m_CollidesWithRoad = true;
    bool m_CollidesWithNodes = true;
    bool m_CollidesWithSplitNodes = true;
    engine::Ref<KeloPhysics::Rigidbody> m_PhysicsBodyIfDynamic;
    engine::Vector3 m_SpawnPosition;
    engine::Quaternion m_SpawnRotation;

    void Enabled() override;
    void Disabled() override;

    bool IsDynamic() const { return !m_IsStatic; }
    bool ContainsAnchorGuid(std::string_view guid) const;
    void Restore();
    std::vector<engine::Vector2> GetVerticesInWorldSpace() const;
};
