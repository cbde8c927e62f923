/*
 * Runs the victory flag of one vehicle, in a run and in the editor. VehicleStopTriggerCollide
 * reports contacts to TriggerCallbackManager, and DoOnTriggerStay decides whether a contact leads
 * to a warning, to collection or to nothing. Whether m_PoleAndFlag is active doubles as the mark
 * that the flag is still to be collected, and Restore resets it together with the warning. The
 * other methods fit the parts to the pole's height, move the flag off its neighbours and swap it
 * for a chalk outline in the sandbox.
 */
#include "sim/checkpoints/VehicleStopTrigger.h"

#include <algorithm>
#include <utility>

#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/math/SplineCurve.h"
#include "engine/picking/BoxCollider.h"
#include "engine/render/Line.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "foundation/GameStateManager.h"
#include "foundation/Localize.h"
#include "foundation/utils/UtilsLayers.h"
#include "level/SandboxItem.h"
#include "level/SandboxItemUtils.h"
#include "level/SandboxItems.h"
#include "level/terrain/TerrainIslands.h"
#include "sim/checkpoints/Checkpoint.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "view/ScreenMessage.h"
#include "view/audio/InterfaceAudio.h"
#include "view/audio/SimAudio.h"

using engine::Vector3;

FIELDS_OF(VehicleStopTrigger, m_PoleAndFlag, m_Pole, m_PoleTop, m_PoleRope, m_PickupFX, m_Collider, m_HotSpot,
          m_FlagMeshRenderer, m_SplineComputer)
FIELDS_OF(VehicleStopTriggerCollide)

void VehicleStopTriggerCollide::HandleTriggerEvent(engine::Collider& other, bool isOnEnter) {
    // The collider's object sits below the flag's in the tree, so the flag is looked up among the
    // parents.
    TriggerCallbackManager::Report(TriggerType::VehicleStop, isOnEnter,
                                   Object().GetInParents<VehicleStopTrigger>(), other);
}

void VehicleStopTrigger::Created() {
    m_SandboxItem = Object().Get<SandboxItem>();
    m_PickupParticleSystem = SandboxItemUtils::MakeEffect(m_PickupFX, Object());
}

void VehicleStopTrigger::Destroyed() {
    // DestroyTrigger has already taken the flag out of the list, and then this finds nothing. It
    // matters when the object is destroyed in another way, which would leave a dangling pointer
    // behind.
    std::erase(VehicleStopTriggers::m_Triggers, this);
    m_IndexInScene = -1;
}

void VehicleStopTrigger::DoOnTriggerStay(engine::Collider* other, bool enter) {
    Vehicle* vehicle = other ? other->Object().GetInParents<Vehicle>() : nullptr;
    // A hidden pole means that the flag is already collected, so further contacts don't collect it
    // again. Other vehicles pass through without effect.
    if (!m_PoleAndFlag->IsActive() || !vehicle || vehicle->m_Guid != m_VehicleGuid) return;
    if (vehicle->NumCheckpointsRemaining() > 0) {
        // The warning needs a new contact, but collection is tried on each report. So a vehicle
        // that already stands in the volume when its last checkpoint is picked up still gets its
        // flag without entering again.
        if (enter) WarnAboutMissedCheckpoint(*vehicle);
    } else if (vehicle->IsSimulating()) {
        Collect(*vehicle);
    }
}

void VehicleStopTrigger::WarnAboutMissedCheckpoint(const Vehicle& vehicle) {
    // The exchange returns the old value while setting the new one: the first call gets false and
    // goes on, later ones return until Restore clears it. WasReachedTooEarly reads the same field.
    if (std::exchange(m_HasWarnedAboutMissedCheckpoint, true)) return;
    ScreenMessage::Show(ScreenMessageLocation::TOP_CENTER,
                        Localize::Get(vehicle.m_RemainingCheckpoints.front()->GetMissedKey()), 4.0f);
    InterfaceAudio::Play("ui_fail_play");
}

void VehicleStopTrigger::Collect(Vehicle& vehicle) {
    // The vehicle is told before Vehicles is asked, for the choice of sound, whether all flags
    // have been collected.
    vehicle.TouchedVictoryFlag();
    if (m_PickupParticleSystem) m_PickupParticleSystem->Play();
    SimAudio::Play(Vehicles::AllVehiclesHaveCollectedVictoryFlags() ? "sfx_simulation_flag_final_pickup"
                                                                    : "sfx_simulation_flag_pickup",
                   GetTransform().Position(), false);
    // Hides the parts but leaves the trigger's own object active, so that Restore can bring the
    // flag back.
    m_PoleAndFlag->SetActive(false);
}

void VehicleStopTrigger::Restore() {
    m_PoleAndFlag->SetActive(true);
    m_HasWarnedAboutMissedCheckpoint = false;
    SandboxItemUtils::EndEffect(m_PickupParticleSystem);
}

void VehicleStopTrigger::SetFlagColor(engine::Color color) {
    m_FlagMeshRenderer->OwnMaterial().m_Color = color;
    SandboxItemUtils::TintEffect(m_PickupParticleSystem, color);
}

void VehicleStopTrigger::SetHeight(float height) {
    // For example, 0.5 becomes 0.75. Loading doesn't pass through here; ApplyProxyToTrigger sets
    // m_Height by its own rule.
    m_Height = engine::Clamp(height, VehicleStopTriggers::MIN_POLE_HEIGHT, SandboxItem::MAX_HEIGHT);
    SetPoleScaleForHeight(m_Height);
    SandboxItems::ResolveOverlappingFloatingText();
}

void VehicleStopTrigger::SetFlipped(bool flipped) {
    m_Flipped = flipped;
    SandboxItemUtils::SetMirrored(m_PoleAndFlag, flipped);
}

void VehicleStopTrigger::SetPoleScaleForHeight(float height) {
    using Flags = VehicleStopTriggers;
    engine::Transform& pole = m_Pole->transform;
    const Vector3 scale = pole.LocalScale();
    // Only the length is scaled, without the knob: a height of 1.75 gives (1.75 - 0.1254) /
    // 6.2847195, about 0.2585. The knob then sits 1.75 along the pole's up direction and the rope
    // at 1.363, so both follow a tilted pole.
    pole.SetLocalScale({scale.x, (height - Flags::POLE_TOP_HEIGHT) / Flags::POLE_HEIGHT_DIVISOR, scale.z});
    m_PoleTop->transform.SetPosition(pole.Position() + pole.Up() * height);
    m_PoleRope->transform.SetPosition(pole.Position() +
                                      pole.Up() * (height - Flags::FLAG_ROPE_OFFSET_FROM_TOP));
    // Half the height as the centre puts the foot of the collider at zero. The hot spot is 0.2
    // longer, so it reaches 0.1 beyond both ends.
    m_HotSpot->m_Center.y = m_Collider->m_Center.y = height / 2.0f;
    m_HotSpot->m_Size.y = height + 0.2f;
    m_Collider->m_Size.y = height;
}

std::string VehicleStopTrigger::GetTextMeshString() const {
    const Vehicle* vehicle = Vehicles::FindByGuid(m_VehicleGuid);
    return vehicle ? vehicle->GetTextMeshString() : "";
}

// Moves the flag sideways in steps of its own width plus 0.01, to the left first. With a width of
// 0.5 and a start at 10 it tries 9.49, 8.98 and so on. Once a step leaves the island of the start,
// it goes to 10.51 and continues to the right, where the island is no longer checked, so the
// direction changes at most once.
void VehicleStopTrigger::ResolveOverlap() {
    const Vector3 start = GetTransform().Position();
    const TerrainIsland* ground = TerrainIslands::FindAtX(start.x);
    Vector3 step(-m_HotSpot->WorldBounds().Size().x - 0.01f, 0.0f);
    while (OverlapsOtherVehicleStopTriggers()) {
        GetTransform().SetPosition(GetTransform().Position() + step);
        if (!ground || step.x > 0.0f || TerrainIslands::FindAtX(GetTransform().Position().x) == ground)
            continue;
        step.x = -step.x;  // there is no room up to the edge of the bank, so try the other side
        GetTransform().SetPosition(start + step);
    }
}

// A flag with a disabled hot spot neither blocks others nor is blocked, so ResolveOverlap leaves
// it where it is.
bool VehicleStopTrigger::OverlapsOtherVehicleStopTriggers() const {
    return m_HotSpot->IsActiveAndEnabled() &&
           std::ranges::any_of(VehicleStopTriggers::m_Triggers, [this](const auto* other) {
               return other != this && other->m_HotSpot->IsActiveAndEnabled() &&
                      other->m_HotSpot->WorldBounds().Intersects(m_HotSpot->WorldBounds());
           });
}

void VehicleStopTrigger::UpdateOutline() {
    if (!ShouldShowOutline()) return DisableOutline();
    m_PoleAndFlag->SetActive(false);
    // The spline's object is mirrored separately, because SetFlipped mirrors just m_PoleAndFlag.
    SandboxItemUtils::SetMirrored(&m_SplineComputer->Object(), m_Flipped);
    constexpr float TopOfFoot = 0.25f;
    // The spline gets the difference from the default height: a pole of 2.5 passes 0.75, one of
    // default height 0.
    m_SandboxItem->UpdateOutlinePointsFromSpline(
        m_SandboxItem->ChalkOutline(Utils::FOREGROUND_LAYER), *m_SplineComputer,
        m_Height - VehicleStopTriggers::DEFAULT_POLE_HEIGHT, TopOfFoot);
}

void VehicleStopTrigger::DisableOutline() {
    // This happens whether or not the flag was collected, so after this call a collected flag
    // counts as not collected.
    m_PoleAndFlag->SetActive(true);
    m_SandboxItem->DisableOutline();
}

bool VehicleStopTrigger::ShouldShowOutline() const {
    return GameStateManager::GetState() == GameState::SANDBOX;
}

void VehicleStopTrigger::Desaturate() {
    SandboxItemUtils::DesaturateObject(Object(), *m_PoleAndFlag);
}

void VehicleStopTrigger::UnDesaturate() {
    SandboxItemUtils::UnDesaturateObject(Object(), *m_PoleAndFlag, m_SandboxItem->m_OriginalLayer);
}
