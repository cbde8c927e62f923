/*
 * Collects the level's objects at a screen point into one list sorted by kind, and uses it for
 * hovering, clicking and stepping through a stack. Each search first casts a ray against
 * colliders, then tests exact shapes at the same point in the world, and in the build state may
 * add flags and checkpoints. The front of the list is the item to pick. The list and the probe for
 * the shape tests are static and shared, so each search overwrites the result of the one before.
 * Touch input repeats the search around the finger, but only in frames where it goes down or up.
 */
#include <algorithm>
#include <array>

#include "bridge/joints/BridgeJoint.h"
#include "engine/picking/Picking.h"
#include "engine/picking/PolygonCollider2D.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Interface.h"
#include "foundation/GameStateManager.h"
#include "foundation/utils/UtilsLayers.h"
#include "input/GameInput.h"
#include "level/SandboxItem.h"
#include "level/SandboxItems.h"
#include "level/editor/SandboxInput.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/objects/FlyingObject.h"
#include "level/objects/FlyingObjects.h"
#include "level/objects/Rock.h"
#include "level/objects/Rocks.h"
#include "level/objects/SupportPillar.h"
#include "level/objects/SupportPillars.h"
#include "level/ramps/Ramp.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "sim/checkpoints/Checkpoint.h"
#include "sim/checkpoints/Checkpoints.h"
#include "sim/checkpoints/VehicleStopTrigger.h"
#include "sim/checkpoints/VehicleStopTriggers.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "ui/GameUI.h"
#include "ui/sandbox/Panel_SandboxMenu.h"
#include "ui/sandbox/events/EventEditor.h"
#include "view/Cameras.h"
#include "view/GameUIBase.h"
#include "view/UtilsPicking.h"

using engine::Ray;
using engine::Vector2;
using KeloPhysics::PolygonShape;

// The part of SandboxItems that finds and selects the object under the pointer.

namespace {

// The lower the result, the sooner this kind is picked where several objects overlap.
ptrdiff_t PriorityOf(SandboxItemType type) {
    using enum SandboxItemType;
    // The position in this array is the priority: ANCHOR gives 0, VEHICLE 3, TERRAIN 13. Moving an
    // entry changes what a click picks wherever the two kinds overlap.
    static constexpr std::array Kinds{ANCHOR,
                                      CHECKPOINT,
                                      VEHICLE_STOP_TRIGGER,
                                      VEHICLE,
                                      PLATFORM,
                                      RAMP,
                                      PILLAR,
                                      ROCK,
                                      SUPPORT_PILLAR,
                                      FLYING_OBJECT,
                                      CUSTOM_SHAPE,
                                      ZED_AXIS_VEHICLE,
                                      WATER,
                                      TERRAIN,
                                      HYDRAULICS_PHASE,
                                      VEHICLE_RESTART_PHASE};
    // A kind that isn't listed gives 16, the size of the array, and so sorts behind all listed
    // kinds.
    return std::find(Kinds.begin(), Kinds.end(), type) - Kinds.begin();
}

using Items = std::vector<SandboxItem*>;

// Collects the items under one point in `found`, sorted by PriorityOf. Each item is added once.
class PickedItems {
  public:
    // Keeps a reference to the caller's vector, which has to outlive this object, and drops what
    // an earlier search left in it.
    explicit PickedItems(Items& items) : found(items) { found.clear(); }

    // Accepts null, so the result of a search that found nothing can be passed on directly. The
    // item is looked up through the parents because a collider may sit on a child of the item's
    // object.
    void Add(const engine::Component* part) {
        SandboxItem* item = part ? part->Object().GetInParents<SandboxItem>() : nullptr;
        // The same item often arrives more than once, from several colliders or from both the ray
        // and the shape tests. Its first arrival decides its place.
        if (!item || std::ranges::find(found, item) != found.end()) return;
        // FindItemsAt reads this after the ray and shape tests, to decide whether flags and
        // checkpoints are searched at all.
        hasVehicle |= item->m_Type == SandboxItemType::VEHICLE;
        const auto comesAfter = [&](const SandboxItem* other) {
            return SandboxItems::SortBySandboxItemType(*item, *other) < 0;
        };
        // Goes in front of the first item of a later kind, and therefore behind items of its own
        // kind. With a rock and a terrain in the list, a second rock lands between them.
        found.insert(std::ranges::find_if(found, comesAfter), item);
    }

    // Adds all objects of one kind that overlap `probe`, the closest first.
    template <class Kinds, class Kind>
    void Add(const std::vector<Kind*>& all, Vector2 point, const PolygonShape& probe) {
        // The closest object has to go in first, because items of one kind keep the order in which
        // they are added. The loop below meets it again, and the check for duplicates drops it.
        Add(Kinds::GetClosestThatOverlapPolygonShape(point, probe));
        for (const Kind* object : all)
            if (object->Object().IsActiveInTree() && object->OverlapsPolygonShape(probe)) Add(object);
    }

    Items& found;
    bool hasVehicle = false;
};

// A tiny circle for overlap tests at the pointer. Its center is set before each test.
PolygonShape& PointerProbe() {
    // Built by the first call, which Init makes ahead of the first search.
    static PolygonShape probe = PolygonShape::FromCircle({}, 0.01f);
    return probe;
}

// Decides whether a collider hit by the ray is enough to pick its item. Kinds with a more exact
// test are turned down here, as their colliders also cover points beside the visible shape.
bool CountsAsHit(const engine::RayHit& hit) {
    const SandboxItem* item = hit.collider->Object().GetInParents<SandboxItem>();
    if (!item) return false;
    const engine::SceneObject& object = item->Object();
    // Anchors on custom shapes are edited with the tools of their shape.
    if (const auto* joint = object.Get<BridgeJoint>()) return joint->m_IsAnchor && !joint->IsDynamicAnchor();
    // A hit on the ramp's collider counts only where the point, moved to z = 0, lies on the ramp's
    // surface.
    if (const auto* ramp = object.Get<Ramp>()) return ramp->PointOnRampSurface({hit.point.XY(), 0.0f});
    // AddShapes finds vehicles, rocks and flying objects by their exact shapes.
    return !object.Get<Vehicle>() && !object.Get<Rock>() && !object.Get<FlyingObject>();
}

void AddColliders(PickedItems& picked, const Ray& ray) {
    uint32_t layers = Utils::SANDBOX_SELECT_MASK | Utils::VEHICLE_LAYER_MASK | Utils::SCENEGEO_LAYER_MASK |
                      Utils::JOINT_HOTSPOT_LAYER_MASK | Utils::WATER_LAYER_MASK;
    // These hot spots can be picked only in the sandbox state; in other states the ray ignores
    // their layer.
    if (GameStateManager::GetState() == GameState::SANDBOX)
        layers |= Utils::PICKUP_BY_VEHICLE_HOTSPOT_LAYER_MASK;
    std::array<engine::RayHit, SandboxItems::MAX_HOVER_RAYCAST_HITS> hits;
    // CastRay returns how many entries it has filled, and only those are read. One search handles
    // at most MAX_HOVER_RAYCAST_HITS of them.
    for (const engine::RayHit& hit : std::span(hits).first(engine::Picking::CastRay(ray, hits, layers)))
        if (CountsAsHit(hit)) picked.Add(hit.collider);
}

void AddShapes(PickedItems& picked, Vector2 point) {
    PolygonShape& probe = PointerProbe();
    // The circle's only vertex is its center, so this moves the probe and leaves its radius of
    // 0.01 alone.
    probe.verts[0] = {point.x, point.y};
    picked.Add<Vehicles>(Vehicles::m_Vehicles, point, probe);
    picked.Add<Rocks>(Rocks::m_Rocks, point, probe);
    picked.Add<SupportPillars>(SupportPillars::m_SupportPillars, point, probe);
    picked.Add<FlyingObjects>(FlyingObjects::m_FlyingObjects, point, probe);

    constexpr uint32_t Layers = Utils::VEHICLE_LAYER_MASK | Utils::SCENEGEO_LAYER_MASK;
    std::array<engine::PolygonCollider2D*, SandboxItems::MAX_HOVER_RAYCAST_HITS> flat{};
    // These hits don't go through CountsAsHit: the item of each outline found here is added.
    for (const auto* outline : std::span(flat).first(engine::Picking::CastRay(point, {}, flat, Layers)))
        picked.Add(outline);

    const auto& terrains = TerrainIslands::GetTerrainsThatOverlapPolygonShape(probe);
    // One terrain is enough, even where several overlap.
    if (!terrains.empty()) picked.Add(terrains.front());
}

// The result is valid only until the next call, which refills the same vector. Copy it to keep or
// change it.
const Items& FindItemsAt(Vector2 screenPos) {
    static Items found;  // static, so that it isn't allocated again in every frame
    const engine::Camera& camera = *Cameras::MainCamera();
    const Ray ray = camera.ScreenRay(screenPos);
    PickedItems picked(found);
    AddColliders(picked, ray);
    AddShapes(picked, camera.ScreenToWorld({screenPos, 0.0f}).XY());
    // Flags and checkpoints sort ahead of vehicles (2 and 1 against 3), so they would take the
    // click from a vehicle behind them. This has to come after AddShapes, which is what finds the
    // vehicles.
    if (GameStateManager::GetState() == GameState::BUILD && !picked.hasVehicle) {
        picked.Add(VehicleStopTriggers::CastRay(ray));
        picked.Add(Checkpoints::CastRay(ray));
    }
    return found;
}

SandboxItem* FindItemAt(Vector2 screenPos) {
    const Items& found = FindItemsAt(screenPos);
    return found.empty() ? nullptr : found.front();
}

// Finds the item closest to `tip` among those that are so small that a fingertip covers them. `reach` is the
// radius of the fingertip in pixels.
SandboxItem* FindNearestSmallItem(Vector2 tip, float reach) {
    const engine::Camera& camera = *Cameras::MainCamera();
    SandboxItem* nearest = nullptr;
    float minDistance = reach;
    for (SandboxItem* item : SandboxItems::m_Items) {
        const auto* joint = item->Object().Get<BridgeJoint>();
        // Only the first collider is measured. Items without one can't be found this way.
        const engine::Collider* body = item->m_Colliders.empty() ? nullptr : item->m_Colliders.front().Get();
        if (!body || (joint && joint->IsDynamicAnchor())) continue;
        const engine::Box box = body->WorldBounds();
        const Vector2 middle = camera.WorldToScreen(box.center).XY();
        // This is half the item's size on the screen, from its middle to a corner. With a reach of
        // 30 pixels, an item 40 pixels wide gives 20 and counts as small, while one 70 pixels wide
        // gives 35 and is skipped.
        const Vector2 size = camera.WorldToScreen(box.center + box.extents).XY() - middle;
        const float distance = Distance(middle, tip);
        // `minDistance` starts at `reach` and shrinks with each match, so items outside the
        // fingertip never qualify. Of two equally near items, the later one in m_Items wins.
        if (std::max(size.x, size.y) > reach || distance > minDistance) continue;
        nearest = item;
        minDistance = distance;
    }
    return nearest;
}

// False for null, so callers that negate the result have to check the pointer themselves.
bool IsTerrainOrWater(const SandboxItem* item) {
    return item && (item->m_Type == SandboxItemType::TERRAIN || item->m_Type == SandboxItemType::WATER);
}

// Finds what a finger at `tip` means: a small item near it, otherwise the item right below it, otherwise the
// first one on three circles around it. Terrain and water are chosen only if nothing else is near.
SandboxItem* FindItemBelowFinger(Vector2 tip, float reach) {
    if (SandboxItem* small = FindNearestSmallItem(tip, reach)) return small;
    SandboxItem* found = FindItemAt(tip);
    // The diagonals use 0.7 because (0.7, 0.7) has a length of about 0.99, which keeps all eight
    // points on nearly the same circle.
    constexpr Vector2 Directions[] = {{1.0f, 0.0f}, {-1.0f, 0.0f}, {0.0f, 1.0f},  {0.0f, -1.0f},
                                      {0.7f, 0.7f}, {-0.7f, 0.7f}, {0.7f, -0.7f}, {-0.7f, -0.7f}};
    // Goes from the inside out, so nearer items win: a reach of 30 gives circles of 10, 20 and 30
    // pixels. That is up to 24 more searches.
    for (const float distance : {reach / 3.0f, reach * 2.0f / 3.0f, reach})
        for (const Vector2 direction : Directions) {
            if (found && !IsTerrainOrWater(found)) return found;
            SandboxItem* near = FindItemAt(tip + direction * distance);
            // Water from a circle is taken only while nothing has been found, and terrain from a
            // circle is never taken. Terrain is returned only if it lies right below the tip.
            if (near && (!IsTerrainOrWater(near) || (!found && near->m_Type == SandboxItemType::WATER)))
                found = near;
        }
    return found;
}

// Toggles: an item that is already selected gets deselected. Callers that want a plain selection
// cancel the old one first.
void Select(SandboxItem& item) {
    if (SandboxSelectionSet::IsSelected(&item)) {
        SandboxSelectionSet::DeSelectItem(&item);
    } else {
        SandboxSelectionSet::SelectItem(&item);
        SandboxItems::MaybeSelectVehicleInEventEditor(item);
    }
    GameUI::m_Instance->m_SandboxMenu->MaybeActivateEditSubmenu();
}

}  // namespace

void SandboxItems::Init() {
    PointerProbe();
}

// Negative if `a` is picked before `b`, 0 for equal kinds. An anchor against terrain compares 0
// with 13 and gives -1.
int SandboxItems::SortBySandboxItemType(const SandboxItem& a, const SandboxItem& b) {
    const ptrdiff_t first = PriorityOf(a.m_Type), second = PriorityOf(b.m_Type);
    return (first > second) - (first < second);
}

SandboxItem* SandboxItems::GetItemUnderPos(Vector2 screenPos) {
    // Searching around the finger is slow, and the result matters only when the finger goes down or up. In
    // all other frames the exact point is enough.
    const bool chooses = engine::Input::MouseWentDown(0) || engine::Input::MouseWentUp(0);
    const float reach = chooses ? Utils::GetTouchRadius() : 0.0f;
    return reach > 0.0f ? FindItemBelowFinger(screenPos, reach) : FindItemAt(screenPos);
}

SandboxItem* SandboxItems::GetSelectedUnderPos(Vector2 screenPos) {
    const Items& found = FindItemsAt(screenPos);
    const auto isCandidate = [](const SandboxItem* item) {
        return SandboxSelectionSet::IsSelected(item) && !IsTerrainOrWater(item);
    };
    const auto selected = std::ranges::find_if(found, isCandidate);
    return selected == found.end() ? nullptr : *selected;
}

SandboxItem* SandboxItems::GetHoverItem() {
    if (SandboxInput::IsDragging()) return nullptr;
    if (engine::Input::IsFinger() && engine::Input::Touches().empty())
        return nullptr;  // no finger is on the screen
    SandboxItem* item = GetItemUnderPos(GameInput::GetMousePosition());
    // A locked item in front yields null; the search doesn't go on to the item behind it.
    return item && !item->IsLocked() && !engine::IsPointerOverInterface() ? item : nullptr;
}

SandboxItem* SandboxItems::TrySelectItem(Vector2 screenPos) {
    SandboxItem* item = GetItemUnderPos(screenPos);
    // A miss leaves the selection as it was.
    if (!item || !item->Object().IsActiveInTree()) return nullptr;
    if (GameUIBase::GetPointerMode() != PointerMode::SELECT_TOGGLE) SandboxSelectionSet::CancelSelection();
    Select(*item);
    // Returned even if Select has just deselected it in SELECT_TOGGLE mode, so the result tells
    // what was hit, not what is selected.
    return item;
}

void SandboxItems::SelectNextUnderPos(Vector2 screenPos) {
    const SandboxItem* selected = SandboxSelectionSet::GetSelectedItem();
    if (!selected) return;
    // A copy, because terrain and water are removed from it and the shared list can't be changed
    // here.
    Items found = FindItemsAt(screenPos);
    std::erase_if(found, IsTerrainOrWater);
    const auto own = std::ranges::find(found, selected);
    // With A, B and C in the list and B selected, C is next. After C, or if the selected item
    // isn't at this point, the search starts again from the front.
    const bool isLast = own == found.end() || own + 1 == found.end();
    SandboxItem* item = isLast ? GetItemUnderPos(screenPos) : own[1];
    // Keeps the selection if there is nothing else to go to.
    if (!item || item == selected || IsTerrainOrWater(item)) return;
    SandboxSelectionSet::CancelSelection();
    Select(*item);
}

void SandboxItems::MaybeSelectVehicleInEventEditor(SandboxItem& item) {
    if (item.m_Type == SandboxItemType::VEHICLE || item.m_Type == SandboxItemType::ZED_AXIS_VEHICLE)
        EventEditor::SelectIconMatchingGameObject(item.Object());
}
