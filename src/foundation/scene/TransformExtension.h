#pragma once

namespace engine {
class SceneObject;
class Transform;
}  // namespace engine

// Setters for a single coordinate of a transform; the other coordinates stay as they are.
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

void DestroyAllChildren(const engine::SceneObject& object);  // takes effect at the end of the frame

}  // namespace Common::Extension
