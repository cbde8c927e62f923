/*
 * Builds terrain, placeable rocks and custom shapes as a level holds them, and checks the
 * colliders and bodies that the physics makes of them. The tests first ask a collision info for
 * its polygons without a world, or call OnAddedToWorld and step the scene, then look at outlines,
 * layers, masses and motion. Shape is the fixture for custom shapes: pins and anchors are added
 * and settings changed before OnAddedToWorld, which turns them into a body. Anchors reach a bridge
 * node through the guid under which its joint is listed in BridgeJoints.
 */
#include <gtest/gtest.h>

#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/content/Content.h"
#include "engine/core/Log.h"
#include "engine/math/Numbers.h"
#include "engine/math/SplineCurve.h"
#include "engine/picking/PolygonCollider2D.h"
#include "engine/scene/Scene.h"
#include "level/shapes/CustomShape.h"
#include "level/shapes/CustomShapeCollisionInfo.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/glue/PlaceableCollisionInfo.h"
#include "physics/glue/PolygonCollider.h"
#include "physics/glue/TerrainCollisionInfo.h"
#include "physics/joints/DynamicAnchorJoint.h"
#include "physics/joints/WheelJoint.h"
#include "tests/physics/world/WorldScene.h"

namespace {

using engine::SceneObject;
using engine::SplineCurve;
using Kelo::Math::Vec2;
using KeloPhysics::Layer;
using KeloPhysics::PolygonShape;
using KeloPhysics::Rigidbody;
using KeloPhysics::Scene::CustomShapeCollisionInfo;
using KeloPhysics::Scene::PlaceableCollisionInfo;
using KeloPhysics::Scene::TerrainCollisionInfo;

// The last point is not joined to the first here. A caller that wants a closed outline repeats its
// first point, as the rock does.
void AddSpline(SceneObject& object, std::initializer_list<Vec2> points) {
    object.Add<SplineCurve>([&](SplineCurve& spline) {
        for (Vec2 point : points) spline.m_Points.push_back({{point.x, point.y}});
    });
}

// The ASSERT on the count ends this helper but not the test that called it. It has to come first,
// because the loops below index both lists by the outline's size.
void ExpectOutline(const PolygonShape& shape, const std::vector<Vec2>& outline) {
    ASSERT_EQ(shape.verts.size(), outline.size());
    // The outline may start at any corner, but has to be clockwise.
    size_t start = 0;
    while (start < outline.size() && Distance(shape.verts[start], outline[0]) > 1e-4f) start++;
    // If no corner matched outline[0], start equals the size and the remainder makes it 0, so the
    // comparison still stays in range and reports the corners that differ.
    for (size_t i = 0; i < outline.size(); i++)
        EXPECT_LT(Distance(shape.verts[(start + i) % outline.size()], outline[i]), 1e-4f) << i;
}

// Shapes are rounded with a radius of 0.1, so their corners are that far inside the ground's outline.
TEST(CollidersOfLevel, TerrainIsSolidDownToTheWater) {
    WorldScene scene;
    SceneObject& island = SceneObject::Make("Island");
    // The top at (-6, 4) is given twice, yet the expected outline has it once: equal neighbours
    // must be merged into one corner.
    AddSpline(island, {{-10.0f, 3.0f}, {-6.0f, 4.0f}, {-6.0f, 4.0f}, {-2.0f, 3.0f}});
    auto& terrain = island.Add<TerrainCollisionInfo>();
    // Moves the right end from x = -2 to x = 0. Less the radius of 0.1, this is the -0.1 in the
    // outline below.
    terrain.setLastVertexXToZero = true;
    const auto shapes = terrain.CreatePolygonShapes_ForBuildMode(false);
    ASSERT_EQ(shapes.size(), 1u);
    EXPECT_FLOAT_EQ(shapes[0].radius, 0.1f);
    // The ground reaches from the spline down to y = 0, so its lower corners lie at 0.1. The left
    // end (-10, 3) becomes (-9.9, 2.9) and the top (-6, 4) becomes (-6, 3.9).
    ExpectOutline(shapes[0], {{-0.1f, 0.1f}, {-9.9f, 0.1f}, {-9.9f, 2.9f}, {-6.0f, 3.9f}, {-0.1f, 2.9f}});
    // With true, the island is mirrored at x = 0, so -9.9 becomes 9.9. The corners are listed in
    // the opposite order, since mirroring alone would make them run anticlockwise.
    ExpectOutline(terrain.CreatePolygonShapes_ForBuildMode(true)[0],
                  {{9.9f, 0.1f}, {0.1f, 0.1f}, {0.1f, 2.9f}, {6.0f, 3.9f}, {9.9f, 2.9f}});

    SceneObject* body = terrain.OnAddedToWorld(false);
    Rigidbody& ball = scene.AddBox({-9.0f, 6.0f}, {0.5f, 0.5f}, 1.0f, Layer::Vehicle);
    scene.Step(120);
    EXPECT_TRUE(body->Get<Rigidbody>()->isAddedToWorld());
    // The box starts at x = -9, a quarter of the way from (-10, 3) to (-6, 4), where the ground is
    // 3.25 high. Its centre stays above 3 if the ground has stopped it.
    EXPECT_GT(ball.motion().com.y, 3.0f);
}

// A negative scale and the flip both mirror the rock about its own position at x = 5. Together
// they cancel out: the tip, 2 to the right, lies at 7 with none or both of them, and at 3 with
// just one.
TEST(CollidersOfLevel, PlaceableKeepsItsOutlineInEveryMirror) {
    const struct {
        float scaleX;
        bool isFlipped;
        float tipX;  // tip of the outline, an arrow that points to the right
    } cases[] = {{1.0f, false, 7.0f}, {-1.0f, false, 3.0f}, {1.0f, true, 3.0f}, {-1.0f, true, 7.0f}};
    for (const auto& [scaleX, isFlipped, tipX] : cases) {
        SCOPED_TRACE(testing::Message() << "scale " << scaleX << ", flipped " << isFlipped);
        WorldScene scene;
        SceneObject& rock = SceneObject::Make("Rock");
        rock.transform.SetPosition({5.0f, 1.0f});
        rock.transform.SetLocalScale({scaleX, 1.0f, 1.0f});
        // The closing point repeats the first, but the collider must have three corners, not four.
        AddSpline(rock, {{0.0f, -1.0f}, {0.0f, 1.0f}, {2.0f, 0.0f}, {0.0f, -1.0f}});
        auto& info = rock.Add<PlaceableCollisionInfo>();
        info.layer = Layer::Rock;
        info.isFlipped = isFlipped;
        const auto shapes = info.CreatePolygonShapes_ForBuildMode();
        ASSERT_EQ(shapes.size(), 1u);
        std::vector<Vec2> outline = {{5.0f, 0.0f}, {5.0f, 2.0f}, {tipX, 1.0f}};
        // Bottom, top, tip is clockwise while the tip is on the right. With the tip on the left,
        // the order has to be top, bottom, tip.
        if (tipX < 5.0f) std::swap(outline[0], outline[1]);
        ExpectOutline(shapes[0], outline);

        info.OnAddedToWorld();
        scene.Step();
        // The layer set on the info has to arrive at the shape inside the world, not just at the
        // body's component.
        EXPECT_EQ(scene.world.bodies[0]->_shapeHandleIndices[0].Get().layer, Layer::Rock);
    }
}

// A custom shape of a level, 4 metres wide.
struct Shape : WorldScene {
    // These three members are initialised in the order of their declaration, and each one is
    // reached through the one before, so they can't be reordered.
    SceneObject& object = *engine::MakeFromTemplate("templates/objects/custom_shape");
    CustomShape& shape = *object.Get<CustomShape>();
    CustomShapeCollisionInfo& info = *shape.m_CollisionInfo;

    Shape() {
        shape.m_Mass = 1.0f;
        SetOutline({{0.0f, 0.0f}, {4.0f, 0.0f}, {4.0f, 1.0f}, {0.0f, 1.0f}});
    }
    // Assigning the points is not enough: CreateVertsAndEdges has to run after it, so both are
    // kept together here.
    void SetOutline(const std::vector<engine::Vector2>& points) {
        shape.m_PolygonCollider2D->m_Points = points;
        shape.CreateVertsAndEdges();
    }
    void AddPin(engine::Vector3 position) {
        SceneObject& pin = SceneObject::Make("Pin", &object);
        pin.transform.SetPosition(position);
        shape.m_Pins.emplace_back(&pin.Add<CustomShapePin>());
    }
    // The anchor knows its joint by guid alone. Whether such a joint exists, and whether it has a
    // node, is up to the test.
    void AddAnchor(const std::string& guid) {
        shape.m_Anchors.emplace_back(&SceneObject::Make("Anchor", &object).Add<CustomShapeAnchor>());
        shape.m_Anchors.back()->m_BridgeJointGuid = guid;
    }
};

// The pin is at (1, 0.5) and the node at (4, 0.5), so the motor swings the node around on a circle
// with a radius of 3 metres.
TEST(CollidersOfLevel, CustomShapeTurnsAboutItsPinWithTheBridgeOnIt) {
    Shape scene;
    KeloPhysics::Node& node = scene.AddNode({4.0f, 0.5f}, 0.5f);
    node.define.isKinematic = true;
    auto& joint = SceneObject::Make("Joint").Add<BridgeJoint>();
    joint.m_PhysicsNode = &node;
    BridgeJoints::m_JointDictionary["hook"] = &joint;
    BridgeJoints::m_JointDictionary["unbuilt"] = &SceneObject::Make("Joint").Add<BridgeJoint>();
    // One anchor finds a joint with a node, one finds a joint without a node, and one finds no
    // joint. The last two must be skipped, which leaves the single anchor joint counted below.
    for (const char* guid : {"hook", "unbuilt", "unknown"}) scene.AddAnchor(guid);
    scene.AddPin({1.0f, 0.5f});
    scene.shape.m_Mass = 0.02f;
    // The strength is negative, but the torque uses its size: 3 * 40 = 120. The direction of the
    // turn shows in the angle, which gets smaller.
    scene.shape.m_PinMotorStrength = -3.0f;
    scene.shape.m_PinTargetVelocity = -90.0f;
    scene.info.OnAddedToWorld();
    scene.Step();

    Rigidbody& body = *scene.shape.m_PhysicsBodyIfDynamic;
    // Very light shapes get a mass of 0.1.
    EXPECT_FLOAT_EQ(body.mass(), 0.1f);
    // The torque is 40 for each unit of the motor's strength.
    EXPECT_EQ(body.Object().Get<KeloPhysics::WheelJoint>()->maxMotorTorque, 120.0f);
    EXPECT_TRUE(node.handle->isSplittableAnchor);
    ASSERT_EQ(scene.world.dynamicAnchorJoints.size(), 1u);
    // The angle is taken after ten steps, so that the run-up of the motor is not part of the
    // measured two seconds.
    scene.Step(10);
    const float start = body.motion().angle;
    for (int i = 0; i < 120; i++) {
        scene.Step();
        // The anchor is measured from the body's origin, so t2 gives its place in the world. It
        // has to stay on the node in every step, not just at the end.
        const Vec2 pinned = body.state().t2 * scene.world.dynamicAnchorStates[0].anchor;
        ASSERT_LT(Distance(pinned, node.pos()), 0.02f) << i;
    }
    // Two seconds at 90 degrees a second.
    EXPECT_NEAR(start - body.motion().angle, engine::Pi, 0.1f);
    // The pin's point in the body's own coordinates still maps to where the pin was set: the shape
    // has turned without drifting away.
    EXPECT_LT(Distance(body.state().t2 * Vec2(1.0f, 0.5f), {1.0f, 0.5f}), 0.02f);
}

TEST(CollidersOfLevel, CustomShapeIsHeldByTwoPinsAndMeetsWhatItIsToldTo) {
    const struct {
        bool nodes, road, splitNodes;
        // The layers expected for a shape that can move and for one that is fixed. The first case
        // shows that splitNodes alone changes nothing, as it refines the choice of nodes or road.
        Layer dynamic, fixed;
    } cases[] = {
        {false, false, true, Layer::CustomShape, Layer::Fixed_CustomShape},
        {true, false, false, Layer::CustomShape_vsNode, Layer::Fixed_CustomShape_vsNode},
        {true, false, true, Layer::CustomShape_vsNodeAndSplitNode,
         Layer::Fixed_CustomShape_vsNodeAndSplitNode},
        {false, true, false, Layer::CustomShape_vsRoad, Layer::Fixed_CustomShape_vsRoad},
        {false, true, true, Layer::CustomShape_vsRoadAndSplitRoad,
         Layer::Fixed_CustomShape_vsRoadAndSplitRoad},
        {true, true, false, Layer::CustomShape_vsNodeAndRoad, Layer::Fixed_CustomShape_vsNodeAndRoad},
        {true, true, true, Layer::CustomShape_vsNodeAndRoadAndSplitNodeAndRoad,
         Layer::Fixed_CustomShape_vsNodeAndRoadAndSplitNodeAndRoad},
    };
    for (const auto& [nodes, road, splitNodes, dynamic, fixed] : cases) {
        for (bool isFixed : {false, true}) {
            SCOPED_TRACE(testing::Message() << "nodes " << nodes << ", road " << road << ", split nodes "
                                            << splitNodes << ", fixed " << isFixed);
            Shape scene;
            scene.shape.m_CollidesWithNodes = nodes;
            scene.shape.m_CollidesWithRoad = road;
            scene.shape.m_CollidesWithSplitNodes = splitNodes;
            // No joint is listed under this guid, so the anchor must not disturb the body or its
            // layer.
            scene.AddAnchor("any");
            // Runs no pass for a movable shape. Both pins lie on the same point, so it is their
            // number that fixes the shape and not the distance between them.
            for (int i = 0; isFixed && i < 2; i++) scene.AddPin({});
            scene.info.OnAddedToWorld();
            scene.Step();
            ASSERT_EQ(scene.world.bodies.size(), 1u);
            const Rigidbody& body = *scene.world.bodies[0];
            EXPECT_EQ(body._shapeHandleIndices[0].Get().layer, isFixed ? fixed : dynamic);
            // A mass of 0 marks a body that can't be moved. For such a shape,
            // m_PhysicsBodyIfDynamic stays null, so code that uses it has to check for that.
            EXPECT_EQ(body.mass(), isFixed ? 0.0f : 1.0f);
            EXPECT_EQ(scene.shape.m_PhysicsBodyIfDynamic.Get(), isFixed ? nullptr : &body);
        }
    }

    // An outline that crosses itself has no area to collide with.
    Shape scene;
    // The plain rectangle gives one polygon, which shows that the empty result further down comes
    // from the outline.
    EXPECT_EQ(scene.info.CreatePolygonShapes_ForBuildMode().size(), 1u);
    engine::SetLogPrinted(false);
    // The two triangles of this bow tie run in opposite directions, so their signed areas of 4 and
    // -4 add up to 0.
    scene.SetOutline({{0.0f, 0.0f}, {4.0f, 4.0f}, {4.0f, 0.0f}, {0.0f, 4.0f}});
    // Takes out earlier messages, so that the one read next was logged by OnAddedToWorld.
    engine::TakeLog();
    scene.info.OnAddedToWorld();
    EXPECT_EQ(engine::TakeLog().back().text, "Can't build Custom Shape from given vertices.");
    EXPECT_TRUE(scene.info.CreatePolygonShapes_ForBuildMode().empty());
    EXPECT_EQ(engine::TakeLog().back().text, "Can't build Custom Shape from given vertices.");
}

}  // namespace
