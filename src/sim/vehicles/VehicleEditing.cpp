/*
 * Changes the stored settings of a vehicle, turns it into a record and makes copies from that, and
 * finds out where it can stand. The overlap tests work on m_PolygonShapes, which are in world
 * space, so they are only right if UpdatePolygonShapes has run after each move or flip. Placing
 * builds on this: ResolveOverlap goes left square by square, LiftOutOfGround goes up, and
 * StandOnGround tries to go down and returns to the start if that fails. The physics template
 * supplies the default settings, against which changes are detected.
 */
#include <algorithm>
#include <cmath>

#include "bridge/BridgeMaterials.h"
#include "bridge/BridgePhysics.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "engine/math/Numbers.h"
#include "engine/math/SplineCurve.h"
#include "engine/picking/BoxCollider.h"
#include "engine/render/MeshRenderer.h"
#include "foundation/GameStateManager.h"
#include "foundation/Localize.h"
#include "foundation/utils/Utils.h"
#include "foundation/utils/UtilsFormat.h"
#include "foundation/utils/UtilsLayers.h"
#include "level/SandboxItem.h"
#include "level/SandboxItemUtils.h"
#include "level/SandboxItems.h"
#include "level/objects/FlyingObjects.h"
#include "level/objects/Platforms.h"
#include "level/objects/Rocks.h"
#include "level/objects/SupportPillars.h"
#include "level/ramps/Ramps.h"
#include "level/shapes/CustomShapes.h"
#include "level/terrain/TerrainIslands.h"
#include "physics/joints/Vehicle.h"
#include "physics/math/UtilsGeometry.h"
#include "records/level/SandboxLayoutData.h"
#include "sim/checkpoints/Checkpoint.h"
#include "sim/checkpoints/VehicleStopTrigger.h"
#include "sim/events/EventStage.h"
#include "sim/events/EventTimelines.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "view/GameUIBase.h"
#include "view/ScreenMessage.h"
#include "view/audio/InterfaceAudio.h"

// The part of Vehicle for the editors: settings, copies, and a place where the vehicle fits.

using engine::Clamp;
using KeloPhysics::PolygonShape;

// Like the setters below, this changes only the stored value. A running physics copy gets it from
// SetPhysicsVehicleProperties.
void Vehicle::SetTargetSpeed(float speed) {
    m_TargetSpeed = Clamp(speed, Vehicles::MIN_SPEED, Vehicles::MAX_SPEED);
}

void Vehicle::SetMass(float mass) {
    m_Mass = Clamp(mass, Vehicles::MIN_MASS, Vehicles::MAX_MASS);
}

void Vehicle::SetAcceleration(float horsepower) {
    m_Acceleration = Clamp(horsepower, Vehicles::MIN_HORSEPOWER, Vehicles::MAX_HORSEPOWER);
}

void Vehicle::SetDesiredAcceleration(float acceleration) {
    m_DesiredAcceleration =
        Clamp(acceleration, Vehicles::MIN_DESIRED_ACCELERATION, Vehicles::MAX_DESIRED_ACCELERATION);
}

void Vehicle::SetBrakingForceMultiplier(float multiplier) {
    m_BrakingForceMultiplier =
        Clamp(multiplier, Vehicles::MIN_BRAKING_INTENSITY, Vehicles::MAX_BREAKING_INTENSITY);
}

void Vehicle::SetShocksMultiplier(float multiplier) {
    m_ShocksMultiplier = Clamp(multiplier, Vehicles::MIN_SHOCKS_MULTIPLIER, Vehicles::MAX_SHOCKS_MULTIPLIER);
}

void Vehicle::SetFlipped(bool flipped) {
    m_Flipped = flipped;
    SetLocalScale(flipped);
    // Must come after m_Flipped is set, because the shapes are built from it.
    UpdatePolygonShapes();
}

VehicleProxy Vehicle::ToProxy() const {
    VehicleProxy proxy;
    proxy.m_Pos = GetTransform().Position().XY();
    proxy.m_Rot = GetTransform().Rotation();
    // The record names its template by the object's name, so renaming the object changes what the
    // record refers to.
    proxy.m_PrefabName = Object().name;
    CopyPhysicsProperties(*this, proxy);
    proxy.m_RotationDegrees = m_RotationDegrees;
    proxy.m_TimeDelaySeconds = m_TimeDelaySeconds;
    proxy.m_Flipped = m_Flipped;
    proxy.m_OrderedCheckpoints = m_OrderedCheckpoints;
    proxy.m_Guid = m_Guid;
    // Empty references are left out, as they have no guid to store.
    for (const Checkpoint* checkpoint : m_Checkpoints)
        if (checkpoint) proxy.m_CheckpointGuids.push_back(checkpoint->m_Guid);
    proxy.m_UndoGuid = m_SandboxItem->m_UndoGuid;
    return proxy;
}

Vehicle* Vehicle::Duplicate(engine::Vector3 offset) {
    VehicleProxy proxy = ToProxy();
    proxy.m_Pos += offset.XY();
    // A flag is looked up by the guid of its vehicle, so with the same guid both vehicles would
    // find the same flag.
    proxy.m_Guid = Utils::GenerateUniqueId();
    // The checkpoints stay with the original; the copy begins without any.
    proxy.m_CheckpointGuids.clear();
    Vehicle* copy = Vehicles::CreateVehicleFromProxy(proxy, SandboxLayoutData::CURRENT_VERSION);
    if (!copy) return nullptr;
    // If the original is in a stage, the copy joins the same one.
    if (EventStage* stage = EventTimelines::GetStageWithUnit(Object()))
        stage->AddUnit(copy->Object(), EventUnitType::VEHICLE);
    SandboxItems::CreateGoalTriggerForVehicle(*copy);
    return copy;
}

// The shapes come from the physics template, placed where the model is, because the physics copy
// only exists during a run.
void Vehicle::UpdatePolygonShapes() {
    m_PolygonShapes = SandboxItemUtils::SolidShapesOf(m_PhysicsPrefab, GetTransform(), m_Flipped);
}

bool Vehicle::OverlapsRect(const engine::Rect& rect) const {
    return Utils::RectOverlapsShapes(rect, m_PolygonShapes);
}

bool Vehicle::OverlapsPolygonShape(const PolygonShape& shape) const {
    return Utils::PolygonShapeOverlapsShapes(shape, m_PolygonShapes);
}

// One overlapping pair of shapes is enough. The shapes of both vehicles have to be up to date.
bool Vehicle::OverlapsVehicle(const Vehicle& vehicle) const {
    return std::ranges::any_of(
        m_PolygonShapes, [&](const PolygonShape& shape) { return vehicle.OverlapsPolygonShape(shape); });
}

bool Vehicle::OverlapsAnyVehicle() const {
    return std::ranges::any_of(Vehicles::m_Vehicles, [this](const Vehicle* other) {
        // Vehicles that are switched off don't take up room.
        return other != this && other->Object().IsActiveInTree() && OverlapsVehicle(*other);
    });
}

bool Vehicle::IsInGround() const {
    // A typed place has two decimals, so it can be half a centimetre lower than the ground.
    constexpr float Rounding = 0.006f;
    return TerrainIslands::OverlapsDeeperThan(Rounding, m_PolygonShapes);
}

bool Vehicle::IsInObject() const {
    // Of the custom shapes, only those that block a road count here, while OverlapsSolidObject
    // below counts them without that restriction.
    const auto isSolidThere = [](const PolygonShape& shape) {
        return Rocks::OverlapsPolygonShape(shape) || SupportPillars::OverlapsPolygonShape(shape) ||
               CustomShapes::OverlapsPolygonShapeBlockingRoad(shape);
    };
    const auto isDeckThere = [&](const Platform* platform) {
        // Only the lower half of the deck, as vehicles may stand on it.
        const engine::Vector2 middle = platform->GetTransform().Position().XY();
        // For a deck at y = 5 with a thickness of 0.4, the rectangle reaches from 4.8 to 5.
        const float width = platform->m_Width, height = Platforms::THICKNESS * 0.5f;
        return platform->Object().IsActiveInTree() &&
               OverlapsRect({middle.x - width * 0.5f, middle.y - height, width, height});
    };
    return std::ranges::any_of(m_PolygonShapes, isSolidThere) ||
           std::ranges::any_of(Platforms::m_Platforms, isDeckThere);
}

namespace {

void MoveBySquares(Vehicle& vehicle, engine::Vector2 squares) {
    // Moves by whole squares, so a vehicle that is on the grid stays on it. The shapes must follow
    // at once, since the loops that call this test them after each move.
    vehicle.GetTransform().SetPosition(vehicle.GetTransform().Position() +
                                       squares * GameUIBase::m_Instance->m_GridSpacing);
    vehicle.UpdatePolygonShapes();
}

bool OverlapsObstacle(const Vehicle& vehicle) {
    engine::Box body = vehicle.ComputeBounds();
    constexpr float Clearance = 0.15f;  // so that standing on a deck doesn't count as overlapping it
    // Moving the centre up by half the clearance and shrinking the half height by the same amount
    // raises only the lower edge: a box from 1 to 3 becomes one from 1.15 to 3.
    body.center.y += Clearance / 2.0f;
    body.extents.y -= Clearance / 2.0f;
    const auto isPlatformThere = [&](const Platform* platform) {
        return platform->Object().IsActiveInTree() && platform->m_Collider->WorldBounds().Intersects(body);
    };
    const auto isRampThere = [&](const Ramp* ramp) {
        return ramp->Object().IsActiveInTree() &&
               ramp->OverlapsRect({body.Min().x, body.Min().y, body.Size().x, body.Size().y});
    };
    // IsInObject uses the exact shapes, while platforms and ramps are tested with the raised box,
    // which is coarser.
    return vehicle.IsInObject() || std::ranges::any_of(Platforms::m_Platforms, isPlatformThere) ||
           std::ranges::any_of(Ramps::m_Ramps, isRampThere);
}

// Whether a run would start with the vehicle inside anything but the ground. OverlapsObstacle only serves to
// place new vehicles: it doesn't know all that vehicles collide with, and keeps a distance from decks.
bool OverlapsSolidObject(const Vehicle& vehicle) {
    const auto isObjectThere = [](const PolygonShape& shape) {
        return Rocks::OverlapsPolygonShape(shape) || SupportPillars::OverlapsPolygonShape(shape) ||
               FlyingObjects::OverlapsPolygonShape(shape) || CustomShapes::OverlapsPolygonShape(shape);
    };
    // Ramps are as thick as roads.
    const auto isDeckThere = [&](engine::Vector2 from, engine::Vector2 to) {
        // A deck is a line between two points, thickened by this radius.
        const float radius = BridgeMaterials::GetCollisionRadius(BridgeMaterialType::ROAD);
        return vehicle.OverlapsPolygonShape(PolygonShape::FromSegment(from, to, radius));
    };
    const auto isRoadThere = [&](const BridgeEdge* edge) {
        return edge->IsActive() && edge->IsRoad() &&
               isDeckThere(edge->m_JointA->Position().XY(), edge->m_JointB->Position().XY());
    };
    const auto isRampThere = [&](const Ramp* ramp) {
        const std::vector<engine::Vector2> points = ramp->GetLinePoints();
        // adjacent_find calls isDeckThere with each two neighbouring points until one pair
        // overlaps. Three points thus give two segments to test, and fewer than two points give no
        // overlap.
        return ramp->Object().IsActiveInTree() &&
               std::ranges::adjacent_find(points, isDeckThere) != points.end();
    };
    const auto isPlatformThere = [&](const Platform* platform) {
        const engine::Vector3 middle = platform->GetTransform().Position();
        engine::Box box{middle, {platform->m_Width * 0.5f, Platforms::THICKNESS * 0.5f}};
        const float height = platform->m_Flipped ? platform->m_Height : -platform->m_Height;
        // A solid platform also fills the space below its deck, or above it if flipped. With the
        // middle at y = 5, a thickness of 0.4 and a height of 3, the box reaches from 2 to 5.2.
        if (platform->m_Solid) box.Include(middle + engine::Vector3(0.0f, height));
        return platform->Object().IsActiveInTree() &&
               vehicle.OverlapsRect(engine::Rect::FromCorners(box.Min().XY(), box.Max().XY()));
    };
    // Needs up-to-date shapes, as it is called right after the vehicle has been moved.
    return vehicle.OverlapsAnyVehicle() || std::ranges::any_of(vehicle.m_PolygonShapes, isObjectThere) ||
           std::ranges::any_of(BridgeEdges::m_Edges, isRoadThere) ||
           std::ranges::any_of(Ramps::m_Ramps, isRampThere) ||
           std::ranges::any_of(Platforms::m_Platforms, isPlatformThere);
}

// Always true if `ground` is null.
bool IsEntirelyAbove(const TerrainIsland* ground, const engine::Box& body) {
    // Looks only at the two ends of the body: if either is over another piece of terrain, or over
    // none, the vehicle has left its ground.
    return !ground || (TerrainIslands::FindAtX(body.Min().x) == ground &&
                       TerrainIslands::FindAtX(body.Max().x) == ground);
}

}  // namespace

bool Vehicle::ResolveOverlap() {
    // Remembered before the first move, so that the search can't wander on to another piece of
    // terrain. If there is no terrain here, nothing limits the search and it goes on until a place
    // is free.
    const TerrainIsland* ground = TerrainIslands::FindAtX(GetTransform().Position().x);
    while (OverlapsAnyVehicle() || OverlapsObstacle(*this)) {
        MoveBySquares(*this, {-1.0f, 0.0f});
        // Tested before the next overlap test, so a free place that sticks out over the edge is
        // refused as well.
        if (IsEntirelyAbove(ground, ComputeBounds())) continue;
        ScreenMessage::ShowEditorHint("UI_NO_ROOM_FOR_VEHICLE");
        InterfaceAudio::PlayErrorBeep();
        // The vehicle stays at the last place tried; it isn't moved back to where it was.
        return false;
    }
    return true;
}

// Stops at the first free square going up. A vehicle that isn't in the ground doesn't move.
void Vehicle::LiftOutOfGround() {
    while (IsInGround()) MoveBySquares(*this, {0.0f, 1.0f});
}

void Vehicle::StandOnGround() {
    constexpr int MaxGap = 2;  // squares; a vehicle that is let go higher belongs in the air
    const engine::Vector3 start = GetTransform().Position();
    // Reads the height anew with each call: first to see if the vehicle started on the grid, and
    // at the end to round the height it has come to.
    const auto heightOnGrid = [&] {
        return m_SandboxItem->RoundToNearestGridSquare(GetTransform().Position().y);
    };
    // A height between the grid's lines was typed, or chosen with the key that ignores the grid.
    if (!engine::Approximately(start.y, heightOnGrid())) return LiftOutOfGround();
    // Makes up to three moves, one more than MaxGap, because the ground is only noticed once the
    // vehicle is in it. With a gap of two squares, the third move enters the ground and
    // LiftOutOfGround takes it back, so the vehicle ends two squares lower. With a gap of three,
    // it only touches the ground after the third move, and the height is left as it was.
    for (int gap = 0; gap <= MaxGap && !IsInGround(); gap++) MoveBySquares(*this, {0.0f, -1.0f});
    // Must be asked before lifting, after which the vehicle is never in the ground.
    const bool isGroundNear = IsInGround();
    LiftOutOfGround();
    const bool isLower = GetTransform().Position().y < start.y;  // not if it was let go in the ground
    // Going down mustn't put the vehicle into a road, a rock or another vehicle. One that was let
    // go in the ground has only been lifted and keeps its new place, even if it overlaps something
    // there.
    if (!isGroundNear || (isLower && OverlapsSolidObject(*this))) {
        GetTransform().SetPosition(start);
        // The shapes still belong to the place that was tried, so they have to be built again for
        // the start.
        return UpdatePolygonShapes();
    }
    // Without rounding errors, or undo would see a change where there is none.
    GetTransform().SetPosition({start.x, heightOnGrid(), start.z});
}

void Vehicle::UpdateOutline() {
    // Only takes the outline away. Unlike DisableOutline, it doesn't switch the model's rendering
    // back on.
    if (SandboxItems::IsNewItemOverInterface(m_SandboxItem)) return m_SandboxItem->DisableOutline();
    if (!ShouldShowOutline()) return DisableOutline();
    // The outline stands in for the model, so the two aren't shown together; DisableOutline brings
    // the model back.
    DisableRendering();
    if (m_OutlineSplineComputer)
        m_SandboxItem->UpdateOutlinePointsFromSpline(m_SandboxItem->ChalkOutline(Utils::FOREGROUND_LAYER),
                                                     *m_OutlineSplineComputer);
}

void Vehicle::DisableOutline() {
    m_SandboxItem->DisableOutline();
    EnableRendering();
}

bool Vehicle::ShouldShowOutline() const {
    return GameStateManager::GetState() == GameState::SANDBOX;
}

void Vehicle::Desaturate() {
    SandboxItemUtils::DesaturateObject(Object(), m_MeshRenderer->Object());
}

void Vehicle::UnDesaturate() {
    SandboxItemUtils::UnDesaturateObject(Object(), m_MeshRenderer->Object(), m_SandboxItem->m_OriginalLayer);
}

std::string Vehicle::GetTooltipText() const {
    // The mass is stored in the unit of the physics and converted for display only.
    return Localize::Get("TOOLTIP_MASS_AND_SPEED", Utils::FormatWeight(m_Mass * BridgePhysics::KgToWu),
                         Utils::FormatSpeed(m_TargetSpeed), Utils::FormatAcceleration(m_DesiredAcceleration),
                         Utils::FormatAcceleration(m_Acceleration));
}

engine::Box Vehicle::ComputeBounds() const {
    return m_StaticBoundingBox->WorldBounds();
}

// Reads the template and not the running copy, so the defaults don't depend on what happens in a
// run. Without a template, or without the physics component on it, the record's own initial values
// are returned.
VehicleProxy Vehicle::DefaultRecord() const {
    VehicleProxy defaults;
    const auto* physics = m_PhysicsPrefab ? m_PhysicsPrefab->Get<KeloPhysics::Vehicle>() : nullptr;
    if (!physics) return defaults;
    defaults.m_TargetSpeed = physics->_targetVelocity;
    defaults.m_Mass = physics->_mass;
    defaults.m_Acceleration = physics->_acceleration;
    defaults.m_BrakingForceMultiplier = physics->_brakingForceMultiplier;
    defaults.m_IdleOnDownhill = physics->_idleOnDownhill;
    defaults.m_DesiredAcceleration = physics->_desiredAcceleration;
    defaults.m_ShocksMultiplier = physics->_shocksMultiplier;
    return defaults;
}

void Vehicle::SetDefaultPhysicsProperties() {
    // Copies directly, without the clamping of the setters, so a template's value outside the
    // editor's limits is kept.
    CopyPhysicsProperties(DefaultRecord(), *this);
}

void Vehicle::CopyPhysicsPropertiesFrom(const Vehicle& source) {
    CopyPhysicsProperties(source, *this);
}

bool Vehicle::HasModifiedPhysicsProperties() const {
    using engine::Approximately;
    const VehicleProxy defaults = DefaultRecord();
    // The sign of the target speed is ignored: 10 and -10 count as the same setting. The other
    // numbers are compared with their sign, and with a tolerance, so that rounding doesn't count
    // as a change.
    return !Approximately(std::fabs(m_TargetSpeed), std::fabs(defaults.m_TargetSpeed)) ||
           !Approximately(m_Mass, defaults.m_Mass) ||
           !Approximately(m_Acceleration, defaults.m_Acceleration) ||
           !Approximately(m_BrakingForceMultiplier, defaults.m_BrakingForceMultiplier) ||
           !Approximately(m_DesiredAcceleration, defaults.m_DesiredAcceleration) ||
           !Approximately(m_ShocksMultiplier, defaults.m_ShocksMultiplier) ||
           m_IdleOnDownhill != defaults.m_IdleOnDownhill;
}

void Vehicle::SetFlagAndCheckpointColor() {
    // The checkpoints must have been resolved before, or only the flag gets the colour. A vehicle
    // without a flag is fine.
    for (Checkpoint* checkpoint : m_Checkpoints)
        if (checkpoint) checkpoint->SetColor(m_DominantColor);
    if (VehicleStopTrigger* flag = VehicleStopTriggers::FindTriggerThatStopsVehicle(m_Guid))
        flag->SetFlagColor(m_DominantColor);
}

void Vehicle::Debug_VisualizePolygonShapes() const {
    // Draws the stored shapes as they are, so a forgotten UpdatePolygonShapes shows up as shapes
    // that lag behind the model.
    for (const PolygonShape& shape : m_PolygonShapes) shape.DrawGizmos({});
}
