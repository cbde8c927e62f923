/*
 * Keeps the level's list of boats and aircraft and passes each phase of building and simulation on
 * to them. Vehicles come from a template or from a stored record, and the second way ends in the
 * first. The list holds plain pointers, and a vehicle also takes itself out when it is destroyed.
 * Restore uses each vehicle's m_SpawnPos, so PositionAtStartingZ or UpdateSpawnTransform has to
 * set that before a run, and EnablePhysics places the physics copies there too.
 */
#include "sim/vehicles/ZedAxisVehicles.h"

#include <utility>

#include "level/SandboxItem.h"
#include "level/SandboxItemUtils.h"
#include "level/objects/LevelObjects.h"
#include "sim/vehicles/ZedAxisVehicle.h"
#include "ui/sandbox/events/EventEditor.h"

ZedAxisVehicle* ZedAxisVehicles::CreateVehicle(const engine::SceneObject* prefab, engine::Vector3 pos,
                                               engine::Quaternion rot, std::string_view guid) {
    auto* vehicle = Instantiate<ZedAxisVehicle>(prefab, pos, rot);
    if (!vehicle) return nullptr;
    vehicle->m_Guid = guid;
    // A start value from the template, which CreateVehicleFromProxy replaces if the record has a
    // speed of its own.
    vehicle->m_Speed = vehicle->m_DefaultSpeed;
    vehicle->m_SpawnPos = pos;
    return m_Vehicles.emplace_back(vehicle);
}

void ZedAxisVehicles::DestroyVehicle(ZedAxisVehicle& vehicle) {
    // The editor's unit is found through the object, so it goes before the object is discarded.
    EventEditor::RemoveUnit(vehicle.Object());
    Remove(vehicle);
    vehicle.Object().Discard();
}

void ZedAxisVehicles::DestroyAll() {
    // The list is emptied before the loop because a vehicle's Destroyed calls Remove. Erasing from
    // the list while walking through it would invalidate the loop's iterators.
    for (ZedAxisVehicle* vehicle : std::exchange(m_Vehicles, {})) vehicle->Object().Discard();
}

void ZedAxisVehicles::Remove(ZedAxisVehicle& vehicle) {
    // Compares addresses and does nothing if the vehicle isn't listed, so it may be called twice
    // for the same one.
    std::erase(m_Vehicles, &vehicle);
}

ZedAxisVehicle* ZedAxisVehicles::FindByGuid(std::string_view guid) {
    return SandboxItemUtils::Find(m_Vehicles, &ZedAxisVehicle::m_Guid, guid);
}

void ZedAxisVehicles::EnablePhysics() {
    for (ZedAxisVehicle* vehicle : m_Vehicles) vehicle->EnablePhysics();
}

void ZedAxisVehicles::UpdateManual() {
    // A vehicle that leaves the world in this call is deactivated but stays in the list, so the
    // loop remains valid and Restore can still bring it back.
    for (ZedAxisVehicle* vehicle : m_Vehicles)
        if (vehicle->Object().IsActiveInTree()) vehicle->UpdateManual();
}

void ZedAxisVehicles::FixedUpdateManual() {
    for (ZedAxisVehicle* vehicle : m_Vehicles)
        if (vehicle->Object().IsActiveInTree()) vehicle->FixedUpdateManual();
}

void ZedAxisVehicles::Restore() {
    for (ZedAxisVehicle* vehicle : m_Vehicles) {
        // This also deactivates the vehicle, so after Restore all of them stay hidden until Enable
        // or a new start.
        vehicle->EndSimulation();
        vehicle->Restore();
    }
}

void ZedAxisVehicles::Enable() {
    for (ZedAxisVehicle* vehicle : m_Vehicles) vehicle->Object().SetActive(true);
}

void ZedAxisVehicles::Disable() {
    for (ZedAxisVehicle* vehicle : m_Vehicles) {
        vehicle->Object().SetActive(false);
        // Stops the sounds at once, unlike the fade of one second when a vehicle leaves the world.
        // The physics copy is kept; EndSimulation removes that.
        vehicle->StopLoopSoundImmediate();
    }
}

void ZedAxisVehicles::PositionAtStartingZ() {
    for (ZedAxisVehicle* vehicle : m_Vehicles) {
        // Puts the vehicle's leading end at the back edge: with a depth of 6 metres, the middle is
        // at 15.491 + 3 = 18.491. The spawn position and the transform get the same value, so that
        // the physics copy and a later Restore agree with what is shown.
        vehicle->m_SpawnPos = {vehicle->GetTransform().Position().XY(),
                               TERRAIN_START_EDGEZ + vehicle->Depth() / 2.0f};
        vehicle->GetTransform().SetPosition(vehicle->m_SpawnPos);
    }
}

void ZedAxisVehicles::LinkToCuttingPlane(engine::SceneObject* plane1, engine::SceneObject* plane2) {
    for (ZedAxisVehicle* vehicle : m_Vehicles) vehicle->LinkToCuttingPlane(plane1, plane2);
}

void ZedAxisVehicles::UpdateSpawnTransform() {
    // During a run this would store a point on the way, and Restore would return the vehicle
    // there.
    for (ZedAxisVehicle* vehicle : m_Vehicles) vehicle->m_SpawnPos = vehicle->GetTransform().Position();
}

void ZedAxisVehicles::UnlinkFromCuttingPlane() {
    for (ZedAxisVehicle* vehicle : m_Vehicles) vehicle->UnLinkFromCuttingPlane();
}

void ZedAxisVehicles::UpdateOutlines() {
    for (ZedAxisVehicle* vehicle : m_Vehicles) vehicle->UpdateOutline();
}

void ZedAxisVehicles::DisableOutlines() {
    for (ZedAxisVehicle* vehicle : m_Vehicles) vehicle->DisableOutline();
}

void ZedAxisVehicles::UpdatePolygonShapes() {
    for (ZedAxisVehicle* vehicle : m_Vehicles) vehicle->UpdatePolygonShapes();
}

// Includes inactive vehicles, because all of them are inactive while the camera moves back after a run.
std::vector<ZedAxisVehicleProxy> ZedAxisVehicles::Serialize() {
    std::vector<ZedAxisVehicleProxy> proxies;
    // The records keep the order of the list, so Deserialize creates the vehicles in the same
    // order again.
    for (const ZedAxisVehicle* vehicle : m_Vehicles) proxies.push_back(vehicle->ToProxy());
    return proxies;
}

// Adds to the vehicles that exist already and doesn't clear them. A refused record is skipped and
// the rest are still created.
void ZedAxisVehicles::Deserialize(const std::vector<ZedAxisVehicleProxy>& proxies, int version) {
    for (const ZedAxisVehicleProxy& proxy : proxies) CreateVehicleFromProxy(proxy, version);
}

ZedAxisVehicle* ZedAxisVehicles::CreateVehicleFromProxy(const ZedAxisVehicleProxy& proxy, int version) {
    constexpr std::string_view OldPrefix = "VEHICLE_";
    std::string_view name = proxy.m_PrefabName;
    // Old records have a prefix before the template's name: "VEHICLE_Boat" is looked up as "Boat".
    if (name.starts_with(OldPrefix)) name.remove_prefix(OldPrefix.size());
    const engine::SceneObject* prefab = FindPrefabOfRecord(name);
    // Both checks come before the creation, so a refused record leaves no half-made vehicle
    // behind.
    if (!prefab ||
        !SandboxItemUtils::AcceptNumbers("vehicle", proxy.m_Pos, proxy.m_Rot,
                                         {proxy.m_Speed, proxy.m_TimeDelaySeconds, proxy.m_RotationDegrees}))
        return nullptr;
    ZedAxisVehicle* vehicle = CreateVehicle(prefab, proxy.m_Pos, proxy.m_Rot, proxy.m_Guid);
    if (!vehicle) return nullptr;
    vehicle->m_TimeDelaySeconds = proxy.m_TimeDelaySeconds;
    // A record of version 7 keeps the template's default speed, and one of version 8 brings its
    // own. Callers that give no version count as 8, so Duplicate keeps a changed speed.
    if (version >= FIRST_VERSION_WITH_SPEED) vehicle->m_Speed = proxy.m_Speed;
    vehicle->m_RotationDegrees = proxy.m_RotationDegrees;
    vehicle->m_SandboxItem->LateUpdateManual();  // shows the label before the next frame
    return vehicle;
}
