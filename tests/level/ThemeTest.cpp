/*
 * Opens levels, builds ground and starts runs in the real game to check what a theme supplies:
 * ground templates, lights, sky, sound, water color and the slide between two levels. A theme's
 * data is a stub in a shared list, and the current theme object points to one of these. Some tests
 * swap that pointer or add a stub, others load a whole level under a theme's name. Results are
 * read from the scene itself, such as mesh bounds, pixels of a screenshot, or the parents of
 * objects.
 */
#include "level/themes/Theme.h"

#include <algorithm>
#include <set>

#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "dev/LevelViewer.h"
#include "engine/core/Time.h"
#include "engine/picking/BoxCollider.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Renderer.h"
#include "engine/render/Sky.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "foundation/GameSettings.h"
#include "level/Sandbox.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "level/themes/ThemeStubs.h"
#include "level/themes/ThemeTransition.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/SandboxLayout.h"
#include "sim/water/WaterBlock.h"
#include "sim/water/WaterBlocks.h"
#include "tests/game/Game.h"
#include "view/Cameras.h"
#include "view/PointsOfView.h"

using enum TerrainIslandType;

class Themes : public Game {
  protected:
    // Loads the same level again with another theme.
    static void ChangeTheme(const std::string& name) {
        // The level has to be recorded before it is cleared, because the record is made from the
        // objects that are in the scene.
        const auto level = SandboxLayout::SerializeToProxies();
        Sandbox::Clear();
        Sandbox::Load(name, level, true);
    }
};

// The game relies on these sizes when it places banks, islands and roads.
TEST_F(Themes, AllGroundIsCutToTheSameMeasure) {
    // Without this, an empty list of themes would let the loop below pass without checking
    // anything.
    ASSERT_EQ(ThemeStubs::m_ThemeStubsDict.size(), 6u);
    for (const auto& stub : ThemeStubs::m_ThemeStubsDict) {
        // Only the pointer to the stub is exchanged, with no level loaded, so that the template
        // lookups below use this theme.
        Theme::m_Instance->m_ThemeStub = stub;
        // Each kind of ground is paired with the least number of variants that a theme must offer
        // for it.
        for (const auto& [type, least] : {std::pair{Bookend, 3}, {Middle, 2}}) {
            EXPECT_GE(Theme::GetNumTerrainIslandPrefabs(type), least);
            for (int variant = 0; variant < Theme::GetNumTerrainIslandPrefabs(type); variant++) {
                const TerrainIsland& terrain =
                    *TerrainIslands::CreateTerrain(Theme::GetTerrainIslandPrefab(type, variant), {});
                SCOPED_TRACE(terrain.Object().name);
                EXPECT_EQ(terrain.m_TerrainIslandType, type);
                EXPECT_EQ(TerrainIslands::MakeProxy(terrain).m_VariantIndex, variant);
                const engine::Box ground = terrain.m_MeshRenderer->WorldBounds();
                EXPECT_NEAR(ground.Min().y, 0.0f, 1e-3f);
                // The ground was made at the origin. A bank ends at its own position, so its right
                // edge is at 0, while an island is centered on its position and reaches half its
                // width to the right.
                EXPECT_NEAR(ground.Max().x,
                            type == Bookend ? 0.0f : GameSettings::MiddleTerrainWidth() / 2.0f, 0.25f);

                // The road is at a height of 5 metres and 2.7 metres wide. Nothing may stand on it, nor tower
                // between it and the player, who looks along z.
                const auto isInTheWay = [](engine::Vector3 v) {
                    // A vertex 5.5 metres high is in the way at z = 1, but not at z = 2, which is
                    // beside the road. One at a height of 6 metres is in the way at z = -3,
                    // because the player looks from that side.
                    return (v.y > 5.2f && std::abs(v.z) < 1.35f) || (v.y > 5.9f && v.z < 0.0f);
                };
                const engine::Mesh& mesh = *terrain.m_MeshRenderer->m_Mesh;
                EXPECT_TRUE(std::ranges::none_of(mesh.vertices, isInTheWay));
                // The list holds three indices for each triangle.
                EXPECT_LT(mesh.triangles.size() / 3, 16000u) << "too many triangles for a phone";
            }
        }
    }
}

// An anchor lies in the ground, but its cap is seen as whole as if there was none.
TEST_F(Themes, NoBankHidesTheNearCapOfAnAnchor) {
    const auto level = LevelViewer::Find("1-02");
    // Reads the colors of four points around the center of each anchor, 0.12 metres away from it.
    // Their z of -1.6 puts them on the side that faces the player.
    const auto takeCaps = [] {
        const auto picture = engine::TakeScreenshotOfWorld();
        std::vector<engine::Color> seen;
        for (const BridgeJoint* joint : BridgeJoints::m_Joints)
            for (const Vector2 way : {Vector2(0.12f, 0.0f), {-0.12f, 0.0f}, {0.0f, 0.12f}, {0.0f, -0.12f}}) {
                if (!joint->m_IsAnchor) continue;
                const engine::Vector3 place(joint->Position().XY() + way, -1.6f);
                const Vector2 pixel = Cameras::MainCamera()->WorldToScreen(place).XY();
                seen.push_back(picture->GetPixel(static_cast<int>(pixel.x), static_cast<int>(pixel.y)));
            }
        return seen;
    };
    for (const auto& stub : ThemeStubs::m_ThemeStubsDict) {
        LevelViewer::OpenInTheme("1-02", level, true, stub->m_ThemeName);
        StartRun();
        // The run must stand still. Otherwise the two pictures that are compared could differ by
        // more than the banks.
        engine::Time::SetScale(0.0f);
        for (const auto& show :
             {PointsOfView::OnRightView, PointsOfView::OnLeftView, PointsOfView::OnCenterView}) {
            show();
            engine::Driver::RunSeconds(2.0);
            const auto caps = takeCaps();
            // Two anchors with four points each give 8 colors. This also keeps two empty lists
            // from counting as equal.
            EXPECT_GE(caps.size(), 8u);
            // If ground covered one of the points, its color changes when the ground is hidden,
            // and the lists differ.
            for (TerrainIsland* bank : TerrainIslands::m_Terrains) bank->m_MeshRenderer->SetEnabled(false);
            EXPECT_EQ(caps, takeCaps()) << stub->m_ThemeName;
            // The next view needs the ground again for its first picture.
            for (TerrainIsland* bank : TerrainIslands::m_Terrains) bank->m_MeshRenderer->SetEnabled(true);
        }
    }
}

TEST_F(Themes, ARunHasTheThemesSkyLightAndSound) {
    OpenLevel("FirstBridge");
    for (const auto& [name, sound, isNight] :
         {std::tuple{"Volcano", "amb_biome_volcano_lp", true}, {"Savanna", "amb_biome_savanna_lp", false}}) {
        ChangeTheme(name);
        const Theme& theme = *Theme::m_Instance;
        EXPECT_EQ(TerrainIslands::GetRightTerrain()->Object().name, name + std::string("Bank2"));
        EXPECT_FALSE(engine::Sky::Current().m_IsDrawn);
        EXPECT_TRUE(theme.m_BuildModeLight->IsActiveAndEnabled());

        // Discards the sounds made so far, so that only those of the run are counted below.
        TakeSounds();
        StartRun();
        EXPECT_TRUE(engine::Sky::Current().m_IsDrawn);
        EXPECT_TRUE(theme.m_SunLight->IsActiveAndEnabled());
        EXPECT_FALSE(theme.m_BuildModeLight->IsActiveAndEnabled());
        EXPECT_EQ(engine::Sky::Current().m_Look.m_Top, Theme::Stub().m_GameSkyMaterial.m_Top);
        EXPECT_EQ(theme.m_SunLight->m_Color, Theme::Stub().m_SunLight.m_Color);
        EXPECT_EQ(theme.m_BridgeLight->IsActiveAndEnabled(), isNight);
        const auto sounds = TakeSounds();
        // Two sounds: that of the theme and that of the water.
        EXPECT_EQ(std::ranges::count(sounds, sound) + std::ranges::count(sounds, "amb_spot_water_far_lp"), 2);
        // The next theme is first checked in the build view, where no sky is drawn.
        StopRun();
    }

    // No theme has this name, so the default one is loaded and the log says so once.
    ChangeTheme("Moon");
    EXPECT_EQ(TakeLogged("Cannot find Moon in ThemeStubs so using default theme PineMountains"), 1);
    EXPECT_EQ(Theme::GetDisplayName(), "Pine Mountains");
}

// Levels of a world show different mountains, but the same level always shows the same ones.
TEST_F(Themes, LevelsOfOnePlaceLieBeforeDifferentMountains) {
    std::vector<std::string> mountains;
    // The first level comes again at the end. The list must have equal first and last entries, but
    // three different names in all.
    for (const char* level : {"2-01", "2-02", "2-03", "2-01"}) {
        OpenLevel(level);
        mountains.push_back(engine::Sky::Current().m_Look.m_Layers.at(1).m_Mesh.Name());
    }
    EXPECT_EQ(mountains[0], mountains[3]);
    EXPECT_EQ(std::set(mountains.begin(), mountains.end()).size(), 3u);
}

// Waits until the level behind the menu has been replaced by the next one.
TEST_F(Themes, TheMenusWaterKeepsItsColorFromLevelToLevel) {
    GoTo(GameState::MAIN_MENU);
    // This reference turns empty when the water block is destroyed, which shows that the level has
    // been replaced.
    const engine::Ref<WaterBlock> first = WaterBlocks::m_WaterBlocks.at(0);
    ASSERT_TRUE(RunUntil([&] { return !first; }, 60.0));
    EXPECT_EQ(WaterBlocks::m_WaterBlocks.at(0)->m_MeshRenderer->m_Material->m_Color,
              Theme::Stub().m_WaterColor);
}

// This theme has only one bank, so a different one for the other side can't be found (-1).
TEST_F(Themes, ASingleBankServesBothSides) {
    auto poor = std::make_shared<ThemeStub>(Theme::Stub());
    poor->m_ThemeName = "Poor";
    // Copying the stub copies only the pointer to its templates. They need a copy of their own, or
    // the resize below would also take the banks from the theme that is in use.
    auto ground = std::make_shared<TerrainTemplates>(*poor->m_TerrainTemplates);
    ground->m_BookendPrefabs.resize(1);
    poor->m_TerrainTemplates = ground;
    ThemeStubs::m_ThemeStubsDict.push_back(poor);
    Sandbox::StartNewSandbox("Poor");
    EXPECT_EQ(Theme::GetRandomBookendVariantWithExclusion(0), -1);
    EXPECT_EQ(TerrainIslands::DistanceBetweenBookends(), 12.0f);
}

// The transition takes half a second and is slower at both ends. `share` is how far it has come.
TEST_F(Themes, ScenerySlidesIntoPlace) {
    const Theme& theme = *Theme::m_Instance;
    engine::SceneObject& tree = engine::SceneObject::Make("Tree", theme.m_CurrentLevel);
    engine::SceneObject& rock = engine::SceneObject::Make("Rock", theme.m_CurrentLevel);
    engine::SceneObject& next = engine::SceneObject::Make("Next", theme.m_NextLevel);
    // Allows long frames, as the last step below passes half a second in a single one.
    engine::Time::SetMaxFrameTime(1.0f);
    ThemeTransition::TransitionToNextLevel();
    // Four frames of 0.125 seconds make up the half second. The shares follow t * t * (3 - 2 * t):
    // after the first frame t is 0.25, which gives 0.0625 * 2.5 = 0.15625.
    for (const float share : {0.15625f, 0.5f, 0.84375f, 1.0f}) {
        engine::Driver::RunFrames(1, 0.125);
        EXPECT_NEAR(tree.transform.Position().x, share * theme.m_PrevLevel->transform.Position().x, 1e-3f);
    }
    // At the end the objects have changed parents: the old scenery belongs to the previous level,
    // in the same order, and that of the next level to the current one.
    EXPECT_EQ(theme.m_PrevLevel->Children(), (std::vector{&tree, &rock}));
    EXPECT_EQ(next.Parent(), theme.m_CurrentLevel);

    // The way back returns the tree to the current level, here in one frame that lasts as long as
    // the whole transition.
    ThemeTransition::TransitionToPrevLevel();
    engine::Driver::RunFrames(1, 0.5);
    EXPECT_EQ(tree.Parent(), theme.m_CurrentLevel);
    EXPECT_FALSE(ThemeTransition::m_InProgress);
}
