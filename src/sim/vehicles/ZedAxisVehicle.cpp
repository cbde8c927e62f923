/*
 * Moves a boat or aircraft at a constant speed towards negative z and switches its physics
 * cross-sections on one by one as it comes. EnablePhysics must run before StartSimulation, which
 * otherwise just logs a warning; EndSimulation destroys the physics copy and Restore returns the
 * vehicle to m_SpawnPos. During a run, FixedUpdateManual changes the real position, while
 * UpdateManual shifts the mesh alone to smooth the frames between two steps. The marker and
 * profile lists run in parallel, and m_CurrentProfileIndex walks through both. While the player
 * builds, a flat mesh made from the outline spline replaces the normal one.
 */
#include "sim/vehicles/ZedAxisVehicle.h"

#include <utility>

#include "bridge/BridgeMaterials.h"
#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/math/SplineCurve.h"
#include "engine/picking/BoxCollider.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "foundation/GameSettings.h"
#include "foundation/GameStateManager.h"
#include "foundation/scene/Visibility.h"
#include "foundation/utils/Utils.h"
#include "foundation/utils/UtilsLayers.h"
#include "level/SandboxItem.h"
#include "level/SandboxItemUtils.h"
#include "level/SandboxItems.h"
#include "level/terrain/TerrainIslands.h"
#include "level/themes/Theme.h"
#include "physics/math/shapes/TriangulatorBridges.h"
#include "physics/world/World.h"
#include "sim/events/EventStage.h"
#include "sim/events/EventTimelines.h"
#include "sim/vehicles/Vehicles.h"
#include "sim/vehicles/ZedAxisVehicles.h"
#include "sim/vehicles/parts/TwoPlanesCuttingController.h"
#include "sim/vehicles/parts/VehiclePortrait.h"
#include "sim/water/WaterBlocks.h"
#include "view/audio/SimAudio.h"

using engine::SceneObject;
using engine::Vector3;

FIELDS_OF(ZedAxisVehicle, m_DisplayNameLocKey, m_Type, m_DefaultSpeed, m_MeshRenderer, m_OutlineMeshRenderer,
          m_OutlineSplineComputer, m_CuttingQuadsEditorOnly, m_CuttingPlaneControllers, m_PhysicsPrefab,
          m_BoxCollider, m_ProfileOutlines, m_DayLights, m_NightLights, m_InAudioGroup, m_LoopAudioGroup,
          m_OutAudioGroup)

namespace {

// The three audio groups have this same text as their default in the header, so a template that
// sets none of them stays silent.
constexpr std::string_view NoSound = "[None]";

}  // namespace

void ZedAxisVehicle::Created() {
    m_SandboxItem = Object().Get<SandboxItem>();
    for (SceneObject* quad : m_CuttingQuadsEditorOnly) SetVisible(quad, false);
    // This hides the markers but keeps them as objects, because UpdateProfiles still reads their
    // positions.
    m_ProfileOutlines->SetActive(false);
    if (m_CuttingPlaneControllers.empty())
        for (auto* controller : Object().GetAllBelow<TwoPlanesCuttingController>(engine::InactiveToo))
            m_CuttingPlaneControllers.emplace_back(controller);
    VehiclePortrait::Of(Object()).ApplyTo(*m_SandboxItem, m_OutlineSplineComputer);
}

void ZedAxisVehicle::Destroyed() {
    // The registry holds plain pointers, so the vehicle has to leave it however it is destroyed.
    // If DestroyVehicle or DestroyAll has already taken it out, this does nothing.
    ZedAxisVehicles::Remove(*this);
    if (m_Physics) m_Physics->Destroy();
    DisposeProfiles();
}

void ZedAxisVehicle::EnablePhysics() {
    // While a copy exists, a second call changes nothing. EndSimulation must clear m_Physics
    // before a new run can get fresh profiles.
    if (m_Physics || !m_PhysicsPrefab) return;
    m_Physics = &SceneObject::CopyAt(*m_PhysicsPrefab, m_SpawnPos, GetTransform().Rotation());
    InitProfiles();
}

// Pairs markers and profiles by their index, and the shorter list sets the number: 4 markers and 3
// profiles give 3 pairs. The old pairs are dropped first, so that a repeated call doesn't append
// to them.
void ZedAxisVehicle::InitProfiles() {
    DisposeProfiles();
    const auto &markers = m_ProfileOutlines->Children(), &profiles = m_Physics->Children();
    for (size_t i = 0; i < markers.size() && i < profiles.size(); i++) {
        m_GameplayProfiles.emplace_back(markers[i]);
        m_PhysicsProfiles.emplace_back(profiles[i]);
    }
}

void ZedAxisVehicle::DisposeProfiles() {
    // With -1, the next profile that UpdateProfiles looks at is number 0.
    m_CurrentProfileIndex = -1;
    m_GameplayProfiles.clear();
    m_PhysicsProfiles.clear();
}

// Goes forward by at most one profile per fixed step, once the next marker's z is below the
// bridge's width. With three profiles the index runs from -1 to 2; then next is 3 and the method
// returns early, so the last profile stays enabled. Empty lists return early too.
void ZedAxisVehicle::UpdateProfiles() {
    // The 1 is added before the cast, so the initial -1 becomes 0 and not a huge unsigned number.
    const auto next = static_cast<size_t>(m_CurrentProfileIndex + 1);
    if (next >= m_GameplayProfiles.size() ||
        m_GameplayProfiles[next]->transform.Position().z >= GameSettings::BridgeWidth())
        return;
    if (next > 0) SetVisible(m_PhysicsProfiles[next - 1], false);
    SetVisible(m_PhysicsProfiles[next], true);
    m_CurrentProfileIndex++;
}

void ZedAxisVehicle::StartSimulation() {
    if (!m_Physics)
        return engine::LogWarning("Tried to start zed axis vehicle simulation without physics enabled");
    Object().SetActive(true);
    // In other states the vehicle moves without sound, but its lights are still set below.
    if (GameStateManager::GetState() == GameState::SIM) {
        m_HasMoveLoop = m_LoopAudioGroup != NoSound;
        if (m_InAudioGroup != NoSound)
            m_StartSound = SimAudio::PlaySound3DFollowTransform(m_InAudioGroup, Object());
        if (m_HasMoveLoop) m_MoveLoop = SimAudio::PlaySound3DFollowTransform(m_LoopAudioGroup, Object());
    }
    MaybeTurnOnLights();
}

void ZedAxisVehicle::EndSimulation() {
    if (m_Physics) m_Physics->Destroy();
    // The null makes IsSimulating false and lets EnablePhysics create the next copy.
    m_Physics = nullptr;
    Object().SetActive(false);
}

void ZedAxisVehicle::Restore() {
    GetTransform().SetPosition(m_SpawnPos);
}

void ZedAxisVehicle::FixedUpdateManual() {
    // At 5 metres per second and a step of 0.02 seconds, this moves the vehicle by -0.1. It comes
    // before UpdateProfiles, which compares the markers' new positions.
    GetTransform().Translate({0.0f, 0.0f, -m_Speed * engine::Time::FixedStep});
    UpdateProfiles();
}

void ZedAxisVehicle::UpdateManual() {
    const KeloPhysics::World* world = KeloPhysics::World::instance();
    const float fraction = world ? world->currentFractionOfFixedFrame() : 0.0f;
    // Moves the mesh ahead of the vehicle by the part of the step that has already passed: half of
    // a step of 0.1 metres gives -0.05. The offset is set and not added, so it can't build up, and
    // it falls back when the next step moves the vehicle itself.
    m_MeshRenderer->GetTransform().SetLocalPosition(
        {0.0f, 0.0f, -fraction * m_Speed * engine::Time::FixedStep});
    FadeWhileLeaving();
    // OnLeftWorld deactivates the object, so the check for activity keeps it from running twice
    // for one departure.
    if (TravelledCompletelyOutOfWorld() && Object().IsActive()) OnLeftWorld();
}

// Fades the vehicle while it leaves the landscape. Otherwise its last visible parts would seem to float
// there.
void ZedAxisVehicle::FadeWhileLeaving() {
    const engine::Box bounds = m_MeshRenderer->WorldBounds();
    for (TwoPlanesCuttingController* controller : m_CuttingPlaneControllers) {
        // Without plane2, position2 lies at z 1000. The hidden part would then come out far above
        // 1 and make the whole vehicle invisible.
        if (!controller->plane2) continue;
        // For bounds from z -10 to 2 and a plane at -7, 3 of 12 metres are hidden, which is 0.25,
        // and the presence is 1 - 0.375 = 0.625. Before the plane is reached the value is
        // negative, and the clamp keeps the presence at 1.
        const float hidden = (controller->position2.z - bounds.Min().z) / bounds.Size().z;
        constexpr float InvisibleAt = 2.0f / 3.0f;  // the hidden part at which the rest is invisible
        controller->SetPresence(engine::Clamp01(1.0f - hidden / InvisibleAt));
    }
}

void ZedAxisVehicle::OnLeftWorld() {
    Object().SetActive(false);
    // This must come before FadeOutLoopSound, which resets m_HasMoveLoop. A vehicle without a loop
    // plays no sound on leaving, even if it has a group for it.
    if (m_HasMoveLoop && m_OutAudioGroup != NoSound)
        SimAudio::Play(m_OutAudioGroup, GetTransform().Position(), true);
    FadeOutLoopSound();
    if (LightsAreOn()) TurnLightsOff();
}

float ZedAxisVehicle::Depth() const {
    return m_MeshRenderer->WorldBounds().Size().z;
}

bool ZedAxisVehicle::TravelledCompletelyOutOfWorld() const {
    // Half the depth is added because the position is taken as the middle of the mesh: a vehicle 6
    // metres long is out below -7.454 - 3 = -10.454.
    return GetTransform().Position().z < ZedAxisVehicles::TERRAIN_END_EDGEZ - Depth() / 2.0f;
}

void ZedAxisVehicle::MaybeTurnOnLights() {
    if (Theme::Stub().m_ThemeTimeOfDay == ThemeTimeOfDay::NIGHT) TurnLightsOn();
}

void ZedAxisVehicle::TurnLightsOn() {
    SetVisible(m_DayLights, false);
    SetVisible(m_NightLights, true);
}

void ZedAxisVehicle::TurnLightsOff() {
    SetVisible(m_DayLights, true);
    SetVisible(m_NightLights, false);
}

bool ZedAxisVehicle::LightsAreOn() const {
    return m_NightLights && m_NightLights->IsActive();
}

void ZedAxisVehicle::FadeOutLoopSound() {
    FadeOutSounds(1.0f);
}

void ZedAxisVehicle::StopLoopSoundImmediate() {
    FadeOutSounds(0.0f);
}

void ZedAxisVehicle::FadeOutSounds(float seconds) {
    // The exchange leaves empty voices behind, so a later call doesn't fade the same sounds again.
    std::exchange(m_StartSound, {}).FadeOut(seconds);
    std::exchange(m_MoveLoop, {}).FadeOut(seconds);
    m_HasMoveLoop = false;
}

// Null for both planes removes the link. The controllers copy the planes' positions, so a plane
// that moves later has no effect until this is called again.
void ZedAxisVehicle::LinkToCuttingPlane(SceneObject* plane1, SceneObject* plane2) {
    for (TwoPlanesCuttingController* controller : m_CuttingPlaneControllers) {
        controller->plane1 = plane1;
        controller->plane2 = plane2;
        controller->UpdateShaderProperties();
        // The renderer is tested after UpdateShaderProperties because that call may be what finds
        // it. The waterline is the boat's height at this moment, so a change of height needs
        // another link.
        if (m_Type == ZedAxisVehicleType::BOAT && controller->rend)
            controller->rend->values.Set("_Waterline", GetTransform().Position().y);
    }
}

// Uses the limits of road vehicles.
void ZedAxisVehicle::SetSpeed(float speed) {
    m_Speed = engine::Clamp(speed, Vehicles::MIN_SPEED, Vehicles::MAX_SPEED);
}

ZedAxisVehicleProxy ZedAxisVehicle::ToProxy() const {
    // The values are given by position and must keep the order of the proxy's fields. The z
    // coordinate isn't stored; PositionAtStartingZ works it out again.
    return {GetTransform().Position().XY(),
            GetTransform().Rotation(),
            Object().name,
            m_Guid,
            m_TimeDelaySeconds,
            m_Speed,
            m_RotationDegrees,
            m_SandboxItem->m_UndoGuid};
}

ZedAxisVehicleProxy ZedAxisVehicle::DefaultRecord() const {
    ZedAxisVehicleProxy proxy;
    proxy.m_Speed = m_DefaultSpeed;
    return proxy;
}

// Goes through a record, so the copy gets what a saved level would keep, but with its own guid for
// FindByGuid. It joins the stage of the original, if there is one. The result is null if the
// record is refused.
ZedAxisVehicle* ZedAxisVehicle::Duplicate(Vector3 offset) {
    ZedAxisVehicleProxy proxy = ToProxy();
    proxy.m_Pos += offset.XY();
    proxy.m_Guid = Utils::GenerateUniqueId();
    ZedAxisVehicle* copy = ZedAxisVehicles::CreateVehicleFromProxy(proxy);
    EventStage* stage = EventTimelines::GetStageWithUnit(Object());
    if (copy && stage) stage->AddUnit(copy->Object(), EventUnitType::ZED_AXIS_VEHICLE);
    return copy;
}

void ZedAxisVehicle::UpdateOutline() {
    if (SandboxItems::IsNewItemOverInterface(m_SandboxItem)) return m_SandboxItem->DisableOutline();
    const GameState state = GameStateManager::GetState();
    // In states other than SIM and BUILD, both meshes are hidden.
    m_MeshRenderer->Object().SetActive(state == GameState::SIM);
    m_OutlineMeshRenderer->Object().SetActive(state == GameState::BUILD);
    // The mesh is built on the first call and then kept, so later changes to the spline don't
    // reach it.
    if (!std::exchange(m_HasCreatedOutlineMesh, true)) CreateOutlineMeshFromSpline();
    m_SandboxItem->UpdateOutlinePointsFromSpline(m_SandboxItem->ChalkOutline(Utils::FOREGROUND_LAYER),
                                                 *m_OutlineSplineComputer);
}

void ZedAxisVehicle::DisableOutline() {
    m_SandboxItem->DisableOutline();
    m_OutlineMeshRenderer->Object().SetActive(false);
    m_MeshRenderer->Object().SetActive(true);
}

void ZedAxisVehicle::CreateOutlineMeshFromSpline() {
    std::vector<engine::Vector2> ring;
    for (const engine::SplinePoint& point : m_OutlineSplineComputer->m_Points)
        ring.push_back(point.position.XY());
    // The triangles are indices into the ring, so the vertices below must keep its order.
    const std::vector<int> triangles = TriangulatorBridges(ring).Triangulate();
    auto mesh = std::make_shared<engine::Mesh>();
    mesh->vertices.assign(ring.begin(), ring.end());
    mesh->triangles.assign(triangles.begin(), triangles.end());
    mesh->RecalculateNormals();
    mesh->RecalculateBounds();
    m_OutlineMeshRenderer->m_Mesh = std::move(mesh);
    m_OutlineMeshRenderer->GetTransform().SetLocalPosition(
        m_OutlineSplineComputer->GetTransform().LocalPosition());
}

void ZedAxisVehicle::UpdatePolygonShapes() {
    // Takes the shapes from the template at the vehicle's current place, so it needs no physics
    // copy. The result is a snapshot and must be renewed after a move.
    m_PolygonShapes = SandboxItemUtils::SolidShapesOf(m_PhysicsPrefab, GetTransform(), false);
}

bool ZedAxisVehicle::IsInGround() const {
    // The ground's surface is slightly above a line of the grid, on which an aircraft may stand.
    const float aboveGrid = BridgeMaterials::GetRoadCollisionOffset();
    // Not m_PolygonShapes: water and undo move boats without them.
    return TerrainIslands::OverlapsDeeperThan(
        aboveGrid, SandboxItemUtils::SolidShapesOf(m_PhysicsPrefab, GetTransform(), false));
}

std::string ZedAxisVehicle::GetTextMeshString() const {
    return EventTimelines::GetStageLabelForUnit(Object());
}
