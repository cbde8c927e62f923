#pragma once

#include "engine/math/Quaternion.h"
#include "engine/scene/Component.h"

// The parts that a vehicle's model and its physics template have in common.
enum class VehicleSyncPart {
    CHASSIS = 0,
    WHEEL_FRONT = 1,
    WHEEL_BACK = 2,
    WHEEL_3rd_AXIS = 3,
    WHEEL_4th_AXIS = 4,
    WHEEL_5th_AXIS = 5,
    WHEELS_END = 6,
    CHASSIS_TRAILER = 7,
};

// Stands on a part of a vehicle's physics template.
class VehicleSyncSource : public engine::Component {
    FIELDS(VehicleSyncSource)

    VehicleSyncPart m_VehicleSyncPart = VehicleSyncPart::CHASSIS;
};

// Stands on a part of a vehicle's model. During a run it follows the VehicleSyncSource of the same part.
class VehicleSyncTarget : public engine::Component {
    FIELDS(VehicleSyncTarget)

    enum class Kind { Invalid, GameplayTrigger, VisualMesh };
    static constexpr engine::Quaternion HalfTurn{0.0f, 1.0f, 0.0f, 0.0f};  // around the vertical axis

    VehicleSyncPart m_VehicleSyncPart = VehicleSyncPart::CHASSIS;
    Kind m_type = Kind::Invalid;
    engine::Ref<VehicleSyncSource> m_Source;

    bool IsTrigger() const { return m_type == Kind::GameplayTrigger; }
    bool IsWheel() const {
        return m_VehicleSyncPart >= VehicleSyncPart::WHEEL_FRONT &&
               m_VehicleSyncPart < VehicleSyncPart::WHEELS_END;
    }
    // Takes over the pose of m_Source after the last physics step, or one between the last two steps. With
    // `rotate180`, the part faces the other way: a vehicle with lettering is turned around, not mirrored.
    void Sync(bool interpolate = false, bool rotate180 = false);
    void SaveDefaultTransform();
    void RestoreDefaultTransform();

  private:
    engine::Vector3 m_DefaultLocalPosition;
    engine::Quaternion m_DefaultLocalRotation;
};

namespace VehicleSyncUtil {

// Gives every target a trigger object, and moves the target's colliders there. The target is then drawn
// interpolated between two physics steps, while the trigger takes the exact pose of each step. So the frame
// rate can't influence what a vehicle touches. Returns the parent of all triggers.
engine::SceneObject& SplitVehicleSyncTargetsIntoVisualAndPhysics(engine::SceneObject& vehicleRoot);
void AlignAndSetAsChildOf(engine::SceneObject& object, engine::SceneObject& parent);
engine::Component& CloneComponent(engine::SceneObject& destination, engine::Component& original);

}  // namespace VehicleSyncUtil
