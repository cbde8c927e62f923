#include "engine/render/Renderer.h"

#include <epoxy/gl.h>
#include <gtest/gtest.h>

#include <array>
#include <cstdlib>
#include <future>
#include <memory>

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/render/Painter.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"

using namespace engine;

namespace {

constexpr Color Red(1.0f, 0.0f, 0.0f), Green(0.0f, 1.0f, 0.0f), Blue(0.0f, 0.0f, 1.0f);

void PaintRect(Painter& painter, const Texture* texture, const Rect& place, Color color) {
    const Vector2 low = place.Min(), high = place.Max();
    const PaintVertex corners[] = {{low, {0.0f, 0.0f}, color},
                                   {{high.x, low.y}, {1.0f, 0.0f}, color},
                                   {high, {1.0f, 1.0f}, color},
                                   {{low.x, high.y}, {0.0f, 1.0f}, color}};
    constexpr uint16_t Indices[] = {0, 1, 2, 0, 2, 3};
    painter.Triangles(texture, corners, 4, Indices, 6);
}

const Texture& RedAboveBlue() {
    static Texture texture(1, 2, Red);
    texture.SetPixel(0, 0, Blue);
    return texture;
}

// Draws a frame that is as long as `seconds`, and returns the color of the window. The context that tests
// draw with has a window of one pixel.
std::array<int, 3> ShowFrameOf(double seconds) {
    Time::BeginFrame(seconds);
    DrawFrame();
    EXPECT_TRUE(HasNewFrame());
    uint8_t pixel[4] = {};
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glReadPixels(0, 0, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixel);
    return {pixel[0], pixel[1], pixel[2]};
}

}  // namespace

// The number given to AddOverlay is the order, so the green background comes first although it was added
// last.
TEST(Renderer, PaintsInOrderWithTexturesClipsAndAlpha) {
    Screen::SetSize(40, 30);
    AddOverlay(2, [](Painter& painter) {
        PaintRect(painter, &RedAboveBlue(), {0.0f, 0.0f, 10.0f, 20.0f}, Color::White());
        painter.PushClip({20.0f, 0.0f, 10.0f, 30.0f});
        painter.PushClip({0.0f, 10.0f, 40.0f, 30.0f});
        PaintRect(painter, nullptr, {0.0f, 0.0f, 40.0f, 30.0f}, Red.WithAlpha(0.5f));
        painter.PopClip();
        painter.PopClip();
    });
    AddOverlay(1, [](Painter& painter) { PaintRect(painter, nullptr, {0.0f, 0.0f, 40.0f, 30.0f}, Green); });

    const auto picture = TakeScreenshot();
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->GetPixel(5, 2), Blue);
    EXPECT_EQ(picture->GetPixel(5, 18), Red);
    EXPECT_EQ(picture->GetPixel(5, 25), Green);
    EXPECT_EQ(picture->GetPixel(25, 5), Green);
    EXPECT_EQ(picture->GetPixel(15, 25), Green);
    EXPECT_NEAR(picture->GetPixel(25, 15).r, 0.5f, 0.01f);
    EXPECT_NEAR(picture->GetPixel(25, 15).g, 0.5f, 0.01f);
    EXPECT_EQ(picture->GetPixel(39, 29), Green);
}

// At the start, the interface doesn't wait for the world behind it, which takes much longer to draw.
TEST(Renderer, FadesWorldsIn) {
    ASSERT_TRUE(TakeScreenshot());
    AttachToWindow([] { return Rect(0.0f, 0.0f, 1.0f, 1.0f); });
    const auto empty = ShowFrameOf(0.02);
    SceneObject::Make("Camera").Add<Camera>().m_Clear = Camera::Clear::Color;
    Camera::All().front()->m_BackgroundColor = Red;
    WarmUpNewWorld();
    // Nor does the interface come later because one of its pictures is still being unpacked.
    static std::shared_ptr<Texture> icon = Texture::FromBytes(RedAboveBlue().ToBytes());
    std::promise<std::shared_ptr<Texture>> unpacked;
    icon->Await(unpacked.get_future());
    AddOverlay(0, [](Painter& painter) {
        if (icon) PaintRect(painter, icon.get(), {0.0f, 0.0f, 1.0f, 1.0f}, Color::Clear());
    });
    for (int i = 0; i < 2; i++) {
        DrawFrame();
        EXPECT_FALSE(HasNewFrame());
    }
    unpacked.set_value(nullptr);
    for (int i = 0; i < 2; i++) EXPECT_EQ(ShowFrameOf(0.02), empty);
    icon = nullptr;
    int last = empty[0];
    for (int i = 0; i < 3; i++) {
        const int red = ShowFrameOf(0.1)[0];
        EXPECT_GT(red, last);
        last = red;
    }
    EXPECT_EQ(ShowFrameOf(0.1), (std::array{255, 0, 0}));

    // A world that suddenly looks different fades in over what it was.
    FadeFromLastFrame();
    Camera::All().front()->m_BackgroundColor = Blue;
    for (const int red : {170, 85, 0}) {
        const auto shown = ShowFrameOf(0.1);
        EXPECT_NEAR(shown[0], red, 5);
        EXPECT_NEAR(shown[2], 255 - red, 5);
    }
}

// On a server there is no graphics device. The game has to run there too, but without pictures.
TEST(Renderer, WithoutADeviceThereIsNoPictureAndOneWarning) {
    setenv("__EGL_VENDOR_LIBRARY_DIRS", "/nowhere", 1);
    SetLogPrinted(false);
    TakeLog();
    EXPECT_FALSE(TakeScreenshot());
    EXPECT_FALSE(SaveScreenshot("never.png"));
    EXPECT_EQ(TakeLog().size(), 1u);
}

TEST(Texture, GoesThroughPngAndIsSampledBetweenPixels) {
    const Bytes png = RedAboveBlue().ToPng();
    const auto texture = Texture::FromPng(png);
    ASSERT_TRUE(texture);
    EXPECT_EQ(texture->GetPixel(0, 0), Blue);
    EXPECT_EQ(texture->GetPixel(0, 1), Red);
    EXPECT_EQ(Texture::FromBytes(png)->GetPixel(0, 1), Red);
    EXPECT_EQ(texture->Sample({0.5f, 0.5f}), Color(0.5f, 0.0f, 0.5f));
    EXPECT_EQ(texture->Sample({0.5f, 0.0f}), Blue);
    texture->wrap = Texture::Wrap::Repeat;
    EXPECT_EQ(texture->Sample({0.5f, 1.0f}), Color(0.5f, 0.0f, 0.5f));

    EXPECT_FALSE(Texture::FromPng(Bytes(png.begin(), png.end() - 30)));
    EXPECT_FALSE(Texture::FromPng({1, 2, 3}));
}
