/*
 * Spreads the bend between the two halves of a bus over the bones of its bellows. Init measures
 * each bone's offset from the hinge and its fraction between the halves; UpdateArticulation blends
 * the hinge and the angle by that fraction and puts the offset back on. isFlipped must be right
 * before Init, which stores everything as if the bus faced right.
 */
#include "sim/vehicles/parts/BusArticulationAnimator.h"

#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "foundation/Range.h"
#include "physics/math/Transform3.h"

using Common::Math::Range;
using Kelo::Math::Transform2;

FIELDS_OF(BusArticulationAnimator, frontChassis, rearChassis, hingeInitialPosition, upperArticulationBones,
          lowerArticulationBones, interpolatedRange)

namespace {

// The object's pose in the level's plane. Its angle comes from the up axis, which stays the same if the
// object is turned around to face left.
Transform2 FlatPoseOf(const engine::SceneObject& object) {
    const engine::Vector3 up = object.transform.Up();
    // Turns the up axis back by a quarter: up (0, 1) gives (1, 0), which is no rotation.
    return {Kelo::Math::Vec2(object.transform.Position()), Kelo::Math::Rotation2({up.y, -up.x})};
}

}  // namespace

void BusArticulationAnimator::Init() {
    const Transform2 front = FlatPoseOf(*frontChassis);
    const Vec2 hinge(hingeInitialPosition->transform.Position());
    hingeInFront = Facing(front.InvMul(hinge));
    hingeInBack = Facing(FlatPoseOf(*rearChassis).InvMul(hinge));
    infos.clear();
    Range spread = Range::invalid;
    for (const auto* bones : {&upperArticulationBones, &lowerArticulationBones}) {
        for (engine::SceneObject* bone : *bones) {
            const Transform2 pose = front.InvMul(FlatPoseOf(*bone));
            // Mirroring reverses the sense of rotation, so the angle changes its sign along with
            // x.
            infos.push_back({bone, Facing(pose.position) - hingeInFront,
                             isFlipped ? -pose.angle_slow() : pose.angle_slow()});
            spread.Encapsulate(infos.back().fromHinge.x);
        }
    }
    // A second loop is needed because the fractions depend on the spread of all bones. With a
    // spread from -1 to 1, a bone at 0.5 is 0.25 from the front; a range from 0.2 to 0.7 makes
    // that 0.1. Bones outside the range are clamped and follow one half rigidly.
    const Range bending{interpolatedRange.x, interpolatedRange.y};
    // x grows towards the front, but the fractions grow from the front half (0) to the rear half (1).
    for (BoneInfo& info : infos)
        info.interpolationBetweenChassisParts =
            engine::Clamp01(bending.MapFrom(1.0f - spread.MapFrom(info.fromHinge.x)));
}

void BusArticulationAnimator::UpdateArticulation() {
    const Transform2 front = FlatPoseOf(*frontChassis), rear = FlatPoseOf(*rearChassis);
    const Vec2 frontHinge = front * Facing(hingeInFront), rearHinge = rear * Facing(hingeInBack);
    // The relative rotation avoids the jump at half a turn: for 179 and -179 degrees it gives 2,
    // where a subtraction gives -358.
    const float bend = front.InvMul(rear).angle_slow();
    for (const BoneInfo& info : infos) {
        const float fraction = info.interpolationBetweenChassisParts;
        const float angle = front.angle_slow() + bend * fraction;
        const Vec2 position =
            Transform2(frontHinge + (rearHinge - frontHinge) * fraction, angle) * Facing(info.fromHinge);
        info.transform->transform.SetPositionAndRotation(
            {position.x, position.y, frontChassis->transform.Position().z},
            engine::Quaternion::AboutZ(angle + (isFlipped ? -info.angleOffset : info.angleOffset)));
    }
}
