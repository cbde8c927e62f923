#include <limits>

#include "engine/math/SplineCurve.h"
#include "engine/picking/BoxCollider.h"
#include "engine/render/Line.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "level/SandboxItem.h"
#include "level/WorldBounds.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "level/themes/Theme.h"
#include "tests/game/Game.h"

using enum TerrainIslandType;
using engine::Vector3;
using KeloPhysics::PolygonShape;

// "FirstBridge" has its left bank at x = 0 and its right bank, which is mirrored, at x = 12. Both are 5
// metres high.
class Terrain : public Game {
  protected:
    void SetUp() override {
        Game::SetUp();
        OpenLevel("FirstBridge");
    }
    static TerrainIsland& AddIsland(float x, int variant = 0) {
        TerrainIslandProxy proxy;
        proxy.m_Pos = {x, 0.0f};
        proxy.m_TerrainIslandType = Middle;
        proxy.m_VariantIndex = variant;
        return *TerrainIslands::CreateTerrainFromProxy(proxy);
    }
    static bool IsSolid(float x, float y) {
        return TerrainIslands::OverlapsPolygonShape(PolygonShape::FromCircle({x, y}, 0.01f));
    }
};

TEST_F(Terrain, RisesWithItsFootOnTheGround) {
    TerrainIsland &bank = *TerrainIslands::GetRightTerrain(), &other = *TerrainIslands::GetLeftTerrain();
    const engine::Box box = bank.m_BoxCollider->WorldBounds();
    EXPECT_NEAR(box.Min().x, 12.0f, 1e-4f);  // the mirrored bank begins here
    EXPECT_TRUE(IsSolid(13.0f, 4.0f));
    EXPECT_FALSE(IsSolid(11.9f, 4.0f));
    EXPECT_FALSE(IsSolid(13.0f, 7.0f));

    bank.AddHeight(1.0f);
    bank.AddHeight(2.0f);
    EXPECT_EQ(bank.GetTransform().Position(), Vector3(12.0f, 3.0f));
    EXPECT_NEAR(bank.m_MeshRenderer->WorldBounds().Min().y, 0.0f, 1e-4f);
    // the other bank has the same mesh, which must not be changed
    EXPECT_NEAR(other.m_MeshRenderer->WorldBounds().Min().y, 0.0f, 1e-4f);
    EXPECT_EQ(bank.m_OutlineSplineComputer->m_Points.front().position.y, -3.0f);
    EXPECT_NEAR(bank.m_BoxCollider->WorldBounds().Min().y, 0.0f, 1e-4f);
    EXPECT_NEAR(bank.m_BoxCollider->WorldBounds().Max().y, box.Max().y + 3.0f, 1e-4f);
    EXPECT_TRUE(IsSolid(13.0f, 7.0f));
    EXPECT_TRUE(IsSolid(13.0f, 0.5f));

    bank.AddHeight(-10.0f);
    EXPECT_EQ(bank.m_HeightAdded, 0.0f);
    bank.AddHeight(1000.0f);
    EXPECT_EQ(bank.m_HeightAdded, 50.0f);
    // The mouse took hold of the bank 1 metre above the point that it moves. Heights snap to 0.25.
    bank.m_HeightAddedRelativeToMouse = -1.0f;
    bank.UpdateVerticalStretch(3.3f);
    EXPECT_EQ(bank.m_HeightAdded, 2.25f);
}

// The theme has three variants, so numbers outside of 0 to 2 are replaced by 0.
TEST_F(Terrain, TheVariantPicksTheTemplate) {
    for (const auto& [stored, made] : {std::pair{1, 1}, {3, 0}, {-1, 0}})
        EXPECT_EQ(TerrainIslands::MakeProxy(AddIsland(6.0f, stored)).m_VariantIndex, made);
    EXPECT_EQ(TerrainIslands::GetNumMiddleIslands(), 3);
    EXPECT_FALSE(Theme::GetTerrainIslandPrefab(static_cast<TerrainIslandType>(2), 0));

    // Where an island and a bank overlap, the island is found first.
    TerrainIsland& island = AddIsland(0.0f);
    EXPECT_EQ(
        TerrainIslands::GetTerrainsThatOverlapPolygonShape(PolygonShape::FromCircle({-1.0f, 2.0f}, 0.01f)),
        (std::vector{&island, TerrainIslands::GetLeftTerrain()}));
}

// In the build view the outline follows the drawn ground. In the editor it ends exactly at the bank's edge,
// where anchors can be placed.
TEST_F(Terrain, TheEditorShowsOnlyWhereTheGroundEnds) {
    TerrainIsland& island = AddIsland(6.0f);
    const auto outlineOf = [](const TerrainIsland* terrain) {
        return terrain->m_SandboxItem->m_Outlines[0]->m_Points;
    };
    engine::Driver::RunFrames();
    EXPECT_GT(outlineOf(TerrainIslands::GetLeftTerrain())[2].x, 0.05f);

    GoTo(GameState::SANDBOX);
    // After its variant has been changed, an island shows its mesh for this long.
    island.m_DisplayVariantSeconds = 0.5f;
    engine::Driver::RunSeconds(0.4);
    EXPECT_NEAR(outlineOf(TerrainIslands::GetLeftTerrain())[2].x, 0.0f, 1e-3f);
    EXPECT_NEAR(outlineOf(TerrainIslands::GetRightTerrain())[2].x, 12.0f, 1e-3f);
    EXPECT_NEAR(outlineOf(&island)[2].x, 8.0f, 1e-3f);
    EXPECT_TRUE(island.m_MeshRenderer->IsActiveAndEnabled());
    EXPECT_FALSE(TerrainIslands::GetLeftTerrain()->m_MeshRenderer->IsActiveAndEnabled());
    engine::Driver::RunSeconds(0.2);
    EXPECT_FALSE(island.m_MeshRenderer->IsActiveAndEnabled());
}

TEST_F(Terrain, TheWorldLiesAroundTheBanks) {
    // The world is 400 metres wide and reaches from -50 to 150. It is centered between the banks.
    WorldBounds::Calculate(400.0f, -50.0f, 150.0f);
    EXPECT_EQ(WorldBounds::m_Bounds.center, Vector3(6.0f, 50.0f));
    EXPECT_TRUE(WorldBounds::Contains({206.0f, 150.0f}));
    EXPECT_FALSE(WorldBounds::Contains({206.1f, 0.0f}));
    EXPECT_EQ(WorldBounds::Clamp({300.0f, -60.0f, 2.0f}), Vector3(206.0f, -50.0f, 2.0f));
    EXPECT_TRUE(WorldBounds::Overlaps({{207.0f, 0.0f}, {1.0f, 1.0f}}));
    EXPECT_EQ(TerrainIslands::DistanceBetweenBookends(), 12.0f);
    EXPECT_EQ(TerrainIslands::GetAveragePositionOfBookendSpawnPoints(), Vector3(6.0f, 5.0f));

    // Each refusal shows the outline for one second. The second one starts that time again.
    for (int refusal = 0; refusal < 2; refusal++) {
        WorldBounds::ShowBriefly();
        engine::Driver::RunSeconds(0.8);
        EXPECT_TRUE(WorldBounds::m_Outline->IsActiveAndEnabled());
    }
    engine::Driver::RunSeconds(0.3);
    EXPECT_FALSE(WorldBounds::m_Outline->IsActiveAndEnabled());

    TerrainIslands::DestroyTerrain(*TerrainIslands::GetLeftTerrain());
    WorldBounds::Calculate(400.0f, -50.0f, 150.0f);
    EXPECT_EQ(WorldBounds::m_Bounds.center.x, 0.0f);
    EXPECT_EQ(TerrainIslands::DistanceBetweenBookends(), std::numeric_limits<float>::max());
    EXPECT_EQ(TerrainIslands::GetAveragePositionOfBookendSpawnPoints(), Vector3());
    EXPECT_EQ(TerrainIslands::Serialize().size(), 1u);
}
