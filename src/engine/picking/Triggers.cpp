#include "engine/picking/Triggers.h"

#include <set>

#include "engine/picking/Picking.h"
#include "engine/scene/SceneObject.h"

namespace engine {
namespace {

// By the serial numbers that colliders get when they are switched on: addresses may be used again.
using Touching = std::set<std::pair<uint64_t, uint64_t>>;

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

std::vector<Report> FindTouches(Touching& touching) {
    const std::vector<Collider*>& colliders = Picking::Colliders();
    std::vector<Report> reports;
    const Touching before = std::exchange(touching, {});
    for (Collider* trigger : colliders) {
        if (!trigger->m_IsTrigger) continue;
        const uint32_t layers = HeardLayers(*trigger);
        const Box reach = trigger->WorldBounds();
        for (Collider* other : colliders) {
            // Triggers are air to each other, or a heap of flags would cost the square of their number.
            if (other->m_IsTrigger || !(layers >> other->Object().layer & 1u)) continue;
            if (&other->Object() == &trigger->Object() || !reach.Intersects(other->WorldBounds())) continue;
            if (!trigger->Touches(*other)) continue;
            const auto pair = std::make_pair(trigger->Serial(), other->Serial());
            touching.insert(pair);
            reports.push_back({trigger, other, !before.contains(pair)});
        }
    }
    return reports;
}

void Tell(const Report& report) {
    if (!report.trigger || !report.trigger->IsOn()) return;
    const auto& components = report.trigger->Object().Components();
    const std::vector<Ref<Component>> listeners(components.begin(), components.end());
    for (const Ref<Component>& component : listeners) {
        // Each call may have ended any of the three.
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
    static Touching touching;
    for (const Report& report : FindTouches(touching)) Tell(report);
}

}  // namespace engine
