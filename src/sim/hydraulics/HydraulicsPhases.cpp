#include "sim/hydraulics/HydraulicsPhases.h"

#include <cmath>

#include "engine/scene/SceneObject.h"
#include "foundation/Prefabs.h"
#include "level/SandboxItem.h"
#include "sim/hydraulics/HydraulicsController.h"
#include "sim/hydraulics/HydraulicsPhase.h"
#include "ui/sandbox/events/EventEditor.h"

HydraulicsPhase* HydraulicsPhases::CreatePhase(engine::Vector3 position, std::string_view guid) {
    const engine::SceneObject* prefab = Prefabs::Instance().m_HydraulicsPhase;
    if (!prefab) return nullptr;
    engine::SceneObject& object = engine::SceneObject::CopyAt(*prefab, position);
    auto* phase = object.Get<HydraulicsPhase>();
    if (!phase) return nullptr;
    object.name = "HydraulicsPhase";
    phase->m_Guid = guid;
    m_Phases.push_back(phase);
    return phase;
}

void HydraulicsPhases::DestroyPhase(HydraulicsPhase& phase) {
    EventEditor::RemoveUnit(phase.Object());
    // At once, or the snapshot of its deletion would still hold it.
    std::erase(m_Phases, &phase);
    HydraulicsController::RemovePhase(&phase);
    phase.Object().Discard();
}

void HydraulicsPhases::DestroyAll() {
    for (HydraulicsPhase* phase : m_Phases) phase->Object().Discard();
    m_Phases.clear();
}

HydraulicsPhase* HydraulicsPhases::FindByGuid(std::string_view guid) {
    for (HydraulicsPhase* phase : m_Phases)
        if (phase->m_Guid == guid) return phase;
    return nullptr;
}

void HydraulicsPhases::AddToHydraulicController() {
    for (HydraulicsPhase* phase : m_Phases) phase->AddToPhysicsHydraulicController();
}

std::vector<HydraulicsPhaseProxy> HydraulicsPhases::Serialize() {
    std::vector<HydraulicsPhaseProxy> proxies;
    for (const HydraulicsPhase* phase : m_Phases) {
        if (!phase->Object().IsActiveInTree()) continue;
        proxies.push_back({phase->m_TimeDelaySeconds, phase->m_Guid,
                           phase->m_SandboxItem ? phase->m_SandboxItem->m_UndoGuid : ""});
    }
    return proxies;
}

void HydraulicsPhases::Deserialize(const std::vector<HydraulicsPhaseProxy>& proxies) {
    for (const HydraulicsPhaseProxy& proxy : proxies) CreatePhaseFromProxy(proxy);
}

HydraulicsPhase* HydraulicsPhases::CreatePhaseFromProxy(const HydraulicsPhaseProxy& proxy) {
    HydraulicsPhase* phase = CreatePhase({}, proxy.m_Guid);
    if (phase) ApplyProxyToPhase(*phase, proxy);
    return phase;
}

void HydraulicsPhases::ApplyProxyToPhase(HydraulicsPhase& phase, const HydraulicsPhaseProxy& proxy) {
    // A delay that is no number would never pass.
    phase.m_TimeDelaySeconds = std::isfinite(proxy.m_TimeDelaySeconds) ? proxy.m_TimeDelaySeconds : 0.0f;
    // The editor's undo applies records to phases that the controller knows already.
    if (!HydraulicsController::FindControllerPhaseWithHydraulicsPhase(&phase))
        HydraulicsController::AddPhase(&phase, {}, {});
}
