/*
 * Builds the world that the bridge tests run in and gives them short ways to place joints and
 * edges and to pass time. The constructor runs anew for each test, since googletest makes a new
 * fixture object every time. Nothing advances by itself: a test steps the bridge through Simulate
 * and ends a frame through EndFrame.
 */
#include "tests/bridge/BridgeScene.h"

#include "bridge/Bridge.h"
#include "bridge/BridgeCheat.h"
#include "bridge/BridgeMaterials.h"
#include "bridge/Budget.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/content/Content.h"
#include "engine/core/Log.h"
#include "engine/scene/Scene.h"
#include "foundation/GameStateManager.h"
#include "foundation/utils/Utils.h"
#include "game/Main.h"
#include "level/WorldBounds.h"

using enum BridgeMaterialType;

BridgeScene::BridgeScene() {
    engine::MakeFromTemplate("templates/game_settings");
    engine::MakeFromTemplate("templates/game_world")
        ->Add<Main>()
        .SetEnabled(false);  // the tests call its updates themselves
    WorldBounds::m_Bounds = engine::Box::FromCorners({-100.0f, -50.0f}, {100.0f, 50.0f});
    BridgeMaterials::Init();
    BridgeCheat::Init();
    Budget::Init();
    Bridge::Init();
    GameStateManager::BashState(GameState::BUILD);
    // Fixed here, so that the tests don't depend on the game's balance. Prices are for a metre, lengths in
    // metres.
    const struct {
        BridgeMaterialType type;
        float price, maxLength;
    } materials[] = {
        {ROAD, 190.0f, 2.0f},    {REINFORCED_ROAD, 300.0f, 2.0f}, {WOOD, 100.0f, 2.0f},
        {STEEL, 250.0f, 3.0f},   {HYDRAULICS, 500.0f, 4.0f},      {SPRING, 260.0f, 3.0f},
        {ROPE, 120.0f, 5000.0f}, {CABLE, 120.0f, 5000.0f},        {BUNGINE_ROPE, 120.0f, 5000.0f}};
    // Tests rely on these limits: a 2 metre wood edge whose anchor moves 0.5 metres sideways
    // becomes about 2.06 metres long, so Bridge::Sanitize drops it.
    for (const auto& [type, price, maxLength] : materials) {
        BridgeMaterials::GetMaterial(type)->m_PricePerMeter = price;
        BridgeMaterials::GetMaterial(type)->m_MaxLength = maxLength;
    }
    // Anything logged during the setup fails the test. ASSERT macros can't be used in a
    // constructor, so the test body still runs after that.
    EXPECT_TRUE(engine::TakeLog().empty());
}

BridgeJoint& BridgeScene::Joint(float x, float y) {
    return *BridgeJoints::CreateJoint({x, y}, Utils::GenerateUniqueId());
}

BridgeJoint& BridgeScene::Anchor(float x, float y) {
    return *BridgeJoints::CreateAnchor({x, y}, Utils::GenerateUniqueId());
}

BridgeEdge& BridgeScene::Edge(BridgeJoint& a, BridgeJoint& b, BridgeMaterialType type) {
    return *BridgeEdges::CreateEdgeWithPistonOrSpring(&a, &b, type);
}

// The update comes once, after the last fixed step, so with 0 steps only the update runs.
void BridgeScene::Simulate(int steps) {
    for (int i = 0; i < steps; i++) Bridge::FixedUpdateManual();
    Bridge::UpdateManual();
}

// Destroyed joints and edges stay in their lists until this call, so tests call it before they
// count what is left.
void BridgeScene::EndFrame() {
    engine::DestroyQueued();
}
