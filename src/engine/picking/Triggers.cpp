#include "engine/picking/Triggers.h"

#include <algorithm>

#include "engine/picking/Picking.h"
#include "engine/scene/SceneObject.h"

namespace engine {
namespace {

// A trigger and a collider that touches it, by their serial numbers. Unlike addresses, these are never used
// again.
using Contact = std::pair<uint64_t, uint64_t>;

// A call to the listeners of `trigger` that has to be made.
struct TriggerEvent {
    Ref<Collider> trigger;
    Ref<Collider> other;
    bool isNew;
};

uint32_t TriggerLayers(const Collider& trigger) {
    uint32_t layers = 0;
    for (Component* component : trigger.Object().Components())
        if (const auto* listener = Cast<TriggerListener>(component)) layers |= listener->TriggerLayers();
    return layers;
}

// Lists the colliders that some trigger listens to. Triggers don't report each other; otherwise many flags in
// one place would cost time with the square of their number.
void FindCandidates(const std::vector<Collider*>& colliders, std::vector<Collider*>& candidates) {
    uint32_t layers = 0;
    for (const Collider* collider : colliders)
        if (collider->m_IsTrigger) layers |= TriggerLayers(*collider);
    candidates.clear();
    for (Collider* collider : colliders)
        if (!collider->m_IsTrigger && layers >> collider->Object().layer & 1u) candidates.push_back(collider);
}

void FindContacts(std::vector<TriggerEvent>& events) {
    static std::vector<Contact> touching, before;
    std::swap(touching, before);
    touching.clear();
    std::ranges::sort(before);
    const std::vector<Collider*>& colliders = Picking::Colliders();
    static std::vector<Collider*> candidates;
    FindCandidates(colliders, candidates);
    for (Collider* trigger : colliders) {
        if (!trigger->m_IsTrigger) continue;
        const uint32_t layers = TriggerLayers(*trigger);
        const Box reach = trigger->WorldBounds();
        for (Collider* other : candidates) {
            if (!(layers >> other->Object().layer & 1u)) continue;
            if (&other->Object() == &trigger->Object() || !reach.Intersects(other->WorldBounds())) continue;
            if (!trigger->Touches(*other)) continue;
            const Contact contact(trigger->Serial(), other->Serial());
            touching.push_back(contact);
            events.push_back({trigger, other, !std::ranges::binary_search(before, contact)});
        }
    }
}

void Notify(const TriggerEvent& event) {
    if (!event.trigger || !event.trigger->IsActiveAndEnabled()) return;
    const auto& components = event.trigger->Object().Components();
    static std::vector<Ref<Component>> listeners;
    listeners.assign(components.begin(), components.end());
    for (const Ref<Component>& component : listeners) {
        // The calls may destroy the listener, the trigger or the other collider.
        auto* listener = Cast<TriggerListener>(component.Get());
        if (!listener || !event.trigger || !event.other) continue;
        if (event.isNew)
            listener->TriggerEntered(*event.other);
        else
            listener->TriggerStayed(*event.other);
    }
}

}  // namespace

void ReportTriggers() {
    static std::vector<TriggerEvent> events;
    FindContacts(events);
    for (const TriggerEvent& event : events) Notify(event);
    events.clear();
}

}  // namespace engine
