#pragma once

#include <cstdint>
#include <limits>

#include "physics/math/shapes/Feature.h"

namespace Kelo::Physics {

// What one contact point remembers from step to step.
struct ContactPointCache {
    static constexpr float UnknownDepth = std::numeric_limits<float>::max();

    // The overlap that the solver accepts, as a negative distance; UnknownDepth until the point first acts.
    float referencePenetrationDistance = 0.0f;
    float sumVelImpulses_PrevFrame = 0.0f;
    float sumFullImpulses_PrevFrame = 0.0f;
    float sumFrictionImpulses_PrevFrame = 0.0f;
    float velImpulse_SinceIntegration = 0.0f;
    float fullImpulse_SinceIntegration = 0.0f;
    float frictionImpulse_SinceIntegration = 0.0f;
    bool impulseEventWithheld = false;  // the last step reported only an estimate, see ContactPointInfo

    bool depthInitialized() const { return referencePenetrationDistance != UnknownDepth; }
    // For a point that is new or gone.
    void Reset() {
        *this = {};
        referencePenetrationDistance = UnknownDepth;
    }
    friend bool operator==(const ContactPointCache&, const ContactPointCache&) = default;
};

// What a pair of shapes remembers from step to step, while it is near enough to be looked at.
struct CollisionCache {
    uint8_t numContactPoints = 0;  // 0 to 2
    bool hasListeners = false;
    uint8_t closestFeatureIdx = 0;  // which of the two features is the closer one
    KeloPhysics::Feature feature0;
    KeloPhysics::Feature feature1;
    float oneLess_highSpeedFactor = 0.0f;  // as in CollisionInfo; 0 for a pair that is new
    ContactPointCache pointCache0;
    ContactPointCache pointCache1;

    ContactPointCache& GetPointCache(int idx) { return idx != 0 ? pointCache1 : pointCache0; }
    const ContactPointCache& GetPointCache(int idx) const { return idx != 0 ? pointCache1 : pointCache0; }
    friend bool operator==(const CollisionCache&, const CollisionCache&) = default;
};

}  // namespace Kelo::Physics
