/*
 * Changes single coordinates of a transform, resets it, or destroys an object's children. Each
 * setter reads a whole vector, replaces one coordinate through With and writes the vector back, so
 * the other two keep their values.
 */
#include "foundation/scene/TransformExtension.h"

#include "engine/scene/SceneObject.h"

namespace Common::Extension {

using engine::Transform;
using engine::Vector3;

namespace {

// Works on a copy: (1, 2, 3) with &Vector3::y and 5 gives (1, 5, 3).
Vector3 With(Vector3 v, float Vector3::*coordinate, float value) {
    v.*coordinate = value;
    return v;
}

}  // namespace

void SetX(Transform& transform, float x) {
    transform.SetPosition(With(transform.Position(), &Vector3::x, x));
}
void SetY(Transform& transform, float y) {
    transform.SetPosition(With(transform.Position(), &Vector3::y, y));
}
void SetZ(Transform& transform, float z) {
    transform.SetPosition(With(transform.Position(), &Vector3::z, z));
}
void SetLocalX(Transform& transform, float x) {
    transform.SetLocalPosition(With(transform.LocalPosition(), &Vector3::x, x));
}
void SetLocalY(Transform& transform, float y) {
    transform.SetLocalPosition(With(transform.LocalPosition(), &Vector3::y, y));
}
void SetLocalZ(Transform& transform, float z) {
    transform.SetLocalPosition(With(transform.LocalPosition(), &Vector3::z, z));
}
void SetLocalScaleX(Transform& transform, float x) {
    transform.SetLocalScale(With(transform.LocalScale(), &Vector3::x, x));
}
void SetLocalScaleY(Transform& transform, float y) {
    transform.SetLocalScale(With(transform.LocalScale(), &Vector3::y, y));
}
void SetLocalScaleZ(Transform& transform, float z) {
    transform.SetLocalScale(With(transform.LocalScale(), &Vector3::z, z));
}

void SetLocalTransformToIdentity(Transform& transform) {
    transform.SetLocalPosition({});
    transform.SetLocalRotation({});
    // The scale needs explicit values, because its identity is 1 and not 0.
    transform.SetLocalScale({1.0f, 1.0f, 1.0f});
}

void DestroyAllChildren(const engine::SceneObject& object) {
    // Destroy waits until the end of the frame, so the list doesn't change under the loop and the
    // children still exist afterwards.
    for (engine::SceneObject* child : object.Children()) child->Destroy();
}

}  // namespace Common::Extension
