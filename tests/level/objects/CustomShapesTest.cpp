#include <cmath>

#include "bridge/Bridge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/core/Files.h"
#include "engine/picking/PolygonCollider2D.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "foundation/Prefabs.h"
#include "level/shapes/CustomShapes.h"
#include "level/shapes/MeshExtrusion.h"
#include "tests/level/objects/ObjectScene.h"

namespace {

class CustomShapesTest : public ObjectScene {
  protected:
    // A rectangle of 4 by 2 metres.
    static CustomShapeProxy Slab() {
        CustomShapeProxy record;
        record.m_Pos = {10.0f, 5.0f};
        record.m_PointsLocalSpace = {{-2.0f, -1.0f}, {-2.0f, 1.0f}, {2.0f, 1.0f}, {2.0f, -1.0f}};
        return record;
    }
    static CustomShape& Add(const CustomShapeProxy& record) {
        return *CustomShapes::CreateCustomShapeFromProxy(record);
    }
};

}  // namespace

// A square has 4 outer edges and a diagonal between its two triangles.
TEST(MeshExtrusion, ASquareBecomesABoxWhoseFacesAllLookOutwards) {
    engine::Mesh square, box;
    square.vertices = {{-1.0f, -1.0f}, {-1.0f, 1.0f}, {1.0f, 1.0f}, {1.0f, -1.0f}};
    square.triangles = {0, 1, 2, 0, 2, 3};
    EXPECT_EQ(MeshExtrusion::BuildEdges(4, square.triangles).size(), 5u);
    MeshExtrusion::ExtrudeMesh(square, box, 2.0f);
    EXPECT_EQ(box.name, "extruded");
    // 6 faces of 4 corners. Corners aren't shared, because each face has normals of its own.
    ASSERT_EQ(box.vertices.size(), 24u);
    EXPECT_EQ(box.triangles.size(), 36u);
    for (size_t i = 0; i < 24; i++)
        EXPECT_FLOAT_EQ(Dot(box.normals[i], box.vertices[i] - engine::Vector3(0.0f, 0.0f, 1.0f)), 1.0f) << i;

    const engine::WorldMatrix still{{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}}};
    MeshExtrusion::ExtrudeMesh(square, box, std::vector{still, still, still},
                               MeshExtrusion::BuildManifoldEdges(square), true);
    EXPECT_EQ(box.triangles.size(), 60u);  // two sections with 4 sides each, and both ends
    EXPECT_EQ(box.normals.back().z, -1.0f);
}

// A shape with two pins can't move (IsStatic), with one it turns around the pin (IsDynamic).
TEST_F(CustomShapesTest, CornersComeAndGoAndTheRingStaysClosed) {
    CustomShape& shape = Add(Slab());
    const CustomShapePin* pin = shape.AddPin({9.0f, 5.0f});
    // The corner close to this pin is removed below, which leaves the pin outside.
    shape.AddPin({11.9f, 4.1f});
    EXPECT_TRUE(shape.IsStatic());
    shape.InsertVertOnEdge(*shape.GetNearestEdge({10.0f, 8.0f}), {10.0f, 8.0f});
    shape.DestroyVert(shape.m_Verts.back());
    shape.RecalculatePivot();
    shape.RebuildCollider();
    EXPECT_TRUE(shape.m_Dirty);
    EXPECT_TRUE(IsAt(shape.m_SpawnPos, {10.0f, 6.0f}));
    EXPECT_TRUE(IsAt(pin->Position(), {9.0f, 5.0f}));
    // The corners relative to the shape's position, which is now the middle of its new outline.
    EXPECT_EQ(shape.m_PolygonCollider2D->m_Points,
              (std::vector<Vector2>{{-2.0f, -2.0f}, {-2.0f, 0.0f}, {0.0f, 2.0f}, {2.0f, 0.0f}}));
    ASSERT_EQ(shape.m_Edges.size(), 4u);
    for (size_t i = 0; i < 4; i++)
        EXPECT_TRUE(shape.m_Edges[i] == (CustomShapeEdge{shape.m_Verts[i], shape.m_Verts[(i + 1) % 4]}));
    EXPECT_TRUE(shape.IsDynamic());
    shape.RemovePinsOutsideShape();
    EXPECT_EQ(shape.m_Pins.size(), 1u);

    EXPECT_EQ(shape.InsertVertOnEdge({}, {}), nullptr);
    EXPECT_EQ(TakeWarnings(), std::vector<std::string>{"Coult not find edge on insertion"});
}

// Corners and edge middles lie exactly on the outline. Rounding errors of turned or mirrored shapes must not
// put them outside.
TEST_F(CustomShapesTest, WhatStandsOnTheOutlineBelongsToTheShapeOnEverySide) {
    for (const float degrees : {0.0f, 37.0f, 251.0f})
        for (const float width : {1.0f, -1.3f}) {
            CustomShapeProxy record = Slab();
            record.m_Rot = engine::Quaternion::AboutZ(degrees);
            record.m_Scale = {width, 0.9f, 1.0f};
            record.m_Flipped = width < 0.0f;
            CustomShape& shape = Add(record);
            for (const CustomShapeEdge& edge : shape.m_Edges) {
                const Vector3 corner = edge.m_VertA->Position();
                const Vector3 middle = (corner + edge.m_VertB->Position()) * 0.5f;
                EXPECT_FALSE(shape.OverlapsPoint(middle + (middle - record.m_Pos).Normalized() * 0.1f));
                shape.AddAnchor(corner);
                shape.AddAnchor(middle);
            }
            shape.AddPin(shape.m_Verts[0]->Position());
            shape.AddPin(shape.m_Verts[2]->Position());
            EXPECT_TRUE(shape.IsStatic());
            shape.RemovePinsOutsideShape();
            shape.RemoveAnchorsOutsideShape();
            const CustomShapeProxy saved = CustomShapes::MakeProxy(shape);
            CustomShapes::UnParentDynamicAnchors(saved.m_DynamicAnchorGuids);
            CustomShapes::ApplyProxyToCustomShape(shape, saved);
            EXPECT_EQ(shape.m_Anchors.size(), 8u) << degrees << " " << width;
            EXPECT_EQ(shape.m_Pins.size(), 2u) << degrees << " " << width;
        }
}

// Three points on a line enclose no area.
TEST_F(CustomShapesTest, AnOutlineWithoutAFaceKeepsTheMeshItHad) {
    CustomShape& shape = *CustomShapes::CreateCustomShape(Prefabs::Instance().m_CustomShape, {}, {});
    shape.InitializeFromParameters(5, 2.0f, 0.0f, engine::Color::Black());
    const auto pentagon = shape.m_MeshRenderer->m_Mesh.Get();
    // Front and back have 5 corners each, and each of the 5 sides has 4.
    EXPECT_EQ(pentagon->vertices.size(), 30u);
    EXPECT_TRUE(IsAt(shape.m_MeshRenderer->WorldBounds().Max(), {1.902f, 2.0f}));
    EXPECT_EQ(shape.m_MeshRenderer->WorldBounds().center.z, 0.0f);
    shape.InitializeFromPointsList({{0.0f, 0.0f}, {1.0f, 0.0f}, {2.0f, 0.0f}});
    EXPECT_EQ(shape.m_MeshRenderer->m_Mesh.Get(), pentagon);
}

TEST_F(CustomShapesTest, AnchorsAreCopiedKeptThroughUndoAndDestroyedWithTheirShape) {
    CustomShape& shape = Add(Slab());
    BridgeJoint* joint = shape.AddAnchor({11.0f, 5.0f})->FindBridgeJoint();
    Edge(*joint, Joint(11.0f, 7.0f));
    const CustomShape& copy = *shape.Duplicate(Prefabs::Instance().m_CustomShape, {0.0f, 9.0f});
    EXPECT_TRUE(IsAt(copy.m_Anchors.at(0)->FindBridgeJoint()->Position(), {11.0f, 14.0f}));

    const CustomShapeProxy before = CustomShapes::MakeProxy(shape);
    shape.GetTransform().SetPosition({10.5f, 5.0f});
    CustomShapes::UnParentDynamicAnchors(before.m_DynamicAnchorGuids);
    CustomShapes::ApplyProxyToCustomShape(shape, before);
    EndFrame();
    EXPECT_EQ(shape.m_Anchors.at(0)->FindBridgeJoint(), joint);
    EXPECT_EQ(joint->Object().Parent(), &shape.m_Anchors[0]->Object());

    CustomShapes::DestroyCustomShape(&shape);
    EndFrame();
    EXPECT_EQ(BridgeJoints::m_Joints, std::vector{copy.m_Anchors[0]->FindBridgeJoint()});
    EXPECT_TRUE(BridgeEdges::m_Edges.empty());
}

// Each run has to start from exactly the same numbers, or it could end differently. So nothing may be rounded
// when a run puts the shape back.
TEST_F(CustomShapesTest, ATurnedShapeComesBackFromEveryRunToTheBit) {
    for (const float degrees : {17.0f, 133.0f, 251.0f}) {
        const Vector3 hook(10.3f, 5.7f), axle(9.9f, 4.6f, -1.348f);
        BridgeJoint& joint = *BridgeJoints::CreateAnchor(hook, "hook");
        CustomShapeProxy record = Slab();
        record.m_Rot = engine::Quaternion::AboutZ(degrees);
        record.m_Scale = {-1.3f, 0.9f, 1.0f};
        record.m_Flipped = true;
        // The second pin is outside of the shape. The list of anchors names an unknown one and "hook" twice.
        record.m_StaticPins = {axle, {50.0f, 0.0f}};
        record.m_DynamicAnchorGuids = {"unknown", "hook", "hook"};
        const CustomShape& shape = Add(record);
        Edge(joint, Joint(10.3f, 7.5f));

        std::vector<Vector3> ends;
        for (int run = 0; run < 2; run++) {
            Bridge::StoreStateBeforeSimulation();
            Bridge::StartSimulation();
            Simulate(120);
            CustomShapes::UpdateManual();
            ends.push_back(joint.Position());
            EXPECT_GT(Distance(joint.Position(), hook), 0.1f);
            EXPECT_LT(Distance(joint.Position(), shape.m_Anchors.at(0)->Position()), 0.05f);
            Bridge::RevertToStateBeforeSimulation();
            CustomShapes::Restore();
            EndFrame();

            const CustomShapeProxy saved = CustomShapes::MakeProxy(shape);
            const auto exactly = [](Vector3 a, Vector3 b) { return a.x == b.x && a.y == b.y && a.z == b.z; };
            EXPECT_EQ(saved.m_Rot.z, record.m_Rot.z);
            ASSERT_EQ(saved.m_StaticPins.size(), 1u);
            EXPECT_TRUE(exactly(saved.m_StaticPins[0], axle));
            EXPECT_EQ(saved.m_DynamicAnchorGuids, std::vector<std::string>{"hook"});
            EXPECT_TRUE(exactly(BridgeJoints::MakeProxy(joint).m_Pos, hook));
            EXPECT_TRUE(exactly(ends.back(), ends.front()));
            EXPECT_EQ(BridgeEdges::m_Edges.size(), 1u);
        }
        CustomShapes::DestroyAll();
        EndFrame();
    }
}

TEST_F(CustomShapesTest, AShapeTravelsInAFileAndDamagedOnesStayOut) {
    CustomShapeProxy record = Slab();
    record.m_Color = engine::Color::FromBytes(200, 100, 0);
    const CustomShape& shape = Add(record);
    CustomShapes::OverrideColor(engine::Color::White());
    engine::CreateFolder(engine::PersistentPath(""));
    // Names can't leave the player's folder, so the slash is dropped.
    CustomShapes::Export(shape, "../slab");
    CustomShapes::Import("..slab");
    ASSERT_EQ(CustomShapes::m_Shapes.size(), 2u);
    EXPECT_EQ(CustomShapes::m_Shapes[1]->m_Color, record.m_Color);

    CustomShapes::Import("missing");
    record.m_Mass = NAN;
    CustomShapes::Deserialize({record, {}});
    EXPECT_EQ(TakeWarnings().size(), 3u);
    EXPECT_EQ(CustomShapes::m_Shapes.size(), 2u);
}
