#pragma once

#include <cstdint>

#include "engine/math/Quaternion.h"
#include "engine/math/Vector3.h"

namespace engine {

class SceneObject;

// The position, rotation and scale of a scene object, relative to its parent ("local") and in the world.
// Scales may be negative.
class Transform {
  public:
    explicit Transform(SceneObject& object) : m_Object(object) {}
    Transform(const Transform&) = delete;
    Transform& operator=(const Transform&) = delete;

    Vector3 LocalPosition() const { return m_LocalPosition; }
    Quaternion LocalRotation() const { return m_LocalRotation; }
    Vector3 LocalScale() const { return m_LocalScale; }
    void SetLocalPosition(Vector3 position);
    void SetLocalRotation(Quaternion rotation);
    void SetLocalScale(Vector3 scale);

    Vector3 Position() const { return World().position; }
    Quaternion Rotation() const { return World().rotation; }
    Vector3 Scale() const { return World().scale; }  // the product of this scale and those of all parents
    void SetPosition(Vector3 position);
    void SetRotation(Quaternion rotation);
    void SetPositionAndRotation(Vector3 position, Quaternion rotation);

    float Angle() const { return Rotation().ToEuler().z; }  // degrees about z, from 0 up to 360
    void SetAngle(float degrees) { SetRotation(Quaternion::AboutZ(degrees)); }

    // Rotate uses an axis in the object's own space, RotateAround an axis in the world that passes through
    // `point`.
    void Rotate(Vector3 axis, float degrees);
    void RotateAround(Vector3 point, Vector3 axis, float degrees);
    void Translate(Vector3 ownDirection) { SetPosition(Position() + Rotation() * ownDirection); }

    Vector3 Right() const { return Rotation() * Vector3(1.0f, 0.0f); }
    Vector3 Up() const { return Rotation() * Vector3(0.0f, 1.0f); }
    Vector3 Forward() const { return Rotation() * Vector3(0.0f, 0.0f, 1.0f); }

    Vector3 PointToWorld(Vector3 local) const;
    Vector3 PointToLocal(Vector3 world) const;
    Vector3 VectorToWorld(Vector3 local) const;  // rotated and scaled, but not moved
    Vector3 VectorToLocal(Vector3 world) const;
    Vector3 DirectionToWorld(Vector3 local) const { return Rotation() * local; }  // only rotated
    Vector3 DirectionToLocal(Vector3 world) const { return Rotation().Inverse() * world; }

    // True after any change of the world pose, also through a parent, until ClearChanged() is called.
    bool HasChanged() const { return m_HasChanged; }
    void ClearChanged() {
        World();
        m_HasChanged = false;
    }
    // Changes whenever the world pose does. Drawing and picking compare this number with an earlier one to
    // learn whether their caches are still valid.
    uint32_t Version() const {
        World();
        return m_Version;
    }
    // Adds 1 to the counter at each change of the world pose, but only once until someone reads the pose
    // again.
    void CountChangesIn(uint64_t& counter) { m_ChangeCounter = &counter; }

  private:
    friend class SceneObject;
    friend class ComponentLifecycle;
    friend class TreeBuilder;
    struct Pose {
        Vector3 position;
        Quaternion rotation;
        Vector3 scale{1.0f, 1.0f, 1.0f};
    };
    const Pose& World() const { return m_IsWorldValid ? m_World : UpdateWorld(); }
    const Pose& UpdateWorld() const;
    const Transform* Parent() const;
    // Null also if the parent's world pose is the identity and so has no effect.
    const Transform* ParentUnlessIdentity() const;
    void MarkChanged();
    void FreezeInWorld();  // makes the world pose the local one, for an object that loses its parent

    SceneObject& m_Object;
    Vector3 m_LocalPosition;
    Quaternion m_LocalRotation;
    Vector3 m_LocalScale{1.0f, 1.0f, 1.0f};
    mutable Pose m_World;
    mutable bool m_IsWorldValid = false;
    // For the world pose; then the local pose of children is also their world pose.
    mutable bool m_IsIdentity = false;
    mutable bool m_IsReadByChildren = false;  // a child may have calculated its world pose from this one
    bool m_HasChanged = true;
    uint32_t m_Version = 1;
    uint64_t* m_ChangeCounter = nullptr;
};

}  // namespace engine
