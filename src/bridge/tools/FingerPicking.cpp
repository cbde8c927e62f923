/*
 * Finds the handle that is nearest to a finger. A raycast gives the first candidate among joint
 * hotspots and split joint selectors, with IsUsable as the filter. The sliders of pistons and
 * springs then compete with it by their distance on the screen.
 */
#include "bridge/tools/FingerPicking.h"

#include "bridge/actuators/BridgeSpring.h"
#include "bridge/actuators/BridgeSpringSlider.h"
#include "bridge/actuators/BridgeSprings.h"
#include "bridge/actuators/Piston.h"
#include "bridge/actuators/PistonSlider.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/joints/BridgeJoint.h"
#include "engine/picking/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/SceneObject.h"
#include "foundation/utils/UtilsLayers.h"
#include "view/Cameras.h"
#include "view/UtilsPicking.h"

namespace {

// A handle without a joint on its parent passes without a further test; a joint's hotspot passes
// only if the joint can be used now.
bool IsUsable(const engine::Collider& handle) {
    const BridgeJoint* joint = JointOfHotspot(&handle.Object());
    return !joint || CanUse(*joint);
}

}  // namespace

// The hotspot is a child of the joint's object.
BridgeJoint* JointOfHotspot(const engine::SceneObject* hotspot) {
    const engine::SceneObject* parent = hotspot ? hotspot->Parent() : nullptr;
    return parent ? parent->Get<BridgeJoint>() : nullptr;
}

engine::SceneObject* FindNearestHandle(engine::Vector2 screenPos) {
    const auto distanceTo = [&](const engine::SceneObject& object) {
        const engine::Vector3 position = Cameras::MainCamera()->WorldToScreen(object.transform.Position());
        return Distance(position.XY(), screenPos);
    };
    const engine::Collider* hit = Utils::GetClosestRaycastHit(
        screenPos, Utils::JOINT_HOTSPOT_LAYER_MASK | Utils::JOINT_SELECTOR_LAYER_MASK, IsUsable);
    engine::SceneObject* nearest = hit ? &hit->Object() : nullptr;
    // Sets the distance to beat. After a hit at 12 pixels, a slider at 9 pixels wins and one at 12
    // doesn't, because a tie keeps the earlier candidate. Without a hit, a slider has to be nearer
    // than the touch radius.
    float distance = nearest ? distanceTo(*nearest) : Utils::GetTouchRadius();
    // Generic, because pistons and springs are separate types that merely both have an m_Slider
    // with an m_Handle.
    const auto addSliders = [&](const auto& owners) {
        for (const auto* owner : owners) {
            const auto* slider = owner->m_Slider.Get();
            const bool isShown = slider && slider->m_Handle && slider->m_Handle->IsActiveAndEnabled();
            if (!isShown || !CanUse(*slider) || distanceTo(slider->Object()) >= distance) continue;
            nearest = &slider->Object();
            distance = distanceTo(*nearest);
        }
    };
    addSliders(Pistons::m_Pistons);
    addSliders(BridgeSprings::m_BridgeSprings);
    return nearest;
}
