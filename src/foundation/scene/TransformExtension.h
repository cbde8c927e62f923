#pragma once

namespace engine {
class SceneObject;
class Transform;
}  // namespace engine

// Single coordinates of a pose; the others stay.
namespace Common::Extension {

void SetX(engine::Transform& transform, float x);
void SetY(engine::Transform& transform, float y);
void SetZ(engine::Transform& transform, float z);
void SetLocalX(engine::Transform& transform, float x);
void SetLocalY(engine::Transform& transform, float y);
void SetLocalZ(engine::Transform& transform, float z);
void SetLocalScaleX(engine::Transform& transform, float x);
void SetLocalScaleY(engine::Transform& transform, float y);
void SetLocalScaleZ(engine::Transform& transform, float z);
void SetLocalTransformToIdentity(engine::Transform& transform);

void DestroyAllChildren(const engine::SceneObject& object);  // at the end of the frame

}  // namespace Common::Extension
