/*
 * Stores each pose relative to the parent and derives the world pose from it on demand.
 * UpdateWorld() combines the local pose with the parent's world pose and keeps the result until
 * MarkChanged() discards it, here and in the children that relied on it. Setters for world values
 * convert them to the parent's space and then go through the local setters, which skip values that
 * are already set.
 */
#include "engine/scene/Transform.h"

#include <cstring>

#include "engine/math/Numbers.h"
#include "engine/scene/SceneObject.h"

namespace engine {
namespace {

// Converts a rotation between a parent with negative scales and its children, where it appears mirrored.
Quaternion Mirrored(Quaternion q, Vector3 scale) {
    // With the scale (-1, 1, 1), q.x stays and q.y and q.z change sign. For signs of 1 and -1, a
    // second call undoes the first, so the same function serves both directions.
    const float x = Sign(scale.x), y = Sign(scale.y), z = Sign(scale.z);
    return {q.x * y * z, q.y * x * z, q.z * x * y, q.w};
}

// An axis with scale 0 gives 0 instead of infinity: (6, 4, 2) by (2, 0, 1) is (3, 0, 2).
Vector3 Divide(Vector3 a, Vector3 b) {
    return {b.x != 0.0f ? a.x / b.x : 0.0f, b.y != 0.0f ? a.y / b.y : 0.0f, b.z != 0.0f ? a.z / b.z : 0.0f};
}

// Compares all bits, because == ignores small differences.
template <class T>
bool IsSame(const T& a, const T& b) {
    return std::memcmp(&a, &b, sizeof(T)) == 0;
}

}  // namespace

const Transform* Transform::Parent() const {
    const SceneObject* parent = m_Object.Parent();
    return parent ? &parent->transform : nullptr;
}

const Transform* Transform::ParentUnlessIdentity() const {
    const Transform* parent = Parent();
    // UpdateWorld() sets m_IsIdentity, so the parent's world pose must be up to date before the
    // flag is read. A null result means that world values can serve as local ones without
    // conversion.
    if (parent) parent->World();
    return parent && !parent->m_IsIdentity ? parent : nullptr;
}

const Transform::Pose& Transform::UpdateWorld() const {
    m_World = {m_LocalPosition, m_LocalRotation, m_LocalScale};
    if (const Transform* parent = Parent()) {
        const Pose& above = parent->World();
        parent->m_IsReadByChildren = true;
        // The order is scale, rotate, shift. Below an unrotated parent at x = 10 with scale 2, the
        // local x = 3 becomes 10 + 2 * 3 = 16.
        m_World.position = above.position + above.rotation * engine::Scale(above.scale, m_LocalPosition);
        m_World.rotation = (above.rotation * Mirrored(m_LocalRotation, above.scale)).Normalized();
        m_World.scale = engine::Scale(above.scale, m_LocalScale);
    }
    m_IsWorldValid = true;
    m_IsIdentity = IsSame(m_World, Pose());
    return m_World;
}

// Reading a world pose also updates those of all parents. So if this pose wasn't read since its last change,
// everything below is already marked as changed.
void Transform::MarkChanged() {
    if (!std::exchange(m_IsWorldValid, false)) return;
    m_HasChanged = true;
    // Several changes without a read in between count as one, because the first check returns
    // early.
    m_Version++;
    if (m_ChangeCounter) ++*m_ChangeCounter;
    if (!std::exchange(m_IsReadByChildren, false)) return;
    for (SceneObject* child : m_Object.Children()) child->transform.MarkChanged();
}

// MarkChanged() isn't needed, since the world pose stays the same once the caller removes the
// parent.
void Transform::FreezeInWorld() {
    const Pose world = World();
    m_LocalPosition = world.position;
    m_LocalRotation = world.rotation;
    m_LocalScale = world.scale;
}

void Transform::SetLocalPosition(Vector3 position) {
    if (IsSame(m_LocalPosition, position)) return;
    m_LocalPosition = position;
    MarkChanged();
}

void Transform::SetLocalRotation(Quaternion rotation) {
    if (IsSame(m_LocalRotation, rotation)) return;
    m_LocalRotation = rotation;
    MarkChanged();
}

void Transform::SetLocalScale(Vector3 scale) {
    if (IsSame(m_LocalScale, scale)) return;
    m_LocalScale = scale;
    MarkChanged();
}

void Transform::SetPosition(Vector3 position) {
    const Transform* parent = ParentUnlessIdentity();
    SetLocalPosition(parent ? parent->PointToLocal(position) : position);
}

// Below a parent the rotation is always normalized, as in UpdateWorld(). A root keeps it exactly
// as given.
void Transform::SetRotation(Quaternion rotation) {
    if (const Transform* parent = ParentUnlessIdentity())
        rotation = Mirrored(parent->Rotation().Inverse() * rotation, parent->Scale()).Normalized();
    else if (Parent())
        rotation = rotation.Normalized();
    SetLocalRotation(rotation);
}

void Transform::SetPositionAndRotation(Vector3 position, Quaternion rotation) {
    SetPosition(position);
    SetRotation(rotation);
}

// The turn is multiplied on the right, so `axis` is in the object's own space. In RotateAround()
// it is on the left, and the axis is in world space.
void Transform::Rotate(Vector3 axis, float degrees) {
    SetLocalRotation((m_LocalRotation * Quaternion::AngleAxis(degrees, axis)).Normalized());
}

void Transform::RotateAround(Vector3 point, Vector3 axis, float degrees) {
    const Quaternion turn = Quaternion::AngleAxis(degrees, axis);
    // Both arguments are computed from the old pose. Half a turn about the y axis through x = 1
    // takes an object from x = 3 to x = -1.
    SetPositionAndRotation(point + turn * (Position() - point), turn * Rotation());
}

Vector3 Transform::PointToWorld(Vector3 local) const {
    return local == Vector3() ? Position() : Position() + VectorToWorld(local);
}
Vector3 Transform::PointToLocal(Vector3 world) const {
    return VectorToLocal(world - Position());
}
Vector3 Transform::VectorToWorld(Vector3 local) const {
    return Rotation() * engine::Scale(Scale(), local);
}
// Undoes VectorToWorld() in reverse order, first the rotation and then the scale.
Vector3 Transform::VectorToLocal(Vector3 world) const {
    return Divide(Rotation().Inverse() * world, Scale());
}

}  // namespace engine
