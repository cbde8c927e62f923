#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "physics/math/Vec2.h"

// Animates the bellows between the two halves of an articulated bus when it bends.
class BusArticulationAnimator : public engine::Component {
    FIELDS(BusArticulationAnimator)

    using Vec2 = Kelo::Math::Vec2;
    // A fold of the bellows. All values are for a vehicle that faces right.
    struct BoneInfo {
        engine::Ref<engine::SceneObject> transform;
        Vec2 fromHinge;  // in the space of the front half, like angleOffset
        float angleOffset = 0.0f;
        float interpolationBetweenChassisParts = 0.0f;  // 0 follows the front half, 1 the rear one
    };

    engine::Ref<engine::SceneObject> frontChassis, rearChassis;
    engine::Ref<engine::SceneObject> hingeInitialPosition;
    std::vector<engine::Ref<engine::SceneObject>> upperArticulationBones, lowerArticulationBones;
    // The part of the bellows that bends, as fractions of its length.
    engine::Vector2 interpolatedRange{0.0f, 1.0f};
    bool isFlipped = false;
    std::vector<BoneInfo> infos;
    Vec2 hingeInFront, hingeInBack;

    void Init();  // call this while the vehicle isn't bent
    void UpdateArticulation();

  private:
    // Mirrors the position if the vehicle faces left, to convert from BoneInfo's values and back.
    Vec2 Facing(Vec2 position) const { return {isFlipped ? -position.x : position.x, position.y}; }
};
