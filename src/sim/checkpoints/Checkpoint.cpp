/*
 * Lets a checkpoint react to its own vehicle, and shows it as a star, a stop or a reverse.
 * CheckpointCollide reports contacts to TriggerCallbackManager, which calls DoOnTriggerStay. That
 * records the pickup with the vehicle, hides the mesh, and starts the effect, the sound and the
 * timeline. Restore brings the mesh back for another run. The type isn't stored but follows from
 * two flags, so RefreshMesh has to run after they change.
 */
#include "sim/checkpoints/Checkpoint.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/math/SplineCurve.h"
#include "engine/picking/BoxCollider.h"
#include "engine/render/Line.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "foundation/GameSettings.h"
#include "foundation/GameStateManager.h"
#include "foundation/utils/UtilsLayers.h"
#include "level/SandboxItem.h"
#include "level/SandboxItemUtils.h"
#include "sim/checkpoints/Checkpoints.h"
#include "sim/checkpoints/VehicleRestartPhases.h"
#include "sim/events/EventTimeline.h"
#include "sim/events/EventTimelines.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "view/GameUIBase.h"
#include "view/audio/SimAudio.h"

FIELDS_OF(Checkpoint, m_Star, m_Stop, m_Reverse, m_StarMeshRenderer, m_StopMeshRenderer,
          m_ReverseMeshRenderer, m_StarSpline, m_StopSpline, m_ReverseSplines, m_StarPickupFX, m_StopPickupFX,
          m_ReversePickupFX, m_Hotspot)
FIELDS_OF(CheckpointCollide)

namespace {

// The array must be in the order of the enum, since the type is its index: Star reads entry 0,
// Stop entry 1 and Reverse entry 2.
template <class T>
T ForType(CheckpointType type, const std::array<T, 3>& starStopReverse) {
    return starStopReverse[static_cast<size_t>(type)];
}

}  // namespace

void CheckpointCollide::HandleTriggerEvent(engine::Collider& other, bool isOnEnter) {
    // The trigger volume can be a child of the checkpoint, so the handler is looked up through the
    // parents. Report drops the contact if none is found.
    TriggerCallbackManager::Report(TriggerType::Checkpoint, isOnEnter, Object().GetInParents<Checkpoint>(),
                                   other);
}

void Checkpoint::Created() {
    m_SandboxItem = Object().Get<SandboxItem>();
    // Pulse multiplies these saved scales and not the current ones, so the growth can't add up
    // from frame to frame. ResetScale returns to them.
    for (size_t i = 0; i < m_MeshScales.size(); i++)
        m_MeshScales[i] = Meshes()[i]->GetTransform().LocalScale();
}

// The effect isn't made in Created, because the checkpoint gets its type and color only after that.
void Checkpoint::Started() {
    m_PickupParticleSystem = SandboxItemUtils::MakeEffect(GetEffectPrefab(), Object());
    SandboxItemUtils::TintEffect(m_PickupParticleSystem, m_Color);
}

void Checkpoint::Destroyed() {
    // DestroyManual may have taken the checkpoint off the list already. Then this erase finds
    // nothing and changes nothing.
    std::erase(Checkpoints::m_Checkpoints, this);
}

void Checkpoint::DoOnTriggerStay(engine::Collider* other, bool) {
    Vehicle* vehicle = other ? other->Object().GetInParents<Vehicle>() : nullptr;
    // Contacts are reported in each step while the vehicle is inside. The last test makes the
    // pickup happen once, and the guid test ignores other vehicles.
    if (!vehicle || vehicle->m_Guid != m_VehicleGuid || vehicle->HasPickedUpCheckpoint(*this)) return;
    // Set again in each step of contact, so it can also be cleared. If an ordered vehicle touches
    // its second checkpoint first, the flag becomes true and nothing is collected. If it comes
    // back after the first one, the flag becomes false and the pickup goes ahead.
    m_WasReachedOutOfOrder = !vehicle->CanPickUpCheckpoint(*this);
    if (m_WasReachedOutOfOrder) return;
    vehicle->PickUpCheckpoint(*this);
    DisableCheckpointMeshes();
    PlayPickupFX();
    PlayPickupAudio();
    if (m_TriggerTimeline && m_Timeline) m_Timeline->StartSimulation();
    if (m_StopVehicle) vehicle->TouchedStopCheckpoint();
}

// Resets only what the checkpoint itself holds. The vehicle's record of its pickups isn't touched
// here.
void Checkpoint::Restore() {
    RefreshMesh();
    StopPickupFX();
    m_WasReachedOutOfOrder = false;
}

// Takes the checkpoint away from its vehicle, restart phase, timeline and registry before the
// object is discarded, so that no list keeps a pointer to it. Checkpoints::DestroyAll relies on
// the erase from the registry, because its loop runs until that list is empty.
void Checkpoint::DestroyManual() {
    if (Vehicle* vehicle = Vehicles::FindByGuid(m_VehicleGuid)) std::erase(vehicle->m_Checkpoints, this);
    if (VehicleRestartPhase* phase = VehicleRestartPhases::FindByGuid(m_VehicleRestartPhaseGuid))
        VehicleRestartPhases::DestroyPhase(*phase);
    StopPickupFX();
    DestroyPickupFX();
    EventTimelines::DestroyCheckpointTimeline(*this);
    std::erase(Checkpoints::m_Checkpoints, this);
    m_IndexInScene = -1;
    Object().Discard();
}

CheckpointType Checkpoint::GetCheckpointType() const {
    // The reverse flag counts only together with the stop flag. Without a stop the type is Star,
    // even if m_ReverseVehicleOnRestart is true.
    if (!m_StopVehicle) return CheckpointType::Star;
    return m_ReverseVehicleOnRestart ? CheckpointType::Reverse : CheckpointType::Stop;
}

const char* Checkpoint::GetMissedKey() const {
    // The wrong order goes before the type: a stop that was touched too early gets the order text,
    // not the text for a missed stop.
    if (m_WasReachedOutOfOrder) return "UI_VEHICLE_MISSED_ORDER";
    return ForType<const char*>(GetCheckpointType(), {"UI_VEHICLE_MISSED_CHECKPOINT",
                                                      "UI_VEHICLE_MISSED_STOP", "UI_VEHICLE_MISSED_TURN"});
}

std::array<engine::MeshRenderer*, 3> Checkpoint::Meshes() const {
    return {m_StarMeshRenderer, m_StopMeshRenderer, m_ReverseMeshRenderer};
}

engine::SceneObject& Checkpoint::MeshOfType() const {
    return ForType(GetCheckpointType(), Meshes())->Object();
}

void Checkpoint::SetColor(engine::Color color) {
    m_Color = color;
    // Colors the meshes of all three types, so that the color is still right when the flags select
    // another type later. Started uses m_Color for the effect.
    for (engine::MeshRenderer* mesh : Meshes()) mesh->OwnMaterial().m_Color = color;
}

void Checkpoint::RefreshMesh() {
    EnableCheckpointType(GetCheckpointType());
    EnableCheckpointMesh(GetCheckpointType());
}

void Checkpoint::EnableCheckpointType(CheckpointType type) {
    m_Star->SetActive(type == CheckpointType::Star);
    m_Stop->SetActive(type == CheckpointType::Stop);
    m_Reverse->SetActive(type == CheckpointType::Reverse);
}

void Checkpoint::EnableCheckpointMesh(CheckpointType type) {
    for (engine::MeshRenderer* mesh : Meshes()) mesh->Object().SetActive(mesh == ForType(type, Meshes()));
}

void Checkpoint::DisableCheckpointMeshes() {
    for (engine::MeshRenderer* mesh : Meshes()) mesh->Object().SetActive(false);
}

engine::SceneObject* Checkpoint::GetEffectPrefab() const {
    return ForType<engine::SceneObject*>(GetCheckpointType(),
                                         {m_StarPickupFX, m_StopPickupFX, m_ReversePickupFX});
}

void Checkpoint::PlayPickupFX() {
    // There is no effect before Started has run, or after DestroyPickupFX.
    if (m_PickupParticleSystem) m_PickupParticleSystem->Play();
}

void Checkpoint::StopPickupFX() {
    SandboxItemUtils::EndEffect(m_PickupParticleSystem);
}

void Checkpoint::DestroyPickupFX() {
    if (m_PickupParticleSystem) m_PickupParticleSystem->Object().Destroy();
    m_PickupParticleSystem = nullptr;
}

void Checkpoint::PlayPickupAudio() {
    SimAudio::Play(ForType<const char*>(GetCheckpointType(), {"sfx_checkpoint_star", "sfx_checkpoint_stop",
                                                              "sfx_checkpoint_reverse"}),
                   GetTransform().Position(), true);
}

void Checkpoint::Pulse() {
    m_HeartbeatTimer += engine::Time::UnscaledFrameTime();
    const float beat =
        engine::Sin(2.0f * engine::Pi * GameSettings::CheckpointHeartbeatFrequency() * m_HeartbeatTimer);
    // Moves the sine from -1..1 to 0..1, so the mesh grows but never gets smaller than its saved
    // scale if the amplitude is positive. With an amplitude of 0.2, a beat of -1 gives 1.0, 0
    // gives 1.1 and 1 gives 1.2.
    const float factor = GameSettings::CheckpointHeartbeatAmplitude() * (beat + 1.0f) * 0.5f + 1.0f;
    MeshOfType().transform.SetLocalScale(ForType(GetCheckpointType(), m_MeshScales) * factor);
}

// Resets all three meshes, because the type may have changed since Pulse scaled one of them.
void Checkpoint::ResetScale() {
    for (size_t i = 0; i < m_MeshScales.size(); i++)
        Meshes()[i]->GetTransform().SetLocalScale(m_MeshScales[i]);
}

std::string Checkpoint::GetTextMeshString() const {
    const Vehicle* vehicle = Vehicles::FindByGuid(m_VehicleGuid);
    if (!vehicle) return "";
    const auto& all = vehicle->m_Checkpoints;
    // For example "B.2#": the second checkpoint of vehicle B, which has to collect them in their order.
    const auto found = std::find(all.begin(), all.end(), this);
    // Positions are counted from 1. A checkpoint that isn't in the vehicle's list gets 0, for
    // example "B.0".
    return vehicle->GetTextMeshString() + "." +
           std::to_string(found == all.end() ? 0 : found - all.begin() + 1) +
           (vehicle->m_OrderedCheckpoints ? "#" : "");
}

void Checkpoint::UpdateFloatingText() {
    m_SandboxItem->LateUpdateManual();
}

void Checkpoint::UpdateOutline() {
    const GameState state = GameStateManager::GetState();
    const CheckpointType type = GetCheckpointType();
    EnableCheckpointType(type);
    // In the sandbox the checkpoint is drawn as an outline only. In the other states its mesh is
    // visible.
    if (state == GameState::SANDBOX)
        DisableCheckpointMeshes();
    else
        EnableCheckpointMesh(type);
    if (m_SandboxItem->m_Desaturated || (state != GameState::SANDBOX && state != GameState::BUILD))
        return m_SandboxItem->DisableOutline();

    engine::Line& first = m_SandboxItem->ChalkOutline(Utils::FOREGROUND_LAYER, 0);
    engine::Line& second = m_SandboxItem->ChalkOutline(Utils::FOREGROUND_LAYER, 1);
    // The whole array is built before the type selects an entry, so m_ReverseSplines must not be
    // empty, even for a star or a stop.
    m_SandboxItem->UpdateOutlinePointsFromSpline(
        first, *ForType<engine::SplineCurve*>(type, {m_StarSpline, m_StopSpline, m_ReverseSplines.front()}));
    // A reverse is drawn with two splines, the other types with one. The second line has to be
    // switched off for them, or it could stay visible after a change from Reverse.
    if (type == CheckpointType::Reverse)
        m_SandboxItem->UpdateOutlinePointsFromSpline(second, *m_ReverseSplines.back());
    else
        second.SetEnabled(false);
    if (state == GameState::BUILD) first.m_Color = second.m_Color = engine::Color::Black();
}

void Checkpoint::DisableOutline() {
    // UpdateOutline hides the mesh in the sandbox, so it has to be shown again when the outline
    // goes.
    EnableCheckpointMesh(GetCheckpointType());
    m_SandboxItem->DisableOutline();
}

void Checkpoint::Desaturate() {
    SandboxItemUtils::DesaturateObject(Object(), MeshOfType());
}

void Checkpoint::UnDesaturate() {
    SandboxItemUtils::UnDesaturateObject(Object(), MeshOfType(), m_SandboxItem->m_OriginalLayer);
}

bool Checkpoint::IsParentVehicleShowingToolTip() const {
    return GameUIBase::m_VehicleWithActiveTooltip &&
           GameUIBase::m_VehicleWithActiveTooltip->m_Guid == m_VehicleGuid;
}
