/*
 * Draws lines and sprites into a small picture and checks single pixels, written as a row of '#'
 * and '.' so that a failure shows which place is wrong. MakeCamera fixes the scale, on which all
 * pixel numbers in the cases depend. The particle test draws nothing: it steps frames by hand and
 * watches whether a system and the one below it are playing.
 */
#include "engine/render/Line.h"

#include <gtest/gtest.h>

#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Renderer.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/Texture.h"
#include "engine/scene/Frame.h"
#include "engine/scene/Scene.h"

using namespace engine;

namespace {

constexpr Color Red(1.0f, 0.0f, 0.0f), Green(0.0f, 1.0f, 0.0f);

// A picture of 100 by 100 pixels. A metre is 10 pixels, and (0, 0) is in its middle.
void MakeCamera() {
    Screen::SetSize(100, 100);
    SceneObject& object = SceneObject::Make("Camera");
    object.transform.SetPosition({0.0f, 0.0f, -10.0f});
    object.Add<Camera>([](Camera& camera) { camera.m_Clear = Camera::Clear::Color; });
}

// Returns a '#' for each place where the picture is red, otherwise a '.'. Places are pixels from the lower
// left corner.
std::string RedAt(const Texture& picture, std::initializer_list<Vector2> places) {
    std::string found;
    // Only the red channel counts, so white would be a '#' as well, while green and black are a
    // '.'.
    for (const Vector2 place : places)
        found += picture.GetPixel(static_cast<int>(place.x), static_cast<int>(place.y)).r > 0.5f ? '#' : '.';
    return found;
}

}  // namespace

TEST(Line, HasItsWidthInPixelsOrInTheWorldAndJoinsItsPieces) {
    struct Case {
        const char* what;
        std::function<void(Line&)> setUp;
        std::initializer_list<Vector2> places;
        const char* red;
    };
    const Case cases[] = {
        {"pixels",
         [](Line& line) {
             // The line covers the columns 20 to 80 and, 6 pixels wide, the rows 47 to 53. So row
             // 55 and the columns 15 and 85 are outside.
             line.m_Points = {{-3.0f, 0.0f}, {3.0f, 0.0f}};
             line.m_Width = 6.0f;
         },
         {{50, 51}, {50, 48}, {50, 55}, {15, 50}, {85, 50}},
         "##..."},
        {"world",
         [](Line& line) {
             line.m_Points = {{-3.0f, 0.0f}, {3.0f, 0.0f}};
             // Two metres are 20 pixels, which gives the rows 40 to 60.
             line.m_Width = 2.0f;
             line.m_WidthInWorld = true;
         },
         {{50, 58}, {50, 42}, {50, 62}},
         "##."},
        {"a rectangle of separate pieces has whole corners",
         [](Line& line) {
             line.m_IsContinuous = false;
             // The sides run along pixels 30 and 70, and their width of 8 reaches from 26 to 74.
             // The places at 73 and 27 are in the outer corners, which stay empty if each side
             // just ends at its corner point. The last place is the hollow middle.
             line.SetRectangle({-2.0f, -2.0f}, {2.0f, 2.0f});
             line.m_Width = 8.0f;
         },
         {{50, 70}, {67, 73}, {73, 67}, {73, 73}, {73, 27}, {27, 73}, {50, 50}},
         "######."},
        {"pieces with a gap stay apart",
         [](Line& line) {
             line.m_IsContinuous = false;
             // Each two points make a piece here, so the columns 40 to 60 stay free.
             line.m_Points = {{-3.0f, 0.0f}, {-1.0f, 0.0f}, {1.0f, 0.0f}, {3.0f, 0.0f}};
             line.m_Width = 4.0f;
         },
         {{30, 50}, {50, 50}, {70, 50}},
         "#.#"},
        {"screen",
         [](Line& line) {
             line.m_Space = Line::Space::Screen;
             // In screen space the points are pixels from the lower left corner, not metres around
             // the middle.
             line.m_Points = {{0.0f, 10.0f}, {40.0f, 10.0f}};
             line.m_Width = 4.0f;
         },
         {{20, 10}, {60, 10}},
         "#."},
    };
    MakeCamera();
    for (const Case& c : cases) {
        SceneObject& object = SceneObject::Make("Line");
        object.Add<Line>(c.setUp).m_Color = Red;
        const auto picture = TakeScreenshot();
        // Without a picture there is nothing to read, so the test ends here.
        ASSERT_TRUE(picture);
        EXPECT_EQ(RedAt(*picture, c.places), c.red) << c.what;
        // The line has to go at once, or it would still be in the picture of the next case.
        object.DestroyNow();
    }
}

// The picture is red with a green middle. Enlarged, its border has to keep its width.
TEST(SpriteRenderer, LiesInItsOrderAndKeepsItsBorder) {
    MakeCamera();
    auto framed = std::make_shared<Texture>(10, 10, Red);
    // Fills columns and rows 1 to 8, which leaves a red border of one pixel.
    for (int i = 0; i < 64; i++) framed->SetPixel(1 + i % 8, 1 + i / 8, Green);
    const auto add = [&](Vector3 place, int order, auto setUp) {
        SceneObject& object = SceneObject::Make("Sprite");
        object.transform.SetPosition(place);
        object.Add<SpriteRenderer>([&](SpriteRenderer& sprite) {
            sprite.m_SortingOrder = order;
            sprite.m_PixelsPerUnit = 10.0f;
            setUp(sprite);
        });
    };
    add({0.0f, 0.0f, 0.0f}, 0, [&](SpriteRenderer& sprite) {
        sprite.m_Texture = framed;
        // Covers the pixels 20 to 80. The border of one texture pixel, at 10 to a metre, stays one
        // pixel wide on the screen. If it grew with the sprite, it would be 6 wide and the place
        // at 23 would be red.
        sprite.m_Size = {6.0f, 6.0f};
        sprite.m_Border = 1.0f;
    });
    // The second sprite is farther away, but a higher order draws it on top.
    add({2.0f, 0.0f, 5.0f}, 1, [&](SpriteRenderer& sprite) { sprite.m_Color = Red; });
    const auto picture = TakeScreenshot();
    ASSERT_TRUE(picture);
    // The first four places are border and middle at the left and at the top. Then come the middle
    // of the second sprite, a place to its left, and one outside both.
    EXPECT_EQ(RedAt(*picture, {{20, 50}, {23, 50}, {50, 79}, {50, 76}, {70, 50}, {60, 50}, {18, 50}}),
              "#.#.#..");
}

// Playing or clearing a system does the same to all systems below it in the scene.
TEST(ParticleSystem, PlaysWithAllBelowAndEnds) {
    SceneObject& object = SceneObject::Make("Splash");
    const auto setUp = [](ParticleSystem& system) {
        system.m_PlaysAtOnce = false;
        system.m_IsUnscaled = true;
        system.m_Burst = 5;
        system.m_Rate = 0.0f;
        system.m_Duration = 0.1f;
        // No particle lives longer than 0.3 seconds, and with a rate of 0 only the burst makes
        // any.
        system.m_LifeTime = {0.2f, 0.3f};
    };
    ParticleSystem& system = object.Add<ParticleSystem>(setUp);
    ParticleSystem& below = SceneObject::Make("Drops", &object).Add<ParticleSystem>(setUp);
    EXPECT_FALSE(system.IsPlaying());
    system.Play();
    RunFrame(0.05);
    // Five from each of the two systems, although only the upper one was told to play.
    EXPECT_EQ(system.Count() + below.Count(), 10u);
    // Another 0.4 seconds, which is more than the duration and the longest life together.
    for (int i = 0; i < 8; i++) RunFrame(0.05);
    EXPECT_FALSE(below.IsPlaying());
    system.Play();
    // After Stop the system below still counts as playing. Clear is what ends it at once.
    system.Stop();
    EXPECT_TRUE(below.IsPlaying());
    system.Clear();
    EXPECT_FALSE(below.IsPlaying());
}
