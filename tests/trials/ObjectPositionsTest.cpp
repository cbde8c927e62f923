#include <algorithm>
#include <cmath>
#include <map>
#include <set>
#include <sstream>

#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/content/Content.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Json.h"
#include "engine/platform/Device.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/DropDown.h"
#include "engine/ui/controls/TextField.h"
#include "engine/ui/controls/Toggle.h"
#include "foundation/Localize.h"
#include "foundation/ValueText.h"
#include "foundation/utils/UtilsFormat.h"
#include "game/GameStateSandbox.h"
#include "input/Bindings.h"
#include "level/SandboxItems.h"
#include "level/ramps/Ramp.h"
#include "level/ramps/Ramps.h"
#include "level/ramps/SplineControlPoint.h"
#include "level/shapes/CustomShape.h"
#include "level/terrain/CarriedItems.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "level/themes/Theme.h"
#include "physics/math/shapes/PolygonUtil.h"
#include "sim/checkpoints/Checkpoint.h"
#include "sim/checkpoints/VehicleStopTrigger.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/ZedAxisVehicle.h"
#include "sim/vehicles/ZedAxisVehicles.h"
#include "sim/water/WaterBlocks.h"
#include "tests/trials/LevelComparison.h"
#include "tests/trials/RandomEdits.h"
#include "tests/trials/Trial.h"
#include "ui/sandbox/Panel_SandboxMenu.h"
#include "ui/sandbox/create/SandboxCreateObjectListener.h"
#include "ui/sandbox/fields/SandboxInputField.h"
#include "ui/sandbox/fields/SandboxProperty.h"
#include "view/GameUIBase.h"
#include "view/UtilsPicking.h"

using namespace engine;
using enum SandboxItemType;

namespace {

// Drops, drags, types, copies, deletes, undoes and redoes every kind of object, and compares the place of
// each with where it was put. Only a vehicle that is let go in the ground, or just above it, may come to
// stand on it. Ground that rises or sinks may carry others along, and water its boats.
class ObjectPositions : public RandomEdits {
  protected:
    using Items = std::vector<SandboxItem*>;
    using Points = std::map<std::string, Vector2>;

    // Undo knows anchors by another id than all other objects.
    static std::string IdOf(const SandboxItem& item) {
        const auto* anchor = item.Object().Get<BridgeJoint>();
        return NameOf(item.m_Type) + " " + (anchor ? anchor->m_Guid : item.m_UndoGuid);
    }
    // Water only has a level, which its left bank remembers while the other bank is too low for it.
    static Vector2 PointOf(const SandboxItem& item) {
        const auto* water = item.Object().Get<WaterBlock>();
        if (!water) return PositionOf(item);
        const TerrainIsland* bank = water->m_LeftTerrain;
        const float given = bank ? bank->m_RightEdgeWaterHeight : 0.0f;
        return {0.0f, given > water->m_Height ? given : water->m_Height};
    }
    // The points of a ramp and the corners, pins and anchors of a shape.
    static std::vector<const Component*> HandlesOf(const SandboxItem& item) {
        std::vector<const Component*> handles;
        const auto add = [&](const auto& list) { handles.insert(handles.end(), list.begin(), list.end()); };
        if (const auto* ramp = item.Object().Get<Ramp>()) add(ramp->m_ControlPoints);
        if (const auto* shape = item.Object().Get<CustomShape>()) {
            add(shape->m_Verts);
            add(shape->m_Pins);
            add(shape->m_Anchors);
        }
        return handles;
    }
    // Handles have the id of their object, with a number.
    static Points RecordPoints() {
        Points points;
        for (const SandboxItem* item : SandboxItems::m_Items) {
            if (item->m_Type == HYDRAULICS_PHASE || item->m_Type == VEHICLE_RESTART_PHASE) continue;
            points[IdOf(*item)] = PointOf(*item);
            int number = 0;
            for (const Component* handle : HandlesOf(*item))
                points[IdOf(*item) + " #" + std::to_string(number++)] = PositionOf(*handle);
        }
        return points;
    }
    static bool IsNear(Vector2 a, Vector2 b, float tolerance = 0.002f) {
        return std::fabs(a.x - b.x) <= tolerance && std::fabs(a.y - b.y) <= tolerance;
    }
    static bool IsOnTheWay(Vector2 part, Vector2 whole, float tolerance) {
        const Vector2 middle = whole * 0.5f, reach(std::fabs(middle.x), std::fabs(middle.y));
        return std::fabs(part.x - middle.x) <= reach.x + tolerance &&
               std::fabs(part.y - middle.y) <= reach.y + tolerance;
    }
    // If an anchor has landed on a joint of the bridge, that joint is the anchor now.
    static bool HasBecomeJoint(const std::string& id) {
        return std::ranges::any_of(BridgeJoints::m_Joints, [&](const BridgeJoint* joint) {
            const BridgeJoint* other = BridgeJoints::FindClosestJoint(PositionOf(*joint));
            return id == "ANCHOR " + joint->m_Guid && !joint->IsActive() && other && other->m_IsAnchor &&
                   IsNear(PositionOf(*other), PositionOf(*joint));
        });
    }
    static void Expect(const Points& expected) {
        const Points found = RecordPoints();
        for (const auto& [id, point] : expected) {
            const auto own = found.find(id);
            if (own == found.end() && HasBecomeJoint(id)) continue;
            if (own == found.end())
                ADD_FAILURE() << id << " is gone";
            else
                EXPECT_TRUE(IsNear(own->second, point))
                    << id << " is at " << ValueText(own->second) << ", not " << ValueText(point);
        }
    }

    // Anchors of a custom shape move with it, and nothing locked is dragged. Water that its banks hold down
    // isn't where it was put.
    Items SomeItems(size_t count) {
        Items items = SandboxItems::m_Items;
        const Points points = RecordPoints();
        std::erase_if(items, [&](const SandboxItem* item) {
            const auto* anchor = item->Object().Get<BridgeJoint>();
            const auto* water = item->Object().Get<WaterBlock>();
            return !points.contains(IdOf(*item)) || item->IsLocked() ||
                   (anchor && anchor->IsDynamicAnchor()) || (water && PointOf(*item).y != water->m_Height);
        });
        while (items.size() > count)
            items.erase(items.begin() + static_cast<ptrdiff_t>(m_Random.Below(items.size())));
        return items;
    }
    static bool IsSidewaysOnly(const SandboxItem& item) {
        return item.m_Type == ROCK || item.m_Type == SUPPORT_PILLAR;
    }
    // Calls `act` with the position of the item, of each of its handles, and of each anchor on it.
    template <class Action>
    static void ForEachPart(Points& points, const SandboxItem& item, const Action& act) {
        for (auto& [id, point] : points)
            if ((id + " #").starts_with(IdOf(item) + " #")) act(id, point);
        for (const Component* handle : HandlesOf(item))
            if (const auto* own = handle->Object().Get<CustomShapeAnchor>())
                if (const BridgeJoint* anchor = own->FindBridgeJoint()) {
                    // Unknown if it was a joint of the bridge until the shape's anchor landed on it.
                    const auto known = points.find(IdOf(*anchor->m_SandboxItem));
                    if (known != points.end()) act(known->first, known->second);
                }
    }
    // Notes that the item has been moved by `shift`, together with all that is on it.
    static void Shift(Points& points, const SandboxItem& item, Vector2 shift) {
        ForEachPart(points, item, [&](const std::string&, Vector2& point) { point += shift; });
    }

    static bool IsJointOrPillar(const SandboxItem* item) {
        return item->m_Type == ANCHOR || item->m_Type == CUSTOM_SHAPE || item->m_Type == SUPPORT_PILLAR;
    }
    // Whether something keeps it from going all the way, by which all of `items` are dragged: anchors stop
    // before others, ground and water at their limits.
    static bool IsHindered(const SandboxItem& item, const Items& items, Vector2 shift) {
        const auto comesAlong = [&](const Component* thing) {
            const auto* shape = thing->Object().GetInParents<CustomShape>();
            return std::ranges::any_of(items, [&](const SandboxItem* one) {
                return &one->Object() == &thing->Object() || (shape && &one->Object() == &shape->Object());
            });
        };
        const Vector2 target = PositionOf(item) + shift;
        if (const auto* ground = item.Object().Get<TerrainIsland>()) {
            const TerrainIsland* other =
                ground->m_Flipped ? TerrainIslands::GetLeftTerrain() : TerrainIslands::GetRightTerrain();
            const float gap =
                ground->m_Flipped ? target.x - PositionOf(*other).x : PositionOf(*other).x - target.x;
            const bool isOutside = gap < 0.0f || gap > TerrainIslands::MAX_BOOKEND_SEPARATION();
            return target.y < 0.0f || target.y > TerrainIslands::MAX_HEIGHT() ||
                   (ground->IsBookend() && !comesAlong(other) && isOutside);
        }
        if (const auto* water = item.Object().Get<WaterBlock>()) {
            if (!water->WasInGap()) return true;  // the drag has closed it
            const float level = water->m_Height + shift.y;
            const auto isLow = [&](const TerrainIsland* bank) {
                return !comesAlong(bank) && level > WaterBlock::GetMaxHeightBeside(*bank);
            };
            return level < WaterBlocks::MIN_HEIGHT || isLow(water->m_LeftTerrain) ||
                   isLow(water->m_RightTerrain);
        }
        // The joints of the bridge follow their anchors, and ground that is dragged takes others up or down.
        const auto isInTheWay = [&](const BridgeJoint* own) {
            if (!own->IsActive() || (own->m_IsAnchor && !comesAlong(own))) return false;
            return std::ranges::any_of(BridgeJoints::m_Joints, [&](const BridgeJoint* other) {
                const Vector2 apart = PositionOf(*own) + shift - PositionOf(*other);
                return other->IsActive() && other != own && !comesAlong(other) &&
                       (Distance(apart, {}) < 0.65f ||
                        (ChangesLand(items) && Distance(apart, {0.0f, shift.y}) < 0.65f));
            });
        };
        return !item.Object().GetAllBelow<BridgeJoint>().empty() &&
               std::ranges::any_of(BridgeJoints::m_Joints, isInTheWay);
    }

    // Whether it is a vehicle that would be in the ground there.
    static bool IsStuckAt(const SandboxItem& item, Vector2 point) {
        auto* vehicle = item.Object().Get<Vehicle>();
        if (!vehicle) return false;
        const Vector3 stand = item.GetTransform().Position();
        item.GetTransform().SetPosition(point);
        vehicle->UpdatePolygonShapes();
        const bool isStuck = vehicle->IsInGround();
        item.GetTransform().SetPosition(stand);
        vehicle->UpdatePolygonShapes();
        return isStuck;
    }
    // A vehicle in the ground is lifted straight up, and no further than out of it.
    static void RaiseOutOfGround(Points& points, const SandboxItem& item) {
        Vector2& point = points[IdOf(item)];
        while (IsStuckAt(item, point)) point.y += 0.25f;
    }
    // One that is dropped alone just above the ground stands on it, if nothing is between.
    static void AllowStandingOnGround(Points& points, const SandboxItem& item) {
        RaiseOutOfGround(points, item);
        Vector2& point = points[IdOf(item)];
        const Vector2 found = PositionOf(item);
        const float gap = point.y - found.y;
        if (gap > 0.2f && gap < 0.6f && IsStuckAt(item, found - Vector2(0.0f, 0.25f))) point.y = found.y;
    }
    // A group can be dragged down until one of its vehicles stands on the ground.
    static Vector2 AboveGround(const Points& points, Items items, Vector2 shift) {
        if (items.size() == 1 || std::ranges::count(items, TERRAIN, &SandboxItem::m_Type) > 0) return shift;
        const auto isStuck = [&](const SandboxItem* item) {
            return IsStuckAt(*item, points.at(IdOf(*item)) + shift);
        };
        std::erase_if(items,
                      [&](const SandboxItem* item) { return IsStuckAt(*item, points.at(IdOf(*item))); });
        while (shift.y < 0.0f && std::ranges::any_of(items, isStuck))
            shift.y = std::min(shift.y + 0.25f, 0.0f);
        return shift;
    }
    static const WaterBlock* WaterBelow(Vector2 point) {
        return WaterBlocks::GetWaterBlockThatIntersectsVerticalLine(point.x);
    }
    static std::set<std::string> BoatsAfloat() {
        std::set<std::string> ids;
        for (const ZedAxisVehicle* vehicle : ZedAxisVehicles::m_Vehicles) {
            const Vector2 point = PositionOf(*vehicle);
            const WaterBlock* water = WaterBelow(point);
            if (vehicle->m_Type == ZedAxisVehicleType::BOAT && water &&
                IsNear(point, {point.x, water->m_Height}, 0.0f))
                ids.insert(IdOf(*vehicle->m_SandboxItem));
        }
        return ids;
    }
    // After ground or water has been edited, accepts that others have gone with it, and that gaps without
    // room for water have none. Boats that floated have to be on their water.
    void AllowFollowing(Points& points, const Items& edited, Vector2 shift) {
        if (ChangesLand(edited)) FollowLand(points, edited, shift);
    }
    static bool ChangesLand(const Items& items) {
        return std::ranges::any_of(
            items, [](const SandboxItem* item) { return item->m_Type == TERRAIN || item->m_Type == WATER; });
    }
    void FollowLand(Points& points, const Items& edited, Vector2 shift) {
        const Points found = RecordPoints();
        std::erase_if(points, [&](const auto& one) {
            return one.first.starts_with("WATER") && !found.contains(one.first);
        });
        for (const SandboxItem* item : SandboxItems::m_Items) {
            const auto own = points.find(IdOf(*item));
            if (own == points.end() || std::ranges::count(edited, item)) continue;
            const Vector2 spot = PointOf(*item);
            const bool standsOnGround =
                item->m_Type != TERRAIN && item->m_Type != WATER && item->m_Type != ZED_AXIS_VEHICLE;
            if (standsOnGround && IsNear(spot, own->second + shift))
                Shift(points, *item, shift);
            else if (standsOnGround && IsNear(spot, own->second + Vector2(shift.x, 0.0f)))
                Shift(points, *item, {shift.x, 0.0f});  // it hangs at the side of the ground
            else if (item->m_Type == ANCHOR && TerrainIslands::FindAtX(spot.x))
                own->second = spot;  // the bridge had held it back, and it is on its ground again
            // Water may also come back to a boat that it had left.
            const WaterBlock* water = item->m_Type == ZED_AXIS_VEHICLE ? WaterBelow(spot) : nullptr;
            if (water && (m_Afloat.contains(own->first) || spot.y == water->m_Height))
                own->second.y = water->m_Height;
        }
    }

    // Drags any picture out of the trays, or only clicks on it.
    void Drop(Points& points) {
        const auto tiles = Ui().Object().GetAllBelow<SandboxCreateObjectListener>(InactiveToo);
        const SandboxCreateObjectListener& listener = *tiles[m_Random.Below(tiles.size())];
        const bool drives = listener.m_Category == VEHICLE || listener.m_Category == ZED_AXIS_VEHICLE;
        const std::string tile = (drives ? "Vehicles/" : "Objects/") + listener.Object().name;
        const float x = m_Random.Next(), y = m_Random.Next();
        const Vector2 at = GameUIBase::SnapPosToGrid(Cameras::MainTransform().Position() +
                                                     Vector3(6.0f * x - 2.0f, 3.0f * y))
                               .XY();
        const bool isDragged = !OneIn(4);
        m_Edits += (isDragged ? "\ndrop " : "\nclick ") + tile + " at " + ValueText(at);
        PointAtTile(tile);
        Driver::UseFinger(OneIn(3));
        Driver::Press();
        if (isDragged) PointAt(at);
        const bool isOverInterface = GameUI::IsPointerOverGameObject();  // then it gets its usual place
        Driver::Release();
        Driver::UseFinger(false);
        Driver::RunSeconds(0.5);  // otherwise a press in the same place is the second half of a double click
        GameUI::CloseSandboxDropdownPanels();
        SandboxItem* item = Selection::GetSelectedItem();
        if (!item) return;
        if (isOverInterface) return AllowFollowing(points, {item}, {});
        // Vehicles stand slightly above the grid's lines.
        Vector2& point = points[IdOf(*item)] = item->SnapPosToGrid(at).XY();
        if (IsSidewaysOnly(*item)) point.y = 0.0f;
        if (item->m_Type == TERRAIN)
            point.y = std::clamp(at.y - TerrainIslands::DEFAULT_HEIGHT, 0.0f, TerrainIslands::MAX_HEIGHT());
        AllowStandingOnGround(points, *item);
        if (!item->TargetPosIsValid(at))
            point = PositionOf(*item);  // an anchor that has stopped before others
        AllowFollowing(points, {item}, {});
    }

    // The first one shows how far all have been dragged, so it should be one that goes anywhere.
    Items SelectSome() {
        Items items = SomeItems(OneIn(2) ? 1 : 1 + m_Random.Below(8));
        std::ranges::stable_partition(
            items, [](const SandboxItem* item) { return !IsSidewaysOnly(*item) && item->m_Type != WATER; });
        Selection::CancelSelection();
        for (SandboxItem* item : items) Selection::SelectItem(item);
        if (items.size() > 1)
            for (SandboxItem* item : SandboxItems::m_Items)
                if (item->IsLocked()) Selection::SelectItem(item);  // stays all the same
        Driver::RunFrames(2);
        return items;
    }
    // Presses at `from`, and lets go at `to`. On the way, the pointer strays `detours` times, and the wheel
    // may be turned and keys be struck. Returns how far the item has moved before the pointer lets go.
    Vector2 Pull(const SandboxItem& item, Vector2 from, Vector2 to, size_t detours) {
        const Vector2 before = PointOf(item);
        // A finger can't drag by less than that, and prefers other things to the ground.
        const bool isGround = item.m_Type == TERRAIN || item.m_Type == WATER;
        Driver::UseFinger(Distance(from, to) > 1.0f && !isGround && OneIn(3));
        PointAt(from);
        Driver::Press();
        for (size_t i = 0; i < detours; i++) {
            const float x = m_Random.Next(), y = m_Random.Next();
            PointAt(from + Vector2(8.0f * x, 4.0f * y));
            if (OneIn(4)) Input::ReportWheel(OneIn(2) ? 1.0f : -1.0f);
            static constexpr KeyCode Keys[] = {KeyCode::LeftArrow, KeyCode::UpArrow, KeyCode::LeftShift,
                                               LetterKey('X'), LetterKey('C')};
            const bool isFree = std::ranges::none_of(Keys, Input::IsHeld);
            const size_t choice = m_Random.Below(isFree ? 8 : 2);
            WhileHolding(choice < std::size(Keys) ? Keys[choice] : KeyCode::None,
                         [] { Driver::RunFrames(3); });
        }
        PointAt(from + (to - from) * 0.5f);
        // A finger lets go where it has just rested, so this forgets the last place to which it strayed.
        if (detours > 0 && Input::IsFinger()) Driver::RunFrames(12);
        PointAt(to);
        const Vector2 moved = PointOf(item) - before;
        Driver::Release();
        Driver::UseFinger(false);
        return moved;
    }

    // The view may still go to copies, or to what was let go behind the interface.
    static void LookAtRest(const SandboxItem& item) {
        if (GameStateSandbox::m_RemainingPan != Vector2()) Settle();
        LookAt(item);
    }
    void DragSome(Points& points) {
        const Items items = SelectSome();
        if (items.empty()) return;
        const SandboxItem& first = *items[0];
        LookAtRest(first);
        const auto grip = FindGrip(first);
        if (!grip) return;
        const auto squares = [&](size_t most) {
            return 0.25f * (static_cast<float>(m_Random.Below(2 * most + 1)) - static_cast<float>(most));
        };
        Vector2 shift(squares(60), squares(36));
        static constexpr KeyCode Keys[] = {KeyCode::LeftShift, LetterKey('X'), LetterKey('C')};
        const size_t choice = m_Random.Below(12);
        const KeyCode key = choice < std::size(Keys) ? Keys[choice] : KeyCode::None;
        const bool isOffGrid = key == Keys[0];
        if (isOffGrid) shift += Vector2(0.1f, 0.1f);
        if (IsSidewaysOnly(first)) shift.y = 0.0f;
        if (first.m_Type == WATER) shift.x = 0.0f;
        const Vector2 from = Utils::GetWorldPointFromScreenPos(*grip).XY(), to = from + shift;
        if (key == Keys[1] && (first.m_Type != WATER || items.size() > 1)) shift.y = 0.0f;
        if (key == Keys[2]) shift.x = 0.0f;
        m_Edits += "\ndrag " + std::to_string(items.size()) + " with " + IdOf(first) + " by " +
                   ValueText(shift) + " and key " + std::to_string(choice);
        const size_t steps = Steps();
        // The height of ground and water is always on the grid.
        const bool isOnGrid = items.size() > 1 && ChangesLand(items);
        const Vector2 asked(shift.x, isOnGrid ? 0.25f * std::trunc(4.004f * shift.y) : shift.y);
        const Vector2 whole = key == Keys[1] ? asked : AboveGround(points, items, asked);
        const bool isHindered = std::ranges::any_of(
            items, [&](const SandboxItem* item) { return IsHindered(*item, items, whole); });
        Vector2 moved;
        WhileHolding(key, [&] { moved = Pull(first, from, to, 0); });
        // What was off the grid and is dragged alone comes onto it.
        const float tolerance = items.size() == 1 || isOffGrid ? 0.13f : 0.001f;
        const bool hasStopped =
            isHindered && IsOnTheWay({moved.x, std::min(moved.y, shift.y)}, shift, tolerance);
        EXPECT_TRUE(hasStopped || IsNear(moved, whole, tolerance))
            << ValueText(moved) << ", not " << ValueText(whole) << m_Edits;
        // A group without joints goes as far as it can. Ground that is dragged with water may have become a
        // bank of it only on the way, and doesn't tell what has stopped the water.
        const auto has = [&](SandboxItemType type) {
            return std::ranges::count(items, type, &SandboxItem::m_Type) > 0;
        };
        if (items.size() > 1 && !isOffGrid && key != Keys[1] && !(has(TERRAIN) && has(WATER)) &&
            std::ranges::none_of(items, IsJointOrPillar))
            for (const Vector2 axis : {Vector2(0.25f, 0.0f), Vector2(0.0f, 0.25f)}) {
                const float left = Dot(whole - moved, axis);
                const Vector2 next = axis * std::copysign(1.0f, left);
                const auto stops = [&](const SandboxItem* item) {
                    return IsHindered(*item, items, next) || IsStuckAt(*item, PositionOf(*item) + next);
                };
                EXPECT_TRUE(std::fabs(left) < 0.06f || std::ranges::any_of(items, stops))
                    << ValueText(moved) << ", not " << ValueText(whole) << m_Edits;
            }
        if (moved == Vector2()) return;
        for (const SandboxItem* item : items) {
            const bool isWater = item->m_Type == WATER;
            Shift(points, *item, {isWater ? 0.0f : moved.x, IsSidewaysOnly(*item) ? 0.0f : moved.y});
            if (isWater) FitWater(points, *item);
            items.size() == 1 ? AllowStandingOnGround(points, *item) : RaiseOutOfGround(points, *item);
        }
        AllowFollowing(points, items, moved);
        // Joints may stay where they could last go, and undo leaves pillars alone.
        if (Steps() == steps || !OneIn(3) || std::ranges::any_of(items, IsJointOrPillar)) return;
        Expect(points);
        const std::string id = first.m_UndoGuid;
        const auto undoAndPull = [&](size_t detours) {
            Undo();
            const SandboxItem& again = *SandboxItems::FindByGuid(id);
            LookAtRest(again);
            WhileHolding(key, [&] { Pull(again, from, to, detours); });
            return LevelComparison::SerializeLevel();
        };
        const auto level = undoAndPull(0);
        m_Edits += ", then with detours";
        SCOPED_TRACE(m_Edits);
        LevelComparison::ExpectEqual(*undoAndPull(1 + m_Random.Below(3)), *level);
    }
    // The points of a ramp keep their order, corners a valid outline, and anchors stop before joints.
    static bool IsHandleHindered(const std::vector<const Component*>& handles, size_t index, Vector2 target) {
        const SceneObject& handle = handles[index]->Object();
        if (handle.Get<SplineControlPoint>())
            return (index > 0 && target.x < PositionOf(*handles[index - 1]).x + 0.3f) ||
                   (index + 1 < handles.size() && target.x > PositionOf(*handles[index + 1]).x - 0.3f);
        if (handle.Get<CustomShapeAnchor>()) {
            const BridgeJoint* joint = BridgeJoints::FindClosestJoint(target);
            return joint && Distance(PositionOf(*joint), target) < 0.3f;
        }
        if (!handle.Get<CustomShapeVert>()) return false;
        // The outline has to stay valid wherever the grid takes the corner.
        for (const float x : {-0.13f, 0.0f, 0.13f})
            for (const float y : {-0.13f, 0.0f, 0.13f}) {
                std::vector<Vector2> outline;
                for (const Component* corner : handles)
                    if (corner->Object().Get<CustomShapeVert>()) outline.push_back(PositionOf(*corner));
                outline[index] = target + Vector2(x, y);
                for (size_t i = 0; i < outline.size(); i++)
                    if (i != index && Distance(outline[i], outline[index]) < 0.25f) return true;
                if (!Kelo::Geometry::PolygonUtil::AreVertsFormingAValidPolygon(outline)) return true;
            }
        return false;
    }
    // Drags a point of a ramp, or a corner, pin or anchor of a shape.
    void DragHandle(Points& points) {
        Items items = SomeItems(SandboxItems::m_Items.size());
        std::erase_if(items, [](const SandboxItem* item) { return HandlesOf(*item).empty(); });
        if (items.empty()) return;
        SandboxItem& item = *items[m_Random.Below(items.size())];
        const auto handles = HandlesOf(item);
        const size_t index = m_Random.Below(handles.size());
        const SceneObject& handle = handles[index]->Object();
        const float x = m_Random.Next(), y = m_Random.Next();
        const Vector2 from = PositionOf(*handles[index]), shift(2.0f * x, 2.0f * y);
        if (Distance(shift, {}) < 0.3f) return;  // it would be a click
        Select(item);
        Settle();  // a click that comes at once would make a double click with the one before
        LookAt(*handles[index]);
        PointAt(from);
        if (GameUI::IsPointerOverGameObject()) return;  // the timelines cover it
        Push(item.m_Type == RAMP ? "SandboxEditRamp/ButtonEditSpline" : "SandboxEditCustomShape/EditShape");
        if (item.m_Type == CUSTOM_SHAPE)
            Click(std::string("SandboxEditCustomShapeTools/") +
                  (handle.Get<CustomShapePin>()      ? "EditStaticPins"
                   : handle.Get<CustomShapeAnchor>() ? "EditDynamicAnchors"
                                                     : "EditShape"));
        Driver::RunSeconds(1.0);  // sooner, a press would make a double click
        m_Edits += "\ndrag handle " + std::to_string(index) + " of " + IdOf(item) + " by " + ValueText(shift);
        const bool mayStop = IsHandleHindered(handles, index, from + shift);
        InTheEditor::Drag(from, from + shift);
        const Vector2 moved = PositionOf(*handles[index]) - from;
        EXPECT_TRUE(IsNear(moved, shift, 0.13f) || (mayStop && IsOnTheWay(moved, shift, 0.13f)))
            << ValueText(moved) << m_Edits;
        if (const auto* own = handle.Get<CustomShapeAnchor>())
            points[IdOf(*own->FindBridgeJoint()->m_SandboxItem)] += moved;
        points[IdOf(item) + " #" + std::to_string(index)] += moved;
        Driver::PressKey(KeyCode::Escape);
        Driver::RunFrames();
        const Points found = RecordPoints();
        points[IdOf(item)] = found.at(IdOf(item));  // a shape has its place in its middle
        // The tools have removed pins or anchors outside the shape.
        if (HandlesOf(item).size() == handles.size()) return;
        std::erase_if(points, [&](const auto& one) {
            return !found.contains(one.first) || one.first.starts_with(IdOf(item));
        });
    }
    static void FitWater(Points& points, const SandboxItem& item) {
        float& level = points[IdOf(item)].y;
        if (IsNear(PointOf(item), {0.0f, level})) return;  // the left bank remembers it
        level = std::clamp(level, WaterBlocks::MIN_HEIGHT, item.Object().Get<WaterBlock>()->GetMaxHeight());
    }

    void HoldButton(const std::string& field, const std::string& shift) {
        const std::string button =
            Ui().m_SandboxMenu->GetActiveSubMenu()->name + "/InputField" + field + "/Button" + shift;
        m_Edits += "\nhold " + button;
        ScrollTo(button);
        EXPECT_EQ(Driver::MoveOver(button), "");
        Driver::Press();
        Driver::RunSeconds(0.3 + 0.1 * static_cast<double>(m_Random.Below(10)));
        Driver::Release();
        Driver::RunFrames();
    }
    void TypePosition(Points& points) {
        const Items items = SomeItems(1);
        if (items.empty()) return;
        SandboxItem& item = *items[0];
        Select(item);
        const bool isX = item.m_Type != WATER && OneIn(2);
        const Vector2 before = PointOf(item);
        const float reach = OneIn(10) ? 500.0f : 5.0f;
        float number = std::round(100.0f * ((isX ? before.x : before.y) + reach * m_Random.Next())) / 100.0f;
        // Ground has its heights on the grid, and like rocks none below zero.
        if (item.m_Type == TERRAIN && !isX) number = GameUIBase::RoundToNearestGridSquare(number);
        if ((item.m_Type == TERRAIN || item.m_Type == ROCK) && !isX) number = std::max(number, 0.0f);
        const char* field = isX                      ? "PosX"
                            : item.m_Type == TERRAIN ? "Stretch"
                            : item.m_Type == WATER   ? "Height"
                                                     : "PosY";
        // Each step of a height in the air is a step of undo.
        if (std::string(field) != "PosY" && OneIn(3)) {
            HoldButton(field, OneIn(2) ? "Increase" : "Decrease");
            number = isX ? PointOf(item).x : PointOf(item).y;
        } else {
            TypeNumber(field, number);
        }
        m_Edits += "\n" + std::to_string(number) + " in " + field + " of " + IdOf(item);
        for (const char* reason : {"UI_JOINT_IS_THERE", "UI_BANK_IS_THERE"})
            if (PointOf(item) == before && Shows(Localize::Get(reason))) return;
        const float now = isX ? PointOf(item).x : PointOf(item).y;
        for (const std::string& text : {Utils::FormatTwoDecimalPlaces(now), Utils::FormatDistance(now)})
            if (Shows(Localize::Get("UI_CLOSEST_VALUE", text))) number = now;
        const Vector2 shift = (isX ? Vector2(number, before.y) : Vector2(before.x, number)) - before;
        Shift(points, item, shift);
        if (item.m_Type == WATER) FitWater(points, item);
        AllowFollowing(points, items, shift);
    }

    // Types any other number in the panel of any object. It has to hold, or the editor says why it can't.
    void TypeAnything(Points& points) {
        const Items items = SomeItems(1);
        if (items.empty()) return;
        Select(*items[0]);
        Settle();  // a click that comes at once would make a double click with the one before
        const SceneObject* panel = Ui().m_SandboxMenu->GetActiveSubMenu();
        auto fields = panel ? panel->GetAllBelow<SandboxInputField>() : std::vector<SandboxInputField*>();
        std::erase_if(fields, [&](const SandboxInputField* field) {
            using enum SandboxInputFieldFormat;
            return field->m_Format == POSX || field->m_Format == POSY || field->m_Format == STRETCH ||
                   items[0]->m_Type == WATER;
        });
        if (fields.empty()) return;
        const SandboxInputField& field = *fields[m_Random.Below(fields.size())];
        const SandboxProperty& property = *SandboxProperty::Of(field.m_Format);
        const float before = property.read(&items[0]->Object()).value_or(0.0f);
        const float number =
            std::round(10.0f * before * (1.0f + 0.5f * m_Random.Next()) + 20.0f * m_Random.Next()) / 10.0f;
        const std::string name = field.Object().name;
        m_Edits += "\n" + std::to_string(number) + " in " + name + " of " + IdOf(*items[0]);
        TypeInto(panel->name + "/" + name, std::to_string(number));
        const std::string text = property.text(property.read(&items[0]->Object()).value_or(0.0f));
        EXPECT_TRUE(text == property.text(number) || Shows(Localize::Get("UI_CLOSEST_VALUE", text)) ||
                    Shows(Localize::Get("UI_JOINT_IS_THERE")))
            << text << m_Edits;
        Select(*items[0]);
        EXPECT_EQ(field.m_InputField->Text(), text) << m_Edits;
        // What is on a shape or a ramp turns and grows with it.
        const Points found = RecordPoints();
        const Vector2 point = points[IdOf(*items[0])];
        ForEachPart(points, *items[0], [&](const std::string& id, Vector2& own) { own = found.at(id); });
        points[IdOf(*items[0])] = point;
    }

    // Leaves out what nobody sees: which level ground remembers that has no water beside it, and how deep a
    // pin is, which files don't tell.
    static std::shared_ptr<SandboxLayoutData> Record() {
        const auto level = LevelComparison::SerializeLevel();
        for (TerrainIslandProxy& ground : level->m_TerrainStretches) ground.m_RightEdgeWaterHeight = 0.0f;
        level->m_Bridge = {};  // it has lost pieces that got too long
        for (CustomShapeProxy& shape : level->m_CustomShapes)
            for (Vector3& pin : shape.m_StaticPins) pin.z = 0.0f;
        return level;
    }
    void ExpectAsBefore(const SandboxLayoutData& level) const {
        SCOPED_TRACE(m_Edits);
        LevelComparison::ExpectEqual(*Record(), level, true);
    }
    // Whether an anchor isn't where it belongs on its ground. It returns there as soon as it can.
    static bool IsHeldBack(const SandboxItem* item) {
        const CarriedItems::ItemState* carried = CarriedItems::BeforeEdit(*item);
        const SandboxItem* ground = carried ? SandboxItems::FindByGuid(carried->ground) : nullptr;
        if (!ground) return false;
        const Vector2 away = PositionOf(*item) - PositionOf(*ground) - carried->offset.XY();
        return !IsNear(away, {0.0f, carried->isBeside ? away.y : 0.0f});
    }
    // Drags some objects away and back again.
    void DragThereAndBack() {
        const Items items = SelectSome();
        if (items.empty() || std::ranges::any_of(SandboxItems::m_Items, IsHeldBack)) return;
        const SandboxItem& first = *items[0];
        const auto level = Record();
        const Points points = RecordPoints();
        const float x = 0.25f * std::round(20.0f * m_Random.Next()),
                    y = 0.25f * std::round(12.0f * m_Random.Next());
        const Vector2 shift(x, ChangesLand(items) || IsSidewaysOnly(first) ? 0.0f : y);
        const auto pull = [&](Vector2 by) {
            LookAtRest(first);
            const auto grip = FindGrip(first);
            if (!grip) return false;
            const Vector2 from = Utils::GetWorldPointFromScreenPos(*grip).XY();
            Pull(first, from, from + by, 0);
            return true;
        };
        m_Edits += "\ndrag " + std::to_string(items.size()) + " with " + IdOf(first) + " by " +
                   ValueText(shift) + " and back";
        const auto isHindered = [&](Vector2 by) {
            return std::ranges::any_of(items,
                                       [&](const SandboxItem* item) { return IsHindered(*item, items, by); });
        };
        // What stands in the ground, or too close to others, can't come back.
        const bool isWrong = std::ranges::any_of(
            items, [&](const SandboxItem* item) { return IsStuckAt(*item, points.at(IdOf(*item))); });
        if (isWrong || isHindered({}) || isHindered(shift) || !pull(shift)) return;
        const bool isLifted = std::ranges::any_of(items, [&](const SandboxItem* item) {
            const Vector2 whole(item->m_Type == WATER ? 0.0f : shift.x,
                                IsSidewaysOnly(*item) ? 0.0f : shift.y);
            return !IsNear(PointOf(*item), points.at(IdOf(*item)) + whole, 0.0005f);
        });
        if (isLifted || !pull(shift * -1.0f)) return;
        ExpectAsBefore(*level);
    }
    // Types a number into any field, and then the old one.
    void TypeThereAndBack() {
        const Items items = SomeItems(1);
        if (items.empty() || ChangesLand(items)) return;
        Select(*items[0]);
        Settle();  // a click that comes at once would make a double click with the one before
        const SceneObject* panel = Ui().m_SandboxMenu->GetActiveSubMenu();
        const auto fields =
            panel ? panel->GetAllBelow<SandboxInputField>() : std::vector<SandboxInputField*>();
        if (fields.empty()) return;
        const SandboxInputField& field = *fields[m_Random.Below(fields.size())];
        const float old = SandboxProperty::Of(field.m_Format)->read(&items[0]->Object()).value_or(0.0f);
        if (std::fabs(old - std::round(old * 100.0f) / 100.0f) > 1e-6f) return;
        const Vector3 scale = items[0]->GetTransform().LocalScale();
        if (items[0]->m_Type == FLYING_OBJECT && scale.x != scale.y) return;  // its panel only scales evenly
        const auto level = Record();
        const float number =
            std::round(10.0f * old * (1.0f + 0.5f * m_Random.Next()) + 20.0f * m_Random.Next()) / 10.0f;
        const std::string name = panel->name + "/" + field.Object().name;
        m_Edits += "\n" + std::to_string(number) + " and again " + std::to_string(old) + " in " + name +
                   " of " + IdOf(*items[0]);
        for (const float one : {number, old}) {
            TypeInto(name, std::to_string(one));
            if (Selection::IsEmpty()) return;  // an anchor has become a joint of the bridge
        }
        // Levels may have values that the editor doesn't allow.
        if (SandboxProperty::Of(field.m_Format)->read(&items[0]->Object()) != old) return;
        ExpectAsBefore(*level);
    }
    // Flips or turns some objects with the keys, and turns them back.
    void TurnThereAndBack() {
        const Items items = SelectSome();
        if (items.empty()) return;
        if (items.size() == 1) Ui().m_SandboxMenu->MaybeActivateEditSubmenu();
        Driver::RunFrames(2);
        using enum BindingType;
        static constexpr BindingType Keys[][2] = {{FLIP_HORIZONTAL, FLIP_HORIZONTAL},
                                                  {ROTATE_CLIPBOARD_LEFT, ROTATE_CLIPBOARD_RIGHT}};
        const size_t choice = m_Random.Below(2);
        const auto level = Record();
        m_Edits += "\nturn " + std::to_string(items.size()) + " with " + IdOf(*items[0]) + " and back, key " +
                   std::to_string(choice);
        for (const BindingType key : Keys[choice]) {
            Driver::PressKey(Bindings::GetBinding(key)->m_KeyCode);
            Driver::RunFrames(2);
        }
        ExpectAsBefore(*level);
    }
    void SaveAndLoad() {
        m_Edits += "\nload anew";
        for (Ramp* ramp : Ramps::m_Ramps) {  // loading calculates the number of segments again
            ramp->RecalulateNumSegments();
            ramp->RefreshMesh();
        }
        const auto level = Record();
        ASSERT_TRUE(Sandbox::Save("putdown.layout", "putdown"));
        Sandbox::LoadLayout("putdown.layout", "putdown");
        Driver::RunFrames(2);
        ExpectAsBefore(*level);
    }

    // Chooses another type for an object, or switches something in its panel. It stays where it is.
    void Change(Points& points) {
        const Items items = SomeItems(1);
        if (items.empty()) return;
        Select(*items[0]);
        Settle();  // a click that comes at once would make a double click with the one before
        const SceneObject* panel = Ui().m_SandboxMenu->GetActiveSubMenu();
        if (!panel) return;
        const auto lists = panel->GetAllBelow<DropDown>();
        const auto toggles = panel->GetAllBelow<Toggle>();
        const std::string id = IdOf(*items[0]);
        m_Edits += "\nchange " + id;
        const Vector2 point = points[id];
        if (!lists.empty() && OneIn(2)) {
            const size_t choice = m_Random.Below(lists[0]->Options().size());
            m_Edits += " to " + lists[0]->Options()[choice];
            lists[0]->SetValue(static_cast<int>(choice));
        } else if (!toggles.empty()) {
            const Toggle& toggle = *toggles[m_Random.Below(toggles.size())];
            if (toggle.Object().name.find("Lock") != std::string::npos) return;
            m_Edits += ", " + toggle.Object().name;
            Push(panel->name + "/" + toggle.Object().name);
            Driver::RunSeconds(1.0);  // sooner, the next click would make a double click with this one
        }
        Driver::RunFrames(2);
        // Another object may have taken its place, with all that belongs to it.
        const Points found = RecordPoints();
        const SandboxItem* now = Selection::GetSelectedItem();
        ASSERT_TRUE(now) << m_Edits;
        ForEachPart(points, *now, [&](const std::string& own, Vector2& spot) { spot = found.at(own); });
        if (IdOf(*now) != id) points.erase(id);
        points[IdOf(*now)] = point;
    }

    // All that the level's record says about an object, without places and ids.
    static std::string CharacterOf(const SandboxItem& item) {
        std::string text;
        const auto look = [&](const auto& records) {
            for (const auto& record : records) {
                if (record.m_UndoGuid != item.m_UndoGuid) continue;
                auto plain = record;
                if constexpr (requires { plain.m_LinePoints; }) plain.m_LinePoints.clear();
                if constexpr (requires { plain.m_StaticPins; }) plain.m_StaticPins.clear();
                if constexpr (requires { plain.m_RightEdgeWaterHeight; }) plain.m_RightEdgeWaterHeight = 0.0f;
                std::istringstream lines(RecordToJson(decltype(plain)::StaticType(), &plain).ToText(1));
                for (std::string line; std::getline(lines, line);)
                    if (line.find("Pos") == std::string::npos && line.find("Guid") == std::string::npos)
                        text += line + "\n";
            }
        };
        const auto level = LevelComparison::SerializeLevel();
        look(level->m_Vehicles);
        look(level->m_ZedAxisVehicles);
        look(level->m_TerrainStretches);
        look(level->m_Pillars);
        look(level->m_Platforms);
        look(level->m_Ramps);
        look(level->m_FlyingObjects);
        look(level->m_Rocks);
        look(level->m_CustomShapes);
        return text;
    }

    void CopySome(Points& points) {
        Items items = SomeItems(1 + m_Random.Below(7));
        std::erase_if(items, [](const SandboxItem* item) {
            const auto* ground = item->Object().Get<TerrainIsland>();
            return item->m_Type == VEHICLE_STOP_TRIGGER || item->m_Type == CHECKPOINT ||
                   item->m_Type == WATER || item->m_Type == SUPPORT_PILLAR || (ground && ground->IsBookend());
        });
        if (items.empty()) return;
        Select(*items[0]);
        for (SandboxItem* item : items) Selection::SelectItem(item);
        Driver::RunFrames(2);
        // Each panel has a button for it, with a name of its own.
        const SceneObject& panel = *Ui().m_SandboxMenu->GetActiveSubMenu();
        const auto buttons = panel.GetAllBelow<Button>();
        const auto button = std::ranges::find_if(buttons, [](const Button* one) {
            return one->Object().name.find("uplicate") != std::string::npos;
        });
        if (button == buttons.end()) return;
        m_Edits += "\ncopy " + std::to_string(items.size()) + " with " + IdOf(*items[0]);
        Driver::RunSeconds(1.0);  // sooner, this would make a double click with the one before
        Push(panel.name + "/" + (*button)->Object().name);
        ASSERT_EQ(Selection::m_Items.size(), items.size());
        Vector2 shift = PositionOf(*Selection::m_Items[0]) - PositionOf(*items[0]);
        // A single copy stands beside the original. Those of a group go on until no anchor meets a joint.
        const bool isAlone = items.size() == 1;
        if (!isAlone) shift.y = 0.0f;
        const auto wouldMeet = [&](const BridgeJoint* other) {
            return other->IsActive() && std::ranges::any_of(Selection::m_Items, [&](const SandboxItem* copy) {
                       const auto own = copy->Object().GetAllBelow<BridgeJoint>();
                       return !other->Object().IsBelow(copy->Object()) &&
                              std::ranges::any_of(own, [&](const BridgeJoint* joint) {
                                  return IsNear(PositionOf(*joint) - Vector2(0.5f, 0.0f), PositionOf(*other));
                              });
                   });
        };
        EXPECT_TRUE(isAlone || IsNear(shift, Vector2(2.0f, 0.0f)) ||
                    (shift.x > 2.0f && std::ranges::any_of(BridgeJoints::m_Joints, wouldMeet)))
            << ValueText(shift) << m_Edits;
        for (size_t i = 0; i < items.size(); i++) {
            const SandboxItem& copy = *Selection::m_Items[i];
            const std::string id = IdOf(*items[i]);
            EXPECT_EQ(CharacterOf(copy), CharacterOf(*items[i])) << m_Edits;
            for (const auto& [own, point] : Points(points))
                if ((own + " #").starts_with(id + " #"))
                    points[IdOf(copy) + own.substr(id.size())] = point + shift;
            RaiseOutOfGround(points, copy);
        }
        AllowFollowing(points, {Selection::m_Items.begin(), Selection::m_Items.end()}, {});
    }

    // What is deleted with these items. Banks, water and flags can't be.
    static std::set<std::string> AllWith(Points& points, const Items& items) {
        std::set<std::string> ids;
        for (const SandboxItem* item : items) {
            const auto* ground = item->Object().Get<TerrainIsland>();
            if ((ground && ground->IsBookend()) || item->m_Type == VEHICLE_STOP_TRIGGER) continue;
            ForEachPart(points, *item, [&](const std::string& id, Vector2&) { ids.insert(id); });
            const auto* vehicle = item->Object().Get<Vehicle>();
            for (const SandboxItem* other : SandboxItems::m_Items) {
                const auto* flag = other->Object().Get<VehicleStopTrigger>();
                const auto* sign = other->Object().Get<Checkpoint>();
                if (vehicle && ((flag && flag->m_VehicleGuid == vehicle->m_Guid) ||
                                (sign && sign->m_VehicleGuid == vehicle->m_Guid)))
                    ids.insert(IdOf(*other));
            }
        }
        return ids;
    }
    void DeleteSome(Points& points) {
        Items items = SomeItems(1 + m_Random.Below(3));
        // These have no lasting ids.
        std::erase_if(items, [](const SandboxItem* item) { return item->m_Type == SUPPORT_PILLAR; });
        Selection::CancelSelection();
        for (SandboxItem* item : items) Selection::SelectItem(item);
        m_Edits += "\ndelete " + std::to_string(items.size());
        const bool changesLand = ChangesLand(items);
        const std::set<std::string> doomed = AllWith(points, items);
        Driver::PressKey(KeyCode::Delete);
        CloseWindows();
        const Points found = RecordPoints();
        for (const auto& [id, point] : points)
            EXPECT_TRUE(id.starts_with("WATER") || found.contains(id) != doomed.contains(id))
                << id << m_Edits;
        std::erase_if(points, [&](const auto& one) { return !found.contains(one.first); });
        if (changesLand) FollowLand(points, {}, {});
    }
    // Locks a piece of ground or water, or unlocks it.
    void Lock() {
        Items items = SandboxItems::m_Items;
        std::erase_if(items, [](SandboxItem* item) { return !ChangesLand({item}); });
        SandboxItem& item = *items[m_Random.Below(items.size())];
        m_Edits += "\nlock " + IdOf(item);
        Select(item);
        Push(Ui().m_SandboxMenu->GetActiveSubMenu()->name + "/LockPositionToggle");
        Driver::RunSeconds(1.0);  // sooner, the next click would make a double click with this one
    }
    // What is put down also stays there while the player builds, and after a run.
    void LeaveAndReturn() {
        m_Edits += "\nleave";
        const auto level = LevelComparison::SerializeLevel();
        GoTo(GameState::BUILD);
        if (OneIn(2)) {
            StartRun();
            Driver::RunSeconds(OneIn(4) ? 10.0 : 0.5);
            StopRun();
        }
        GoTo(GameState::SANDBOX);
        SCOPED_TRACE(m_Edits);
        LevelComparison::ExpectEqual(*LevelComparison::SerializeLevel(), *level);
    }

    static std::map<std::string, bool> TakeLocks() {
        std::map<std::string, bool> locks;
        for (const SandboxItem* item : SandboxItems::m_Items) locks[IdOf(*item)] = item->IsLocked();
        return locks;
    }

    void EditOnce() {
        if (OneIn(4)) {
            switch (m_Random.Below(4)) {
                case 0:
                    return DragThereAndBack();
                case 1:
                    return TypeThereAndBack();
                case 2:
                    return TurnThereAndBack();
                default:
                    return SaveAndLoad();
            }
        }
        Points before = RecordPoints();
        const size_t steps = Steps();
        m_Afloat = BoatsAfloat();
        Points points = before;
        const auto locks = TakeLocks();
        const size_t choice = m_Random.Below(16);
        switch (choice) {
            case 0:
            case 1:
                Drop(points);
                break;
            case 2:
            case 3:
                TypePosition(points);
                break;
            case 4:
                TypeAnything(points);
                break;
            case 5:
            case 6:
                CopySome(points);
                break;
            case 7:
                DeleteSome(points);
                break;
            case 8:
                LeaveAndReturn();
                break;
            case 9:
                DragHandle(points);
                break;
            case 10:
                Lock();
                break;
            case 11:
                m_Edits += "\n" + ChooseAnyTheme();
                GameUI::CloseSandboxDropdownPanels();
                break;
            case 12:
                Change(points);
                break;
            default:
                DragSome(points);
        }
        SCOPED_TRACE(m_Edits);
        Expect(points);
        for (const auto& [id, isLocked] : TakeLocks())
            EXPECT_TRUE(choice == 10 || !locks.contains(id) || locks.at(id) == isLocked) << id;
        if (Steps() == steps) return;
        const Points after = RecordPoints();
        for (const auto& [id, point] : after)
            if (id.starts_with("SUPPORT_PILLAR")) before[id] = point;  // undo doesn't move these
        Undo();
        Expect(before);
        for (const auto& [id, point] : RecordPoints()) EXPECT_TRUE(before.contains(id)) << id << " is left";
        if (OneIn(3)) return;
        Redo();
        Expect(after);
        for (const auto& [id, point] : RecordPoints()) EXPECT_TRUE(after.contains(id)) << id << " is left";
    }

    std::set<std::string> m_Afloat;  // before the present edit
    std::string m_Edits;
};

TEST_F(ObjectPositions, AreWhereTheyWerePut) {
    const std::vector<std::string> levels = Levels();
    const testing::TestResult& result = *testing::UnitTest::GetInstance()->current_test_info()->result();
    Trial::PlayCases([&](Fuzzer& fuzzer) {
        m_Random = fuzzer.random;
        const bool isPhone = OneIn(3);
        Device::SetPhone(isPhone);
        Screen::SetSize(isPhone ? 2400 : 1280, isPhone ? 1080 : 720);
        const bool isNew = OneIn(3);
        const std::string level = OneIn(4) ? "Everything" : levels[m_Random.Below(levels.size())];
        SCOPED_TRACE(isNew ? "new level" : level);
        OneIn(3) ? OpenLevelWithBridge(level) : OpenLevel(level);  // a new level has the same theme
        CloseWindows();
        GoTo(GameState::SANDBOX);
        if (isNew) Sandbox::StartNewSandbox(Theme::Stub().m_ThemeName);
        Settle();
        m_Edits = "The edits so far:";
        if (OneIn(3))
            for (const char* tile : {"Objects/Ramp", "Objects/CustomShape"}) Place(tile);
        GameUI::CloseSandboxDropdownPanels();
        const int failures = result.total_part_count();
        for (int i = 0; i < 20 && result.total_part_count() == failures; i++) EditOnce();
    });
}

}  // namespace
