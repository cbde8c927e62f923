#include <cmath>

#include "engine/content/Content.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Texture.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "level/themes/Theme.h"
#include "level/themes/ThemeStubs.h"
#include "physics/collision/FastAabbTrigger.h"
#include "physics/solver/SolverSettings.h"
#include "sim/water/WaterBlocks.h"
#include "sim/water/WaterSplash.h"
#include "tests/level/objects/ObjectScene.h"

namespace {

class WaterTest : public ObjectScene {
  protected:
    WaterTest() {
        engine::MakeFromTemplate("templates/level/theme");
        Theme::m_Instance->m_ThemeStub = ThemeStubs::m_ThemeStubsDict.front();
    }

    static void LayTerrain(float rightBank, const std::vector<float>& islands = {}) {
        TerrainIslands::DestroyAll();
        std::vector<TerrainIslandProxy> pieces(2);
        pieces[1].m_Pos.x = rightBank;
        pieces[1].m_Flipped = true;
        for (const float x : islands) {
            pieces.emplace_back().m_Pos.x = x;
            pieces.back().m_TerrainIslandType = TerrainIslandType::Middle;
        }
        TerrainIslands::Deserialize(pieces);
        WaterBlocks::UpdateManual();
    }
};

}  // namespace

// Gaps are given as the x of their left and right end. A gap of 2 centimetres stays dry.
TEST_F(WaterTest, ItFillsEveryGapOfTheTerrain) {
    const struct {
        float rightBank;
        std::vector<float> islands;  // each island is 4 metres wide
        std::vector<Vector2> gaps;
    } cases[] = {{30.0f, {20.0f, 8.0f}, {{0.0f, 6.0f}, {10.0f, 18.0f}, {22.0f, 30.0f}}},
                 {12.0f, {}, {{0.0f, 12.0f}}},
                 {30.0f, {1.0f, 10.0f, 13.0f, 17.02f}, {{3.0f, 8.0f}, {19.02f, 30.0f}}},
                 {0.0f, {}, {}}};
    for (const auto& [rightBank, islands, gaps] : cases) {
        LayTerrain(rightBank, islands);
        const std::vector<WaterBlockProxy> blocks = WaterBlocks::Serialize();
        ASSERT_EQ(blocks.size(), gaps.size()) << rightBank;
        for (size_t i = 0; i < gaps.size(); i++) {
            EXPECT_TRUE(IsAt(blocks[i].m_Pos, {(gaps[i].x + gaps[i].y) / 2.0f, 1.5f}));
            EXPECT_NEAR(blocks[i].m_Width, gaps[i].y - gaps[i].x, 0.002f);
        }
        EXPECT_EQ(WaterBlocks::m_WaterBlocks.size(), 3u);
    }
    EXPECT_EQ(WaterBlocks::PositionInWater({}), nullptr);
}

// Water stays half a metre below the lower bank, and is at least 0.25 metres high. 0 and invalid numbers keep
// the level before.
TEST_F(WaterTest, ItsLevelIsKeptByTheLeftBankWithinLimits) {
    LayTerrain(12.0f);
    const WaterBlock& block = *WaterBlocks::GetWaterBlockThatIntersectsVerticalLine(1.0f);
    TerrainIsland* left = TerrainIslands::GetLeftTerrain();
    left->AddHeight(3.0f);
    for (const auto& [stored, level] :
         {std::pair{0.1f, 0.25f}, {9.0f, 4.5f}, {2.0f, 2.0f}, {0.0f, 2.0f}, {NAN, 2.0f}}) {
        left->m_RightEdgeWaterHeight = stored;
        WaterBlocks::UpdateManual();
        EXPECT_EQ(WaterBlocks::GetWaterHeightForTerrainRightEdge(left), level);
        EXPECT_TRUE(block.PositionInWater({6.0f, level - 0.01f}));
        EXPECT_FALSE(block.PositionInWater({6.0f, level + 0.01f}));
        // The mesh reaches a little into the ground on both sides.
        const engine::Box seen = block.m_MeshRenderer->WorldBounds();
        EXPECT_TRUE(IsAt(seen.Min(), {-0.6f, 0.0f}));
        EXPECT_TRUE(IsAt(seen.Max(), {12.6f, level}));
    }
}

// One mesh part is 2 metres wide, and the ripple texture has a pixel for each metre.
TEST_F(WaterTest, MeshAndRipplesAreAsWideAsTheRecordWithinReason) {
    WaterBlocks::Deserialize({{{}, 4.2f, 3.0f, false, ""},
                              {{}, NAN, 3.0f, false, ""},
                              {{}, 0.3f, 3.0f, false, ""},
                              {{}, 1e9f, 3.0f, false, ""}});
    EXPECT_EQ(TakeWarnings().size(), 1u);
    std::vector<std::pair<std::string, int>> made;
    for (const WaterBlock* block : WaterBlocks::m_WaterBlocks)
        made.emplace_back(block->m_MeshRenderer->m_Mesh->name, block->m_RippleTexture->Width());
    EXPECT_EQ(made, (decltype(made){{"combinedMesh3", 5}, {"combinedMesh1", 1}, {"combinedMesh175", 350}}));
}

TEST_F(WaterTest, ARunHasABedAndAnAreaAboveItWithOrWithoutWater) {
    const auto& triggers = World().fastTriggers;
    // The area that reports objects in the water ends this much below its surface, so that floating on it
    // doesn't count.
    const float margin = World().solverSettings->collisionTolerance / 2.0f + 0.176f;
    World().bounds = Kelo::Math::Bounds2({}, {400.0f, 200.0f});
    for (const float rightBank : {12.0f, 0.0f}) {
        World().Clear();
        LayTerrain(rightBank);
        WaterBlocks::AddToSimulation();
        ASSERT_EQ(triggers.size(), rightBank > 0.0f ? 3u : 2u);
        EXPECT_FLOAT_EQ(triggers.front()->bounds.max.y, rightBank > 0.0f ? 3.0f - margin : -2.0f * margin);
        const Kelo::Math::Bounds2 bed = triggers[triggers.size() - 2]->bounds;
        EXPECT_TRUE(bed.Contains({-10.0f, -99.0f}));
        EXPECT_TRUE(bed.Contains({rightBank + 10.0f, -1.0f}));
        EXPECT_EQ(triggers.back()->layer, KeloPhysics::Layer::VisibilityArea_Trigger);
        EXPECT_EQ(triggers.back()->bounds.min, Kelo::Math::Vec2(-200.0f, 0.0f));
    }
}

// The splash is at 5.5. After 38 frames its ring has reached the cells 3 and 7, but not 8.
TEST_F(WaterTest, ASplashSendsOutARingThatDiesDown) {
    LayTerrain(12.0f);
    WaterBlock& block = *WaterBlocks::m_WaterBlocks[0];
    WaterGrid& grid = *block.m_WaterGrid;
    const auto wait = [&](int frames) {
        for (int i = 0; i < frames; i++) grid.Update(1.0f / 60.0f);
        block.UpdateTexture();
    };
    // The grid has 12 cells in a row. This is the middle row.
    const auto forceAt = [&](size_t x) { return grid.nodes[12 * 12 + x].force; };
    WaterSplash::Play({5.5f, 3.0f}, engine::Color::Black(), WaterSplashSize::BIG, &block);
    EXPECT_GT(WaterSplash::m_Splashes.at(0)->Count(), 0u);
    wait(38);
    EXPECT_NEAR(forceAt(7), 0.81f, 0.02f);
    EXPECT_EQ(forceAt(7), forceAt(3));
    EXPECT_EQ(forceAt(8), 0.0f);
    EXPECT_LT(block.m_RippleTexture->GetPixel(7, 12).r, 0.15f);
    wait(24);
    EXPECT_TRUE(grid.waves.empty());
    wait(240);
    EXPECT_NEAR(block.m_RippleTexture->GetPixel(7, 12).r, 0.5f, 0.01f);

    // At most five waves are kept.
    for (int i = 0; i < 6; i++) WaterBlocks::CreateWave(3.0f, 1.0f);
    EXPECT_EQ(grid.waves.size(), 5u);
    WaterBlocks::StartSimulation();
    EXPECT_TRUE(grid.waves.empty());
    const engine::Ref<engine::ParticleSystem> spray = WaterSplash::m_Splashes[0];
    WaterSplash::DestroyAll();
    EndFrame();
    EXPECT_FALSE(spray);
}
