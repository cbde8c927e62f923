#pragma once

#include "engine/scene/Component.h"
#include "physics/glue/BridgeUnderWater.h"

namespace Kelo::Physics::Scene {

// Puts BridgeUnderWater into a scene, so that the scene's content file can set the drags. No scene contains
// it at present.
class BridgeUnderWaterManager : public engine::Component {
    FIELDS(BridgeUnderWaterManager)
    BridgeUnderWater implementation;
};

}  // namespace Kelo::Physics::Scene
