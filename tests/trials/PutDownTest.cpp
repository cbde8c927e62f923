#include <algorithm>
#include <cmath>
#include <map>

#include "bridge/joints/BridgeJoint.h"
#include "engine/core/EnumNames.h"
#include "foundation/Localize.h"
#include "foundation/ValueText.h"
#include "level/SandboxItems.h"
#include "level/shapes/CustomShape.h"
#include "sim/vehicles/Vehicle.h"
#include "tests/trials/AnyEdit.h"
#include "tests/trials/Trial.h"
#include "ui/sandbox/Panel_SandboxMenu.h"

using namespace engine;

namespace {

// Drops, drags, types, copies, undoes and redoes every kind of object, and compares the place of each with
// where it was put. Only a vehicle that is let go in the ground may be lifted.
class PutDown : public AnyEdit {
  protected:
    using Items = std::vector<SandboxItem*>;
    using Places = std::map<std::string, Vector2>;

    // Undo knows anchors by another id than all other objects.
    static std::string IdOf(const SandboxItem& item) {
        const auto* anchor = item.Object().Get<BridgeJoint>();
        return NameOf(item.m_Type) + " " + (anchor ? anchor->m_Guid : item.m_UndoGuid);
    }
    // Leaves out the support pillars, which undo doesn't move, and phases, which have no place.
    static bool HasPlace(const SandboxItem& item) {
        using enum SandboxItemType;
        constexpr SandboxItemType Others[] = {SUPPORT_PILLAR, HYDRAULICS_PHASE, VEHICLE_RESTART_PHASE};
        return !std::ranges::count(Others, item.m_Type);
    }
    static Places TakePlaces() {
        Places places;
        for (const SandboxItem* item : SandboxItems::m_Items)
            if (HasPlace(*item)) places[IdOf(*item)] = PlaceOf(*item);
        return places;
    }
    static bool IsNear(Vector2 a, Vector2 b, float tolerance = 0.001f) {
        return std::fabs(a.x - b.x) <= tolerance && std::fabs(a.y - b.y) <= tolerance;
    }
    static void Expect(const Places& expected) {
        const Places found = TakePlaces();
        for (const auto& [id, place] : expected) {
            const auto own = found.find(id);
            if (own == found.end())
                ADD_FAILURE() << id << " is gone";
            else
                EXPECT_TRUE(IsNear(own->second, place))
                    << id << " is at " << ValueText(own->second) << ", not " << ValueText(place);
        }
    }

    // What can be moved freely. The ground and the water carry others along, and rocks stay on the ground.
    static bool IsFree(const SandboxItem& item) {
        using enum SandboxItemType;
        const auto* anchor = item.Object().Get<BridgeJoint>();
        return HasPlace(item) && item.m_Type != TERRAIN && item.m_Type != WATER && item.m_Type != ROCK &&
               !(anchor && anchor->IsDynamicAnchor());
    }
    Items SomeItems(size_t count) {
        Items items = SandboxItems::m_Items;
        std::erase_if(items, [](const SandboxItem* item) { return !IsFree(*item); });
        while (items.size() > count)
            items.erase(items.begin() + static_cast<ptrdiff_t>(m_Dice.Below(items.size())));
        return items;
    }
    // Notes that the item has been put `way` from where it was, together with the anchors that it carries.
    static void Shift(Places& places, const SandboxItem& item, Vector2 way) {
        places[IdOf(item)] += way;
        if (const auto* shape = item.Object().Get<CustomShape>())
            for (const CustomShapeAnchor* handle : shape->m_Anchors)
                if (const BridgeJoint* anchor = handle->FindBridgeJoint())
                    places[IdOf(*anchor->m_SandboxItem)] += way;
    }

    static bool HasJoints(const SandboxItem* item) {
        return item->m_Type == SandboxItemType::ANCHOR || item->m_Type == SandboxItemType::CUSTOM_SHAPE;
    }

    // A vehicle in the ground is lifted straight up, and no further than out of it.
    static void LetRise(Places& places, const SandboxItem& item) {
        auto* vehicle = item.Object().Get<Vehicle>();
        if (!vehicle) return;
        const Vector3 stand = item.GetTransform().Position();
        const auto isStuckAt = [&](Vector2 place) {
            item.GetTransform().SetPosition(place);
            vehicle->UpdatePolygonShapes();
            const bool isStuck = vehicle->IsInGround();
            item.GetTransform().SetPosition(stand);
            vehicle->UpdatePolygonShapes();
            return isStuck;
        };
        Vector2& place = places[IdOf(item)];
        while (isStuckAt(place)) place.y += 0.25f;
    }

    void Drop(Places& places) {
        static constexpr const char* Tiles[] = {
            "Objects/Anchor",       "Objects/Platform",    "Objects/Ramp", "Objects/Pillar",
            "Objects/FlyingObject", "Objects/CustomShape", "Vehicles/Van", "Vehicles/Taxi",
            "Vehicles/Sailboat",    "Vehicles/Blimp"};
        const char* tile = Tiles[m_Dice.Below(std::size(Tiles))];
        const float x = m_Dice.Next(), y = m_Dice.Next();
        const Vector2 at = Cameras::View().Position().XY() + Vector2(6.0f * x - 2.0f, 3.0f * y);
        m_Edits += std::string("\ndrop ") + tile + " at " + ValueText(at);
        PointAtTile(tile);
        Driver::Press();
        PointAt(at);
        const bool isOverInterface = GameUI::IsPointerOverGameObject();  // then it gets its usual place
        Driver::Release();
        Driver::RunFrames();
        GameUI::CloseSandboxDropdownPanels();
        const SandboxItem* item = Selection::GetSelectedItem();
        if (!item || isOverInterface) return;
        Vector2& place = places[IdOf(*item)] = at;
        LetRise(places, *item);
        const Vector2 found = PlaceOf(*item);
        // Vehicles stand slightly above the grid's lines. Anchors stop before others.
        EXPECT_TRUE(item->m_Type == SandboxItemType::ANCHOR || IsNear(found, place, 0.4f))
            << "it is at " << ValueText(found) << m_Edits;
        place = found;
    }

    void DragSome(Places& places) {
        const Items items = SomeItems(OneOf(2) ? 1 : 1 + m_Dice.Below(8));
        if (items.empty()) return;
        LookAt(*items[0]);
        const auto grip = GripOf(*items[0]);
        if (!grip) return;
        Selection::CancelSelection();
        for (SandboxItem* item : items) Selection::SelectItem(item);
        Driver::RunFrames(2);
        Driver::MoveTo(*grip);
        if (GameUI::IsPointerOverGameObject()) return;
        const auto squares = [&](size_t most) {
            return 0.25f * (static_cast<float>(m_Dice.Below(2 * most + 1)) - static_cast<float>(most));
        };
        const Vector2 way(squares(12), squares(8)), before = PlaceOf(*items[0]);
        m_Edits +=
            "\ndrag " + std::to_string(items.size()) + " with " + IdOf(*items[0]) + " by " + ValueText(way);
        Driver::Press();
        for (const float share : {0.5f, 1.0f}) Driver::MoveTo(*grip + (OnScreen(way) - OnScreen({})) * share);
        const Vector2 moved = PlaceOf(*items[0]) - before;
        Driver::Release();
        Driver::RunFrames();
        // Anchors stop before others. What was off the grid and is dragged alone comes onto it.
        const bool mayStop = std::ranges::any_of(items, HasJoints);
        EXPECT_TRUE(mayStop || IsNear(moved, way, items.size() == 1 ? 0.13f : 0.001f))
            << ValueText(moved) << m_Edits;
        if (moved == Vector2()) return;
        for (const SandboxItem* item : items) {
            Shift(places, *item, moved);
            LetRise(places, *item);
        }
    }

    void TypePlace(Places& places) {
        const Items items = SomeItems(1);
        if (items.empty()) return;
        Select(*items[0]);
        const bool isX = OneOf(2);
        const Vector2 before = PlaceOf(*items[0]);
        const float number =
            std::round(100.0f * ((isX ? before.x : before.y) + 5.0f * m_Dice.Next())) / 100.0f;
        m_Edits += "\ntype " + std::to_string(number) + " for " + IdOf(*items[0]);
        TypeNumber(isX ? "PosX" : "PosY", number);
        if (PlaceOf(*items[0]) == before && Shows(Localize::Get("UI_JOINT_IS_THERE"))) return;
        Shift(places, *items[0], (isX ? Vector2(number, before.y) : Vector2(before.x, number)) - before);
    }

    void CopySome(Places& places) {
        Items items = SomeItems(2 + m_Dice.Below(6));
        std::erase_if(items, [](const SandboxItem* item) {
            return item->m_Type == SandboxItemType::VEHICLE_STOP_TRIGGER ||
                   item->m_Type == SandboxItemType::CHECKPOINT;
        });
        if (items.size() < 2) return;
        Selection::CancelSelection();
        for (SandboxItem* item : items) Selection::SelectItem(item);
        Driver::RunFrames(2);
        m_Edits += "\ncopy " + std::to_string(items.size()) + " with " + IdOf(*items[0]);
        Click("SandboxEdit/DuplicateButton");
        ASSERT_EQ(Selection::m_Items.size(), items.size());
        const Vector2 way(PlaceOf(*Selection::m_Items[0]).x - PlaceOf(*items[0]).x, 0.0f);
        // Copies of anchors go on until they meet no other joint.
        const bool hasJoints = std::ranges::any_of(items, HasJoints);
        EXPECT_TRUE(IsNear(way, Vector2(2.0f, 0.0f)) || (hasJoints && way.x > 2.0f))
            << ValueText(way) << m_Edits;
        for (size_t i = 0; i < items.size(); i++) {
            const SandboxItem& copy = *Selection::m_Items[i];
            places[IdOf(copy)] = PlaceOf(*items[i]) + way;
            LetRise(places, copy);
        }
    }

    void EditOnce() {
        const Places before = TakePlaces();
        const size_t steps = Steps();
        Places places = before;
        switch (m_Dice.Below(5)) {
            case 0:
                Drop(places);
                break;
            case 1:
                TypePlace(places);
                break;
            case 2:
                CopySome(places);
                break;
            default:
                DragSome(places);
        }
        SCOPED_TRACE(m_Edits);
        Expect(places);
        if (Steps() == steps) return;
        Undo();
        Expect(before);
        if (OneOf(3)) return;
        Redo();
        Expect(places);
    }

    std::string m_Edits;
};

TEST_F(PutDown, StaysWhereItIs) {
    const std::vector<std::string> levels = Levels();
    const testing::TestResult& result = *testing::UnitTest::GetInstance()->current_test_info()->result();
    Trial::PlayCases([&](Damage& damage) {
        m_Dice = damage.dice;
        const std::string level = OneOf(4) ? "Everything" : levels[m_Dice.Below(levels.size())];
        SCOPED_TRACE(level);
        OpenLevel(level);
        GoTo(GameState::SANDBOX);
        Settle();
        m_Edits = "The edits so far:";
        const int failures = result.total_part_count();
        for (int i = 0; i < 20 && result.total_part_count() == failures; i++) EditOnce();
    });
}

}  // namespace
