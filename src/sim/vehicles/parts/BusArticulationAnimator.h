#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "physics/math/Vec2.h"

// Fans out the folds between the two halves of an articulated vehicle as it bends.
class BusArticulationAnimator : public engine::Component {
    FIELDS(BusArticulationAnimator)

    using Vec2 = Kelo::Math::Vec2;
    // All of it as for a vehicle that faces right.
    struct BoneInfo {
        engine::Ref<engine::SceneObject> transform;
        Vec2 fromHinge;  // in the front half's frame, as is the angle
        float angleOffset = 0.0f;
        float interpolationBetweenChassisParts = 0.0f;  // 0 follows the front half, 1 the rear one
    };

    engine::Ref<engine::SceneObject> frontChassis, rearChassis;
    engine::Ref<engine::SceneObject> hingeInitialPosition;
    std::vector<engine::Ref<engine::SceneObject>> upperArticulationBones, lowerArticulationBones;
    engine::Vector2 interpolatedRange{0.0f, 1.0f};  // the share of the bones' spread that bends
    bool isFlipped = false;
    std::vector<BoneInfo> infos;
    Vec2 hingeInFront, hingeInBack;

    void Init();  // in the pose of rest
    void UpdateArticulation();

  private:
    Vec2 Facing(Vec2 place) const { return {isFlipped ? -place.x : place.x, place.y}; }
};
