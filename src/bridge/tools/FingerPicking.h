#pragma once

#include "engine/math/Vector2.h"

namespace engine {
class SceneObject;
}
class BridgeJoint;
class BridgeSpringSlider;
class PistonSlider;

// Picks the handle that a finger means: a joint, a selector of a split joint, or a slider. They are often
// closer together than a finger is wide. Returns the object with the collider of the nearest handle that can
// be used now, or null if there is none within the finger's reach.
engine::SceneObject* FindNearestHandle(engine::Vector2 screenPos);

// Whether any tool could do something with the handle now. Each function is defined beside the code that
// handles its type.
bool CanUse(const BridgeJoint& joint);
bool CanUse(const PistonSlider& slider);
bool CanUse(const BridgeSpringSlider& slider);

// The joint to which a hotspot belongs, or null if the object is no hotspot.
BridgeJoint* JointOfHotspot(const engine::SceneObject* hotspot);
