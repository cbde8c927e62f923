#pragma once

#include "engine/math/Vector2.h"

namespace engine {
class SceneObject;
}

// Joints, the selectors of split ones and sliders lie closer together than a finger is wide. Wherever it
// lands, it means the nearest of them: the object that its collider stands on, or none within its reach.
engine::SceneObject* FindNearestHandle(engine::Vector2 screenPos);
