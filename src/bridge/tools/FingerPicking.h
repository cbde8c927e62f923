#pragma once

#include "engine/math/Vector2.h"

namespace engine {
class SceneObject;
}
class BridgeJoint;
class BridgeSpringSlider;
class PistonSlider;

// Joints, the selectors of split ones and sliders lie closer together than a finger is wide. Wherever it
// lands, it means the nearest of those that can be used now: the object that its collider stands on, or none
// within its reach.
engine::SceneObject* FindNearestHandle(engine::Vector2 screenPos);

// Whether any tool could do something with it now. Each is told by those who work with its kind.
bool CanUse(const BridgeJoint& joint);
bool CanUse(const PistonSlider& slider);
bool CanUse(const BridgeSpringSlider& slider);

// The joint whose hotspot that is, or none.
BridgeJoint* JointOfHotspot(const engine::SceneObject* hotspot);
