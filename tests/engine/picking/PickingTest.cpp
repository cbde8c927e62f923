#include "engine/picking/Picking.h"

#include <gtest/gtest.h>

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/picking/BoxCollider.h"
#include "engine/picking/MeshCollider.h"
#include "engine/picking/PolygonCollider2D.h"
#include "engine/picking/SphereCollider.h"
#include "engine/picking/Triggers.h"
#include "engine/render/Mesh.h"
#include "engine/scene/Frame.h"

using namespace engine;

namespace {

constexpr Vector3 Ahead(0.0f, 0.0f, 1.0f);

template <class T>
T& Make(Vector3 position, int layer = 0) {
    SceneObject& object = SceneObject::Make("collider");
    object.layer = layer;
    object.transform.SetPosition(position);
    return object.Add<T>();
}

}  // namespace

// Colliders have no update of their own, so a ray has to see changes made in the same frame.
TEST(Picking, RaysSeeThePosesOfThisVeryMoment) {
    BoxCollider& box = Make<BoxCollider>({0.0f, 0.0f, 5.0f});
    SphereCollider& sphere = Make<SphereCollider>({0.0f, 0.0f, 3.0f}, 4);
    RayHit hit;
    ASSERT_TRUE(Picking::CastRay({{}, Ahead}, hit));
    EXPECT_EQ(hit.collider, &sphere);
    EXPECT_NEAR(hit.distance, 2.5f, 1e-5f);
    ASSERT_TRUE(Picking::CastRay({{}, Ahead * 7.0f}, hit, 1u << 0));
    EXPECT_EQ(hit.point, Vector3(0.0f, 0.0f, 4.5f));
    EXPECT_FALSE(Picking::CastRay({{}, Ahead}, hit, 1u << 0, 4.0f));

    RayHit hits[4];
    EXPECT_EQ(Picking::CastRay({{}, Ahead}, hits), 2u);
    EXPECT_EQ(hits[0].collider, &box);  // in the order in which they were enabled, not by distance
    EXPECT_EQ(Picking::CastRay({{}, Ahead}, std::span(hits, 1)), 1u);
    // A collider that contains the start of the ray isn't hit.
    EXPECT_EQ(Picking::CastRay({{0.0f, 0.0f, 3.2f}, Ahead}, hits), 1u);

    // The box is moved away from the ray. Turned and enlarged, one of its corners reaches the ray again.
    sphere.Object().SetActive(false);
    box.GetTransform().SetPosition({1.3f, 0.0f, 5.0f});
    EXPECT_FALSE(Picking::CastRay({{}, Ahead}, hit));
    box.GetTransform().SetLocalScale({-2.0f, 2.0f, 2.0f});
    box.GetTransform().SetAngle(45.0f);
    EXPECT_TRUE(Picking::CastRay({{}, Ahead}, hit));
    box.m_Size = {0.5f, 0.5f, 0.5f};
    EXPECT_FALSE(Picking::CastRay({{}, Ahead}, hit));
    EXPECT_EQ(sphere.WorldBounds().Size(), Vector3());
}

// Both colliders are 1 metre wide and 2 metres away from the origin.
TEST(Picking, VolumesFindWhatTheyTouch) {
    BoxCollider& box = Make<BoxCollider>({2.0f, 0.0f, 0.0f});
    SphereCollider& sphere = Make<SphereCollider>({-2.0f, 0.0f, 0.0f});
    const Quaternion eighth = Quaternion::AboutZ(45.0f);
    Collider* found[4];
    struct Case {
        const char* name;
        size_t count;
        size_t wanted;
    } cases[] = {
        {"ball between", Picking::FindInSphere({}, 1.4f, found), 0},
        {"ball reaching both", Picking::FindInSphere({}, 1.6f, found), 2},
        {"ball at a corner", Picking::FindInSphere({2.8f, 0.8f, 0.0f}, 0.4f, found), 0},
        {"ball inside", Picking::FindInSphere({2.1f, 0.1f, 0.0f}, 0.01f, found), 1},
        {"upright box", Picking::FindInBox({}, {1.4f, 1.4f, 1.4f}, {}, found), 0},
        {"turned box", Picking::FindInBox({}, {1.4f, 1.4f, 1.4f}, eighth, found), 2},
    };
    for (const Case& one : cases) EXPECT_EQ(one.count, one.wanted) << one.name;

    RayHit hit;
    const Ray alongX{{-6.0f, 0.7f, 0.0f}, {1.0f, 0.0f, 0.0f}};
    EXPECT_FALSE(Picking::CastRay(alongX, hit));
    ASSERT_TRUE(Picking::CastSphere(alongX, 0.25f, hit));
    EXPECT_EQ(hit.collider, &sphere);
    EXPECT_NEAR((hit.point - sphere.GetTransform().Position()).Length(), 0.5f, 1e-3f);
    sphere.SetEnabled(false);
    ASSERT_TRUE(Picking::CastSphere(alongX, 0.25f, hit));
    EXPECT_EQ(hit.collider, &box);
    // The swept ball touches the box's edge a little before its centre reaches the box.
    EXPECT_NEAR(hit.distance, 7.5f - 0.15f, 1e-2f);
}

// A mirrored mesh (width -2) must also be hit from its front only.
TEST(Picking, MeshesAreHitOnTheirOuterSideOnly) {
    auto mesh = std::make_shared<Mesh>();
    mesh->vertices = {{-1.0f, 0.0f, 0.0f}, {0.0f, 2.0f, 0.0f}, {1.0f, 0.0f, 0.0f}};
    mesh->triangles = {0, 1, 2};  // clockwise, seen from the camera's side
    mesh->RecalculateBounds();
    MeshCollider& collider = Make<MeshCollider>({0.0f, 0.0f, 4.0f});
    collider.m_Mesh = mesh;
    RayHit hit;
    for (const float width : {2.0f, -2.0f}) {
        collider.GetTransform().SetLocalScale({width, 1.0f, 1.0f});
        ASSERT_TRUE(Picking::CastRay({{1.4f, 0.5f, 0.0f}, Ahead}, hit));
        EXPECT_NEAR(hit.distance, 4.0f, 1e-5f);
        EXPECT_FALSE(Picking::CastRay({{1.4f, 0.7f, 0.0f}, Ahead}, hit));
        EXPECT_FALSE(Picking::CastRay({{0.0f, 0.5f, 9.0f}, -Ahead}, hit));
    }
    Collider* found[1];
    EXPECT_EQ(Picking::FindInSphere({0.0f, 2.5f, 4.0f}, 0.6f, found), 1u);
    EXPECT_EQ(Picking::FindInBox({0.0f, 2.5f, 4.0f}, {0.4f, 0.4f, 0.4f}, {}, found), 0u);
    EXPECT_EQ(Picking::FindInBox({1.0f, 0.5f, 4.0f}, {0.1f, 0.1f, 0.1f}, {}, found), 1u);
}

// Flat outlines (PolygonCollider2D) are only found by 2D rays, and these find nothing else.
TEST(Picking, FlatOutlinesAreASetOfTheirOwn) {
    PolygonCollider2D& notched = Make<PolygonCollider2D>({10.0f, 0.0f, 0.0f}, 3);
    notched.m_Points = {{-1.0f, -1.0f}, {1.0f, -1.0f}, {1.0f, 1.0f}, {0.0f, 0.0f}, {-1.0f, 1.0f}};
    notched.GetTransform().SetLocalScale({2.0f, 2.0f, 1.0f});
    RayHit hit;
    EXPECT_FALSE(Picking::CastRay({{10.0f, -1.0f, -5.0f}, Ahead}, hit));

    PolygonCollider2D* found[2];
    EXPECT_EQ(Picking::CastRay(Vector2(10.0f, -1.0f), {}, found), 1u);
    EXPECT_EQ(Picking::CastRay(Vector2(10.0f, 1.0f), {}, found), 0u);  // in the notch
    EXPECT_EQ(Picking::CastRay(Vector2(10.0f, -1.0f), {}, found, 1u << 2), 0u);
    EXPECT_EQ(Picking::CastRay(Vector2(0.0f, 0.5f), {1.0f, 0.0f}, found), 1u);
    EXPECT_EQ(Picking::CastRay(Vector2(0.0f, 0.5f), {1.0f, 0.0f}, found, ~0u, 7.9f), 0u);
    EXPECT_EQ(notched.WorldBounds().Size(), Vector3(4.0f, 4.0f, 0.0f));
}

namespace {

// What the gates have reported, in this order.
std::vector<std::string> reports;

struct Gate : Component, TriggerListener {
    FIELDS(Gate)
    bool endsVisitor = false;
    void TriggerEntered(Collider& other) override {
        reports.push_back("entered " + other.Object().name);
        if (!endsVisitor) return;
        other.Object().DestroyNow();
        Object().DestroyNow();
    }
    void TriggerStayed(Collider& other) override { reports.push_back("stayed " + other.Object().name); }
};

}  // namespace

FIELDS_OF(Gate)

// Two listeners sit on one trigger. The first one destroys both the visitor and the trigger in its callback.
TEST(Picking, TriggersReportEachStepAndOutliveTheirReports) {
    BoxCollider& volume = Make<BoxCollider>({});
    volume.m_IsTrigger = true;
    Gate& gate = volume.Object().Add<Gate>();
    volume.Object().Add<Gate>();
    SphereCollider& visitor = Make<SphereCollider>({5.0f, 0.0f, 0.0f});
    visitor.Object().name = "visitor";
    const auto step = [] {
        reports.clear();
        RunFrame(Time::FixedStep);
        return reports;
    };
    using Reports = std::vector<std::string>;
    EXPECT_EQ(step(), Reports());
    visitor.GetTransform().SetPosition({0.9f, 0.0f, 0.0f});
    EXPECT_EQ(step(), Reports(2, "entered visitor"));
    EXPECT_EQ(step(), Reports(2, "stayed visitor"));
    Time::SetScale(0.0f);
    EXPECT_EQ(step(), Reports());
    Time::SetScale(1.0f);
    visitor.SetEnabled(false);
    EXPECT_EQ(step(), Reports());
    visitor.SetEnabled(true);
    gate.endsVisitor = true;
    Make<SphereCollider>({}).Object().name = "late";
    EXPECT_EQ(step(), Reports(1, "entered visitor"));
}
