/*
 * Checks whether a joint, road or box at the pointer would overlap solid things in the level. The
 * volumes are cached in two lists, one with terrain and one without, and Visualize rebuilds and
 * draws them while time stands still. Test checks its probe against these lists, whereas TestJS
 * gathers its own polygons from the scene. Both build their probe with FollowPointer and share the
 * road end that it remembers.
 */
#include "dev/probes/NodePlacementUtil.h"

#include <algorithm>

#include "dev/SceneViewer.h"
#include "dev/drawing/DebugColors.h"
#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "level/SandboxItemUtils.h"
#include "level/shapes/CustomShapeCollisionInfo.h"
#include "level/terrain/TerrainIsland.h"
#include "physics/glue/PlaceableCollisionInfo.h"
#include "physics/glue/TerrainCollisionInfo.h"
#include "physics/math/shapes/PolygonIntersection.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "streaming/PolygonDataUtil.h"

namespace KeloPhysics::GameplayUtils {

FIELDS_OF(NodePlacementUtil, visualize, updateFrequency, test, testJS, segmentLength, testBox,
          freezeMouseShape)

namespace {

void DrawProbe(const PolygonShape& probe, bool overlaps) {
    probe.DrawGizmos({}, overlaps ? Viewers::Colors::Red : Viewers::Colors::White);
}

}  // namespace

// Visualize must come first, because it empties the line queue and would wipe out the probes drawn
// by the two tests.
void NodePlacementUtil::Update() {
    Visualize();
    Test();
    TestJS();
}

// Appends to the lists, so without Clear before a second call each volume would be listed twice.
void NodePlacementUtil::Init() {
    CacheTerrainVolumes();
    CachePlaceableVolumes();
    CacheCustomShapeVolumes();
    CacheVehicleAndOtherVolumes();
}

void NodePlacementUtil::Clear() {
    shapes.clear();
    nonTerrainShapes.clear();
}

// Terrain goes into `shapes` alone, which is what sets the two lists apart.
void NodePlacementUtil::CacheTerrainVolumes() {
    for (const TerrainIsland* island : engine::Scene::FindAll<TerrainIsland>())
        if (auto* info = island->Object().GetBelow<Scene::TerrainCollisionInfo>(engine::InactiveToo))
            std::ranges::move(info->CreatePolygonShapes_ForBuildMode(island->m_Flipped),
                              std::back_inserter(shapes));
}

void NodePlacementUtil::CachePlaceableVolumes() {
    for (auto* info : engine::Scene::FindAll<Scene::PlaceableCollisionInfo>())
        AddToBothLists(info->CreatePolygonShapes_ForBuildMode());
}

void NodePlacementUtil::CacheCustomShapeVolumes() {
    for (auto* info : engine::Scene::FindAll<Scene::CustomShapeCollisionInfo>())
        AddToBothLists(info->CreatePolygonShapes_ForBuildMode());
}

// The solid shapes come from the vehicle's prefab, placed with the transform and the flip of the
// vehicle itself.
void NodePlacementUtil::CacheVehicleAndOtherVolumes() {
    for (const ::Vehicle* vehicle : Vehicles::m_Vehicles)
        AddToBothLists(SandboxItemUtils::SolidShapesOf(vehicle->m_PhysicsPrefab, vehicle->GetTransform(),
                                                       vehicle->m_Flipped));
}

void NodePlacementUtil::AddToBothLists(const std::vector<PolygonShape>& polygons) {
    for (auto* list : {&shapes, &nonTerrainShapes})
        list->insert(list->end(), polygons.begin(), polygons.end());
}

bool NodePlacementUtil::OverlapShape(const PolygonShape& overlapShape, bool testAgainstTerrain) const {
    return std::ranges::any_of(
        testAgainstTerrain ? shapes : nonTerrainShapes, [&](const PolygonShape& shape) {
            // A negative distance means overlap, so shapes that just touch do not count. The poses
            // stay empty because both shapes are in world coordinates already.
            return Kelo::Collide::PolygonIntersection::CalcClosestPoint({shape, {}, overlapShape, {}})
                       .distance < 0.0f;
        });
}

void NodePlacementUtil::Visualize() {
    constexpr float Never = std::numeric_limits<float>::max();
    // Resetting the timer here makes the lists fresh in the first frame after time is stopped
    // again.
    if (!visualize || engine::Time::Scale() != 0.0f) {
        timeSinceLastUpdate = Never;
        return;
    }
    // Must be read before the frame time is added. The exact comparison works because the marker
    // is assigned and not calculated.
    const bool isFirstUpdate = timeSinceLastUpdate == Never;
    // Scaled time would stand still here, as the scale is 0.
    timeSinceLastUpdate += engine::Time::UnscaledFrameTime();
    if (isFirstUpdate ||
        (updateFrequency != 0 && timeSinceLastUpdate > 1.0f / static_cast<float>(updateFrequency))) {
        Clear();
        Init();
        timeSinceLastUpdate = 0.0f;
    }
    // Cleared and refilled in each frame, or else the outlines would pile up while no step runs.
    Viewers::GlDrawer::Clear();
    for (const PolygonShape& shape : shapes) shape.DrawGizmos({});
}

// Returns the joint or road at the pointer, and stores the road's other end in `lastNodePosition`.
PolygonShape NodePlacementUtil::FollowPointer(Vec2 pointer, float radius) {
    // Without a length, the probe is a single joint.
    if (segmentLength <= 0.0f) {
        lastNodePosition = pointer;
        return PolygonShape::FromCircle(pointer, radius);
    }
    // The far end trails the pointer as if pulled on a rod: with length 2, an old end at (0, 0)
    // and the pointer at (3, 0), the new end is (1, 0). If both points coincide there is no
    // direction, and the road points up.
    const Vec2 behind = lastNodePosition - pointer;
    lastNodePosition =
        pointer + (behind.magnitude() > 1e-6f ? behind.normalized() : Vec2::up) * segmentLength;
    return PolygonShape::FromSegment(lastNodePosition, pointer, radius);
}

void NodePlacementUtil::Test() {
    if (!test) return;
    const bool isBox = segmentLength > 0.0f && testBox;
    // A frozen shape keeps its place but is still tested and drawn below.
    if (!freezeMouseShape) {
        const Vec2 pointer = SceneViewer::PointerInWorld();
        mouseShape = FollowPointer(pointer, 0.1f);
        // Replaces the road, but needs the far end that FollowPointer has just updated.
        if (isBox) {
            mouseShape = PolygonShape::FromRect((lastNodePosition + pointer) * 0.5f,
                                                CoordAbs(lastNodePosition - pointer));
            mouseShape.radius = 0.0f;
        }
    }
    // Empty until a shape has been made, for example if freezing was on from the start. Terrain
    // counts for boxes, but not for joints and roads.
    if (!mouseShape.verts.empty()) DrawProbe(mouseShape, OverlapShape(mouseShape, isBox));
}

void NodePlacementUtil::TestJS() {
    using namespace Kelo::PortToJS::PolygonDataUtil;
    if (!testJS) return;
    // Gathered anew in each frame, so this test does not depend on the cached lists.
    const auto polygons = GatherPolygonDataFromScene();
    const Vec2 pointer = SceneViewer::PointerInWorld();
    const PolygonShape probe = FollowPointer(pointer, ProbeRadius());
    // The length picks the check by the same rule by which FollowPointer picks the shape, so that
    // the drawn probe matches the tested one.
    DrawProbe(probe, segmentLength <= 0.0f
                         ? DoesNodeOverlapAnyShape(polygons, pointer)
                         : DoesRoadEdgeOverlapAnyShape(polygons, lastNodePosition, pointer));
}

}  // namespace KeloPhysics::GameplayUtils
