#pragma once

#include "engine/Component.h"
#include "physics/glue/BridgeUnderWater.h"

namespace Kelo::Physics::Scene {

// Sets the water's drag for a scene.
class BridgeUnderWaterManager : public engine::Component {
    FIELDS(BridgeUnderWaterManager)
    BridgeUnderWater implementation;
};

}  // namespace Kelo::Physics::Scene
