/*
 * Makes random single edits to the objects of levels and checks that nothing else changes. Each
 * case loads one level, opens it four times and tries three edits per opening. Snapshots of the
 * objects, bridge pieces and joints are taken around an edit and compared by id, and MayChange
 * decides which differences may follow from it. NoteOwn has to run before the edit, because the
 * object may be gone afterwards and its links with it. The choices come from m_Dice, so a case
 * repeats only while the draws keep their order.
 */
#include <algorithm>
#include <map>
#include <set>
#include <utility>

#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/content/Content.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/math/Numbers.h"
#include "engine/platform/Fingers.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/TextField.h"
#include "engine/ui/controls/Toggle.h"
#include "game/GameStateSandbox.h"
#include "game/input/GameStateCommonInput.h"
#include "level/SandboxItems.h"
#include "level/editor/SandboxInput.h"
#include "level/ramps/SplineControlPoint.h"
#include "level/shapes/CustomShape.h"
#include "level/terrain/TerrainIsland.h"
#include "progress/Campaign.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/SandboxLayout.h"
#include "sim/checkpoints/Checkpoint.h"
#include "sim/checkpoints/VehicleStopTrigger.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/ZedAxisVehicle.h"
#include "sim/water/WaterBlocks.h"
#include "tests/trials/Trial.h"
#include "tests/ui/sandbox/InTheEditor.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/sandbox/Panel_SandboxMenu.h"
#include "ui/sandbox/fields/SandboxInputField.h"

using namespace engine;

namespace {

// Any object of any level, edited once in one of the ways that its panel, the pointer and the keys offer. All
// others are as before, unless they stand on it or belong to it, and no piece of the bridge is too long.
class OneEdit : public InTheEditor {
  protected:
    // Equal only if type, place and text all match exactly. Places get no tolerance, so the
    // slightest drift counts as a change.
    struct Thing {
        SandboxItemType type{};
        Vector2 place;
        std::string text;
        bool operator==(const Thing&) const = default;
    };
    using Things = std::map<std::string, Thing>;  // by what undo knows them by

    // Fills one map in two passes: the saved records give the text, then the live items give type
    // and place under the same undo id. An item without a record in these lists still gets an
    // entry, with an empty text, so that its place is compared.
    static Things TakeAll() {
        Things things;
        const auto add = [&](const auto& records, auto key) {
            for (const auto& record : records) {
                auto plain = record;
                // Blanked in the copy, so that a difference in this field alone is no change. The
                // requires test drops the line at compile time for records that lack the field.
                if constexpr (requires { plain.m_RightEdgeWaterHeight; }) plain.m_RightEdgeWaterHeight = 0.0f;
                using Record = std::remove_cvref_t<decltype(record)>;
                things[record.*key].text = RecordToJson(Record::StaticType(), &plain).ToText(1);
            }
        };
        const auto level = SandboxLayout::SerializeToProxies();
        add(level->m_Vehicles, &VehicleProxy::m_UndoGuid);
        add(level->m_VehicleStopTriggers, &VehicleStopTriggerProxy::m_UndoGuid);
        add(level->m_Checkpoints, &CheckpointProxy::m_UndoGuid);
        add(level->m_ZedAxisVehicles, &ZedAxisVehicleProxy::m_UndoGuid);
        add(level->m_TerrainStretches, &TerrainIslandProxy::m_UndoGuid);
        add(level->m_Pillars, &PillarProxy::m_UndoGuid);
        add(level->m_Platforms, &PlatformProxy::m_UndoGuid);
        add(level->m_Ramps, &RampProxy::m_UndoGuid);
        add(level->m_FlyingObjects, &FlyingObjectProxy::m_UndoGuid);
        add(level->m_Rocks, &RockProxy::m_UndoGuid);
        add(level->m_CustomShapes, &CustomShapeProxy::m_UndoGuid);
        for (const SandboxItem* item : SandboxItems::m_Items) {
            Thing& thing = things[item->m_UndoGuid];
            thing.type = item->m_Type;
            thing.place = PlaceOf(*item);
        }
        // Erased last, since the type is known only after the pass over the items.
        std::erase_if(things, [](const auto& thing) { return thing.second.type == SandboxItemType::WATER; });
        return things;
    }

    struct Piece {
        std::string text;
        std::vector<std::string> anchors;
    };
    // Inactive edges are left out, so a piece that an edit switches off is missing from the later
    // map just like one that was destroyed.
    static std::map<std::string, Piece> TakeBridge() {
        std::map<std::string, Piece> pieces;
        for (const BridgeEdge* edge : BridgeEdges::m_Edges) {
            if (!edge->IsActive()) continue;
            Piece& piece = pieces[edge->m_Guid];
            for (const BridgeJoint* joint : {edge->m_JointA.Get(), edge->m_JointB.Get()})
                if (joint->m_IsAnchor) piece.anchors.push_back(joint->m_Guid);
        }
        return pieces;
    }
    static std::map<std::string, Vector2> TakeJoints() {
        std::map<std::string, Vector2> joints;
        for (const BridgeJoint* joint : BridgeJoints::m_Joints)
            if (joint->IsActive()) joints[joint->m_Guid] = PlaceOf(*joint);
        return joints;
    }

    // The list is read once and sorted, so that the same draw picks the same level in whatever
    // order the files are listed. The layout is loaded only here; EditLevel opens it again each
    // time.
    void OpenAnyLevel() {
        if (m_Levels.empty())
            for (const std::string& file : ListFiles(Campaign::GetLevelsPath()))
                if (file.ends_with(".layout")) m_Levels.push_back(file);
        std::ranges::sort(m_Levels);
        m_Name = m_Levels[m_Dice.Below(m_Levels.size())];
        m_Level = SandboxLayout::Load(Campaign::GetLevelsPath(), m_Name);
    }

    // Puts the item left of the middle of a close view and keeps the camera at a height of 4 or
    // more. An item at (10, 1) gets the camera at (13, 4), one at (10, 9) gets it at (13, 9). The
    // pivot follows from the camera, so it is updated after the move.
    static void LookAt(const SandboxItem& item) {
        Cameras::SetOrthographicSize(10.0f);
        const Vector2 place = PlaceOf(item);
        Cameras::View().SetPosition({place.x + 3.0f, std::max(place.y, 4.0f), Cameras::View().Position().z});
        PointsOfView::UpdatePivotBasedOnCamera();
        Driver::RunFrames();
    }

    // A point where a press takes the item: its middle, or something beside it.
    std::optional<Vector2> GripOf(const SandboxItem& item) {
        // The middle may be covered by another item or a panel. The offsets are in level units and
        // tried in this order, and the first that hits this very item wins.
        for (const Vector2 way : {Vector2(), Vector2(0.0f, 0.4f), Vector2(0.0f, -1.0f), Vector2(0.5f, 0.2f),
                                  Vector2(-3.0f, -2.0f), Vector2(3.0f, -2.0f), Vector2(0.2f, 1.5f)}) {
            const Vector2 pixels = OnScreen(PlaceOf(item) + way);
            // The pointer has to be there before the next line asks what it is over. On success it
            // also stays there, and ClickTwice counts on that: it presses without moving.
            Driver::MoveTo(pixels);
            if (!GameUI::IsPointerOverGameObject() && SandboxItems::GetItemUnderPos(pixels) == &item)
                return pixels;
        }
        return {};
    }

    static const Component* PanelOf() {
        const SceneObject* menu = Hub().m_SandboxMenu->GetActiveSubMenu();
        return menu ? menu->Get<Element>() : nullptr;
    }

    // Chooses only among the controls that are on. With none of them it returns null and draws
    // nothing from the dice.
    template <class Control>
    Control* AnyOn(const SceneObject& panel) {
        std::vector<Control*> controls;
        for (Control* control : panel.GetAllBelow<Control>())
            if (control->IsOn()) controls.push_back(control);
        return controls.empty() ? nullptr : controls[m_Dice.Below(controls.size())];
    }

    // Scrolls the widget into view and runs frames, so that its rectangle is up to date when
    // ClickOn reads the centre.
    static void Show(const Component& widget) {
        if (auto* view = widget.Object().GetInParents<ScrollView>())
            view->ScrollTo(*widget.Object().Get<Element>());
        Driver::RunFrames();
    }
    static void ClickOn(const Component& widget) {
        Show(widget);
        Driver::MoveTo(widget.Object().Get<Element>()->PixelRect().Center());
        Driver::Press();
        Driver::Release();
        Driver::RunFrames();
    }

    // A quarter of the draws each go to the two step buttons, the other half type a value, among
    // them zero, fractions, negatives and large numbers. An empty result means that the panel had
    // no field to edit.
    std::string EditField(const SceneObject& panel) {
        const SandboxInputField* field = AnyOn<SandboxInputField>(panel);
        if (!field) return {};
        const std::string name = field->Object().name + " ";
        static constexpr const char* Values[] = {"0",  "0.25", "-3",  "1",   "7.3",
                                                 "50", "130",  "4.9", "400", "-400"};
        switch (m_Dice.Below(4)) {
            case 0:
                ClickOn(*field->m_ButtonIncrease);
                return name + "+";
            case 1:
                ClickOn(*field->m_ButtonDecrease);
                return name + "-";
            default: {
                const char* value = Values[m_Dice.Below(std::size(Values))];
                ClickOn(*field->m_InputField);
                Driver::Strike(KeyCode::Delete);
                Driver::Type(value);
                Driver::Strike(KeyCode::Return);
                return name + value;
            }
        }
    }

    // The reach decides whether this is a click with a shaky hand or a real drag. Draws of 0.5 and
    // 0.2 give a way of 75, 30 pixels with a reach of 150, but 1, 1 with 2.8 and 1, 0 with 1.4.
    std::string DragIt(const SandboxItem& item, const char* how, float reach) {
        const auto grip = GripOf(item);
        if (!grip) return {};
        // Drawn into variables one after the other. As arguments of one call, their order would be
        // up to the compiler, and a case might not repeat.
        const float x = m_Dice.Next(), y = m_Dice.Next();
        const Vector2 way(std::round(reach * x), std::round(reach * y));
        Driver::MoveTo(*grip);
        Driver::Press();
        // A stop halfway, so that the pointer passes through a place in between while the button
        // is down.
        Driver::MoveTo(*grip + way * 0.5f);
        Driver::MoveTo(*grip + way);
        Driver::Release();
        Driver::RunFrames();
        return std::string(how) + " by " + std::to_string(way.x) + ", " + std::to_string(way.y);
    }

    std::string ClickTwice(const SandboxItem& item) {
        const auto grip = GripOf(item);
        if (!grip) return {};
        // The pair of clicks starts with nothing selected and sixty frames after whatever was
        // pressed before.
        Selection::CancelSelection();
        Driver::RunFrames(60);
        for (int i = 0; i < 2; i++) {
            Driver::Press();
            Driver::Release();
        }
        return "double click";
    }

    // None when nothing could be done.
    std::string Edit(SandboxItem& item) {
        const SceneObject* panel = Hub().m_SandboxMenu->GetActiveSubMenu();
        // Reset for each edit and turned on by cases 0 to 2. The comparisons then allow no change
        // at all, not even to the item itself.
        m_IsClick = false;
        // Three of the fourteen numbers are clicks and two are drags; 10 to 13 fall to the default
        // and edit a field.
        switch (m_Dice.Below(14)) {
            case 0:
                return m_IsClick = true, ClickTwice(item);
            case 1: {
                m_IsClick = true;
                std::string text;
                // The text comes out through the captured variable, because the drag has to run
                // inside the function during which the key is held.
                WhileHolding(KeyCode::LeftShift, [&] { text = DragIt(item, "click with Shift", 1.4f); });
                return text;
            }
            case 2:
                m_IsClick = true;
                return DragIt(item, "click", 2.8f);
            case 3:
            case 4:
                return DragIt(item, "drag", 150.0f);
            case 5:
                Driver::Strike(KeyCode::Delete);
                return "Delete";
            case 6: {
                const char letter = "FQE"[m_Dice.Below(3)];
                Strike(letter);
                return std::string("key ") + letter;
            }
            case 7: {
                const Toggle* toggle = panel ? AnyOn<Toggle>(*panel) : nullptr;
                if (!toggle) return {};
                ClickOn(*toggle);
                return toggle->Object().name;
            }
            case 8: {
                const Button* button = panel ? AnyOn<Button>(*panel) : nullptr;
                if (!button) return {};
                ClickOn(*button);
                return button->Object().name;
            }
            case 9:
                return panel ? DragHandle(*panel) : "";
            default:
                return panel ? EditField(*panel) : "";
        }
    }

    // Of a ramp's curve; of a shape's corners, pins and anchors.
    std::string DragHandle(const SceneObject& panel) {
        // Other panels have no handles and give an empty text. For these two the edit mode is
        // opened first, because the handles are then collected from the selected object.
        const bool isRamp = panel.name == "SandboxEditRamp";
        const char* tools[] = {"EditShape", "EditStaticPins", "EditDynamicAnchors"};
        if (!isRamp && panel.name != "SandboxEditCustomShape") return {};
        Push(panel.name + (isRamp ? "/ButtonEditSpline" : "/EditShape"));
        if (!isRamp) Click(std::string("SandboxEditCustomShapeTools/") + tools[m_Dice.Below(3)]);
        std::vector<const Component*> handles;
        for (const Component* handle : Selection::GetSelectedGameObject()->GetAllBelow<CustomShapeHandle>())
            handles.push_back(handle);
        for (const Component* handle : Selection::GetSelectedGameObject()->GetAllBelow<SplineControlPoint>())
            handles.push_back(handle);
        if (handles.empty()) return {};
        const Vector2 from = PlaceOf(*handles[m_Dice.Below(handles.size())]);
        const float x = m_Dice.Next(), y = m_Dice.Next();
        // These are places in the level, not pixels as in DragIt: draws of 0.5 and 0.2 move the
        // handle by 1.0 and 0.4.
        Drag(from, from + Vector2(2.0f * x, 2.0f * y));
        Driver::Strike(KeyCode::Escape);
        return "a handle";
    }

    // An edit that asks for confirmation takes effect only with OK, so this has to run before the
    // second snapshot. Escape is struck at most three times, so that a window that stays open
    // can't hang the test.
    static void AnswerWindows() {
        if (PopUpMessage::IsActive()) Click("PopUpMessage/OkButton");
        for (int i = 0; i < 3 && GameStateCommonInput::IgnoreKeyboardInput(); i++) {
            Driver::Strike(KeyCode::Escape);
            Settle();
        }
    }

    // Whether the ground, where it was edited, takes this along: it has stood there, or would be covered by
    // now.
    static bool IsCarriedBy(const TerrainIsland& ground, const std::string& guid, const Thing& before,
                            const Thing& now) {
        // A circle with a radius of 0.01 serves as a point.
        const auto isSolid = [&](Vector2 place) {
            return ground.OverlapsPolygonShape(
                KeloPhysics::PolygonShape::FromCircle({place.x, place.y}, 0.01f));
        };
        // How far below its middle a thing is probed for ground: a checkpoint at a height of 5 is
        // probed at 2.7, anything else at 4.1.
        const float reach = before.type == SandboxItemType::CHECKPOINT ? 2.3f : 0.9f;
        if (isSolid(now.place - Vector2(0.0f, reach)) || isSolid(before.place - Vector2(0.0f, reach)))
            return true;
        SandboxItem& item = *SandboxItems::FindByGuid(guid);
        // The probes missed, so the item's own outline decides. It is put back where it was, its
        // polygons are rebuilt there, and it is tested against the ground as it is now. It stays
        // there, which doesn't disturb Compare, as both snapshots are already taken.
        item.GetTransform().SetPosition({before.place, item.GetTransform().Position().z});
        item.UpdatePolygonShapes();
        return item.StandsOnGround() && item.IsIn(ground);
    }

    // Judges one difference; a null now means that the thing is gone. The click is tested first
    // because it rules out everything, and the two special kinds of thing come before the rules
    // that go by the edited type.
    bool MayChange(const std::string& guid, const Thing& before, const Thing* now) {
        using enum SandboxItemType;
        if (m_IsClick) return false;
        if (before.type == VEHICLE_RESTART_PHASE)  // which comes and goes with its star
            return m_EditedType == CHECKPOINT || m_EditedType == VEHICLE;
        const SandboxItem* edited = SandboxItems::FindByGuid(m_Edited);
        // After an edit of the ground, such a vehicle may differ only if it lies at the height of
        // the water at its x. If there is no water, or the vehicle is gone, the difference is
        // reported.
        if (m_EditedType == TERRAIN && before.type == ZED_AXIS_VEHICLE) {
            const WaterBlock* water =
                now ? WaterBlocks::GetWaterBlockThatIntersectsVerticalLine(now->place.x) : nullptr;
            return water && Approximately(water->m_Height, now->place.y);
        }
        // Null if the edited item is no ground or was deleted. Deleted ground falls through to the
        // last line, where nothing may change.
        if (const auto* ground = edited ? edited->Object().Get<TerrainIsland>() : nullptr)
            return now && IsCarriedBy(*ground, guid, before, *now);
        if (m_EditedType == WATER) return before.type == ZED_AXIS_VEHICLE;
        if (m_EditedType == CUSTOM_SHAPE) return before.type == ANCHOR && m_Own.contains(guid);
        if (m_EditedType == ANCHOR)  // the shape that bears it knows it by name
            return m_Own.contains(guid) && now && now->place == before.place;
        // What belongs to the vehicle may vanish with it or change its text, but may not move. The
        // vehicle of an edited checkpoint, in the next rule, has to remain as well.
        if (m_EditedType == VEHICLE) return m_Own.contains(guid) && (!now || (now->place == before.place));
        if (m_EditedType == CHECKPOINT) return m_Own.contains(guid) && now && now->place == before.place;
        return false;
    }

    // Collects what is linked to the item. Links are read from the side that stores them: a shape
    // knows its anchors, while flags and checkpoints name their vehicle. They go by m_Guid, but
    // the set holds undo ids, because the snapshots are keyed by those.
    void NoteOwn(const SandboxItem& item) {
        m_Edited = item.m_UndoGuid;
        m_EditedType = item.m_Type;
        m_Own.clear();
        const auto* vehicle = item.Object().Get<Vehicle>();
        const auto* own = item.Object().Get<Checkpoint>();
        for (const SandboxItem* other : SandboxItems::m_Items) {
            const auto* joint = other->Object().Get<BridgeJoint>();
            const auto* shape = item.Object().Get<CustomShape>();
            const auto* anchor = item.Object().Get<BridgeJoint>();
            const auto* bearer = other->Object().Get<CustomShape>();
            const auto* flag = other->Object().Get<VehicleStopTrigger>();
            const auto* checkpoint = other->Object().Get<Checkpoint>();
            const auto* car = other->Object().Get<Vehicle>();
            if ((shape && joint && shape->ContainsAnchorGuid(joint->m_Guid)) ||
                (bearer && anchor && bearer->ContainsAnchorGuid(anchor->m_Guid)) ||
                (vehicle && flag && flag->m_VehicleGuid == vehicle->m_Guid) ||
                (vehicle && checkpoint && checkpoint->m_VehicleGuid == vehicle->m_Guid) ||
                (car && own && own->m_VehicleGuid == car->m_Guid))
                m_Own.insert(other->m_UndoGuid);
        }
    }

    // Several in a row: what one leaves behind unsaid may only show in the next.
    void EditLevel() {
        // Opens the loaded layout again, so that a round doesn't build on the edits of the last
        // one. A failed ASSERT leaves only this function.
        ASSERT_TRUE(Sandbox::Open(m_Level, {.withBridge = true}));
        Driver::RunFrames(2);
        std::string history = m_Name;
        for (int i = 0; i < 3; i++) {
            // Drawn from the live list each time, as the edit before may have added or removed
            // items.
            SandboxItem& item = *SandboxItems::m_Items[m_Dice.Below(SandboxItems::m_Items.size())];
            const std::string name = item.Object().name;  // it may be gone afterwards
            // The text is appended only after EditOnce returns, so the history it gets holds just
            // the earlier edits.
            history += ", " + name + ": " + EditOnce(item, history);
        }
    }

    // Selection and view are settled before the snapshots, so that what they change isn't blamed
    // on the edit. If nothing could be done, it returns without comparing or counting.
    std::string EditOnce(SandboxItem& item, const std::string& history) {
        Selection::CancelSelection();
        m_Dice.Below(2) == 0 ? LookAt(item) : GameStateSandbox::FrameLevelBesideMenu();
        Driver::RunFrames();
        if (m_Dice.Below(2) == 0) {  // the first press in a panel of its own, or a later one
            Selection::ForceSelection(&item);
            Hub().m_SandboxMenu->MaybeActivateEditSubmenu();
            Driver::RunFrames(2);
        }
        NoteOwn(item);
        const std::string name = item.Object().name;
        const Things before = TakeAll();
        const auto bridge = TakeBridge();
        const auto joints = TakeJoints();
        const size_t steps = Steps();
        // The item may be deleted in here, so nothing below uses it; its name and ids were copied
        // before.
        const std::string edit = Edit(item);
        AnswerWindows();
        if (edit.empty()) return edit;
        SCOPED_TRACE(history + ", " + name + ": " + edit);
        Compare(before, TakeAll());
        EXPECT_TRUE(!m_IsClick || Steps() == steps) << "a click is no step";
        CompareBridge(bridge, joints);
        m_NumEdits++;
        return edit;
    }

    // Walks through what was there before, so an edit may add things. The edited thing itself may
    // change freely, unless it was only clicked.
    void Compare(const Things& before, const Things& now) {
        for (const auto& [guid, thing] : before) {
            const auto own = now.find(guid);
            if ((guid == m_Edited && !m_IsClick) || (own != now.end() && own->second == thing)) continue;
            if (MayChange(guid, thing, own == now.end() ? nullptr : &own->second)) continue;
            ADD_FAILURE() << "changed: " << NameOf(thing.type) << " at " << thing.place.x << ", "
                          << thing.place.y
                          << (own == now.end() ? " is gone"
                                               : " is at " + std::to_string(own->second.place.x) + ", " +
                                                     std::to_string(own->second.place.y))
                          << "\n"
                          << thing.text << (own == now.end() ? "" : own->second.text);
        }
    }

    void CompareBridge(const std::map<std::string, Piece>& before,
                       const std::map<std::string, Vector2>& joints) {
        // Goes over the live edges instead of the snapshot, so that pieces that the edit added are
        // measured too.
        for (const BridgeEdge* edge : BridgeEdges::m_Edges)
            if (edge->IsActive() && !edge->IsValidLength())
                ADD_FAILURE() << "a piece is " << edge->GetLength() << " m long";
        const auto now = TakeBridge();
        // Pieces can go with the anchor that holds them, and a shape can bear anchors. Only these
        // two edits may therefore cost pieces, and not if they were clicks.
        const bool ownsAnchors =
            m_EditedType == SandboxItemType::ANCHOR || m_EditedType == SandboxItemType::CUSTOM_SHAPE;
        if (!ownsAnchors || m_IsClick)
            for (const auto& [guid, piece] : before)
                if (!now.contains(guid)) ADD_FAILURE() << "a piece of the bridge is gone";
        const auto jointsNow = TakeJoints();
        for (const auto& [guid, place] : joints) {
            const BridgeJoint* joint = BridgeJoints::FindByGuid(guid);
            // The order guards the pointer: the joint is read only if its id is still among the
            // active ones. Anchors are skipped because they are items too, and Compare has looked
            // at those.
            if (!jointsNow.contains(guid) || joint->m_IsAnchor) continue;
            if (m_EditedType == SandboxItemType::TERRAIN || m_EditedType == SandboxItemType::CUSTOM_SHAPE)
                continue;
            // Joints get a small tolerance, unlike things: a shift of 0.0005 passes, one of 0.002
            // is reported.
            if (Distance(jointsNow.at(guid), place) > 0.001f)
                ADD_FAILURE() << "a joint has moved from " << place.x << ", " << place.y << " to "
                              << jointsNow.at(guid).x << ", " << jointsNow.at(guid).y;
        }
    }

    Dice m_Dice{1};
    std::vector<std::string> m_Levels;
    std::string m_Name;
    Sandbox::Layout m_Level;
    // An id instead of a pointer, because the item may not outlive the edit.
    std::string m_Edited;
    SandboxItemType m_EditedType{};
    std::set<std::string> m_Own;
    bool m_IsClick = false;
    // Adds up over all cases of the test.
    int m_NumEdits = 0;
};

TEST_F(OneEdit, ChangesNothingElse) {
    Trial::PlayCases([this](Damage& damage) {
        m_Dice = damage.dice;
        OpenAnyLevel();
        for (int i = 0; i < 4; i++) EditLevel();
    });
    // A case makes at most twelve edits, four rounds of three. Without this line the test would
    // pass even if no edit had found anything to act on.
    EXPECT_GT(m_NumEdits, 10);
}

}  // namespace
