/*
 * Keeps the list of restart phases and turns them into proxies and back. On loading, Deserialize
 * makes one phase per proxy: CreatePhase sets the ids and registers it, then ApplyProxyToPhase
 * sets the delay and adds it to the event editor. Removal runs through DestroyPhase, which takes a
 * phase out of the editor and the list before its object is discarded.
 */
#include "sim/checkpoints/VehicleRestartPhases.h"

#include <cmath>

#include "foundation/Prefabs.h"
#include "level/SandboxItem.h"
#include "level/SandboxItemUtils.h"
#include "level/objects/LevelObjects.h"
#include "sim/checkpoints/VehicleRestartPhase.h"
#include "ui/sandbox/events/EventEditor.h"

VehicleRestartPhase* VehicleRestartPhases::CreatePhase(engine::Vector3 pos, std::string_view guid,
                                                       std::string_view vehicleGuid) {
    auto* phase = Instantiate<VehicleRestartPhase>(Prefabs::Instance().m_VehicleRestartPhase, pos);
    if (!phase) return nullptr;
    // Both views are copied into strings here, so the caller's text need not outlive the call.
    phase->m_Guid = guid;
    phase->m_VehicleGuid = vehicleGuid;
    return m_Phases.emplace_back(phase);
}

void VehicleRestartPhases::DestroyPhase(VehicleRestartPhase& phase) {
    EventEditor::RemoveUnit(phase.Object());
    std::erase(m_Phases, &phase);
    phase.Object().Discard();
}

// Each DestroyPhase erases its phase from m_Phases, which would invalidate the iterator of a
// range-based loop. Taking the last one until the list is empty avoids that.
void VehicleRestartPhases::DestroyAll() {
    while (!m_Phases.empty()) DestroyPhase(*m_Phases.back());
}

VehicleRestartPhase* VehicleRestartPhases::FindByGuid(std::string_view guid) {
    return SandboxItemUtils::Find(m_Phases, &VehicleRestartPhase::m_Guid, guid);
}

void VehicleRestartPhases::RefreshEventUnitLabels() {
    for (VehicleRestartPhase* phase : m_Phases) phase->RefreshEventUnitLabel();
}

std::vector<VehicleRestartPhaseProxy> VehicleRestartPhases::Serialize() {
    std::vector<VehicleRestartPhaseProxy> proxies;
    for (const VehicleRestartPhase* phase : m_Phases) {
        // A phase whose object is inactive, itself or through a parent, is left out of the saved
        // data.
        if (!phase->Object().IsActiveInTree()) continue;
        proxies.push_back({phase->m_TimeDelaySeconds, phase->m_Guid, phase->m_VehicleGuid,
                           phase->m_SandboxItem->m_UndoGuid});
    }
    return proxies;
}

void VehicleRestartPhases::Deserialize(const std::vector<VehicleRestartPhaseProxy>& proxies) {
    for (const VehicleRestartPhaseProxy& proxy : proxies) CreatePhaseFromProxy(proxy);
}

VehicleRestartPhase* VehicleRestartPhases::CreatePhaseFromProxy(const VehicleRestartPhaseProxy& proxy) {
    // The proxy carries no position, so the phase is created at a default one.
    VehicleRestartPhase* phase = CreatePhase({}, proxy.m_Guid, proxy.m_VehicleGuid);
    if (phase) ApplyProxyToPhase(*phase, proxy);
    return phase;
}

void VehicleRestartPhases::ApplyProxyToPhase(VehicleRestartPhase& phase,
                                             const VehicleRestartPhaseProxy& proxy) {
    // A delay of NaN would never be over.
    phase.m_TimeDelaySeconds = std::isfinite(proxy.m_TimeDelaySeconds) ? proxy.m_TimeDelaySeconds : 0.0f;
    // Comes last, so that the phase has its ids and its delay when the editor receives it.
    phase.AddToEventEdtior();
}
