#include "view/PointOfView.h"

#include <algorithm>
#include <cmath>

#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/core/Log.h"
#include "engine/math/Numbers.h"
#include "engine/picking/BoxCollider.h"
#include "engine/picking/PolygonCollider2D.h"
#include "engine/platform/Device.h"
#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"
#include "foundation/GameSettings.h"
#include "foundation/GameStateManager.h"
#include "level/SandboxItem.h"
#include "level/SandboxItemLabel.h"
#include "level/SandboxItems.h"
#include "level/objects/FlyingObject.h"
#include "level/objects/FlyingObjects.h"
#include "level/shapes/CustomShape.h"
#include "level/shapes/CustomShapes.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "sim/checkpoints/VehicleStopTrigger.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "sim/vehicles/ZedAxisVehicle.h"
#include "sim/vehicles/ZedAxisVehicles.h"
#include "sim/water/WaterBlock.h"
#include "sim/water/WaterBlocks.h"
#include "ui/GameUI.h"
#include "ui/build/bars/Panel_BottomBar.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "view/Bookends.h"
#include "view/Cameras.h"
#include "view/PointsOfView.h"

using engine::Box;
using engine::Quaternion;
using engine::Vector3;

namespace {

Box BoxAroundPoint(Vector3 point) {
    return {point, {0.05f, 0.05f, 0.05f}};
}

Vector3 FootOf(const TerrainIsland& terrain) {
    return terrain.GetTransform().Position() - Vector3(0.0f, terrain.m_HeightAdded);
}

float TopOfBottomBar() {
    return GameUI::m_Instance->m_BottomBar->m_BottomBarBackground->Corners()[1].y;
}

float BottomOfTopBar() {
    return GameUI::m_Instance->m_TopBar->Object().Get<engine::Element>()->Corners()[0].y;
}

float ScreenHeightOf(Vector3 point) {
    return Cameras::MainCamera()->WorldToScreen(point).y;
}

// Calls `measure` while the vehicle is at its starting position, because a run may have taken it far away.
template <class Measure>
void MeasureAtStart(const Vehicle& vehicle, Measure measure) {
    engine::Transform& pose = vehicle.GetTransform();
    const Vector3 pos = pose.Position();
    const Quaternion rot = pose.Rotation();
    pose.SetPositionAndRotation(vehicle.m_SpawnPos, vehicle.m_SpawnRot);
    measure();
    pose.SetPositionAndRotation(pos, rot);
}

// The upper ends of the labels above vehicles and flags. They count even while a run hides them.
std::vector<Vector3> TopsOfLabels() {
    std::vector<Vector3> tops;
    const auto add = [&](const auto& owner) {
        const SandboxItem* item = owner.m_SandboxItem;
        const engine::Collider* label = item && item->m_Label ? item->m_Label->m_Collider.Get() : nullptr;
        if (label) tops.push_back(label->Bounds().Max());
    };
    for (const Vehicle* vehicle : Vehicles::m_Vehicles)
        if (vehicle->Object().IsActiveInTree()) MeasureAtStart(*vehicle, [&] { add(*vehicle); });
    for (const VehicleStopTrigger* flag : VehicleStopTriggers::m_Triggers)
        if (flag->Object().IsActiveInTree()) add(*flag);
    return tops;
}

// Adds custom shapes, boats, planes and flying objects, at their positions before a run. Static custom shapes
// may reach down behind the bottom bar, as the banks do, so only their top counts.
void AddLevelObjectsToBoundsList(PointOfView::BoundsList& list) {
    for (const CustomShape* shape : CustomShapes::m_Shapes) {
        if (!shape->Object().IsActiveInTree()) continue;
        Box box = BoxAroundPoint(shape->m_SpawnPos);
        for (const engine::Vector2 corner : shape->m_PolygonCollider2D->m_Points)
            box.Include(shape->m_SpawnPos +
                        shape->m_SpawnRot * Scale(corner, shape->GetTransform().LocalScale()));
        list.push_back(shape->IsStatic() ? BoxAroundPoint({box.center.x, box.Max().y}) : box);
    }
    for (const ZedAxisVehicle* vehicle : ZedAxisVehicles::m_Vehicles) {
        const engine::Collider& bounds = *vehicle->m_BoxCollider;
        list.push_back(bounds.Bounds());
    }
    for (const FlyingObject* object : FlyingObjects::m_FlyingObjects)
        for (const auto* renderer : object->Object().GetAllBelow<engine::MeshRenderer>())
            list.push_back(renderer->WorldBounds());
}

// Tells how far a mesh's vertices lie from `origin` along an axis of the world. Moving the axis into the
// mesh's space once is faster than moving each vertex into the world.
class Axis {
  public:
    Axis(const engine::WorldMatrix& pose, Vector3 axis, Vector3 origin) {
        const auto along = [&](size_t i) {
            return Dot(axis, {pose.rows[0][i], pose.rows[1][i], pose.rows[2][i]});
        };
        m_Local = {along(0), along(1), along(2)};
        m_Start = along(3) - Dot(axis, origin);
    }
    float At(Vector3 vertex) const { return Dot(vertex, m_Local) + m_Start; }

  private:
    Vector3 m_Local;
    float m_Start;
};

// Returns the height of a mesh's highest vertex within the image's width, or `highest` if that is higher.
float MeshTop(const engine::MeshRenderer& renderer, const engine::Camera::View& view, float highest) {
    const Vector3 up = view.axes[1];
    const auto pose = engine::WorldMatrix::Of(renderer.GetTransform());
    const Box box = pose.BoundsOf(renderer.m_Mesh->bounds);
    const float reach = Dot(box.extents, {std::abs(up.x), std::abs(up.y), std::abs(up.z)});
    if (Dot(box.center - view.position, up) + reach < highest) return highest;
    const Axis upwards(pose, up, view.position), sideways(pose, view.axes[0], view.position);
    for (const Vector3 vertex : renderer.m_Mesh->vertices) {
        const float height = upwards.At(vertex);
        if (height > highest && std::abs(sideways.At(vertex)) < view.half.x) highest = height;
    }
    return highest;
}

// Returns how high the level's objects reach above the middle of the camera's image, in world units, or `min`
// if none reaches higher. `ofBanks` selects the terrains with all that stands on them, otherwise all other
// objects. Only what lies within the image's width counts.
float LevelTop(const engine::Camera::View& view, bool ofBanks, float min) {
    float highest = min;
    for (const SandboxItem* item : SandboxItems::m_Items) {
        using enum SandboxItemType;
        if (item->m_Type == VEHICLE || item->m_Type == ZED_AXIS_VEHICLE || item->m_Type == WATER) continue;
        if ((item->m_Type == TERRAIN) != ofBanks) continue;
        item->Object().VisitBelow<engine::MeshRenderer>([&](const engine::MeshRenderer& renderer) {
            if (renderer.IsActiveAndEnabled() && renderer.m_Mesh) highest = MeshTop(renderer, view, highest);
        });
    }
    return highest;
}

// Returns false when the camera is so far out that a float can't represent the step.
bool RaiseCamera(float step) {
    const Vector3 old = Cameras::MainTransform().Position();
    Cameras::MainTransform().SetPosition(old + Vector3(0.0f, step));
    return Cameras::MainTransform().Position().y != old.y;
}

// Moves the camera until the point is at the height `target` on the screen, in pixels. The number of steps is
// limited, because in a broken level that may never happen.
void RaiseCameraInSteps(float step, Vector3 point, float target) {
    constexpr int MaxSteps = 100000;
    for (int i = 0; i < MaxSteps && (ScreenHeightOf(point) - target) * step > 0.0f; i++)
        if (!RaiseCamera(step)) return;
}

}  // namespace

PointOfView::PointOfView(PointOfViewType type, Vector3 pivot, float yaw, float pitch, bool force_identity_rot)
    : m_Pivot(pivot), m_Type(type) {
    const Vector3 away =
        (Quaternion::FromEuler({pitch, yaw, 0.0f}) * Vector3(0.0f, 0.0f, -1.0f)).Normalized();
    m_Pos = m_DefaultPos = pivot + away * GameSettings::CamDistFromPivot();
    if (force_identity_rot)
        m_Pivot = m_Pos + Vector3(0.0f, 0.0f, GameSettings::CamDistFromPivot());
    else
        m_Rot = Quaternion::LookRotation(-away);
}

void PointOfView::CopyFrom(const PointOfView& source) {
    m_Pos = source.m_Pos;
    m_Pivot = source.m_Pivot;
    m_OrthographicsSize = source.m_OrthographicsSize;
    m_AspectRatio = source.m_AspectRatio;
}

void PointOfView::FrameObjects() {
    using enum PointOfViewType;
    const Vector3 oldPos = Cameras::MainTransform().Position();
    const Quaternion oldRot = Cameras::MainTransform().Rotation();
    const float oldSize = Cameras::GetOrthographicSize();
    const Vector3 oldPivot = PointsOfView::m_Pivot;
    PointsOfView::SetCameraImmediate(*this);
    PointsOfView::UpdatePivotBasedOnCamera();

    BoundsList list;
    AddVehiclesToBoundsList(list);
    AddVictoryFlagsToBoundsList(list);
    AddBookEndSpawnPointsToBoundsList(list);
    AddAnchorsToBoundsList(list);
    AdjustOrthographicSizeToFrameBounds(list);
    if (m_Type == BUILD || m_Type == SIM_CENTER) {
        AdjustCameraPositionToAnchorBookendsBuild();
        ZoomOutToShowLabels();
        AddLevelObjectsToBoundsList(list);
        MoveOutFromBehindBars(list);
    }
    if (m_Type == SIM_RIGHT || m_Type == SIM_LEFT) {
        AdjustCameraPositionToAnchorBookendsSim(m_Type);
        FrameTallObjects(list);
    }
    if (m_Type != BUILD_CUSTOM && m_Type != SIM_CUSTOM) {
        PointsOfView::UpdatePivotBasedOnCamera();
        m_Pivot = PointsOfView::m_Pivot;
    }
    m_Pos = Cameras::MainTransform().Position();
    m_OrthographicsSize = Cameras::GetOrthographicSize();
    m_AspectRatio = engine::Screen::Aspect();

    Cameras::MainTransform().SetPositionAndRotation(oldPos, oldRot);
    Cameras::SetOrthographicSize(oldSize);
    PointsOfView::m_Pivot = oldPivot;
}

void PointOfView::FrameScene() {
    const Vector3 oldPos = Cameras::MainTransform().Position();
    const Quaternion oldRot = Cameras::MainTransform().Rotation();
    PointsOfView::SetCameraImmediate(*this);
    PointsOfView::UpdatePivotBasedOnCamera();

    BoundsList list;
    AddBookendsToBounds(list);
    AdjustOrthographicSizeToFrameBounds(std::move(list));
    m_Pos = Cameras::MainTransform().Position();
    m_OrthographicsSize = Cameras::GetOrthographicSize();

    Cameras::MainTransform().SetPositionAndRotation(oldPos, oldRot);
}

void PointOfView::AdjustOrthographicSizeToFrameBounds(BoundsList list) const {
    const float maxSize = GameSettings::MaxOrthographicSize();
    float size = GameSettings::MinOrthographicSize();
    Cameras::MainTransform().SetPosition(m_DefaultPos);
    for (;; size = std::min(size + 0.2f, maxSize)) {
        Cameras::SetOrthographicSize(size);
        std::erase_if(list, BoundsInView);
        if (list.empty() || size >= maxSize) return;
    }
}

// Moves the camera vertically so that the foot of the right bank touches the bottom bar. On a wide screen it
// touches the edge of the screen, because there is no height to spare.
void PointOfView::AdjustCameraPositionToAnchorBookendsBuild() {
    const TerrainIsland* right = TerrainIslands::GetRightTerrain();
    if (!right) return engine::LogWarning("Could not find right terrain to anchor to bottom of screen");
    const Vector3 foot = FootOf(*right);
    const float target = engine::Screen::IsWide() ? 0.0f : TopOfBottomBar();
    const float height = ScreenHeightOf(foot);
    if (engine::Approximately(height, target)) return;
    const float direction = height > target ? 1.0f : -1.0f;
    RaiseCameraInSteps(0.01f * direction, foot, target);
    // The last step went beyond the target.
    RaiseCamera(-0.015f * direction);
}

// On a wide screen, the labels above vehicles and flags on a high bank may lie behind the top bar. Zooms out
// until all of them are visible.
void PointOfView::ZoomOutToShowLabels() {
    const float top = BottomOfTopBar(), maxSize = GameSettings::MaxOrthographicSize();
    const std::vector<Vector3> tops = TopsOfLabels();
    const auto isCovered = [top](Vector3 label) { return ScreenHeightOf(label) > top; };
    while (Cameras::GetOrthographicSize() < maxSize && std::ranges::any_of(tops, isCovered)) {
        Cameras::SetOrthographicSize(std::min(Cameras::GetOrthographicSize() + 0.2f, maxSize));
        AdjustCameraPositionToAnchorBookendsBuild();
    }
}

// Moves the camera up or down when one of the bars covers boxes of the list, labels or anchors. It moves as
// little as possible, and not so far that the other bar covers something. On a phone, where trays of tools
// are large, it also moves anchors out from behind them, and zooms out if there is no room for that.
void PointOfView::MoveOutFromBehindBars(const BoundsList& list) {
    constexpr float Gap = 0.15f;
    const float pixel = Cameras::MainCamera()->PixelSize(GameSettings::CamDistFromPivot());
    const float bottom = TopOfBottomBar(), top = BottomOfTopBar();
    const float trays = engine::Device::IsPhone() ? Panel_BottomBar::TopOfTrays() : bottom;
    // How far boxes reach behind the bars, in pixels; negative when they don't.
    float below = -top, above = -top, belowTrays = -top;
    for (const Box& box : list) {
        below = std::max(below, bottom - ScreenHeightOf(box.Min()));
        above = std::max(above, ScreenHeightOf(box.Max()) - top);
    }
    for (const Vector3 label : TopsOfLabels()) above = std::max(above, ScreenHeightOf(label) - top);
    for (const BridgeJoint* joint : BridgeJoints::m_Joints) {
        if (!joint->m_IsAnchor || !joint->IsActive()) continue;
        // the whole area where the anchor can be pressed
        const float height = ScreenHeightOf(joint->Position()), radius = joint->HOTSPOT_RADIUS / pixel;
        below = std::max(below, bottom - height + radius);
        belowTrays = std::max(belowTrays, trays - height + radius);
        above = std::max(above, height + radius - top);
    }
    const float size = Cameras::GetOrthographicSize(), maxSize = GameSettings::MaxOrthographicSize();
    const bool fits = std::max(belowTrays, above) <= 0.0f || (belowTrays + above) * pixel + Gap <= 0.0f;
    if (engine::Device::IsPhone() && !fits && size < maxSize) {
        Cameras::SetOrthographicSize(std::min(size + 0.2f, maxSize));
        return MoveOutFromBehindBars(list);
    }
    const float low = std::max(below, belowTrays);
    if (low > 0.0f && above < 0.0f) RaiseCamera(-std::min(low * pixel + Gap, -above * pixel));
    if (above > 0.0f && below < 0.0f) RaiseCamera(std::min(above * pixel + Gap, -below * pixel));
}

// Raises the camera until the front corner of the near bank is at most a little above the bottom bar.
void PointOfView::AdjustCameraPositionToAnchorBookendsSim(PointOfViewType povType) {
    constexpr float Step = 0.2f;
    const auto ends =
        Bookends::Find("Could not find left and right terrains in AdjustCameraPositionToAnchorBookendsSim");
    if (!ends) return;
    const Vector3 corner(FootOf(povType == PointOfViewType::SIM_LEFT ? ends->left : ends->right).XY(),
                         ZedAxisVehicles::TERRAIN_END_EDGEZ);
    const float target = 1.2f * TopOfBottomBar(), height = ScreenHeightOf(corner);
    if (height < target || engine::Approximately(height, target)) return;
    RaiseCameraInSteps(Step, corner, target);
    // The last step went beyond the target.
    RaiseCamera(-Step);
}

// Moves the camera so that a run is worth watching. The water into which a vehicle may fall is in the
// picture, as are the boxes of the list. Balloons, machines and other things in the air reach no higher than
// the top bar, for which wide screens zoom out. Where there is room left, the scenery of the banks gets it.
void PointOfView::FrameTallObjects(const BoundsList& list) const {
    constexpr float Margin = 1.0f, GapBelowBar = 0.15f;
    if (GameUI::m_DisableHud || GameStateManager::GetState() == GameState::MAIN_MENU) return;
    const engine::Camera::View view = Cameras::MainCamera()->GetView();
    const Vector3 up = view.axes[1];
    const float half = view.half.y, middle = Dot(m_DefaultPos - view.position, up);
    const float top = (2.0f * BottomOfTopBar() / engine::Screen::Size().y - 1.0f) * half - GapBelowBar;
    const auto heightOf = [&](Vector3 point) { return Dot(point - view.position, up); };
    float lowest = half, highest = -half;
    for (const Box& box : list) {
        lowest = std::min(lowest, heightOf(box.Min()));
        highest = std::max(highest, heightOf(box.Max()));
    }
    // The water's end at the near bank is the lowest in the picture.
    for (const WaterBlock* water : WaterBlocks::m_WaterBlocks)
        for (const float side : {-0.5f, 0.5f})
            if (water->Object().IsActiveInTree())
                lowest = std::min(
                    lowest,
                    heightOf({water->GetTransform().Position().x + side * water->m_Width, water->m_Height}));
    float maxRise = lowest + half - Margin;
    // The level's middle may sink below the image's middle by 0.36 of the half height for the sake of the
    // banks' scenery, and by 0.5 of it for other objects.
    const float riseForBanks = std::min(LevelTop(view, true, top) - top, middle + 0.36f * half);
    const float riseForOthers = std::min(LevelTop(view, false, top) - top, middle + 0.5f * half);
    const float wantedRise = std::max(riseForOthers, std::min(highest - top, 0.0f));
    if (wantedRise > maxRise) {
        const float wider = (wantedRise - maxRise) / (half + top);
        Cameras::SetOrthographicSize(Cameras::GetOrthographicSize() * (1.0f + wider));
        maxRise += wider * half;
    }
    RaiseCamera(std::min(std::max({riseForBanks, riseForOthers, 0.0f}), maxRise) / up.y);
}

engine::Rect PointOfView::ScreenRectBetweenBars() {
    return engine::Rect::FromCorners({0.0f, TopOfBottomBar()}, {engine::Screen::Size().x, BottomOfTopBar()});
}

bool PointOfView::BoundsInView(const Box& bounds) {
    constexpr float Margin = 1.5f;  // metres around each box
    const float x = bounds.extents.x + Margin, y = bounds.extents.y + Margin;
    const auto isVisible = [&](float right, float up) {
        return WorldPosVisible(bounds.center + Vector3(right, up));
    };
    return isVisible(-x, y) && isVisible(x, y) && isVisible(x, -y) && isVisible(-x, -y);
}

bool PointOfView::WorldPosVisible(Vector3 pos) {
    return ScreenPosVisible(Cameras::MainCamera()->WorldToScreen(pos).XY());
}

bool PointOfView::ScreenPosVisible(engine::Vector2 screenPos) {
    return engine::Rect::FromCorners({}, engine::Screen::Size()).Contains(screenPos);
}

void PointOfView::AddVehiclesToBoundsList(BoundsList& list) {
    for (const Vehicle* vehicle : Vehicles::m_Vehicles)
        if (vehicle->Object().IsActiveInTree())
            MeasureAtStart(*vehicle, [&] { list.push_back(vehicle->ComputeBounds()); });
}

void PointOfView::AddVictoryFlagsToBoundsList(BoundsList& list) {
    for (const VehicleStopTrigger* flag : VehicleStopTriggers::m_Triggers)
        if (flag->Object().IsActiveInTree()) list.push_back(flag->m_Collider->WorldBounds());
}

void PointOfView::AddBookEndSpawnPointsToBoundsList(BoundsList& list) {
    const auto points =
        Bookends::FindSpawnPoints("Could not find left and right terrains to determine camera bounds");
    if (points) list.insert(list.end(), {BoxAroundPoint(points->first), BoxAroundPoint(points->second)});
}

void PointOfView::AddAnchorsToBoundsList(BoundsList& list) {
    for (const BridgeJoint* joint : BridgeJoints::m_Joints)
        if (joint->m_IsAnchor && joint->Object().IsActiveInTree())
            list.push_back(BoxAroundPoint(joint->Position()));
}

void PointOfView::AddAllJointsToBoundsList_UsedByOrsel(BoundsList& list) {
    for (const BridgeJoint* joint : BridgeJoints::m_Joints)
        if (joint->Object().IsActiveInTree()) list.push_back(BoxAroundPoint(joint->Position()));
}

void PointOfView::AddBookendsToBounds(BoundsList& list) {
    const auto ends = Bookends::Find("Could not find left and right terrains");
    if (!ends) return;
    Box& all = list.emplace_back();
    for (const TerrainIsland* terrain : {&ends->right, &ends->left})
        for (const auto* renderer : terrain->Object().GetAllBelow<engine::MeshRenderer>())
            all.Include(renderer->WorldBounds());
}
