#include "engine/render/Camera.h"

#include <gtest/gtest.h>

#include "engine/picking/Collider.h"
#include "engine/platform/Screen.h"
#include "engine/render/Mesh.h"
#include "engine/render/PostProcessing.h"
#include "engine/render/Renderer.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "engine/render/Sky.h"
#include "engine/render/Texture.h"
#include "engine/render/recipes/MeshMaker.h"
#include "engine/scene/Scene.h"

using namespace engine;

namespace {

constexpr Color Red(1.0f, 0.0f, 0.0f), Green(0.0f, 1.0f, 0.0f), Blue(0.0f, 0.0f, 1.0f);

// `depth` is the order in which cameras draw.
Camera& MakeCamera(int depth, Camera::Clear clear) {
    SceneObject& object = SceneObject::Make("Camera");
    object.transform.SetPosition({0.0f, 0.0f, -10.0f});
    return object.Add<Camera>([&](Camera& camera) {
        camera.m_Depth = depth;
        camera.m_Clear = clear;
    });
}

std::shared_ptr<Mesh> MakeSquare() {
    auto mesh = std::make_shared<Mesh>();
    const Vector2 corners[] = {{-1.0f, -1.0f}, {1.0f, -1.0f}, {1.0f, 1.0f}, {-1.0f, 1.0f}};
    AddExtruded(*mesh, corners, {});
    mesh->RecalculateBounds();
    return mesh;
}

std::shared_ptr<const Material> Unlit(Color color) {
    auto material = std::make_shared<Material>();
    material->m_Color = color;
    material->m_IsLit = false;
    return material;
}

MeshRenderer& ShowSquare(Vector3 place, Color color, int layer = 0) {
    SceneObject& object = SceneObject::Make("Square");
    object.layer = layer;
    object.transform.SetPosition(place);
    return object.Add<MeshRenderer>([&](MeshRenderer& square) {
        square.m_Mesh = MakeSquare();
        square.m_Material = Unlit(color);
    });
}

}  // namespace

// The camera draws only into the right half of the picture, so x begins at 100.
TEST(Camera, TurnsPlacesIntoPixelsAndBack) {
    Screen::SetSize(200, 100);
    Camera& camera = MakeCamera(0, Camera::Clear::Color);
    camera.m_Viewport = {0.5f, 0.0f, 0.5f, 1.0f};
    camera.m_OrthographicSize = 10.0f;
    EXPECT_EQ(camera.WorldToScreen({5.0f, -5.0f, 2.0f}), Vector3(175.0f, 25.0f, 12.0f));
    camera.m_IsOrthographic = false;
    camera.m_FieldOfView = 90.0f;
    EXPECT_EQ(camera.WorldToScreen({5.0f, 0.0f, 0.0f}), Vector3(175.0f, 50.0f, 10.0f));

    camera.Object().transform.SetRotation(Quaternion::FromEuler({20.0f, -30.0f, 5.0f}));
    for (const bool isOrthographic : {false, true}) {
        camera.m_IsOrthographic = isOrthographic;
        const Vector3 world(1.0f, 2.0f, 3.0f);
        const Vector3 screen = camera.WorldToScreen(world);
        EXPECT_LT(Distance(camera.ScreenToWorld(screen), world), 1e-4f);
        const Ray ray = camera.ScreenRay(screen.XY());
        const Vector3 along = ray.origin + ray.direction * Dot(world - ray.origin, ray.direction);
        EXPECT_LT(Distance(along, world), 1e-4f);
    }
}

// The first camera draws the landscape, the second one the bridge over it. A filter on the first one must not
// change what the second one draws.
TEST(Camera, CamerasDrawInOrderOverEachOtherAndColorGoesFromWhatStands) {
    Screen::SetSize(100, 100);
    Camera& landscape = MakeCamera(0, Camera::Clear::Color);
    Camera& bridge = MakeCamera(1, Camera::Clear::Nothing);
    landscape.m_BackgroundColor = Blue;
    landscape.m_CullingMask.bits = 1u << 0;
    bridge.m_CullingMask.bits = 1u << 10;
    ShowSquare({-2.0f, 0.0f, 0.0f}, Red);
    ShowSquare({2.0f, 0.0f, 0.0f}, Red, 10);
    // hidden behind the first square, because both cameras use the same depth buffer
    ShowSquare({-2.0f, 0.0f, 3.0f}, Green, 10);
    int images = 0;
    landscape.beforeRender = [&] { images++; };

    auto picture = TakeScreenshot();
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->GetPixel(30, 50), Red);
    EXPECT_EQ(picture->GetPixel(70, 50), Red);
    EXPECT_EQ(picture->GetPixel(50, 90), Blue);

    const PostProcessingProfile pale{
        .m_ColorLoss = 1.0f, .m_Paper = Color::White(), .m_Pencil = {0.5f, 0.5f, 0.5f}};
    landscape.Object().Add<PostProcessing>().m_Profile = std::make_shared<PostProcessingProfile>(pale);
    picture = TakeScreenshot();
    float hue, saturation, value;
    picture->GetPixel(30, 50).ToHsv(hue, saturation, value);
    EXPECT_LT(saturation, 0.05f);
    EXPECT_EQ(picture->GetPixel(70, 50), Red);
    EXPECT_EQ(images, 2);

    bridge.target = std::make_shared<Texture>(50, 50);
    bridge.m_Clear = Camera::Clear::Color;
    bridge.SetEnabled(false);
    ASSERT_TRUE(bridge.DrawNow());
    EXPECT_EQ(bridge.target->GetPixel(35, 25), Red);
    EXPECT_EQ(bridge.target->GetPixel(15, 25), Green);
    EXPECT_FALSE(TakeScreenshot()->GetPixel(70, 50) == Red);
}

// Three squares: one under stress, one with a material of its own, and one stretched between two objects.
TEST(MeshRenderer, ShowsStressItsOwnMaterialAndStretchedMeshes) {
    Screen::SetSize(100, 100);
    MakeCamera(0, Camera::Clear::Color);
    MeshRenderer& square = ShowSquare({-3.0f, 0.0f, 0.0f}, {0.2f, 0.5f, 1.0f, 1.0f});
    MeshRenderer& twin = ShowSquare({0.0f, 3.0f, 0.0f}, Blue);
    twin.m_Material = square.m_Material;
    twin.OwnMaterial().m_Color = Green;
    square.values.Set("_Stress", 1.0f);

    // The lower end of the square stays. The upper one is moved up by 2.
    SceneObject& end = SceneObject::Make("End");
    end.transform.SetPosition({3.0f, 2.0f, 0.0f});
    auto mesh = MakeSquare();
    for (const Vector3 vertex : mesh->vertices)
        mesh->secondBoneWeights.push_back(vertex.y > 0.0f ? 1.0f : 0.0f);
    SceneObject& start = SceneObject::Make("Start");
    start.transform.SetPosition({3.0f, 0.0f, 0.0f});
    SkinnedMeshRenderer& stretched = start.Add<SkinnedMeshRenderer>();
    stretched.m_Mesh = mesh;
    stretched.m_Material = Unlit(Red);
    stretched.m_FirstBone = &start;
    stretched.m_SecondBone = &end;
    stretched.m_LocalBounds = mesh->bounds;

    const auto picture = TakeScreenshot();
    ASSERT_TRUE(picture);
    EXPECT_GT(picture->GetPixel(20, 50).r, 0.8f);
    EXPECT_EQ(picture->GetPixel(50, 80), Green);
    EXPECT_EQ(picture->GetPixel(80, 75), Red);
    EXPECT_EQ(picture->GetPixel(80, 42), Red);
    EXPECT_EQ(picture->GetPixel(80, 85), Color::Black());
}

// Two planes cut off parts of a vehicle that crosses them. Where the hull fades, the cabin inside must not
// show.
TEST(MeshRenderer, EachPartFadesAsItCrossesAPlaneAndIsNeverSeenFromInside) {
    Screen::SetSize(100, 100);
    MakeCamera(0, Camera::Clear::Color).m_BackgroundColor = Blue;
    MeshRenderer& hull = ShowSquare({}, Red);
    MeshRenderer& cabin = ShowSquare({0.0f, 0.0f, 3.0f}, Green);  // inside the hull, seen from the camera
    const auto redAt = [&](float plane, int x, int y = 50) {
        for (MeshRenderer* part : {&hull, &cabin}) {
            part->values.SetVector("_Plane1Position", {10.0f, 0.0f, 0.0f});
            part->values.SetVector("_Plane2Position", {plane, 0.0f, 0.0f});
            part->values.SetVector("_Plane1Normal", {-1.0f, 0.0f, 0.0f});
            part->values.SetVector("_Plane2Normal", {-1.0f, 0.0f, 0.0f});
        }
        const Color seen = TakeScreenshot()->GetPixel(x, y);
        EXPECT_NEAR(seen.r + seen.b, 1.0f, 0.02f)
            << plane << ": the cabin should not be visible through the hull";
        return seen.r;
    };
    for (const int x : {41, 50, 58}) {
        EXPECT_EQ(redAt(-4.0f, x), 1.0f) << "the whole square is still between the planes";
        EXPECT_EQ(redAt(1.5f, x), 0.0f);
    }
    EXPECT_LT(redAt(-1.0f, 41), 0.1f);
    EXPECT_NEAR(redAt(-1.0f, 50), 0.5f, 0.05f);
    EXPECT_GT(redAt(-1.0f, 58), 0.9f);

    // Below the waterline nothing is drawn. `_Presence` makes the rest half transparent.
    for (MeshRenderer* part : {&hull, &cabin}) {
        part->values.Set("_Waterline", 0.0f);
        part->values.Set("_Presence", 0.5f);
    }
    EXPECT_NEAR(redAt(-4.0f, 50, 55), 0.5f, 0.01f);
    EXPECT_EQ(redAt(-4.0f, 50, 45), 0.0f) << "below the waterline nothing should be drawn";
}

// Meshes on the layers of the ground are extended down to the end of the landscape, but only while the sky is
// drawn.
TEST(MeshRenderer, OfTheGroundReachesDownToTheLandscapesEndUnderASky) {
    Screen::SetSize(100, 100);
    MakeCamera(0, Camera::Clear::Color).m_OrthographicSize = 10.0f;
    Sky& sky = SceneObject::Make("Sky").Add<Sky>();
    sky.m_Grounded.bits = 1u << 3;
    for (const int layer : {3, 0}) {
        Material& look = ShowSquare({layer == 3 ? 0.0f : 5.0f, 1.0f, 0.0f}, Red, layer).OwnMaterial();
        look.m_IsLit = true;
        look.m_EmissionColor = Red;
    }
    for (const bool isDrawn : {true, false}) {
        sky.m_IsDrawn = isDrawn;
        const auto picture = TakeScreenshot();
        EXPECT_EQ(picture->GetPixel(50, 55), Red);
        EXPECT_EQ(picture->GetPixel(50, 20), isDrawn ? Red : Color::Black());
        EXPECT_EQ(picture->GetPixel(75, 20), Color::Black());
    }
}
