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
#include "tests/trials/AnyEdit.h"
#include "tests/trials/LevelsAlike.h"
#include "tests/trials/Trial.h"
#include "ui/sandbox/Panel_SandboxMenu.h"
#include "ui/sandbox/create/SandboxCreateObjectListener.h"
#include "ui/sandbox/fields/SandboxInputField.h"
#include "ui/sandbox/fields/SandboxProperty.h"
#include "view/GameLook.h"
#include "view/UtilsPicking.h"

using namespace engine;
using enum SandboxItemType;

namespace {

// Drops, drags, types, copies, deletes, undoes and redoes every kind of object, and compares the place of
// each with where it was put. Only a vehicle that is let go in the ground may be lifted. Ground that rises or
// sinks may carry others along, and water its boats.
class PutDown : public AnyEdit {
  protected:
    using Items = std::vector<SandboxItem*>;
    using Places = std::map<std::string, Vector2>;

    // Undo knows anchors by another id than all other objects.
    static std::string IdOf(const SandboxItem& item) {
        const auto* anchor = item.Object().Get<BridgeJoint>();
        return NameOf(item.m_Type) + " " + (anchor ? anchor->m_Guid : item.m_UndoGuid);
    }
    // Water only has a level, which its left bank remembers while the other bank is too low for it.
    static Vector2 SpotOf(const SandboxItem& item) {
        const auto* water = item.Object().Get<WaterBlock>();
        if (!water) return PlaceOf(item);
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
    static Places TakePlaces() {
        Places places;
        for (const SandboxItem* item : SandboxItems::m_Items) {
            if (item->m_Type == HYDRAULICS_PHASE || item->m_Type == VEHICLE_RESTART_PHASE) continue;
            places[IdOf(*item)] = SpotOf(*item);
            int number = 0;
            for (const Component* handle : HandlesOf(*item))
                places[IdOf(*item) + " #" + std::to_string(number++)] = PlaceOf(*handle);
        }
        return places;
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
            const BridgeJoint* other = BridgeJoints::FindClosestJoint(PlaceOf(*joint));
            return id == "ANCHOR " + joint->m_Guid && !joint->IsActive() && other && other->m_IsAnchor &&
                   IsNear(PlaceOf(*other), PlaceOf(*joint));
        });
    }
    static void Expect(const Places& expected) {
        const Places found = TakePlaces();
        for (const auto& [id, place] : expected) {
            const auto own = found.find(id);
            if (own == found.end() && HasBecomeJoint(id)) continue;
            if (own == found.end())
                ADD_FAILURE() << id << " is gone";
            else
                EXPECT_TRUE(IsNear(own->second, place))
                    << id << " is at " << ValueText(own->second) << ", not " << ValueText(place);
        }
    }

    // Anchors of a custom shape move with it, and nothing locked is dragged. Water that its banks hold down
    // isn't where it was put.
    Items SomeItems(size_t count) {
        Items items = SandboxItems::m_Items;
        const Places places = TakePlaces();
        std::erase_if(items, [&](const SandboxItem* item) {
            const auto* anchor = item->Object().Get<BridgeJoint>();
            const auto* water = item->Object().Get<WaterBlock>();
            return !places.contains(IdOf(*item)) || item->IsLocked() ||
                   (anchor && anchor->IsDynamicAnchor()) || (water && SpotOf(*item).y != water->m_Height);
        });
        while (items.size() > count)
            items.erase(items.begin() + static_cast<ptrdiff_t>(m_Dice.Below(items.size())));
        return items;
    }
    static bool IsSidewaysOnly(const SandboxItem& item) {
        return item.m_Type == ROCK || item.m_Type == SUPPORT_PILLAR;
    }
    // Calls `act` with the place of the item, of each of its handles, and of each anchor on it.
    template <class Action>
    static void ForOwn(Places& places, const SandboxItem& item, const Action& act) {
        for (auto& [id, place] : places)
            if ((id + " #").starts_with(IdOf(item) + " #")) act(id, place);
        for (const Component* handle : HandlesOf(item))
            if (const auto* own = handle->Object().Get<CustomShapeAnchor>())
                if (const BridgeJoint* anchor = own->FindBridgeJoint()) {
                    // Unknown if it was a joint of the bridge until the shape's anchor landed on it.
                    const auto known = places.find(IdOf(*anchor->m_SandboxItem));
                    if (known != places.end()) act(known->first, known->second);
                }
    }
    // Notes that the item has been put `way` from where it was, together with all that is on it.
    static void Shift(Places& places, const SandboxItem& item, Vector2 way) {
        ForOwn(places, item, [&](const std::string&, Vector2& place) { place += way; });
    }

    static bool IsJointOrPillar(const SandboxItem* item) {
        return item->m_Type == ANCHOR || item->m_Type == CUSTOM_SHAPE || item->m_Type == SUPPORT_PILLAR;
    }
    // Whether something keeps it from going all the way, by which all of `items` are dragged: anchors stop
    // before others, ground and water at their limits.
    static bool IsHindered(const SandboxItem& item, const Items& items, Vector2 way) {
        const auto comesAlong = [&](const Component* thing) {
            const auto* shape = thing->Object().GetInParents<CustomShape>();
            return std::ranges::any_of(items, [&](const SandboxItem* one) {
                return &one->Object() == &thing->Object() || (shape && &one->Object() == &shape->Object());
            });
        };
        const Vector2 target = PlaceOf(item) + way;
        if (const auto* ground = item.Object().Get<TerrainIsland>()) {
            const TerrainIsland* other =
                ground->m_Flipped ? TerrainIslands::GetLeftTerrain() : TerrainIslands::GetRightTerrain();
            const float gap = ground->m_Flipped ? target.x - PlaceOf(*other).x : PlaceOf(*other).x - target.x;
            const bool isOutside = gap < 0.0f || gap > TerrainIslands::MAX_BOOKEND_SEPARATION();
            return target.y < 0.0f || target.y > TerrainIslands::MAX_HEIGHT() ||
                   (ground->IsBookend() && !comesAlong(other) && isOutside);
        }
        if (const auto* water = item.Object().Get<WaterBlock>()) {
            if (!water->WasInGap()) return true;  // the drag has closed it
            const float level = water->m_Height + way.y;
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
                const Vector2 apart = PlaceOf(*own) + way - PlaceOf(*other);
                return other->IsActive() && other != own && !comesAlong(other) &&
                       (Distance(apart, {}) < 0.65f ||
                        (ChangesLand(items) && Distance(apart, {0.0f, way.y}) < 0.65f));
            });
        };
        return !item.Object().GetAllBelow<BridgeJoint>().empty() &&
               std::ranges::any_of(BridgeJoints::m_Joints, isInTheWay);
    }

    // Whether it is a vehicle that would be in the ground there.
    static bool IsStuckAt(const SandboxItem& item, Vector2 place) {
        auto* vehicle = item.Object().Get<Vehicle>();
        if (!vehicle) return false;
        const Vector3 stand = item.GetTransform().Position();
        item.GetTransform().SetPosition(place);
        vehicle->UpdatePolygonShapes();
        const bool isStuck = vehicle->IsInGround();
        item.GetTransform().SetPosition(stand);
        vehicle->UpdatePolygonShapes();
        return isStuck;
    }
    // A vehicle in the ground is lifted straight up, and no further than out of it.
    static void LetRise(Places& places, const SandboxItem& item) {
        Vector2& place = places[IdOf(item)];
        while (IsStuckAt(item, place)) place.y += 0.25f;
    }
    // A group can be dragged down until one of its vehicles stands on the ground.
    static Vector2 AboveGround(const Places& places, Items items, Vector2 way) {
        if (items.size() == 1 || std::ranges::count(items, TERRAIN, &SandboxItem::m_Type) > 0) return way;
        const auto isStuck = [&](const SandboxItem* item) {
            return IsStuckAt(*item, places.at(IdOf(*item)) + way);
        };
        std::erase_if(items,
                      [&](const SandboxItem* item) { return IsStuckAt(*item, places.at(IdOf(*item))); });
        while (way.y < 0.0f && std::ranges::any_of(items, isStuck)) way.y = std::min(way.y + 0.25f, 0.0f);
        return way;
    }
    static const WaterBlock* WaterBelow(Vector2 place) {
        return WaterBlocks::GetWaterBlockThatIntersectsVerticalLine(place.x);
    }
    static std::set<std::string> BoatsAfloat() {
        std::set<std::string> ids;
        for (const ZedAxisVehicle* vehicle : ZedAxisVehicles::m_Vehicles) {
            const Vector2 place = PlaceOf(*vehicle);
            const WaterBlock* water = WaterBelow(place);
            if (vehicle->m_Type == ZedAxisVehicleType::BOAT && water &&
                IsNear(place, {place.x, water->m_Height}, 0.0f))
                ids.insert(IdOf(*vehicle->m_SandboxItem));
        }
        return ids;
    }
    // After ground or water has been edited, accepts that others have gone with it, and that gaps without
    // room for water have none. Boats that floated have to be on their water.
    void LetFollow(Places& places, const Items& edited, Vector2 way) {
        if (ChangesLand(edited)) FollowLand(places, edited, way);
    }
    static bool ChangesLand(const Items& items) {
        return std::ranges::any_of(
            items, [](const SandboxItem* item) { return item->m_Type == TERRAIN || item->m_Type == WATER; });
    }
    void FollowLand(Places& places, const Items& edited, Vector2 way) {
        const Places found = TakePlaces();
        std::erase_if(places, [&](const auto& one) {
            return one.first.starts_with("WATER") && !found.contains(one.first);
        });
        for (const SandboxItem* item : SandboxItems::m_Items) {
            const auto own = places.find(IdOf(*item));
            if (own == places.end() || std::ranges::count(edited, item)) continue;
            const Vector2 spot = SpotOf(*item);
            const bool standsOnGround =
                item->m_Type != TERRAIN && item->m_Type != WATER && item->m_Type != ZED_AXIS_VEHICLE;
            if (standsOnGround && IsNear(spot, own->second + way))
                Shift(places, *item, way);
            else if (standsOnGround && IsNear(spot, own->second + Vector2(way.x, 0.0f)))
                Shift(places, *item, {way.x, 0.0f});  // it hangs at the side of the ground
            else if (item->m_Type == ANCHOR && TerrainIslands::FindBelow(spot.x))
                own->second = spot;  // the bridge had held it back, and it is on its ground again
            // Water may also come back to a boat that it had left.
            const WaterBlock* water = item->m_Type == ZED_AXIS_VEHICLE ? WaterBelow(spot) : nullptr;
            if (water && (m_Afloat.contains(own->first) || spot.y == water->m_Height))
                own->second.y = water->m_Height;
        }
    }

    // Drags any picture out of the trays, or only clicks on it.
    void Drop(Places& places) {
        const auto tiles = Hub().Object().GetAllBelow<SandboxCreateObjectListener>(InactiveToo);
        const SandboxCreateObjectListener& listener = *tiles[m_Dice.Below(tiles.size())];
        const bool drives = listener.m_Category == VEHICLE || listener.m_Category == ZED_AXIS_VEHICLE;
        const std::string tile = (drives ? "Vehicles/" : "Objects/") + listener.Object().name;
        const float x = m_Dice.Next(), y = m_Dice.Next();
        const Vector2 at =
            GameLook::SnapPosToGrid(Cameras::View().Position() + Vector3(6.0f * x - 2.0f, 3.0f * y)).XY();
        const bool isDragged = !OneOf(4);
        m_Edits += (isDragged ? "\ndrop " : "\nclick ") + tile + " at " + ValueText(at);
        PointAtTile(tile);
        Driver::UseFinger(OneOf(3));
        Driver::Press();
        if (isDragged) PointAt(at);
        const bool isOverInterface = GameUI::IsPointerOverGameObject();  // then it gets its usual place
        Driver::Release();
        Driver::UseFinger(false);
        Driver::RunSeconds(0.5);  // otherwise a press in the same place is the second half of a double click
        GameUI::CloseSandboxDropdownPanels();
        SandboxItem* item = Selection::GetSelectedItem();
        if (!item) return;
        if (isOverInterface) return LetFollow(places, {item}, {});
        // Vehicles stand slightly above the grid's lines.
        Vector2& place = places[IdOf(*item)] = item->SnapPosToGrid(at).XY();
        if (IsSidewaysOnly(*item)) place.y = 0.0f;
        if (item->m_Type == TERRAIN)
            place.y = std::clamp(at.y - TerrainIslands::DEFAULT_HEIGHT, 0.0f, TerrainIslands::MAX_HEIGHT());
        LetRise(places, *item);
        if (!item->TargetPosIsValid(at)) place = PlaceOf(*item);  // an anchor that has stopped before others
        LetFollow(places, {item}, {});
    }

    // The first one shows how far all have been dragged, so it should be one that goes anywhere.
    Items SelectSome() {
        Items items = SomeItems(OneOf(2) ? 1 : 1 + m_Dice.Below(8));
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
        const Vector2 before = SpotOf(item);
        // A finger can't drag by less than that, and prefers other things to the ground.
        const bool isGround = item.m_Type == TERRAIN || item.m_Type == WATER;
        Driver::UseFinger(Distance(from, to) > 1.0f && !isGround && OneOf(3));
        PointAt(from);
        Driver::Press();
        for (size_t i = 0; i < detours; i++) {
            const float x = m_Dice.Next(), y = m_Dice.Next();
            PointAt(from + Vector2(8.0f * x, 4.0f * y));
            if (OneOf(4)) Input::ReportWheel(OneOf(2) ? 1.0f : -1.0f);
            static constexpr KeyCode Keys[] = {KeyCode::LeftArrow, KeyCode::UpArrow, KeyCode::LeftShift,
                                               LetterKey('X'), LetterKey('C')};
            const bool isFree = std::ranges::none_of(Keys, Input::IsHeld);
            const size_t choice = m_Dice.Below(isFree ? 8 : 2);
            WhileHolding(choice < std::size(Keys) ? Keys[choice] : KeyCode::None,
                         [] { Driver::RunFrames(3); });
        }
        PointAt(from + (to - from) * 0.5f);
        // A finger lets go where it has just rested, so this forgets the last place to which it strayed.
        if (detours > 0 && Input::IsFinger()) Driver::RunFrames(12);
        PointAt(to);
        const Vector2 moved = SpotOf(item) - before;
        Driver::Release();
        Driver::UseFinger(false);
        return moved;
    }

    // The view may still go to copies, or to what was let go behind the interface.
    static void LookAtRest(const SandboxItem& item) {
        if (GameStateSandbox::m_WayToGlide != 0.0f) Settle();
        LookAt(item);
    }
    void DragSome(Places& places) {
        const Items items = SelectSome();
        if (items.empty()) return;
        const SandboxItem& first = *items[0];
        LookAtRest(first);
        const auto grip = GripOf(first);
        if (!grip) return;
        const auto squares = [&](size_t most) {
            return 0.25f * (static_cast<float>(m_Dice.Below(2 * most + 1)) - static_cast<float>(most));
        };
        Vector2 way(squares(60), squares(36));
        static constexpr KeyCode Keys[] = {KeyCode::LeftShift, LetterKey('X'), LetterKey('C')};
        const size_t choice = m_Dice.Below(12);
        const KeyCode key = choice < std::size(Keys) ? Keys[choice] : KeyCode::None;
        const bool isOffGrid = key == Keys[0];
        if (isOffGrid) way += Vector2(0.1f, 0.1f);
        if (IsSidewaysOnly(first)) way.y = 0.0f;
        if (first.m_Type == WATER) way.x = 0.0f;
        const Vector2 from = Utils::GetWorldPointFromScreenPos(*grip).XY(), to = from + way;
        if (key == Keys[1] && (first.m_Type != WATER || items.size() > 1)) way.y = 0.0f;
        if (key == Keys[2]) way.x = 0.0f;
        m_Edits += "\ndrag " + std::to_string(items.size()) + " with " + IdOf(first) + " by " +
                   ValueText(way) + " and key " + std::to_string(choice);
        const size_t steps = Steps();
        // The height of ground and water is always on the grid.
        const bool isOnGrid = items.size() > 1 && ChangesLand(items);
        const Vector2 asked(way.x, isOnGrid ? 0.25f * std::trunc(4.004f * way.y) : way.y);
        const Vector2 whole = key == Keys[1] ? asked : AboveGround(places, items, asked);
        const bool isHindered = std::ranges::any_of(
            items, [&](const SandboxItem* item) { return IsHindered(*item, items, whole); });
        Vector2 moved;
        WhileHolding(key, [&] { moved = Pull(first, from, to, 0); });
        // What was off the grid and is dragged alone comes onto it.
        const float tolerance = items.size() == 1 || isOffGrid ? 0.13f : 0.001f;
        const bool hasStopped = isHindered && IsOnTheWay({moved.x, std::min(moved.y, way.y)}, way, tolerance);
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
                    return IsHindered(*item, items, next) || IsStuckAt(*item, PlaceOf(*item) + next);
                };
                EXPECT_TRUE(std::fabs(left) < 0.06f || std::ranges::any_of(items, stops))
                    << ValueText(moved) << ", not " << ValueText(whole) << m_Edits;
            }
        if (moved == Vector2()) return;
        for (const SandboxItem* item : items) {
            const bool isWater = item->m_Type == WATER;
            Shift(places, *item, {isWater ? 0.0f : moved.x, IsSidewaysOnly(*item) ? 0.0f : moved.y});
            if (isWater) FitWater(places, *item);
            LetRise(places, *item);
        }
        LetFollow(places, items, moved);
        // Joints may stay where they could last go, and undo leaves pillars alone.
        if (Steps() == steps || !OneOf(3) || std::ranges::any_of(items, IsJointOrPillar)) return;
        Expect(places);
        const std::string id = first.m_UndoGuid;
        const auto undoAndPull = [&](size_t detours) {
            Undo();
            const SandboxItem& again = *SandboxItems::FindByGuid(id);
            LookAtRest(again);
            WhileHolding(key, [&] { Pull(again, from, to, detours); });
            return LevelsAlike::Record();
        };
        const auto level = undoAndPull(0);
        m_Edits += ", then with detours";
        SCOPED_TRACE(m_Edits);
        LevelsAlike::Expect(*undoAndPull(1 + m_Dice.Below(3)), *level);
    }
    // The points of a ramp keep their order, corners a valid outline, and anchors stop before joints.
    static bool IsHandleHindered(const std::vector<const Component*>& handles, size_t index, Vector2 target) {
        const SceneObject& handle = handles[index]->Object();
        if (handle.Get<SplineControlPoint>())
            return (index > 0 && target.x < PlaceOf(*handles[index - 1]).x + 0.3f) ||
                   (index + 1 < handles.size() && target.x > PlaceOf(*handles[index + 1]).x - 0.3f);
        if (handle.Get<CustomShapeAnchor>()) {
            const BridgeJoint* joint = BridgeJoints::FindClosestJoint(target);
            return joint && Distance(PlaceOf(*joint), target) < 0.3f;
        }
        if (!handle.Get<CustomShapeVert>()) return false;
        // The outline has to stay valid wherever the grid takes the corner.
        for (const float x : {-0.13f, 0.0f, 0.13f})
            for (const float y : {-0.13f, 0.0f, 0.13f}) {
                std::vector<Vector2> outline;
                for (const Component* corner : handles)
                    if (corner->Object().Get<CustomShapeVert>()) outline.push_back(PlaceOf(*corner));
                outline[index] = target + Vector2(x, y);
                for (size_t i = 0; i < outline.size(); i++)
                    if (i != index && Distance(outline[i], outline[index]) < 0.25f) return true;
                if (!Kelo::Geometry::PolygonUtil::AreVertsFormingAValidPolygon(outline)) return true;
            }
        return false;
    }
    // Drags a point of a ramp, or a corner, pin or anchor of a shape.
    void DragHandle(Places& places) {
        Items items = SomeItems(SandboxItems::m_Items.size());
        std::erase_if(items, [](const SandboxItem* item) { return HandlesOf(*item).empty(); });
        if (items.empty()) return;
        SandboxItem& item = *items[m_Dice.Below(items.size())];
        const auto handles = HandlesOf(item);
        const size_t index = m_Dice.Below(handles.size());
        const SceneObject& handle = handles[index]->Object();
        const float x = m_Dice.Next(), y = m_Dice.Next();
        const Vector2 from = PlaceOf(*handles[index]), way(2.0f * x, 2.0f * y);
        if (Distance(way, {}) < 0.3f) return;  // it would be a click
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
        m_Edits += "\ndrag handle " + std::to_string(index) + " of " + IdOf(item) + " by " + ValueText(way);
        const bool mayStop = IsHandleHindered(handles, index, from + way);
        InTheEditor::Drag(from, from + way);
        const Vector2 moved = PlaceOf(*handles[index]) - from;
        EXPECT_TRUE(IsNear(moved, way, 0.13f) || (mayStop && IsOnTheWay(moved, way, 0.13f)))
            << ValueText(moved) << m_Edits;
        if (const auto* own = handle.Get<CustomShapeAnchor>())
            places[IdOf(*own->FindBridgeJoint()->m_SandboxItem)] += moved;
        places[IdOf(item) + " #" + std::to_string(index)] += moved;
        Driver::Strike(KeyCode::Escape);
        Driver::RunFrames();
        const Places found = TakePlaces();
        places[IdOf(item)] = found.at(IdOf(item));  // a shape has its place in its middle
        // The tools have removed pins or anchors outside the shape.
        if (HandlesOf(item).size() == handles.size()) return;
        std::erase_if(places, [&](const auto& one) {
            return !found.contains(one.first) || one.first.starts_with(IdOf(item));
        });
    }
    static void FitWater(Places& places, const SandboxItem& item) {
        float& level = places[IdOf(item)].y;
        if (IsNear(SpotOf(item), {0.0f, level})) return;  // the left bank remembers it
        level = std::clamp(level, WaterBlocks::MIN_HEIGHT, item.Object().Get<WaterBlock>()->GetMaxHeight());
    }

    void HoldButton(const std::string& field, const std::string& way) {
        const std::string button =
            Hub().m_SandboxMenu->GetActiveSubMenu()->name + "/InputField" + field + "/Button" + way;
        m_Edits += "\nhold " + button;
        ScrollTo(button);
        EXPECT_EQ(Driver::MoveOver(button), "");
        Driver::Press();
        Driver::RunSeconds(0.3 + 0.1 * static_cast<double>(m_Dice.Below(10)));
        Driver::Release();
        Driver::RunFrames();
    }
    void TypePlace(Places& places) {
        const Items items = SomeItems(1);
        if (items.empty()) return;
        SandboxItem& item = *items[0];
        Select(item);
        const bool isX = item.m_Type != WATER && OneOf(2);
        const Vector2 before = SpotOf(item);
        const float reach = OneOf(10) ? 500.0f : 5.0f;
        float number = std::round(100.0f * ((isX ? before.x : before.y) + reach * m_Dice.Next())) / 100.0f;
        // Ground has its heights on the grid, and like rocks none below zero.
        if (item.m_Type == TERRAIN && !isX) number = GameLook::RoundToNearestGridSquare(number);
        if ((item.m_Type == TERRAIN || item.m_Type == ROCK) && !isX) number = std::max(number, 0.0f);
        const char* field = isX                      ? "PosX"
                            : item.m_Type == TERRAIN ? "Stretch"
                            : item.m_Type == WATER   ? "Height"
                                                     : "PosY";
        // Each step of a height in the air is a step of undo.
        if (std::string(field) != "PosY" && OneOf(3)) {
            HoldButton(field, OneOf(2) ? "Increase" : "Decrease");
            number = isX ? SpotOf(item).x : SpotOf(item).y;
        } else {
            TypeNumber(field, number);
        }
        m_Edits += "\n" + std::to_string(number) + " in " + field + " of " + IdOf(item);
        for (const char* reason : {"UI_JOINT_IS_THERE", "UI_BANK_IS_THERE"})
            if (SpotOf(item) == before && Shows(Localize::Get(reason))) return;
        const float now = isX ? SpotOf(item).x : SpotOf(item).y;
        for (const std::string& text : {Utils::FormatTwoDecimalPlaces(now), Utils::FormatDistance(now)})
            if (Shows(Localize::Get("UI_CLOSEST_VALUE", text))) number = now;
        const Vector2 way = (isX ? Vector2(number, before.y) : Vector2(before.x, number)) - before;
        Shift(places, item, way);
        if (item.m_Type == WATER) FitWater(places, item);
        LetFollow(places, items, way);
    }

    // Types any other number in the panel of any object. It has to hold, or the editor says why it can't.
    void TypeAnything(Places& places) {
        const Items items = SomeItems(1);
        if (items.empty()) return;
        Select(*items[0]);
        Settle();  // a click that comes at once would make a double click with the one before
        const SceneObject* panel = Hub().m_SandboxMenu->GetActiveSubMenu();
        auto fields = panel ? panel->GetAllBelow<SandboxInputField>() : std::vector<SandboxInputField*>();
        std::erase_if(fields, [&](const SandboxInputField* field) {
            using enum SandboxInputFieldFormat;
            return field->m_Format == POSX || field->m_Format == POSY || field->m_Format == STRETCH ||
                   items[0]->m_Type == WATER;
        });
        if (fields.empty()) return;
        const SandboxInputField& field = *fields[m_Dice.Below(fields.size())];
        const SandboxProperty& property = *SandboxProperty::Of(field.m_Format);
        const float before = property.read(&items[0]->Object()).value_or(0.0f);
        const float number =
            std::round(10.0f * before * (1.0f + 0.5f * m_Dice.Next()) + 20.0f * m_Dice.Next()) / 10.0f;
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
        const Places found = TakePlaces();
        const Vector2 place = places[IdOf(*items[0])];
        ForOwn(places, *items[0], [&](const std::string& id, Vector2& own) { own = found.at(id); });
        places[IdOf(*items[0])] = place;
    }

    // Leaves out what nobody sees: which level ground remembers that has no water beside it, and how deep a
    // pin is, which files don't tell.
    static std::shared_ptr<SandboxLayoutData> Record() {
        const auto level = LevelsAlike::Record();
        for (TerrainIslandProxy& ground : level->m_TerrainStretches) ground.m_RightEdgeWaterHeight = 0.0f;
        level->m_Bridge = {};  // it has lost pieces that got too long
        for (CustomShapeProxy& shape : level->m_CustomShapes)
            for (Vector3& pin : shape.m_StaticPins) pin.z = 0.0f;
        return level;
    }
    void ExpectAsBefore(const SandboxLayoutData& level) const {
        SCOPED_TRACE(m_Edits);
        LevelsAlike::Expect(*Record(), level, true);
    }
    // Whether an anchor isn't where it belongs on its ground. It returns there as soon as it can.
    static bool IsHeldBack(const SandboxItem* item) {
        const CarriedItems::Place* place = CarriedItems::BeforeEdit(*item);
        const SandboxItem* ground = place ? SandboxItems::FindByGuid(place->ground) : nullptr;
        if (!ground) return false;
        const Vector2 away = PlaceOf(*item) - PlaceOf(*ground) - place->offset.XY();
        return !IsNear(away, {0.0f, place->isBeside ? away.y : 0.0f});
    }
    // Drags some objects away and back again.
    void DragThereAndBack() {
        const Items items = SelectSome();
        if (items.empty() || std::ranges::any_of(SandboxItems::m_Items, IsHeldBack)) return;
        const SandboxItem& first = *items[0];
        const auto level = Record();
        const Places places = TakePlaces();
        const float x = 0.25f * std::round(20.0f * m_Dice.Next()),
                    y = 0.25f * std::round(12.0f * m_Dice.Next());
        const Vector2 way(x, ChangesLand(items) || IsSidewaysOnly(first) ? 0.0f : y);
        const auto pull = [&](Vector2 by) {
            LookAtRest(first);
            const auto grip = GripOf(first);
            if (!grip) return false;
            const Vector2 from = Utils::GetWorldPointFromScreenPos(*grip).XY();
            Pull(first, from, from + by, 0);
            return true;
        };
        m_Edits += "\ndrag " + std::to_string(items.size()) + " with " + IdOf(first) + " by " +
                   ValueText(way) + " and back";
        const auto isHindered = [&](Vector2 by) {
            return std::ranges::any_of(items,
                                       [&](const SandboxItem* item) { return IsHindered(*item, items, by); });
        };
        // What stands in the ground, or too close to others, can't come back.
        const bool isWrong = std::ranges::any_of(
            items, [&](const SandboxItem* item) { return IsStuckAt(*item, places.at(IdOf(*item))); });
        if (isWrong || isHindered({}) || isHindered(way) || !pull(way)) return;
        const bool isLifted = std::ranges::any_of(items, [&](const SandboxItem* item) {
            const Vector2 whole(item->m_Type == WATER ? 0.0f : way.x, IsSidewaysOnly(*item) ? 0.0f : way.y);
            return !IsNear(SpotOf(*item), places.at(IdOf(*item)) + whole, 0.0005f);
        });
        if (isLifted || !pull(way * -1.0f)) return;
        ExpectAsBefore(*level);
    }
    // Types a number into any field, and then the old one.
    void TypeThereAndBack() {
        const Items items = SomeItems(1);
        if (items.empty() || ChangesLand(items)) return;
        Select(*items[0]);
        Settle();  // a click that comes at once would make a double click with the one before
        const SceneObject* panel = Hub().m_SandboxMenu->GetActiveSubMenu();
        const auto fields =
            panel ? panel->GetAllBelow<SandboxInputField>() : std::vector<SandboxInputField*>();
        if (fields.empty()) return;
        const SandboxInputField& field = *fields[m_Dice.Below(fields.size())];
        const float old = SandboxProperty::Of(field.m_Format)->read(&items[0]->Object()).value_or(0.0f);
        if (std::fabs(old - std::round(old * 100.0f) / 100.0f) > 1e-6f) return;
        const Vector3 scale = items[0]->GetTransform().LocalScale();
        if (items[0]->m_Type == FLYING_OBJECT && scale.x != scale.y) return;  // its panel only scales evenly
        const auto level = Record();
        const float number =
            std::round(10.0f * old * (1.0f + 0.5f * m_Dice.Next()) + 20.0f * m_Dice.Next()) / 10.0f;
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
        if (items.size() == 1) Hub().m_SandboxMenu->MaybeActivateEditSubmenu();
        Driver::RunFrames(2);
        using enum BindingType;
        static constexpr BindingType Keys[][2] = {{FLIP_HORIZONTAL, FLIP_HORIZONTAL},
                                                  {ROTATE_CLIPBOARD_LEFT, ROTATE_CLIPBOARD_RIGHT}};
        const size_t choice = m_Dice.Below(2);
        const auto level = Record();
        m_Edits += "\nturn " + std::to_string(items.size()) + " with " + IdOf(*items[0]) + " and back, key " +
                   std::to_string(choice);
        for (const BindingType key : Keys[choice]) {
            Driver::Strike(Bindings::GetBinding(key)->m_KeyCode);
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
    void Change(Places& places) {
        const Items items = SomeItems(1);
        if (items.empty()) return;
        Select(*items[0]);
        Settle();  // a click that comes at once would make a double click with the one before
        const SceneObject* panel = Hub().m_SandboxMenu->GetActiveSubMenu();
        if (!panel) return;
        const auto lists = panel->GetAllBelow<DropDown>();
        const auto toggles = panel->GetAllBelow<Toggle>();
        const std::string id = IdOf(*items[0]);
        m_Edits += "\nchange " + id;
        const Vector2 place = places[id];
        if (!lists.empty() && OneOf(2)) {
            const size_t choice = m_Dice.Below(lists[0]->Options().size());
            m_Edits += " to " + lists[0]->Options()[choice];
            lists[0]->SetValue(static_cast<int>(choice));
        } else if (!toggles.empty()) {
            const Toggle& toggle = *toggles[m_Dice.Below(toggles.size())];
            if (toggle.Object().name.find("Lock") != std::string::npos) return;
            m_Edits += ", " + toggle.Object().name;
            Push(panel->name + "/" + toggle.Object().name);
            Driver::RunSeconds(1.0);  // sooner, the next click would make a double click with this one
        }
        Driver::RunFrames(2);
        // Another object may have taken its place, with all that belongs to it.
        const Places found = TakePlaces();
        const SandboxItem* now = Selection::GetSelectedItem();
        ASSERT_TRUE(now) << m_Edits;
        ForOwn(places, *now, [&](const std::string& own, Vector2& spot) { spot = found.at(own); });
        if (IdOf(*now) != id) places.erase(id);
        places[IdOf(*now)] = place;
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
        const auto level = LevelsAlike::Record();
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

    void CopySome(Places& places) {
        Items items = SomeItems(1 + m_Dice.Below(7));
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
        const SceneObject& panel = *Hub().m_SandboxMenu->GetActiveSubMenu();
        const auto buttons = panel.GetAllBelow<Button>();
        const auto button = std::ranges::find_if(buttons, [](const Button* one) {
            return one->Object().name.find("uplicate") != std::string::npos;
        });
        if (button == buttons.end()) return;
        m_Edits += "\ncopy " + std::to_string(items.size()) + " with " + IdOf(*items[0]);
        Driver::RunSeconds(1.0);  // sooner, this would make a double click with the one before
        Push(panel.name + "/" + (*button)->Object().name);
        ASSERT_EQ(Selection::m_Items.size(), items.size());
        Vector2 way = PlaceOf(*Selection::m_Items[0]) - PlaceOf(*items[0]);
        // A single copy stands beside the original. Those of a group go on until no anchor meets a joint.
        const bool isAlone = items.size() == 1;
        if (!isAlone) way.y = 0.0f;
        const auto wouldMeet = [&](const BridgeJoint* other) {
            return other->IsActive() && std::ranges::any_of(Selection::m_Items, [&](const SandboxItem* copy) {
                       const auto own = copy->Object().GetAllBelow<BridgeJoint>();
                       return !other->Object().IsBelow(copy->Object()) &&
                              std::ranges::any_of(own, [&](const BridgeJoint* joint) {
                                  return IsNear(PlaceOf(*joint) - Vector2(0.5f, 0.0f), PlaceOf(*other));
                              });
                   });
        };
        EXPECT_TRUE(isAlone || IsNear(way, Vector2(2.0f, 0.0f)) ||
                    (way.x > 2.0f && std::ranges::any_of(BridgeJoints::m_Joints, wouldMeet)))
            << ValueText(way) << m_Edits;
        for (size_t i = 0; i < items.size(); i++) {
            const SandboxItem& copy = *Selection::m_Items[i];
            const std::string id = IdOf(*items[i]);
            EXPECT_EQ(CharacterOf(copy), CharacterOf(*items[i])) << m_Edits;
            for (const auto& [own, place] : Places(places))
                if ((own + " #").starts_with(id + " #"))
                    places[IdOf(copy) + own.substr(id.size())] = place + way;
            LetRise(places, copy);
        }
        LetFollow(places, {Selection::m_Items.begin(), Selection::m_Items.end()}, {});
    }

    // What is deleted with these items. Banks, water and flags can't be.
    static std::set<std::string> AllWith(Places& places, const Items& items) {
        std::set<std::string> ids;
        for (const SandboxItem* item : items) {
            const auto* ground = item->Object().Get<TerrainIsland>();
            if ((ground && ground->IsBookend()) || item->m_Type == VEHICLE_STOP_TRIGGER) continue;
            ForOwn(places, *item, [&](const std::string& id, Vector2&) { ids.insert(id); });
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
    void DeleteSome(Places& places) {
        Items items = SomeItems(1 + m_Dice.Below(3));
        // These have no lasting ids.
        std::erase_if(items, [](const SandboxItem* item) { return item->m_Type == SUPPORT_PILLAR; });
        Selection::CancelSelection();
        for (SandboxItem* item : items) Selection::SelectItem(item);
        m_Edits += "\ndelete " + std::to_string(items.size());
        const bool changesLand = ChangesLand(items);
        const std::set<std::string> doomed = AllWith(places, items);
        Driver::Strike(KeyCode::Delete);
        AnswerWindows();
        const Places found = TakePlaces();
        for (const auto& [id, place] : places)
            EXPECT_TRUE(id.starts_with("WATER") || found.contains(id) != doomed.contains(id))
                << id << m_Edits;
        std::erase_if(places, [&](const auto& one) { return !found.contains(one.first); });
        if (changesLand) FollowLand(places, {}, {});
    }
    // Locks a piece of ground or water, or unlocks it.
    void Lock() {
        Items items = SandboxItems::m_Items;
        std::erase_if(items, [](SandboxItem* item) { return !ChangesLand({item}); });
        SandboxItem& item = *items[m_Dice.Below(items.size())];
        m_Edits += "\nlock " + IdOf(item);
        Select(item);
        Push(Hub().m_SandboxMenu->GetActiveSubMenu()->name + "/LockPositionToggle");
        Driver::RunSeconds(1.0);  // sooner, the next click would make a double click with this one
    }
    // What is put down also stays there while the player builds, and after a run.
    void LeaveAndReturn() {
        m_Edits += "\nleave";
        const auto level = LevelsAlike::Record();
        GoTo(GameState::BUILD);
        if (OneOf(2)) {
            StartRun();
            Driver::RunSeconds(OneOf(4) ? 10.0 : 0.5);
            StopRun();
        }
        GoTo(GameState::SANDBOX);
        SCOPED_TRACE(m_Edits);
        LevelsAlike::Expect(*LevelsAlike::Record(), *level);
    }

    static std::map<std::string, bool> TakeLocks() {
        std::map<std::string, bool> locks;
        for (const SandboxItem* item : SandboxItems::m_Items) locks[IdOf(*item)] = item->IsLocked();
        return locks;
    }

    void EditOnce() {
        if (OneOf(4)) {
            switch (m_Dice.Below(4)) {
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
        Places before = TakePlaces();
        const size_t steps = Steps();
        m_Afloat = BoatsAfloat();
        Places places = before;
        const auto locks = TakeLocks();
        const size_t choice = m_Dice.Below(16);
        switch (choice) {
            case 0:
            case 1:
                Drop(places);
                break;
            case 2:
            case 3:
                TypePlace(places);
                break;
            case 4:
                TypeAnything(places);
                break;
            case 5:
            case 6:
                CopySome(places);
                break;
            case 7:
                DeleteSome(places);
                break;
            case 8:
                LeaveAndReturn();
                break;
            case 9:
                DragHandle(places);
                break;
            case 10:
                Lock();
                break;
            case 11:
                m_Edits += "\n" + ChooseAnyTheme();
                GameUI::CloseSandboxDropdownPanels();
                break;
            case 12:
                Change(places);
                break;
            default:
                DragSome(places);
        }
        SCOPED_TRACE(m_Edits);
        Expect(places);
        for (const auto& [id, isLocked] : TakeLocks())
            EXPECT_TRUE(choice == 10 || !locks.contains(id) || locks.at(id) == isLocked) << id;
        if (Steps() == steps) return;
        const Places after = TakePlaces();
        for (const auto& [id, place] : after)
            if (id.starts_with("SUPPORT_PILLAR")) before[id] = place;  // undo doesn't move these
        Undo();
        Expect(before);
        for (const auto& [id, place] : TakePlaces()) EXPECT_TRUE(before.contains(id)) << id << " is left";
        if (OneOf(3)) return;
        Redo();
        Expect(after);
        for (const auto& [id, place] : TakePlaces()) EXPECT_TRUE(after.contains(id)) << id << " is left";
    }

    std::set<std::string> m_Afloat;  // before the present edit
    std::string m_Edits;
};

TEST_F(PutDown, StaysWhereItIs) {
    const std::vector<std::string> levels = Levels();
    const testing::TestResult& result = *testing::UnitTest::GetInstance()->current_test_info()->result();
    Trial::PlayCases([&](Damage& damage) {
        m_Dice = damage.dice;
        const bool isPhone = OneOf(3);
        Device::SetPhone(isPhone);
        Screen::SetSize(isPhone ? 2400 : 1280, isPhone ? 1080 : 720);
        const bool isNew = OneOf(3);
        const std::string level = OneOf(4) ? "Everything" : levels[m_Dice.Below(levels.size())];
        SCOPED_TRACE(isNew ? "new level" : level);
        OneOf(3) ? OpenLevelWithBridge(level) : OpenLevel(level);  // a new level has the same theme
        AnswerWindows();
        GoTo(GameState::SANDBOX);
        if (isNew) Sandbox::StartNewSandbox(Theme::Stub().m_ThemeName);
        Settle();
        m_Edits = "The edits so far:";
        if (OneOf(3))
            for (const char* tile : {"Objects/Ramp", "Objects/CustomShape"}) Place(tile);
        GameUI::CloseSandboxDropdownPanels();
        const int failures = result.total_part_count();
        for (int i = 0; i < 20 && result.total_part_count() == failures; i++) EditOnce();
    });
}

}  // namespace
