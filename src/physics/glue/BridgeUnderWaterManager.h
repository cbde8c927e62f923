#pragma once

#include "engine/scene/Component.h"
#include "physics/glue/BridgeUnderWater.h"

namespace Kelo::Physics::Scene {

// Sets the water's drag for a scene.
class BridgeUnderWaterManager : public engine::Component {
    FIELDS(BridgeUnderWaterManager)
    BridgeUnderWater implementation;
};

}  // namespace Kelo::Physics::Scene
