/*
 * Creates, finds, picks and saves the victory flags through the one list m_Triggers. A flag comes
 * from CreateTrigger, which colours and registers it; loading checks the record first and then
 * applies the saved height, rotation value and mirroring. Vehicles have to exist before
 * Deserialize runs, because a flag takes its colour from its vehicle and is refused without one.
 */
#include "sim/checkpoints/VehicleStopTriggers.h"

#include <utility>

#include "engine/picking/BoxCollider.h"
#include "engine/picking/Picking.h"
#include "foundation/utils/Utils.h"
#include "level/SandboxItem.h"
#include "level/SandboxItemUtils.h"
#include "level/objects/LevelObjects.h"
#include "sim/checkpoints/VehicleStopTrigger.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"

VehicleStopTrigger* VehicleStopTriggers::CreateTrigger(const engine::SceneObject* prefab, engine::Color color,
                                                       engine::Vector3 pos, engine::Quaternion rot) {
    auto* trigger = Instantiate<VehicleStopTrigger>(prefab, pos, rot);
    if (!trigger) return nullptr;
    trigger->SetFlagColor(color);
    // The size is read before the append, so the first flag gets index 0.
    trigger->m_IndexInScene = static_cast<int>(m_Triggers.size());
    return m_Triggers.emplace_back(trigger);
}

void VehicleStopTriggers::DestroyTrigger(VehicleStopTrigger& trigger) {
    // Remove it from the list now, because undo may restore its vehicle with a new flag in the same frame.
    std::erase(m_Triggers, &trigger);
    trigger.m_IndexInScene = -1;
    trigger.Object().Discard();
}

void VehicleStopTriggers::DestroyAll() {
    while (!m_Triggers.empty()) DestroyTrigger(*m_Triggers.back());
}

VehicleStopTrigger* VehicleStopTriggers::FindTriggerThatStopsVehicle(std::string_view guid) {
    return SandboxItemUtils::Find(m_Triggers, &VehicleStopTrigger::m_VehicleGuid, guid);
}

void VehicleStopTriggers::Restore() {
    for (VehicleStopTrigger* trigger : m_Triggers) trigger->Restore();
}

void VehicleStopTriggers::UpdateOutlines() {
    for (VehicleStopTrigger* trigger : m_Triggers) trigger->UpdateOutline();
}

void VehicleStopTriggers::DisableOutlines() {
    for (VehicleStopTrigger* trigger : m_Triggers) trigger->DisableOutline();
}

void VehicleStopTriggers::DesaturateAllExceptForVehicle(std::string_view guid) {
    // Passes true for the flags of other vehicles and false for the vehicle's own, so a change of
    // vehicle also gives the newly chosen flag its colour back.
    for (const VehicleStopTrigger* trigger : m_Triggers)
        SandboxItemUtils::SetDesaturated(*trigger->m_SandboxItem, trigger->m_VehicleGuid != guid);
}

VehicleStopTrigger* VehicleStopTriggers::CastRay(const engine::Ray& ray) {
    // The list is shared between calls to save an allocation per ray, so leftovers of the last
    // call must go first.
    m_CastRayCandidates.clear();
    for (VehicleStopTrigger* trigger : m_Triggers)
        if (SandboxItemUtils::IsHit(trigger->m_HotSpot, ray)) m_CastRayCandidates.push_back(trigger);
    // Where several hot spots are hit, the flag closest to the pointer wins, not the one closest
    // to the ray's origin.
    return m_CastRayCandidates.empty()
               ? nullptr
               : GetClosestToWorldPos(SandboxItemUtils::PointerInWorld(), m_CastRayCandidates);
}

VehicleStopTrigger* VehicleStopTriggers::GetClosestToWorldPos(
    engine::Vector3 worldPos, const std::vector<VehicleStopTrigger*>& triggers) {
    // Depth is dropped; the distance counts in the plane of the level.
    return SandboxItemUtils::Closest(triggers, worldPos.XY());
}

std::vector<VehicleStopTriggerProxy> VehicleStopTriggers::Serialize() {
    std::vector<VehicleStopTriggerProxy> proxies;
    for (const VehicleStopTrigger* trigger : m_Triggers) {
        const engine::SceneObject& object = trigger->Object();
        // Flags that are inactive, themselves or through a parent, aren't saved.
        if (!object.IsActiveInTree()) continue;
        proxies.push_back({object.transform.Position().XY(), object.transform.Rotation(), trigger->m_Height,
                           trigger->m_RotationDegrees, trigger->m_Flipped, object.name,
                           trigger->m_VehicleGuid, trigger->m_SandboxItem->m_UndoGuid});
    }
    return proxies;
}

void VehicleStopTriggers::Deserialize(const std::vector<VehicleStopTriggerProxy>& proxies) {
    for (const VehicleStopTriggerProxy& proxy : proxies) CreateTriggerFromProxy(proxy);
}

VehicleStopTrigger* VehicleStopTriggers::CreateTriggerFromProxy(const VehicleStopTriggerProxy& proxy) {
    const engine::SceneObject* prefab =
        // Older levels know the flag's template by another name.
        FindPrefabOfRecord(Utils::ReplaceAll(proxy.m_PrefabName, "FlagPoleA", "VictoryFlag"));
    const Vehicle* vehicle = Vehicles::FindByGuid(proxy.m_StopVehicleGuid);
    // Everything is checked before CreateTrigger, so a refused record leaves no half-made flag in
    // the scene or the list.
    if (!prefab || !vehicle ||
        !SandboxItemUtils::AcceptNumbers("flag", proxy.m_Pos, proxy.m_Rot,
                                         {proxy.m_Height, proxy.m_RotationDegrees}))
        return nullptr;
    // The record has no colour of its own; the flag takes the current one of its vehicle.
    VehicleStopTrigger* trigger = CreateTrigger(prefab, vehicle->m_DominantColor, proxy.m_Pos, proxy.m_Rot);
    if (trigger) ApplyProxyToTrigger(*trigger, proxy);
    return trigger;
}

void VehicleStopTriggers::ApplyProxyToTrigger(VehicleStopTrigger& trigger,
                                              const VehicleStopTriggerProxy& proxy) {
    trigger.m_VehicleGuid = proxy.m_StopVehicleGuid;
    trigger.m_RotationDegrees = proxy.m_RotationDegrees;
    // A height that is too small becomes the default and not the minimum: 0.5 loads as 1.75, while
    // SetHeight would make it 0.75.
    trigger.m_Height = proxy.m_Height < MIN_POLE_HEIGHT ? DEFAULT_POLE_HEIGHT : proxy.m_Height;
    // Called directly instead of SetHeight, which would replace the rule above by its clamp and
    // also sort out floating text for each loaded flag.
    trigger.SetPoleScaleForHeight(trigger.m_Height);
    trigger.SetFlipped(proxy.m_Flipped);
}
