/*
 * Makes the visible vehicle follow its physics counterpart during a run, and switches its lamps
 * and facing. InitVisuals gathers the renderers, night lamps and articulation animator that later
 * methods use. SetUpSync pairs sync targets with physics sources by part; SyncPositionAndRotation
 * then moves the root and the triggers, and SyncVisuals the remaining targets. RestoreVisualSync
 * ends the pairing and returns the parts to the poses saved in SetUpSync.
 */
#include "bridge/Bridge.h"
#include "engine/math/Numbers.h"
#include "engine/math/SplineCurve.h"
#include "engine/render/MeshRenderer.h"
#include "foundation/scene/Visibility.h"
#include "level/SandboxItemUtils.h"
#include "level/themes/Theme.h"
#include "physics/joints/Vehicle.h"
#include "physics/math/Transform3.h"
#include "progress/Profile.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "sim/vehicles/parts/BusArticulationAnimator.h"
#include "sim/vehicles/parts/VehicleLamp.h"
#include "sim/vehicles/parts/VehiclePortrait.h"
#include "sim/vehicles/parts/VehicleSync.h"

// The part of Vehicle for its looks: meshes that follow the physics, lamps, and turning around.

using SandboxItemUtils::SetMirrored;

namespace {

// Stores each lamp with its present intensity, the base that RefreshNightLightIntensity
// multiplies. Inactive lamps are included, since a night group may be hidden at this moment. A
// null group gives an empty list.
std::vector<VehicleNightLight> NightLightsBelow(const engine::SceneObject* group) {
    std::vector<VehicleNightLight> lights;
    if (!group) return lights;
    for (VehicleLamp* lamp : group->GetAllBelow<VehicleLamp>(engine::InactiveToo))
        lights.push_back({lamp, lamp->Intensity()});
    return lights;
}

bool IsMirrored(const engine::SceneObject& object) {
    return object.transform.LocalScale().x < 0.0f;
}

}  // namespace

void Vehicle::InitVisuals() {
    VehiclePortrait::Of(Object()).ApplyTo(*m_SandboxItem, m_OutlineSplineComputer);
    const auto renderers = Object().GetAllBelow<engine::Drawable>(engine::InactiveToo);
    m_Renderers.assign(renderers.begin(), renderers.end());
    m_NightLightList = NightLightsBelow(m_NightLights);
    m_SecondaryNightLightList = NightLightsBelow(m_SecondaryNightLights);
    m_articulationAnimator = Object().GetBelow<BusArticulationAnimator>();
    SetArticulationFlipped(m_Flipped);
    if (m_articulationAnimator) m_articulationAnimator->Init();
}

void Vehicle::SetArticulationFlipped(bool flipped) {
    if (m_articulationAnimator) m_articulationAnimator->isFlipped = flipped;
}

// Default poses are saved before the first Sync, which would already have moved the parts that
// RestoreVisualSync must put back. If several sources share a part, the last one wins for the
// targets, whereas m_PhysicsChassis keeps the first chassis.
void Vehicle::SetUpSync(engine::SceneObject& physicsVehicle) {
    const auto targets = Object().GetAllBelow<VehicleSyncTarget>();
    const auto sources = physicsVehicle.GetAllBelow<VehicleSyncSource>();
    m_SyncTargets.assign(targets.begin(), targets.end());
    for (VehicleSyncTarget* target : targets) target->SaveDefaultTransform();
    for (VehicleSyncSource* source : sources) {
        if (!m_PhysicsChassis && source->m_VehicleSyncPart == VehicleSyncPart::CHASSIS)
            m_PhysicsChassis = &source->Object();
        for (VehicleSyncTarget* target : targets)
            if (target->m_VehicleSyncPart == source->m_VehicleSyncPart) target->m_Source = source;
    }
    for (VehicleSyncTarget* target : targets) target->Sync();
}

// The trigger colliders take the exact pose of each physics step, because the result of the run depends on
// what they touch.
void Vehicle::SyncPositionAndRotation() {
    // The root moves before the triggers sync: the targets lie below it, so moving it afterwards
    // would carry them off the poses just copied.
    if (m_PhysicsChassis) {
        const engine::Transform& chassis = m_PhysicsChassis->transform;
        GetTransform().SetPositionAndRotation(chassis.Position(), chassis.Rotation());
        // When the meshes are rotated instead, the body must stay unmirrored, or its lettering
        // would be reversed. The triggers are mirrored in both cases.
        if (!m_RotateVisualMeshesWhenFlipped180)
            SetMirrored(&m_MeshRenderer->Object(), IsMirrored(*m_PhysicsChassis));
        SetMirrored(m_GameplayTriggers, IsMirrored(*m_PhysicsChassis));
    }
    for (VehicleSyncTarget* target : m_SyncTargets)
        if (target->IsTrigger()) target->Sync();
}

// The visible meshes are interpolated between two physics steps.
void Vehicle::SyncVisuals() {
    if (!m_Physics || !Bridge::IsSimulating()) return;
    const bool facesLeft = m_PhysicsChassis ? IsMirrored(*m_PhysicsChassis) : m_Flipped;
    for (VehicleSyncTarget* target : m_SyncTargets)
        if (!target->IsTrigger()) target->Sync(true, m_RotateVisualMeshesWhenFlipped180 && facesLeft);
}

void Vehicle::RestoreVisualSync() {
    // Clears the list, so that this happens only once: the editor may flip the vehicle before the next run.
    for (VehicleSyncTarget* target : std::exchange(m_SyncTargets, {})) target->RestoreDefaultTransform();
    if (m_articulationAnimator) m_articulationAnimator->UpdateArticulation();
}

// TurnPartsAround works from the parts' present poses, so it may run only when the direction
// changes. With the flag at false, a call with true gets false from the exchange and turns them; a
// second call with true gets true and leaves them alone.
void Vehicle::SetLocalScale(bool flipped) {
    if (!m_RotateVisualMeshesWhenFlipped180)
        SetMirrored(&m_MeshRenderer->Object(), flipped);
    else if (std::exchange(m_AreVisualMeshTransformsFlipped, flipped) != flipped)
        TurnPartsAround();
    if (m_OutlineSplineComputer) SetMirrored(&m_OutlineSplineComputer->Object(), flipped);
    SetMirrored(m_GameplayTriggers, flipped);
    SetArticulationFlipped(flipped);
    if (m_articulationAnimator) m_articulationAnimator->UpdateArticulation();
}

// Turns the vehicle around without mirroring its lettering: each part moves to its mirrored place, and is
// rotated by half a turn there.
void Vehicle::TurnPartsAround() {
    engine::SceneObject& body = m_MeshRenderer->Object();
    const auto parts = body.GetAllBelow<VehicleSyncTarget>();
    std::vector<Kelo::Math::Transform3> poses;
    // The body is mirrored only to read where each part would land: one at x = 2 in the body's
    // space is read at x = -2. This is undone before the poses are written, so that the meshes
    // themselves don't stay mirrored.
    SetMirrored(&body, true);
    for (const VehicleSyncTarget* part : parts)
        poses.push_back(Kelo::Math::Transform3::Of(part->GetTransform()));
    SetMirrored(&body, false);
    for (size_t i = 0; i < parts.size(); i++)
        parts[i]->GetTransform().SetPositionAndRotation(poses[i].position,
                                                        poses[i].rotation * VehicleSyncTarget::HalfTurn);
}

// At night the night groups come on. By day only the lamps below m_DayLights do, and m_LightsAreOn
// is set only if there is at least one.
void Vehicle::MaybeTurnOnLights() {
    if (!Profile::m_VehicleLights)
        TurnLightsOff();
    else if (Theme::Stub().m_ThemeTimeOfDay == ThemeTimeOfDay::NIGHT)
        TurnLightsOn();
    else if (SetDayLamps(true))
        m_LightsAreOn = true;
}

// Returns false if there are no lamps.
bool Vehicle::SetDayLamps(bool on) {
    if (!m_DayLights) return false;
    const auto lamps = m_DayLights->GetAllBelow<VehicleLamp>(engine::InactiveToo);
    for (VehicleLamp* lamp : lamps) lamp->Object().SetActive(on);
    return !lamps.empty();
}

void Vehicle::SetNightLights(bool on) {
    SetVisible(m_DayLights, !on);
    SetVisible(m_NightLights, on);
    SetVisible(m_SecondaryDayLights, !on);
    SetVisible(m_SecondaryNightLights, on);
    m_LightsAreOn = on;
}

void Vehicle::TurnLightsOn() {
    SetNightLights(true);
    if (Theme::Stub().m_ThemeTimeOfDay == ThemeTimeOfDay::NIGHT) RefreshNightLightIntensity();
}

// The first call makes the day group visible again, so its lamps have to be switched off
// separately.
void Vehicle::TurnLightsOff() {
    SetNightLights(false);
    SetDayLamps(false);
}

// Multiplies the stored base and not the lamp's current intensity, so repeated calls don't add up.
// For a spot lamp stored at 2, with m_SpotScale at 1 and a theme scale of 0.5, the result stays 1;
// with m_SpotScale at 1.5 the theme is ignored and it is 3.
void Vehicle::RefreshNightLightIntensity() {
    // A scale of 1 counts as not set.
    const auto chosen = [](float own, float ofTheme) {
        return engine::Approximately(own, 1.0f) ? ofTheme : own;
    };
    const float pointScale = chosen(Vehicles::m_PointScale, Theme::Stub().m_VehicleNightPointLightsScale);
    const float spotScale = chosen(Vehicles::m_SpotScale, Theme::Stub().m_VehicleNightSpotLightsScale);
    for (const auto* list : {&m_NightLightList, &m_SecondaryNightLightList})
        for (const auto& [lamp, intensity] : *list)
            lamp->SetIntensity(intensity *
                               (lamp->m_Kind == VehicleLamp::Kind::Spot ? spotScale : pointScale));
}

void Vehicle::SetRenderingEnabled(bool enabled) {
    for (engine::Drawable* renderer : m_Renderers)
        if (renderer) renderer->SetEnabled(enabled);
    m_isRenderingEnabled = enabled;
}

void Vehicle::EnableRendering() {
    SetRenderingEnabled(true);
}

void Vehicle::DisableRendering() {
    SetRenderingEnabled(false);
}

void Vehicle::TurnWheelFillMeshOn() {
    SetVisible(m_WheelFillMesh, true);
    SetVisible(m_WheelFillMeshBack, true);
}

void Vehicle::TurnWheelFillMeshOff() {
    SetVisible(m_WheelFillMesh, false);
    SetVisible(m_WheelFillMeshBack, false);
}
