/*
 * Keeps the level's checkpoints in one list, and creates, finds, updates and saves them through
 * it. Loading goes from Deserialize to CreateCheckpointFromProxy, which tests the record, then to
 * CreateCheckpoint and ApplyProxyToCheckpoint. The vehicles must exist before that, because a
 * record whose vehicle isn't found is skipped. Removal goes through Checkpoint::DestroyManual,
 * which also takes the checkpoint off the list.
 */
#include "sim/checkpoints/Checkpoints.h"

#include "engine/picking/BoxCollider.h"
#include "level/SandboxItem.h"
#include "level/SandboxItemUtils.h"
#include "level/objects/LevelObjects.h"
#include "sim/checkpoints/Checkpoint.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"

namespace {

// Leaves out checkpoints whose object is inactive, itself or through a parent. The called method
// must not add or remove checkpoints, as that would invalidate the loop over the list.
void ForEachActiveCheckpoint(void (Checkpoint::*call)()) {
    for (Checkpoint* checkpoint : Checkpoints::m_Checkpoints)
        if (checkpoint->Object().IsActiveInTree()) (checkpoint->*call)();
}

}  // namespace

Checkpoint* Checkpoints::CreateCheckpoint(const engine::SceneObject* prefab, engine::Color color,
                                          engine::Vector3 pos, engine::Quaternion rot,
                                          std::string_view guid) {
    auto* checkpoint = Instantiate<Checkpoint>(prefab, pos, rot);
    // Nothing has been registered at this point, so a failed copy leaves the list as it was.
    if (!checkpoint) return nullptr;
    checkpoint->m_Guid = guid;
    checkpoint->SetColor(color);
    // Taken before the checkpoint is added, so it equals its place in the list: the first one gets
    // 0. TriggerEventInfo::CompareTo uses it as the last criterion. The vehicle and the type flags
    // aren't set yet; ApplyProxyToCheckpoint does that for loaded checkpoints.
    checkpoint->m_IndexInScene = static_cast<int>(m_Checkpoints.size());
    return m_Checkpoints.emplace_back(checkpoint);
}

void Checkpoints::DestroyCheckpoint(Checkpoint& checkpoint) {
    checkpoint.DestroyManual();
}

// DestroyManual erases from the list, so a range loop over it would break. Going from the back
// also means that no other entries have to move.
void Checkpoints::DestroyAll() {
    while (!m_Checkpoints.empty()) m_Checkpoints.back()->DestroyManual();
}

Checkpoint* Checkpoints::FindByGuid(std::string_view guid) {
    return SandboxItemUtils::Find(m_Checkpoints, &Checkpoint::m_Guid, guid);
}

// A vehicle can have several checkpoints; this returns just one of them.
Checkpoint* Checkpoints::FindCheckpointForVehicle(std::string_view vehicleGuid) {
    return SandboxItemUtils::Find(m_Checkpoints, &Checkpoint::m_VehicleGuid, vehicleGuid);
}

Checkpoint* Checkpoints::FindCheckpointForVehicleRestartPhase(std::string_view phaseGuid) {
    return SandboxItemUtils::Find(m_Checkpoints, &Checkpoint::m_VehicleRestartPhaseGuid, phaseGuid);
}

void Checkpoints::Restore() {
    for (Checkpoint* checkpoint : m_Checkpoints) checkpoint->Restore();
}

// Nothing calls this at present.
void Checkpoints::Pulse() {
    for (Checkpoint* checkpoint : m_Checkpoints) checkpoint->Pulse();
}

void Checkpoints::ResetScale() {
    for (Checkpoint* checkpoint : m_Checkpoints) checkpoint->ResetScale();
}

void Checkpoints::ResetHeartbeatTimer() {
    for (Checkpoint* checkpoint : m_Checkpoints) checkpoint->ResetHeartbeatTimer();
}

void Checkpoints::UpdateOutlines() {
    ForEachActiveCheckpoint(&Checkpoint::UpdateOutline);
}

void Checkpoints::DisableOutlines() {
    ForEachActiveCheckpoint(&Checkpoint::DisableOutline);
}

void Checkpoints::UpdateFloatingText() {
    ForEachActiveCheckpoint(&Checkpoint::UpdateFloatingText);
}

// Sets the state of every checkpoint, not only of those that turn gray, so a call with another
// guid also gives that vehicle's checkpoints their color back. A guid that no checkpoint has
// desaturates them all.
void Checkpoints::DesaturateAllExceptForVehicle(std::string_view guid) {
    for (const Checkpoint* checkpoint : m_Checkpoints)
        SandboxItemUtils::SetDesaturated(*checkpoint->m_SandboxItem, checkpoint->m_VehicleGuid != guid);
}

// Hotspots can overlap, so all hits are collected first and the one closest to the pointer wins.
// The shared list must be cleared here, since it still holds the hits of the previous call.
Checkpoint* Checkpoints::CastRay(const engine::Ray& ray) {
    m_CastRayCandidates.clear();
    for (Checkpoint* checkpoint : m_Checkpoints)
        if (SandboxItemUtils::IsHit(checkpoint->m_Hotspot, ray)) m_CastRayCandidates.push_back(checkpoint);
    return m_CastRayCandidates.empty()
               ? nullptr
               : GetClosestToWorldPos(SandboxItemUtils::PointerInWorld(), m_CastRayCandidates);
}

Checkpoint* Checkpoints::GetClosestToWorldPos(engine::Vector3 worldPos,
                                              const std::vector<Checkpoint*>& checkpoints) {
    // The depth is dropped, so only the distance in the plane of the level counts.
    return SandboxItemUtils::Closest(checkpoints, worldPos.XY());
}

std::vector<CheckpointProxy> Checkpoints::Serialize() {
    std::vector<CheckpointProxy> proxies;
    for (const Checkpoint* checkpoint : m_Checkpoints) {
        const engine::SceneObject& object = checkpoint->Object();
        if (!object.IsActiveInTree()) continue;
        // The values are passed by position, so they must stay in the order that CheckpointProxy
        // expects. Rotation and color aren't saved: loading takes them from the prefab and the
        // vehicle.
        proxies.push_back({object.transform.Position().XY(), object.name, checkpoint->m_VehicleGuid,
                           checkpoint->m_VehicleRestartPhaseGuid, checkpoint->m_TriggerTimeline,
                           checkpoint->m_StopVehicle, checkpoint->m_ReverseVehicleOnRestart,
                           checkpoint->m_Guid, checkpoint->m_SandboxItem->m_UndoGuid});
    }
    return proxies;
}

void Checkpoints::Deserialize(const std::vector<CheckpointProxy>& proxies) {
    for (const CheckpointProxy& proxy : proxies) CreateCheckpointFromProxy(proxy);
}

Checkpoint* Checkpoints::CreateCheckpointFromProxy(const CheckpointProxy& proxy) {
    const engine::SceneObject* prefab = FindPrefabOfRecord(proxy.m_PrefabName);
    const Vehicle* vehicle = Vehicles::FindByGuid(proxy.m_VehicleGuid);
    // Everything is tested before the copy is made, so a rejected record leaves no half-finished
    // checkpoint behind.
    if (!prefab || !vehicle || !SandboxItemUtils::AcceptNumbers("checkpoint", proxy.m_Pos, {}, {}))
        return nullptr;
    Checkpoint* checkpoint = CreateCheckpoint(prefab, vehicle->m_DominantColor, proxy.m_Pos,
                                              prefab->transform.Rotation(), proxy.m_Guid);
    if (checkpoint) ApplyProxyToCheckpoint(*checkpoint, proxy);
    return checkpoint;
}

void Checkpoints::ApplyProxyToCheckpoint(Checkpoint& checkpoint, const CheckpointProxy& proxy) {
    checkpoint.m_VehicleGuid = proxy.m_VehicleGuid;
    checkpoint.m_VehicleRestartPhaseGuid = proxy.m_VehicleRestartPhaseGuid;
    checkpoint.m_TriggerTimeline = proxy.m_TriggerTimeline;
    checkpoint.m_StopVehicle = proxy.m_StopVehicle;
    checkpoint.m_ReverseVehicleOnRestart = proxy.m_ReverseVehicleOnRestart;
    // Has to come last, because the visible type is worked out from the flags set above.
    checkpoint.RefreshMesh();
}
