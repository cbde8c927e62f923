#include "engine/picking/Triggers.h"

#include <algorithm>

#include "engine/picking/Picking.h"
#include "engine/scene/SceneObject.h"

namespace engine {
namespace {

// A trigger and a collider that touches it, by their serial numbers. Unlike addresses, these are never used
// again.
using Touch = std::pair<uint64_t, uint64_t>;

// A call to the listeners of `trigger` that has to be made.
struct Report {
    Ref<Collider> trigger;
    Ref<Collider> other;
    bool isNew;
};

uint32_t HeardLayers(const Collider& trigger) {
    uint32_t layers = 0;
    for (Component* component : trigger.Object().Components())
        if (const auto* listener = Cast<TriggerListener>(component)) layers |= listener->HeardLayers();
    return layers;
}

// Lists the colliders that some trigger listens to. Triggers don't report each other; otherwise many flags in
// one place would cost time with the square of their number.
void FindHeard(const std::vector<Collider*>& colliders, std::vector<Collider*>& heard) {
    uint32_t layers = 0;
    for (const Collider* collider : colliders)
        if (collider->m_IsTrigger) layers |= HeardLayers(*collider);
    heard.clear();
    for (Collider* collider : colliders)
        if (!collider->m_IsTrigger && layers >> collider->Object().layer & 1u) heard.push_back(collider);
}

void FindTouches(std::vector<Report>& reports) {
    static std::vector<Touch> touching, before;
    std::swap(touching, before);
    touching.clear();
    std::ranges::sort(before);
    const std::vector<Collider*>& colliders = Picking::Colliders();
    static std::vector<Collider*> heard;
    FindHeard(colliders, heard);
    for (Collider* trigger : colliders) {
        if (!trigger->m_IsTrigger) continue;
        const uint32_t layers = HeardLayers(*trigger);
        const Box reach = trigger->WorldBounds();
        for (Collider* other : heard) {
            if (!(layers >> other->Object().layer & 1u)) continue;
            if (&other->Object() == &trigger->Object() || !reach.Intersects(other->WorldBounds())) continue;
            if (!trigger->Touches(*other)) continue;
            const Touch touch(trigger->Serial(), other->Serial());
            touching.push_back(touch);
            reports.push_back({trigger, other, !std::ranges::binary_search(before, touch)});
        }
    }
}

void Tell(const Report& report) {
    if (!report.trigger || !report.trigger->IsOn()) return;
    const auto& components = report.trigger->Object().Components();
    static std::vector<Ref<Component>> listeners;
    listeners.assign(components.begin(), components.end());
    for (const Ref<Component>& component : listeners) {
        // The calls may destroy the listener, the trigger or the other collider.
        auto* listener = Cast<TriggerListener>(component.Get());
        if (!listener || !report.trigger || !report.other) continue;
        if (report.isNew)
            listener->TriggerEntered(*report.other);
        else
            listener->TriggerStayed(*report.other);
    }
}

}  // namespace

void ReportTriggers() {
    static std::vector<Report> reports;
    FindTouches(reports);
    for (const Report& report : reports) Tell(report);
    reports.clear();
}

}  // namespace engine
