/*
 * Creates, finds, saves and deletes the hydraulics phases of a level, with one list shared by all
 * the methods. A record becomes a phase in two steps: the prefab is instantiated and entered in
 * the list, then the record is applied, which also makes the phase's entry in
 * HydraulicsController. Deleting a single phase undoes this in every place that knows it: event
 * editor, list, controller and scene.
 */
#include "sim/hydraulics/HydraulicsPhases.h"

#include <cmath>

#include "foundation/Prefabs.h"
#include "level/SandboxItem.h"
#include "level/SandboxItemUtils.h"
#include "level/objects/LevelObjects.h"
#include "sim/hydraulics/HydraulicsController.h"
#include "sim/hydraulics/HydraulicsPhase.h"
#include "ui/sandbox/events/EventEditor.h"

HydraulicsPhase* HydraulicsPhases::CreatePhase(engine::Vector3 position, std::string_view guid) {
    auto* phase = Instantiate<HydraulicsPhase>(Prefabs::Instance().m_HydraulicsPhase, position);
    // A phase that can't be instantiated isn't entered, so the loops over m_Phases needn't test
    // for null.
    if (!phase) return nullptr;
    phase->m_Guid = guid;
    return m_Phases.emplace_back(phase);
}

void HydraulicsPhases::DestroyPhase(HydraulicsPhase& phase) {
    EventEditor::RemoveUnit(phase.Object());
    // Remove it from the list now, because the undo step of the deletion is recorded before the object is
    // gone.
    std::erase(m_Phases, &phase);
    HydraulicsController::RemovePhase(&phase);
    phase.Object().Discard();
}

void HydraulicsPhases::DestroyAll() {
    for (HydraulicsPhase* phase : m_Phases) phase->Object().Discard();
    m_Phases.clear();
}

HydraulicsPhase* HydraulicsPhases::FindByGuid(std::string_view guid) {
    return SandboxItemUtils::Find(m_Phases, &HydraulicsPhase::m_Guid, guid);
}

void HydraulicsPhases::AddToHydraulicController() {
    for (HydraulicsPhase* phase : m_Phases) phase->AddToPhysicsHydraulicController();
}

std::vector<HydraulicsPhaseProxy> HydraulicsPhases::Serialize() {
    std::vector<HydraulicsPhaseProxy> proxies;
    for (const HydraulicsPhase* phase : m_Phases) {
        // Phases whose object is switched off stay in the list but aren't saved.
        if (!phase->Object().IsActiveInTree()) continue;
        proxies.push_back({phase->m_TimeDelaySeconds, phase->m_Guid,
                           phase->m_SandboxItem ? phase->m_SandboxItem->m_UndoGuid : ""});
    }
    return proxies;
}

void HydraulicsPhases::Deserialize(const std::vector<HydraulicsPhaseProxy>& proxies) {
    // Adds to the phases that already exist; it doesn't clear the list first.
    for (const HydraulicsPhaseProxy& proxy : proxies) CreatePhaseFromProxy(proxy);
}

HydraulicsPhase* HydraulicsPhases::CreatePhaseFromProxy(const HydraulicsPhaseProxy& proxy) {
    HydraulicsPhase* phase = CreatePhase({}, proxy.m_Guid);
    if (phase) ApplyProxyToPhase(*phase, proxy);
    return phase;
}

// Takes only the delay from the record. The guid has already been set by CreatePhase.
void HydraulicsPhases::ApplyProxyToPhase(HydraulicsPhase& phase, const HydraulicsPhaseProxy& proxy) {
    // A delay of NaN would never be over.
    phase.m_TimeDelaySeconds = std::isfinite(proxy.m_TimeDelaySeconds) ? proxy.m_TimeDelaySeconds : 0.0f;
    // Undo in the level editor also applies records to existing phases, which already have an entry.
    if (!HydraulicsController::FindControllerPhaseWithHydraulicsPhase(&phase))
        HydraulicsController::AddPhase(&phase, {}, {});
}
