#include "sim/water/WaterBlocks.h"

#include "physics/collision/FastAabbTrigger.h"
#include "physics/glue/BridgeUnderWater.h"
#include "physics/world/World.h"

using Kelo::Physics::FastAabbTrigger;
using Kelo::Physics::Scene::BridgeUnderWater;

void WaterBlocks::AddToSimulation() {
    KeloPhysics::World* world = KeloPhysics::World::instance();
    if (!world) return;
    for (const engine::Box& block : m_Blocks) {
        auto trigger = std::make_shared<FastAabbTrigger>(Kelo::Math::Bounds2(block));
        trigger->layer = KeloPhysics::Layer::WaterBlock_Trigger;
        trigger->nodeOverlapCallback = BridgeUnderWater::Add;
        trigger->bodyOverlapCallback = BridgeUnderWater::Add;
        world->AddFastTrigger(trigger);
    }
}
