#include "physics/bodies/Rigidbody.h"

#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "physics/bodies/CenterOfMassModifier.h"
#include "physics/collision/Collide.h"
#include "physics/glue/PolygonCollider.h"
#include "physics/math/GlDrawer.h"
#include "tests/physics/world/WorldScene.h"

using engine::SceneObject;
using Kelo::Math::Vec2;
using KeloPhysics::Layer;
using KeloPhysics::RecollisionType;
using KeloPhysics::Rigidbody;
using KeloPhysics::Scene::PolygonCollider;

TEST(Rigidbody, IsBuiltFromTheCollidersBelowIt) {
    WorldScene scene;
    scene.world.settings.gravity = {};
    for (int i = 0; i < 3; i++) scene.AddBox({i * 10.0f, -10.0f}, {1.0f, 1.0f}, 0.0f);
    Rigidbody& body = scene.AddBox({5.0f, 5.0f}, {2.0f, 2.0f}, 2.0f, Layer::Vehicle);
    body.requestFullRecollision = true;
    body.GetTransform().SetAngle(90.0f);
    scene.Step();
    EXPECT_EQ(body.motion().invMass, 0.5f);
    // A square of 2 metres and mass 2 has an inertia of 2 * (4 + 4) / 12.
    EXPECT_NEAR(body.motion().invInertia, 0.75f, 1e-6f);
    EXPECT_EQ(body.worldIdx, 3);
    ASSERT_EQ(body._shapeHandleIndices.size(), 1u);
    const Kelo::Physics::ShapeHandle& shape = body._shapeHandleIndices[0].Get();
    EXPECT_EQ(shape.collisionGroup, 13);
    EXPECT_EQ(shape.motionIdx, 3);
    EXPECT_EQ(shape.layer, Layer::Vehicle);
    EXPECT_EQ(shape.recollisionType, RecollisionType::Full_Rigidbody);
    scene.EndFrame();
    EXPECT_TRUE(body.Object().Children().empty());

    // 60 per second is 1 for each step.
    body.SetLinearVelocity({60.0f, 0.0f});
    body.SetAngularVelocityDeg(60.0f);
    EXPECT_NEAR(body.linearVelocity().x, 60.0f, 1e-4f);
    scene.Step();
    EXPECT_NEAR(body.GetTransform().Position().x, 6.0f, 1e-4f);
    EXPECT_NEAR(body.GetTransform().Angle(), 91.0f, 1e-3f);

    // Switched off and on again, the body has its shape again, and a collision group that no other body has.
    body.SetEnabled(false);
    scene.Step();
    EXPECT_EQ(scene.world.bodies.size(), 3u);
    body.SetEnabled(true);
    scene.AddBox({0.0f, 20.0f}, {1.0f, 1.0f}, 1.0f);
    scene.Step();
    EXPECT_EQ(body._shapeHandleIndices.size(), 1u);
    EXPECT_NE(scene.world.bodies[3]->collisionGroup(), scene.world.bodies[4]->collisionGroup());
}

TEST(Rigidbody, TurnsAboutItsMarkedCentre) {
    WorldScene scene;
    scene.world.settings.updateInertiaWithCenterOfMassModifier = true;
    Rigidbody& body = scene.AddBox({0.0f, 0.0f}, {2.0f, 2.0f}, 1.0f);
    SceneObject& mark = SceneObject::Make("Centre", &body.Object());
    mark.transform.SetLocalPosition({0.0f, -1.0f});
    mark.Add<KeloPhysics::CenterOfMassModifier>();
    scene.Step();
    // The mark moves the centre of mass down by 1, which adds mass * 1 to the inertia.
    EXPECT_EQ(body.state().oldCom, Vec2(0.0f, -1.0f));
    EXPECT_NEAR(body.inertia(), 8.0f / 12.0f + 1.0f, 1e-5f);

    // A body with an invalid position is removed from the world.
    engine::SetLogPrinted(false);
    body.motion().com.x = std::nanf("");
    scene.Step();
    scene.EndFrame();
    scene.Step();
    EXPECT_TRUE(scene.world.bodies.empty());
}

TEST(PolygonCollider, CutsItsOutlineIntoConvexShapes) {
    const struct {
        std::initializer_list<Vec2> outline;
        size_t numShapes;
        size_t firstVertices;
    } cases[] = {
        // A point, a triangle, a triangle with a notch and nothing.
        {{{0.0f, 0.0f}}, 1, 1},
        {{{0.0f, 0.0f}, {0.0f, 1.0f}, {1.0f, 0.0f}}, 1, 3},
        {{{0.0f, 0.0f}, {0.0f, 2.0f}, {0.5f, 0.5f}, {2.0f, 0.0f}}, 2, 3},
        {{}, 0, 0},
    };
    for (const auto& [outline, numShapes, firstVertices] : cases) {
        SCOPED_TRACE(testing::Message() << outline.size() << " corners");
        SceneObject& object = SceneObject::Make("Body");
        object.transform.SetLocalScale({2.0f, 2.0f, 2.0f});
        WorldScene::AddCollider(object, outline, Layer::Rock, 0.1f);
        const auto shapes = object.GetBelow<PolygonCollider>()->CreateConvexPolygons({}, false);
        ASSERT_EQ(shapes.size(), numShapes);
        if (shapes.empty()) continue;
        EXPECT_EQ(shapes[0].verts.size(), firstVertices);
        // The object is scaled by 2, so the radius of 0.1 is too.
        EXPECT_FLOAT_EQ(shapes[0].radius, 0.2f);
    }
}

TEST(PolygonCollider, DrawsItsOutlineAndWhatItIsCutInto) {
    using KeloPhysics::Viewers::GlDrawer;
    SceneObject& object = SceneObject::Make("Body");
    WorldScene::AddCollider(object, {{0.0f, 0.0f}, {0.0f, 2.0f}, {0.5f, 0.5f}, {2.0f, 0.0f}}, Layer::Rock,
                            0.1f);
    object.GetBelow<PolygonCollider>()->DrawGizmos();
    int numRed = 0, numYellow = 0;
    float left = 0.0f;
    for (const GlDrawer::Line& line : GlDrawer::Lines()) {
        const bool isRed = line.color.r == 1.0f && line.color.g == 0.0f;
        numRed += isRed;
        numYellow += !isRed && line.color.b < 0.1f;
        left = std::min(left, line.from.x);
    }
    EXPECT_EQ(numRed, 2);     // both ends of the cut at the notch
    EXPECT_EQ(numYellow, 6);  // two triangles, with three sides each
    EXPECT_NEAR(left, -0.1f, 1e-5f);
    GlDrawer::Clear();
}
