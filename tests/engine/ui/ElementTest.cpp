/*
 * Checks where elements end up on the screen and which of them a point hits. The tests build small
 * trees of objects under a canvas and compare the results with numbers worked out by hand.
 * Positions and sizes are set in units of the interface, while rectangles, transforms and hit
 * points are in pixels, with y going up. Where a test sets no screen size, its numbers are for
 * 1280 by 720 pixels, where a unit is a pixel.
 */
#include "engine/ui/Element.h"

#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "engine/platform/Driver.h"
#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Mask.h"

using namespace engine;

namespace {

Element& MakeElement(SceneObject& parent, const Anchors& anchors, Vector2 position, Vector2 size) {
    Element& element = SceneObject::Make("element", &parent).Add<Element>();
    element.SetAnchors(anchors);
    element.SetPosition(position);
    element.SetSize(size);
    return element;
}

void ExpectRect(const Rect& actual, const Rect& expected) {
    EXPECT_NEAR(actual.x, expected.x, 0.01f);
    EXPECT_NEAR(actual.y, expected.y, 0.01f);
    EXPECT_NEAR(actual.width, expected.width, 0.01f);
    EXPECT_NEAR(actual.height, expected.height, 0.01f);
}

// Anchors are fractions of the parent, the low corner first and then the high one. Center relies
// on the defaults of Anchors, which have to mean the middle.
constexpr Anchors TopRight{{1, 1}, {1, 1}};
constexpr Anchors TopEdge{{0, 1}, {1, 1}};
constexpr Anchors All{{0, 0}, {1, 1}};
constexpr Anchors Center;

}  // namespace

// The interface is 1280 units wide on every screen, so on a narrow one everything is smaller.
TEST(Element, RectanglesHoldOnToTheirAnchorsOnEveryScreen) {
    Canvas& canvas = SceneObject::Make("canvas").Add<Canvas>();
    // The position lies between the anchor and the same corner of the element, so on the wide
    // screen the left edge is at 1280 - 8 - 100 = 1172.
    Element& corner = MakeElement(canvas.Object(), TopRight, {-8, -8}, {100, 50});
    Element& bar = MakeElement(canvas.Object(), TopEdge, {}, {1264, 40});
    Element& inner = MakeElement(bar.Object(), All, {}, {1200, 20});
    const struct {
        int width, height;
        Rect corner, bar, inner;
    } cases[] = {
        {1280, 720, {1172, 662, 100, 50}, {8, 680, 1264, 40}, {40, 690, 1200, 20}},
        {640, 480, {586, 451, 50, 25}, {4, 460, 632, 20}, {20, 465, 600, 10}},
    };
    for (const auto& c : cases) {
        Screen::SetSize(c.width, c.height);
        ExpectRect(corner.PixelRect(), c.corner);
        ExpectRect(bar.PixelRect(), c.bar);
        ExpectRect(inner.PixelRect(), c.inner);
    }
    EXPECT_TRUE(corner.Contains({590, 460}));
    EXPECT_FALSE(corner.Contains({580, 460}));
    // A mirrored parent also mirrors its children.
    bar.GetTransform().SetLocalScale({-1, 1, 1});
    // The anchor is the parent's left end, which the mirroring has put on the right, at pixel 636.
    // The element is 32 pixels wide and reaches inwards from there, so it starts at 604.
    Element& left = MakeElement(bar.Object(), {{0, 0.5f}, {0, 0.5f}}, {}, {64, 20});
    ExpectRect(left.PixelRect(), {604, 465, 32, 10});
}

TEST(Element, ItsTransformIsInPixelsAndMayBeMovedByCode) {
    Screen::SetSize(640, 360);
    Canvas& canvas = SceneObject::Make("canvas").Add<Canvas>();
    Element& element = MakeElement(canvas.Object(), Center, {100, 0}, {20, 20});
    EXPECT_EQ(element.GetTransform().Position(), Vector3(370, 180));
    element.GetTransform().SetPosition({320, 190, 0});
    // Ten pixels above the middle are 20 units on this screen. The frames that follow must not put
    // the element back to its old place.
    EXPECT_EQ(element.Position(), Vector2(0, 20));
    Driver::RunFrames();
    EXPECT_EQ(element.Position(), Vector2(0, 20));
    element.SetPosition({10, 20});
    EXPECT_EQ(element.GetTransform().Position(), Vector3(325, 190));

    // Under a new parent, an element stays at the same place on the screen.
    Element& corner = MakeElement(canvas.Object(), TopRight, {}, {100, 100});
    element.Object().SetParent(&corner.Object());
    EXPECT_EQ(element.GetTransform().Position(), Vector3(325, 190));
    // The offsets count from the anchors, so they set position and size at once and replace the
    // size of 100 by 100.
    corner.SetOffsets({-200, -100}, {0, 0});
    EXPECT_EQ(corner.Size(), Vector2(200, 100));
    EXPECT_EQ(corner.LowOffset(), Vector2(-200, -100));
}

TEST(Element, HitsComeFromTheFrontAndStayInsideMasks) {
    Canvas& canvas = SceneObject::Make("canvas").Add<Canvas>();
    // The return type has to be spelled out; without it the lambda would return a copy of the
    // object, not a reference.
    const auto makeImage = [](SceneObject& parent, const char* name, Vector2 position,
                              Vector2 size) -> SceneObject& {
        Element& element = MakeElement(parent, Center, position, size);
        element.Object().name = name;
        element.Object().Add<Image>();
        return element.Object();
    };
    const auto hits = [](Vector2 pixels, const Canvas* only = nullptr) {
        std::string names;
        for (const SceneObject* hit : HitTest(pixels, only)) names += hit->name + " ";
        return names;
    };
    SceneObject& window = makeImage(canvas.Object(), "window", {}, {200, 200});
    window.Add<Mask>();
    // The row covers y from 400 to 500, but the window with its mask ends at 460. So a point at
    // 450 hits the row and one at 470 doesn't.
    SceneObject& row = makeImage(window, "row", {0, 90}, {180, 100});
    SceneObject& front = makeImage(canvas.Object(), "front", {0, 90}, {20, 20});
    EXPECT_EQ(hits({640, 450}), "front row window ");
    EXPECT_EQ(hits({640, 470}), "");
    // This puts the row before the front image and also frees it from the mask, so it is now hit
    // at 470.
    row.Get<Element>()->m_IsOnTop = true;
    EXPECT_EQ(hits({640, 450}), "row front window ");
    EXPECT_EQ(hits({640, 470}), "row ");
    row.Add<CanvasGroup>().m_TakesHits = false;
    front.Get<Image>()->m_TakesHits = false;
    EXPECT_EQ(hits({640, 450}), "window ");

    // A clickable object in the level, seen by a camera. It is behind the game's panels.
    Camera& camera = SceneObject::Make("camera").Add<Camera>();
    // Half the height of the view is 3.6, so 720 pixels show 7.2 units of the level and one unit
    // takes 100 pixels. The canvas is 100 * 0.01 = 1 unit wide and its middle is 1 unit right of
    // the camera, at pixel 740, so it starts at 690.
    camera.m_OrthographicSize = 3.6f;
    camera.GetTransform().SetPosition({10, 0, -10});
    Canvas& world = SceneObject::Make("handle").Add<Canvas>([](Canvas& made) {
        made.m_IsInWorld = true;
        made.m_Order = -1;
    });
    world.Object().Add<Image>();
    world.SetSize({100, 100});
    world.GetTransform().SetLocalScale({0.01f, 0.01f, 1});
    world.GetTransform().SetPosition({11, 0.2f, 0});
    ExpectRect(world.PixelRect(), {690, 330, 100, 100});
    EXPECT_EQ(hits({700, 400}), "window handle ");
    EXPECT_EQ(hits({780, 400}), "handle ");
    EXPECT_EQ(hits({780, 400}, &canvas), "");
}

TEST(Element, PanelsThatWereNeverShownKnowTheirPlaces) {
    SceneObject& hidden = SceneObject::Make("canvas");
    // Switched off before the canvas is added, so nothing below it has been active when the
    // rectangle is asked for.
    hidden.SetActive(false);
    hidden.Add<Canvas>();
    Element& element = MakeElement(hidden, TopRight, {-10, -10}, {100, 100});
    ExpectRect(element.PixelRect(), {1170, 610, 100, 100});
}
