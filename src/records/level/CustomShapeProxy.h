#pragma once

#include <string>
#include <vector>

#include "engine/content/Fields.h"
#include "engine/math/Color.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Vector2.h"

class RecordArchive;

// A polygon that the level's author has drawn, as saved with the level.
struct CustomShapeProxy {
    static constexpr float DEFAULT_MASS = 40.0f;  // kilograms
    static constexpr float DEFAULT_BOUNCINESS = 0.5f;
    static constexpr float DEFAULT_PIN_MOTOR_STRENGTH = 0.0f;
    static constexpr float DEFAULT_PIN_TARGET_VELOCITY = 0.0f;

    engine::Vector3 m_Pos;
    engine::Quaternion m_Rot;
    engine::Vector3 m_Scale;
    bool m_Dynamic = false;  // part of the file format, but never used: the number of pins decides
    bool m_CollidesWithRoad = false;
    bool m_CollidesWithNodes = false;
    bool m_CollidesWithSplitNodes = false;
    bool m_Flipped = false;
    float m_RotationDegrees = 0.0f;
    float m_Mass = DEFAULT_MASS;
    float m_Bounciness = DEFAULT_BOUNCINESS;
    float m_PinMotorStrength = DEFAULT_PIN_MOTOR_STRENGTH;    // 0 means that no motor turns the shape
    float m_PinTargetVelocity = DEFAULT_PIN_TARGET_VELOCITY;  // degrees per second
    engine::Color m_Color = engine::Color::Clear();
    std::vector<engine::Vector2> m_PointsLocalSpace;
    std::vector<engine::Vector3> m_StaticPins;      // in world coordinates
    std::vector<std::string> m_DynamicAnchorGuids;  // the bridge's anchors that the shape carries
    std::string m_UndoGuid;                         // identifies the shape for the editor's undo; never saved

    void SerializeBinary(RecordArchive& archive);
    FIELDS(CustomShapeProxy)
};
