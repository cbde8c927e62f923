/*
 * Turns contacts of a vehicle's chassis and wheels into impact sounds at the contact and shake
 * sounds at the chassis. The base class keeps the lists of parts and the count of wheel contacts,
 * and this class also counts the metal ones. OnImpact() first drops body hits that are mere
 * settling, then turns the speed before the collision into one loudness for both sounds. Separate
 * cooldowns for tire, chassis and shake start when a sound plays and run on in Update(). Enabled()
 * has to come before the first impact, because it fills the lists and calculates the tilt limit.
 */
#include "view/audio/VehicleAudioListener.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/scene/SceneObject.h"
#include "engine/sound/Sound.h"
#include "foundation/NumberFormat.h"
#include "physics/collision/CollisionEvent.h"
#include "sim/vehicles/parts/VehicleSync.h"
#include "view/audio/AudioGroups.h"

using KeloPhysics::Layer;

FIELDS_OF_DERIVED(VehicleAudioListener, VehicleContactListener, size,
                  maxChassisAbsAngle_ToRejectChassisImpact)

namespace {

// Rows: small, medium and large (or huge) vehicles. Columns: hits on soil, concrete and metal.
constexpr const char* tireImpactSounds[3][3] = {
    {AudioGroups::SFX_VEHICLE_TIRE_IMPACT_SOIL_SMALL, AudioGroups::SFX_VEHICLE_TIRE_IMPACT_CONCRETE_SMALL,
     AudioGroups::SFX_VEHICLE_TIRE_IMPACT_METAL_SMALL},
    {AudioGroups::SFX_VEHICLE_TIRE_IMPACT_SOIL_MEDIUM, AudioGroups::SFX_VEHICLE_TIRE_IMPACT_CONCRETE_MEDIUM,
     AudioGroups::SFX_VEHICLE_TIRE_IMPACT_METAL_MEDIUM},
    {AudioGroups::SFX_VEHICLE_TIRE_IMPACT_SOIL_LARGE, AudioGroups::SFX_VEHICLE_TIRE_IMPACT_CONCRETE_LARGE,
     AudioGroups::SFX_VEHICLE_TIRE_IMPACT_METAL_LARGE}};
constexpr const char* chassisImpactSounds[3][3] = {
    {AudioGroups::SFX_VEHICLE_BODY_IMPACT_SOIL_SMALL, AudioGroups::SFX_VEHICLE_BODY_IMPACT_CONCRETE_SMALL,
     AudioGroups::SFX_VEHICLE_BODY_IMPACT_METAL_SMALL},
    {AudioGroups::SFX_VEHICLE_BODY_IMPACT_SOIL_MEDIUM, AudioGroups::SFX_VEHICLE_BODY_IMPACT_CONCRETE_MEDIUM,
     AudioGroups::SFX_VEHICLE_BODY_IMPACT_METAL_MEDIUM},
    {AudioGroups::SFX_VEHICLE_BODY_IMPACT_SOIL_LARGE, AudioGroups::SFX_VEHICLE_BODY_IMPACT_CONCRETE_LARGE,
     AudioGroups::SFX_VEHICLE_BODY_IMPACT_METAL_LARGE}};
// Indexed by VehicleAudioSize itself, so it needs one entry for each size, in the enum's order.
constexpr const char* chassisShakeSounds[] = {
    AudioGroups::SFX_VEHICLE_SHAKE_SMALL, AudioGroups::SFX_VEHICLE_SHAKE_MEDIUM,
    AudioGroups::SFX_VEHICLE_SHAKE_LARGE, AudioGroups::SFX_VEHICLE_SHAKE_HUGE};

bool IsVehicleBody(const engine::SceneObject* object) {
    const VehicleSyncSource* source = object ? object->Get<VehicleSyncSource>() : nullptr;
    return source && (source->m_VehicleSyncPart == VehicleSyncPart::CHASSIS ||
                      source->m_VehicleSyncPart == VehicleSyncPart::CHASSIS_TRAILER);
}

bool SoundsLikeConcrete(Layer layer) {
    constexpr Layer Concrete[] = {Layer::PlatformSurface, Layer::PlatformBase_unused, Layer::CustomShape,
                                  Layer::RoadEdge, Layer::RoadEdgeConnectedToSplitNode};
    // The second test takes in a whole range of layers, so it depends on the order in which Layer
    // declares them.
    return std::ranges::count(Concrete, layer) > 0 ||
           (layer >= Layer::CustomShape_vsNode &&
            layer <= Layer::Fixed_CustomShape_vsNodeAndRoadAndSplitNodeAndRoad);
}

}  // namespace

void VehicleAudioListener::CooldownWatch::Start(float duration) {
    // Counts the current frame from the start, because a value of 0 would mean ready.
    m_Seconds = engine::Time::UnscaledFrameTime();
    m_Duration = duration;
    m_FirstFrame = engine::Time::FrameCount();
}

void VehicleAudioListener::CooldownWatch::Update() {
    // The block ends after this many frames, even if its time isn't over.
    constexpr int64_t MaxFrames = 1000;
    const int64_t frames = engine::Time::FrameCount() - m_FirstFrame;
    // In the frame of Start() nothing is added, since Start() has already counted that frame.
    if (IsReady() || frames == 0) return;
    // With a duration of 0.1 and frames of 0.04 seconds, m_Seconds goes 0.04, 0.08, 0.12 and then
    // back to 0, so the sound is free again in the third frame after Start().
    const bool goesOn = m_Seconds < m_Duration && frames < MaxFrames;
    m_Seconds = goesOn ? m_Seconds + engine::Time::UnscaledFrameTime() : 0.0f;
}

void VehicleAudioListener::Enabled() {
    VehicleContactListener::Enabled();
    // The cosine falls as the angle grows: 45 degrees give about 0.707, and a body tilted further
    // has a smaller Up().y. A changed angle counts only after the next Enabled().
    const float degrees = maxChassisAbsAngle_ToRejectChassisImpact;
    // The calculated cosine of 90 degrees isn't exactly 0.
    minChassisDotUp_ToRejectChassisImpact =
        degrees == 90.0f ? 0.0f : engine::Cos(degrees * engine::DegreesToRadians);
}

void VehicleAudioListener::Update() {
    for (CooldownWatch* watch : {&shakeCooldownWatch, &tireCooldownWatch, &chassisCooldownWatch})
        watch->Update();
}

void VehicleAudioListener::Clear() {
    VehicleContactListener::Clear();
    numMetalContactsOnWheels = 0;
    shakeCooldownWatch = tireCooldownWatch = chassisCooldownWatch = {};
}

// The type is worked out anew when the contact ends, so the metal count returns to 0 only if the
// contact is classified as it was at its start.
void VehicleAudioListener::CountWheelContact(const ContactData& data, int change) {
    VehicleContactListener::CountWheelContact(data, change);
    if (CalculateImpactType(data) == ImpactType::WithMetal) numMetalContactsOnWheels += change;
}

// Never gives Unknown: whatever is neither a vehicle's body nor in a concrete layer counts as
// soil.
ImpactType VehicleAudioListener::CalculateImpactType(const ContactData& data) {
    if (data.otherLayer == Layer::Vehicle && IsVehicleBody(data.otherObject)) return ImpactType::WithMetal;
    return SoundsLikeConcrete(data.otherLayer) ? ImpactType::WithConcrete : ImpactType::WithSoil;
}

void VehicleAudioListener::OnImpact(ContactData& data, int pointIdx, ContactPointInfo& point) {
    const bool isBody = IsOnChassis(data);
    const ImpactType type = CalculateImpactType(data);
    // IsOnChassis() has ruled out a null receivingObject here, so IsSettling() and ShowRejection()
    // can use it. Hits on wheels are never rejected.
    if (isBody && IsSettling(data, point, type)) {
        if (logImpactEvents) ShowRejection(data, point);
        return;
    }
    // Only the size of the velocity counts, not its direction. At 4 metres per second the loudness
    // is 0.4, or 0.8 for a huge vehicle.
    const float speed = point.relativePointVelocityBeforeCollision.magnitude();
    // Full loudness at a speed of 10 metres per second, and of 5 for huge vehicles.
    const float loudness = engine::Clamp01(speed / (size == VehicleAudioSize::huge ? 5.0f : 10.0f));
    if (logImpactEvents && data.receivingObject)
        engine::LogInfo(data.receivingObject->name + ", type: " + engine::NameOf(type) + ", velocity: " +
                        FormatDecimals(speed, 2) + ", outputVol: " + FormatDecimals(loudness, 2));
    PlayImpact(isBody, type, {point.position.x, point.position.y}, loudness);
    PlayShake(loudness);
    TemplateForAudioListener::OnImpact(data, pointIdx, point);
}

bool VehicleAudioListener::IsSettling(const ContactData& data, const ContactPointInfo& point,
                                      ImpactType type) const {
    // If the body rests on another vehicle (metal), it is settling only when wheels touch a vehicle, too.
    const int wheelContacts = type == ImpactType::WithMetal ? numMetalContactsOnWheels : numContactsOnWheels;
    const bool stands = ignoreWheelContactWhenRejectingChassisImpacts || wheelContacts > 0;
    const bool isUpright = data.receivingObject->transform.Up().y >= minChassisDotUp_ToRejectChassisImpact;
    return stands && isUpright && IsOnUnderside(data, point);
}

void VehicleAudioListener::PlayImpact(bool isBody, ImpactType type, engine::Vector3 position,
                                      float loudness) {
    CooldownWatch& watch = isBody ? chassisCooldownWatch : tireCooldownWatch;
    if (!watch.IsReady()) return;
    // Huge vehicles share the row of large ones, as these tables have three rows.
    const int row = static_cast<int>(std::min(size, VehicleAudioSize::large));
    // WithSoil, WithConcrete and WithMetal are 1, 2 and 3 and give columns 0, 1 and 2. Unknown
    // would give -1 and is raised to 0, the column for soil.
    const int column = std::max(static_cast<int>(type) - static_cast<int>(ImpactType::WithSoil), 0);
    engine::Sound::PlayAt((isBody ? chassisImpactSounds : tireImpactSounds)[row][column], position, loudness);
    watch.Start(impactCooldown);
}

void VehicleAudioListener::PlayShake(float loudness) {
    if (!shakeCooldownWatch.IsReady() || chassisTransforms.empty() || !chassisTransforms.front()) return;
    const engine::Vector3 position = chassisTransforms.front()->transform.Position();
    engine::Sound::PlayAt(chassisShakeSounds[static_cast<int>(size)], position, loudness);
    shakeCooldownWatch.Start(shakeCooldown);
}
