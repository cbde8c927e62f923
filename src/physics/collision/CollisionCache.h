#pragma once

#include <cstdint>
#include <limits>

#include "physics/math/shapes/Feature.h"

namespace Kelo::Physics {

// What one contact point remembers from step to step.
struct ContactPointCache {
    static constexpr float UnknownDepth = std::numeric_limits<float>::max();

    // The penetration that the solver accepts; set when the point first acts.
    float referencePenetrationDistance = 0.0f;
    float sumVelImpulses_PrevFrame = 0.0f;
    float sumFullImpulses_PrevFrame = 0.0f;
    float sumFrictionImpulses_PrevFrame = 0.0f;
    float velImpulse_SinceIntegration = 0.0f;
    float fullImpulse_SinceIntegration = 0.0f;
    float frictionImpulse_SinceIntegration = 0.0f;
    bool impulseEventWithheld = false;

    bool depthInitialized() const { return referencePenetrationDistance != UnknownDepth; }
    // For a new point, and for one that is gone.
    void Reset() {
        *this = {};
        referencePenetrationDistance = UnknownDepth;
    }
    friend bool operator==(const ContactPointCache&, const ContactPointCache&) = default;
};

// What a pair of shapes remembers while the broadphase reports it. A new pair starts with zeros.
struct CollisionCache {
    uint8_t numContactPoints = 0;  // 0 to 2
    bool hasListeners = false;
    uint8_t closestFeatureIdx = 0;
    KeloPhysics::Feature feature0;
    KeloPhysics::Feature feature1;
    float oneLess_highSpeedFactor = 0.0f;  // 0 until the pair has touched
    ContactPointCache pointCache0;
    ContactPointCache pointCache1;

    ContactPointCache& GetPointCache(int idx) { return idx != 0 ? pointCache1 : pointCache0; }
    const ContactPointCache& GetPointCache(int idx) const { return idx != 0 ? pointCache1 : pointCache0; }
    friend bool operator==(const CollisionCache&, const CollisionCache&) = default;
};

}  // namespace Kelo::Physics
