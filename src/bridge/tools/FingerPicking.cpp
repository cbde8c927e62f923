#include "bridge/tools/FingerPicking.h"

#include "bridge/actuators/BridgeSpring.h"
#include "bridge/actuators/BridgeSpringSlider.h"
#include "bridge/actuators/BridgeSprings.h"
#include "bridge/actuators/Piston.h"
#include "bridge/actuators/PistonSlider.h"
#include "bridge/actuators/Pistons.h"
#include "engine/picking/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "foundation/utils/UtilsLayers.h"
#include "view/Cameras.h"
#include "view/UtilsPicking.h"

engine::SceneObject* FindNearestHandle(engine::Vector2 screenPos) {
    const auto distanceTo = [&](const engine::SceneObject& object) {
        const engine::Vector3 place = Cameras::MainCamera()->WorldToScreen(object.transform.Position());
        return Distance(place.XY(), screenPos);
    };
    const engine::Collider* solid = Utils::GetClosestRaycastHit(
        screenPos, Utils::JOINT_HOTSPOT_LAYER_MASK | Utils::JOINT_SELECTOR_LAYER_MASK);
    engine::SceneObject* nearest = solid ? &solid->Object() : nullptr;
    float distance = nearest ? distanceTo(*nearest) : Utils::GetFingerReach();
    const auto offerSliders = [&](const auto& owners) {
        for (const auto* owner : owners) {
            const EdgeSlider* slider = owner->m_Slider;
            const bool isShown = slider && slider->m_Handle && slider->m_Handle->IsOn();
            if (!isShown || distanceTo(slider->Object()) >= distance) continue;
            nearest = &slider->Object();
            distance = distanceTo(*nearest);
        }
    };
    offerSliders(Pistons::m_Pistons);
    offerSliders(BridgeSprings::m_BridgeSprings);
    return nearest;
}
