#include "physics/glue/TriggerComponent.h"

#include "engine/content/FieldValues.h"
#include "foundation/scene/TransformExtension.h"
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
    std::erase(TriggerManager::instance().triggers, trigger.get());
    trigger.reset();
}

void TriggerComponent::FixedUpdate() {
    if (!GetTransform().HasChanged()) return;
    GetTransform().ClearChanged();
    trigger->t2 = Transform3::Of(GetTransform()).ToTransform2();
}

std::unique_ptr<Trigger> TriggerComponent::ConstructTrigger() {
    auto made = std::make_unique<Trigger>();
    made->t2 = Transform3::Of(GetTransform()).ToTransform2();
    for (PolygonCollider* collider : Object().GetAllBelow<PolygonCollider>()) {
        if (collider->Object().IsDestroyed()) continue;
        for (PolygonShape& polygon : collider->CreateConvexPolygons(made->t2, false))
            made->shapes.push_back(std::move(polygon));
        if (&collider->Object() != &Object()) {
            collider->Object().Destroy();
            continue;
        }
        Common::Extension::DestroyAllChildren(Object());
        collider->DestroyNow();
    }
    return made;
}

}  // namespace Kelo::Physics::Gameplay
