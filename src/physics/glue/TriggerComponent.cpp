/*
 * Keeps a trigger registered with the TriggerManager while the component is enabled. The component
 * owns the trigger and the manager holds a bare pointer, so the two must be kept in step.
 */
#include "physics/glue/TriggerComponent.h"

#include "engine/content/FieldValues.h"
#include "physics/glue/PolygonCollider.h"
#include "physics/glue/TriggerManager.h"
#include "physics/math/Transform3.h"

namespace Kelo::Physics::Gameplay {

using KeloPhysics::PolygonShape;
using KeloPhysics::Scene::PolygonCollider;
using Math::Transform3;

FIELDS_OF(TriggerComponent)

void TriggerComponent::Enabled() {
    trigger = ConstructTrigger();
    TriggerManager::instance().triggers.push_back(trigger.get());
}

void TriggerComponent::Disabled() {
    // Has to come before the reset, or the manager would keep a dangling pointer.
    std::erase(TriggerManager::instance().triggers, trigger.get());
    trigger.reset();
}

void TriggerComponent::FixedUpdate() {
    if (!GetTransform().HasChanged()) return;
    GetTransform().ClearChanged();
    // The shapes are relative to this pose, so moving the area needs no new shapes.
    trigger->t2 = Transform3::Of(GetTransform()).ToTransform2();
}

std::unique_ptr<Trigger> TriggerComponent::ConstructTrigger() {
    auto made = std::make_unique<Trigger>();
    made->t2 = Transform3::Of(GetTransform()).ToTransform2();
    PolygonCollider::ConvertToShapes(Object(), made->t2, [&](const PolygonCollider&, PolygonShape shape) {
        made->shapes.push_back(std::move(shape));
    });
    return made;
}

}  // namespace Kelo::Physics::Gameplay
