#include <algorithm>

#include "engine/picking/BoxCollider.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "physics/collision/FastAabbTrigger.h"
#include "physics/glue/BridgeUnderWater.h"
#include "physics/glue/RigidbodiesVisibleAboveWaterBed.h"
#include "physics/solver/SolverSettings.h"
#include "physics/world/World.h"
#include "sim/water/WaterBlocks.h"

// The part of WaterBlocks that adds the water to the physics world.

using Kelo::Math::Bounds2;
using Kelo::Physics::FastAabbTrigger;
using KeloPhysics::World;

namespace {

void AddWaterTrigger(World& world, const Bounds2& bounds) {
    auto trigger = std::make_shared<FastAabbTrigger>(bounds);
    trigger->layer = KeloPhysics::Layer::WaterBlock_Trigger;
    trigger->nodeOverlapCallback = Kelo::Physics::Scene::BridgeUnderWater::Add;
    trigger->bodyOverlapCallback = Kelo::Physics::Scene::BridgeUnderWater::Add;
    world.AddFastTrigger(trigger);
}

// Below the level everything sinks slowly, as if there were water everywhere.
void AddWaterBed(World& world, float top) {
    Bounds2 bed;
    bed.min.y = world.bounds.min.y;
    bed.max.y = top;
    for (const TerrainIsland* terrain : TerrainIslands::m_Terrains) {
        const engine::Box box = terrain->m_BoxCollider->WorldBounds();
        bed.min.x = std::min(bed.min.x, box.Min().x);
        bed.max.x = std::max(bed.max.x, box.Max().x);
    }
    AddWaterTrigger(world, bed);
}

// Vehicles that sink below this area become invisible.
void AddAreaAboveWaterBed(World& world) {
    auto trigger = std::make_shared<FastAabbTrigger>(world.bounds);
    trigger->bounds.min.y = 0.0f;
    trigger->layer = KeloPhysics::Layer::VisibilityArea_Trigger;
    trigger->bodyOverlapCallback = Kelo::Physics::Scene::RigidbodiesVisibleAboveWaterBed::Add;
    world.AddFastTrigger(trigger);
}

}  // namespace

void WaterBlocks::AddToSimulation() {
    World* world = World::instance();
    if (!world) return;
    // Triggers test bounding boxes, which are larger than the objects inside. So the boxes of the water end a
    // bit below the surface, and nothing above the surface is slowed down.
    const float margin = world->solverSettings->collisionTolerance * 0.5f + 0.176f;
    std::vector<Bounds2> boxes;
    ForEachActive([&](const WaterBlock& block) { boxes.emplace_back(block.m_BoxCollider->WorldBounds()); });
    std::ranges::stable_sort(boxes, [](const Bounds2& a, const Bounds2& b) { return a.CompareTo(b) < 0; });
    for (Bounds2& box : boxes) {
        box.max.y -= margin;
        AddWaterTrigger(*world, box);
    }
    AddWaterBed(*world, -2.0f * margin);
    AddAreaAboveWaterBed(*world);
}
