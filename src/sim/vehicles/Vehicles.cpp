/*
 * Creates, finds, saves and destroys the level's vehicles, and passes level-wide calls on to them
 * one by one. The methods share the list m_Vehicles: CreateVehicle appends to it, and
 * DestroyVehicle, DestroyAll and Remove take entries out. Loading runs from Deserialize through
 * CreateVehicleFromProxy, which checks a record, creates the vehicle and hands it to
 * ApplyProxyToVehicle. Loops such as UpdateManual iterate the list directly, so what they call on
 * a vehicle must not add or remove vehicles.
 */
#include "sim/vehicles/Vehicles.h"

#include <algorithm>
#include <cctype>
#include <ranges>
#include <utility>

#include "engine/math/Numbers.h"
#include "engine/platform/Device.h"
#include "level/SandboxItem.h"
#include "level/SandboxItemUtils.h"
#include "level/objects/LevelObjects.h"
#include "physics/debug/DeterminismLog.h"
#include "sim/checkpoints/Checkpoint.h"
#include "sim/checkpoints/VehicleStopTriggers.h"
#include "sim/vehicles/Vehicle.h"
#include "ui/sandbox/events/EventEditor.h"

// The creation pose also becomes the spawn pose. If instantiation fails, the result is null and
// the list is unchanged.
Vehicle* Vehicles::CreateVehicle(const engine::SceneObject* prefab, engine::Vector3 pos,
                                 engine::Quaternion rot, std::string_view guid) {
    auto* vehicle = Instantiate<Vehicle>(prefab, pos, rot);
    if (!vehicle) return nullptr;
    vehicle->m_Guid = guid;
    vehicle->m_SpawnPos = pos;
    vehicle->m_SpawnRot = rot;
    return m_Vehicles.emplace_back(vehicle);
}

// The flag is looked up by the vehicle's guid. The vehicle leaves the list before its object is
// discarded, so later searches can't return it.
void Vehicles::DestroyVehicle(Vehicle& vehicle) {
    if (VehicleStopTrigger* flag = VehicleStopTriggers::FindTriggerThatStopsVehicle(vehicle.m_Guid))
        VehicleStopTriggers::DestroyTrigger(*flag);
    // Taking the list out first lets the loop run on its own copy, whatever DestroyManual does to
    // the vehicle's list. It goes from last to first: with three checkpoints i is 2, 1, 0, and
    // with none the body is never entered.
    const auto checkpoints = std::exchange(vehicle.m_Checkpoints, {});
    for (size_t i = checkpoints.size(); i-- > 0;)
        if (checkpoints[i]) checkpoints[i]->DestroyManual();
    EventEditor::RemoveUnit(vehicle.Object());
    Remove(vehicle);
    vehicle.Object().Discard();
}

// Unlike DestroyVehicle, it doesn't remove flags, checkpoints or event units itself. The list is
// emptied before the loop, so code reached from EndSimulation already finds m_Vehicles empty.
void Vehicles::DestroyAll() {
    for (Vehicle* vehicle : std::exchange(m_Vehicles, {})) {
        vehicle->EndSimulation();
        vehicle->Object().Discard();
    }
}

void Vehicles::Remove(Vehicle& vehicle) {
    std::erase(m_Vehicles, &vehicle);
}

// Inactive vehicles are passed over, whereas FindVehicleWithLabel can return them.
Vehicle* Vehicles::FindByGuid(std::string_view guid) {
    for (Vehicle* vehicle : m_Vehicles)
        if (vehicle->m_Guid == guid && vehicle->Object().IsActiveInTree()) return vehicle;
    return nullptr;
}

// Ignores case, but the lengths must match: "ab1" finds "AB1" and not "AB12". The letters pass
// through unsigned char because std::toupper is undefined for negative values other than EOF.
Vehicle* Vehicles::FindVehicleWithLabel(std::string_view label) {
    const auto upper = [](unsigned char letter) { return std::toupper(letter); };
    for (Vehicle* vehicle : m_Vehicles)
        if (std::ranges::equal(vehicle->GetTextMeshString(), label, {}, upper, upper)) return vehicle;
    return nullptr;
}

void Vehicles::ResetCheckpoints() {
    for (Vehicle* vehicle : m_Vehicles) vehicle->ResetCheckpoints();
}

void Vehicles::EnablePhysics() {
    for (Vehicle* vehicle : m_Vehicles) vehicle->EnablePhysics();
}

void Vehicles::UpdateManual() {
    for (Vehicle* vehicle : m_Vehicles) vehicle->UpdateManual();
}

void Vehicles::FixedUpdateManual() {
    for (Vehicle* vehicle : m_Vehicles) vehicle->FixedUpdateManual();
}

// Without the check for an empty list, all_of would be true for a level with no vehicles and
// report success.
bool Vehicles::AllVehiclesHaveCollectedVictoryFlags() {
    return !m_Vehicles.empty() && std::ranges::all_of(m_Vehicles, &Vehicle::m_ReachedVictoryFlag);
}

Vehicle* Vehicles::GetVehicleThatMeetsFailConditons() {
    for (Vehicle* vehicle : m_Vehicles)
        if (!vehicle->m_ReachedVictoryFlag && vehicle->IsLost()) return vehicle;
    return nullptr;
}

Vehicle* Vehicles::FindLost() {
    const auto found = std::ranges::find_if(m_Vehicles, &Vehicle::IsLost);
    return found == m_Vehicles.end() ? nullptr : *found;
}

void Vehicles::TurnOffMotorForAll() {
    KeloPhysics::DeterminismLog::LogEvent(nullptr, KeloPhysics::EventType::AllEnginesStop);
    for (Vehicle* vehicle : m_Vehicles) vehicle->SetPhysicsVehicleTargetSpeed(0.0f, true);
}

void Vehicles::Restore() {
    for (Vehicle* vehicle : m_Vehicles) {
        vehicle->EndSimulation();
        vehicle->TurnLightsOff();
        vehicle->Restore();
    }
}

void Vehicles::UpdateSpawnTransform() {
    for (Vehicle* vehicle : m_Vehicles) {
        vehicle->m_SpawnPos = vehicle->GetTransform().Position();
        vehicle->m_SpawnRot = vehicle->GetTransform().Rotation();
    }
}

bool Vehicles::OverlapsPolygonShape(const KeloPhysics::PolygonShape& shape) {
    return std::ranges::any_of(m_Vehicles,
                               [&](const Vehicle* vehicle) { return vehicle->OverlapsPolygonShape(shape); });
}

// Filters by overlap first, so a nearer vehicle that the shape doesn't touch isn't considered.
Vehicle* Vehicles::GetClosestThatOverlapPolygonShape(engine::Vector2 pos,
                                                     const KeloPhysics::PolygonShape& shape) {
    const auto overlaps = [&](const Vehicle* vehicle) { return vehicle->OverlapsPolygonShape(shape); };
    return SandboxItemUtils::Closest(m_Vehicles | std::views::filter(overlaps), pos);
}

void Vehicles::UpdatePolygonShapes() {
    for (Vehicle* vehicle : m_Vehicles) vehicle->UpdatePolygonShapes();
}

void Vehicles::UpdateOutlines() {
    for (Vehicle* vehicle : m_Vehicles) vehicle->UpdateOutline();
}

void Vehicles::DisableOutlines() {
    for (Vehicle* vehicle : m_Vehicles) vehicle->DisableOutline();
}

void Vehicles::TurnWheelFillMeshesOn() {
    for (Vehicle* vehicle : m_Vehicles) vehicle->TurnWheelFillMeshOn();
}

void Vehicles::TurnWheelFillMeshesOff() {
    for (Vehicle* vehicle : m_Vehicles) vehicle->TurnWheelFillMeshOff();
}

// Nothing calls this at present.
void Vehicles::RefreshNightLightIntensity() {
    for (Vehicle* vehicle : m_Vehicles) vehicle->RefreshNightLightIntensity();
}

void Vehicles::Debug_VisualizePolygonShapes() {
    for (Vehicle* vehicle : m_Vehicles) vehicle->Debug_VisualizePolygonShapes();
}

void Vehicles::ResolveCheckpointGuids() {
    for (Vehicle* vehicle : m_Vehicles) vehicle->ResolveCheckpointGuids();
}

// A guid that matches no vehicle leaves all of them desaturated.
void Vehicles::DesaturateAllExcept(std::string_view guid) {
    for (const Vehicle* vehicle : m_Vehicles)
        SandboxItemUtils::SetDesaturated(*vehicle->m_SandboxItem, vehicle->m_Guid != guid);
}

bool Vehicles::GetDefaultVehicleLightsEnabled() {
    constexpr int NeededMegabytes = 4096;
    return engine::Device::MemoryMegabytes() >= NeededMegabytes;
}

// Writes active vehicles only, in list order, so loading recreates them in that order.
std::vector<VehicleProxy> Vehicles::Serialize() {
    std::vector<VehicleProxy> proxies;
    for (const Vehicle* vehicle : m_Vehicles)
        if (vehicle->Object().IsActiveInTree()) proxies.push_back(vehicle->ToProxy());
    return proxies;
}

// Adds to the vehicles already present. A record that is refused is skipped, and the rest still
// load.
void Vehicles::Deserialize(const std::vector<VehicleProxy>& proxies, int version) {
    for (const VehicleProxy& proxy : proxies) CreateVehicleFromProxy(proxy, version);
}

// The prefab and the numbers are checked before anything is created, so a refused record leaves
// nothing to clean up.
Vehicle* Vehicles::CreateVehicleFromProxy(const VehicleProxy& proxy, int version) {
    const engine::SceneObject* prefab = FindPrefabOfRecord(proxy.m_PrefabName);
    if (!prefab || !SandboxItemUtils::AcceptNumbers(
                       "vehicle", proxy.m_Pos, proxy.m_Rot,
                       {proxy.m_TargetSpeed, proxy.m_Mass, proxy.m_BrakingForceMultiplier,
                        proxy.m_Acceleration, proxy.m_DesiredAcceleration, proxy.m_ShocksMultiplier,
                        proxy.m_RotationDegrees, proxy.m_TimeDelaySeconds}))
        return nullptr;
    Vehicle* vehicle = CreateVehicle(prefab, proxy.m_Pos, proxy.m_Rot, proxy.m_Guid);
    if (!vehicle) return nullptr;
    ApplyProxyToVehicle(*vehicle, proxy, version);
    vehicle->m_SandboxItem->LateUpdateManual();  // shows the label before the next frame
    return vehicle;
}

// With version 1 or lower, the vehicle keeps the physics values it already has. Checkpoints are
// stored only as guids here; ResolveCheckpointGuids is a separate step.
void Vehicles::ApplyProxyToVehicle(Vehicle& vehicle, const VehicleProxy& proxy, int version) {
    if (version > 1) {
        CopyPhysicsProperties(proxy, vehicle);
        vehicle.SetBrakingForceMultiplier(proxy.m_BrakingForceMultiplier);
        vehicle.SetAcceleration(proxy.m_Acceleration);
        vehicle.SetDesiredAcceleration(proxy.m_DesiredAcceleration);
        vehicle.SetShocksMultiplier(proxy.m_ShocksMultiplier);
    }
    vehicle.m_RotationDegrees = proxy.m_RotationDegrees;
    vehicle.m_TimeDelaySeconds = proxy.m_TimeDelaySeconds;
    vehicle.SetFlipped(proxy.m_Flipped);
    vehicle.m_OrderedCheckpoints = proxy.m_OrderedCheckpoints;
    // CreateVehicle has already set these for a new vehicle; they matter when a record is applied
    // to an existing one.
    vehicle.m_SpawnPos = proxy.m_Pos;
    vehicle.m_SpawnRot = proxy.m_Rot;
    vehicle.m_CheckpointGuids = proxy.m_CheckpointGuids;
}
