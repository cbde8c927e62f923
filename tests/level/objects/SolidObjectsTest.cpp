/*
 * Builds rocks, pillars, support pillars and flying objects in a scene and checks that they are
 * solid where they are drawn, and stay right when flipped, copied, saved, picked or destroyed.
 * Most tests create objects from records through the static managers, then probe them with small
 * circles or boxes. The managers' lists are read directly, so the expected counts rely on lists
 * that are empty when a test begins.
 */
#include <cmath>

#include "bridge/Bridge.h"
#include "engine/math/SplineCurve.h"
#include "engine/picking/BoxCollider.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "foundation/Prefabs.h"
#include "level/objects/FlyingObjects.h"
#include "level/objects/Pillars.h"
#include "level/objects/Rocks.h"
#include "level/objects/SupportPillars.h"
#include "physics/bodies/Rigidbody.h"
#include "tests/level/objects/ObjectScene.h"

namespace {

using KeloPhysics::PolygonShape;
using SolidObjectsTest = ObjectScene;

// A point, for asking whether an object is solid there.
PolygonShape Dot(float x, float y) {
    // With a radius of 1 cm the circle is small against the distances between the probed points,
    // so a hit tells which side of an outline the point is on.
    return PolygonShape::FromCircle({x, y}, 0.01f);
}

}  // namespace

TEST_F(SolidObjectsTest, AFlippedRockIsMirroredOnceInAllItsParts) {
    // The peak of this rock leans to the right, so flipped it leans to the left.
    const RockProxy record{{10.0f, 0.0f}, {2.0f, 1.0f, 1.0f}, "RockSpire", true, ""};
    Rock& rock = *Rocks::CreateRockFromProxy(record);
    // Applies the same record a second time. A flip that toggled, instead of being set, would turn
    // the rock back here.
    Rocks::ApplyProxyToRock(rock, record);
    // The copy is made without an offset, so the same points must be solid in it as in the
    // original.
    for (const Rock* each : {&rock, rock.Duplicate(Prefabs::Instance().Find("RockSpire"), {})}) {
        EXPECT_TRUE(Rocks::MakeProxy(*each).m_Flipped);
        // The record's width of 2 with its sign turned once. Mirroring the outline twice would
        // give 2 again.
        EXPECT_EQ(each->m_OutlineSplineComputer->GetTransform().Scale().x, -2.0f);
        // Both points are 0.4 from the rock's position at x = 10, close below the peak, where only
        // the side it leans to is solid.
        EXPECT_TRUE(each->OverlapsPolygonShape(Dot(9.6f, 6.4f)));
        EXPECT_FALSE(each->OverlapsPolygonShape(Dot(10.4f, 6.4f)));
    }
    rock.Flip(false);
    EXPECT_TRUE(rock.OverlapsPolygonShape(Dot(10.4f, 6.4f)));
    // The two boxes differ only in their lower edge, so the peak must end between 6.4 and 6.6.
    EXPECT_TRUE(rock.OverlapsRect({9.0f, 6.4f, 3.0f, 1.0f}));
    EXPECT_FALSE(rock.OverlapsRect({9.0f, 6.6f, 3.0f, 1.0f}));
}

// An unknown rock, one without a valid position, and a balloon among the rocks.
TEST_F(SolidObjectsTest, RecordsThatMakeNoSenseAreSkipped) {
    Rocks::Deserialize({{{}, {}, "Pebble", false, ""},
                        {{NAN, 0.0f}, {}, "RockTable", false, ""},
                        {{}, {}, "Balloon", false, ""},
                        {{3.0f, 0.0f}, {}, "RockTable", false, ""}});
    // Three records are dropped but only two are reported: the balloon is passed over without a
    // warning.
    EXPECT_EQ(TakeWarnings(), (std::vector<std::string>{"Could not find prefab Pebble in Prefab Dictionary",
                                                        "Skipped a damaged RockTable"}));
    ASSERT_EQ(Rocks::m_Rocks.size(), 1u);
    // The record names no scale, yet the rock made from it is saved with 1 on each axis.
    EXPECT_EQ(Rocks::Serialize()[0].m_Scale, Vector3(1.0f, 1.0f, 1.0f));
    EXPECT_TRUE(FlyingObjects::m_FlyingObjects.empty());
}

TEST_F(SolidObjectsTest, TheNearestIsPickedAndTheDeletedAreGoneAtOnce) {
    for (const float x : {-0.5f, 0.5f})
        FlyingObjects::CreateFlyingObjectFromProxy({{x, 9.0f}, {}, "Balloon", ""});
    // Kept as pointers, since the list changes once the first balloon is destroyed.
    FlyingObject *first = FlyingObjects::m_FlyingObjects[0], *second = FlyingObjects::m_FlyingObjects[1];
    const auto pick = [](float x) {
        return FlyingObjects::GetClosestThatOverlapPolygonShape({x, 9.0f}, Dot(x, 9.0f));
    };
    // Both balloons cover x = 0 and are 0.5 away from it, so the tie goes to the one created
    // first. At 0.1 the distances are 0.6 and 0.4, and the second wins.
    EXPECT_EQ(pick(0.0f), first);
    EXPECT_EQ(pick(0.1f), second);
    EXPECT_EQ(pick(3.0f), nullptr);

    // Picking and saving must pass over the destroyed balloon within the same frame. The list
    // itself is compared only after the frame has ended.
    FlyingObjects::DestroyFlyingObject(first);
    EXPECT_EQ(pick(0.0f), second);
    EXPECT_EQ(FlyingObjects::Serialize().size(), 1u);
    EndFrame();
    EXPECT_EQ(FlyingObjects::m_FlyingObjects, std::vector{second});
}

TEST_F(SolidObjectsTest, EveryTemplateIsSolidWhereItIsSeen) {
    const Prefabs& prefabs = Prefabs::Instance();
    // Objects are created without a position or rotation, so that the vertices of their meshes can
    // be used below as points in the world.
    std::vector<SolidObject*> objects{SupportPillars::CreateSupportPillar(prefabs.m_SupportPillar, {}, {})};
    for (const auto& prefab : prefabs.m_Rocks) objects.push_back(Rocks::CreateRock(prefab, {}, {}));
    for (const auto& prefab : prefabs.m_FlyingObjects)
        objects.push_back(FlyingObjects::CreateFlyingObject(prefab, {}, {}));
    for (SolidObject* object : objects) {
        object->UpdatePolygonShapes();
        // The drawn mesh and the solid shape may differ by 15 cm.
        for (const Vector3 vertex : object->m_MeshRenderer->m_Mesh->vertices) {
            // parts in front of the road or behind it don't touch the bridge
            if (std::fabs(vertex.z) > 0.9f) continue;
            // An assertion rather than an expectation, so the test stops at the first vertex that
            // sticks out instead of reporting hundreds.
            ASSERT_TRUE(object->OverlapsPolygonShape(PolygonShape::FromCircle(vertex.XY(), 0.15f)))
                << object->Object().name << " at " << vertex.x << ", " << vertex.y;
        }
    }
    Pillars::CreatePillar(prefabs.m_Pillar, {}, {});
    Bridge::StartSimulation();
    Simulate(1);
    // The pillar was created too but isn't in the list, so equal counts mean that it adds no body
    // to the simulation.
    EXPECT_EQ(World().bodies.size(), objects.size());
    for (const auto& body : World().bodies) EXPECT_EQ(body->mass(), 0.0f);
}

// A pillar grows by its shaft. Both caps keep their size.
TEST_F(SolidObjectsTest, APillarsShaftFillsWhatItsCapsLeave) {
    // The foot is at y = 1 and the height is 9, so the top must be at 10. The copy is moved by 2
    // and stands at x = 4.
    Pillar& pillar = *Pillars::CreatePillarFromProxy({{2.0f, 1.0f}, 9.0f, "Pillar", ""});
    const Pillar& copy = *pillar.Duplicate(Prefabs::Instance().m_Pillar, {2.0f, 0.0f});
    const engine::Box top = copy.m_MeshRendererTop->WorldBounds(),
                      shaft = copy.m_MeshRendererMiddle->WorldBounds();
    EXPECT_NEAR(top.Max().y, 10.0f, 1e-4f);
    EXPECT_NEAR(shaft.Max().y, top.Min().y, 1e-4f);
    EXPECT_NEAR(shaft.Min().y, copy.m_MeshRendererBottom->WorldBounds().Max().y, 1e-4f);
    // Halfway between the foot at 1 and the top at 10 is 5.5, so one collider spans the caps and
    // the shaft.
    EXPECT_TRUE(IsAt(copy.m_BoxCollider->WorldBounds().center, {4.0f, 5.5f}));

    const engine::Color stone = pillar.m_MeshRendererMiddle->m_Material->m_Color;
    pillar.OverrideColor(engine::Color::Black(), engine::Color::White());
    EXPECT_EQ(pillar.m_MeshRendererBottom->m_Material->m_Color, engine::Color::Black());
    // The copy must keep its colour, which fails if both pillars share one material.
    EXPECT_EQ(copy.m_MeshRendererMiddle->m_Material->m_Color, stone);
    Pillars::RemoveOverrideColor();
    EXPECT_EQ(pillar.m_MeshRendererMiddle->m_Material->m_Color, stone);
}
