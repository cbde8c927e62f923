#pragma once

#include <memory>

#include "engine/content/Fields.h"
#include "engine/math/Color.h"

namespace KeloPhysics {

struct SurfaceMaterial;

// Used instead of baseMass and massPerMeter if World::useAlternativeStrengthSettings is set.
struct AlternativeMassSettings {
    FIELDS(AlternativeMassSettings)
    bool isInitialized = false;
    float massPerMeter = 0.0f;
};

// What an edge is made of. All edges of one kind share their material.
struct EdgeMaterial {
    FIELDS(EdgeMaterial)
    float strength = 0.0f;  // the force that breaks the edge
    bool isRope = false;    // can only pull
    float baseMass = 0.0f;
    float massPerMeter = 0.0f;
    bool enableCollision = false;
    float collisionRadius = 0.0f;
    std::shared_ptr<const SurfaceMaterial> physicsMaterial;
    engine::Color color{0.0f, 0.0f, 0.0f, 1.0f};
    bool isSpring = false;
    // Force per metre of stretch, and per metre per second, of a spring that is one metre long. Springs of
    // twice that length have half of both.
    float springConstant = 10.0f;
    float dampingConstant = 0.5f;
    bool isDebris = false;
    bool isPin = false;  // holds the parts of a split joint together
    AlternativeMassSettings alternativeMassSettings;
};

}  // namespace KeloPhysics
