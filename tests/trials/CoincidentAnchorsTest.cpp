/*
 * Puts a random anchor of a level exactly onto another joint through the editor's own controls,
 * and checks that no two joints coincide afterwards. EditOnce is the core: it starts a new undo
 * history, records the level, lets PutOnto do the edit, and then goes through undo and redo,
 * comparing the level with the records. Sometimes BuildTo first draws joints where redo will put
 * the anchors, which makes redo collide with them. m_Edits collects what was done, so that a
 * failure shows the whole sequence.
 */
#include <algorithm>

#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/joints/JointSpatialIndex.h"
#include "level/SandboxItems.h"
#include "level/shapes/CustomShape.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "tests/trials/LevelComparison.h"
#include "tests/trials/RandomEdits.h"
#include "tests/trials/Trial.h"
#include "ui/sandbox/Panel_SandboxMenu.h"

using namespace engine;

namespace {

// Moves the anchors of a level exactly to where other joints are, in the ways that the editor offers. No two
// joints may end up in the same place, and undo and redo have to bring back the same level.
class CoincidentAnchors : public RandomEdits {
  protected:
    // The list must not be empty.
    template <class Thing>
    Thing& AnyOf(const std::vector<Thing*>& things) {
        return *things[m_Random.Below(things.size())];
    }

    // Moves the camera first and runs a frame, so that the new view is in force when the drag
    // turns positions in the level into positions on the screen.
    static void DragBy(const SandboxItem& item, Vector2 offset) {
        const Vector2 from = PositionOf(item), middle = from + offset * 0.5f;
        Cameras::SetOrthographicSize(25.0f);
        Cameras::MainTransform().SetPosition(
            {middle.x + 5.0f, middle.y, Cameras::MainTransform().Position().z});
        PointsOfView::UpdatePivotBasedOnCamera();
        Driver::RunFrames();
        InTheEditor::Drag(from, from + offset);
    }
    // Undo doesn't move support pillars. Anchors of a custom shape can only be selected with it.
    void SelectSomeOthers() {
        for (SandboxItem* item : SandboxItems::m_Items) {
            const auto* joint = item->Object().Get<BridgeJoint>();
            const bool isLeftOut =
                item->m_Type == SandboxItemType::SUPPORT_PILLAR || (joint && joint->IsDynamicAnchor());
            if (!isLeftOut && OneIn(2)) Selection::SelectItem(item);
        }
        Driver::RunFrames(2);
    }

    // Puts the shape to where turning, scaling or flipping it will bring the anchor onto the target, and does
    // so.
    void PoseOnto(const CustomShape& shape, const BridgeJoint& anchor, Vector2 target) {
        // The arm leads from the shape's position to the anchor. Each way changes the arm in a
        // known manner, so the shape has to stand at the target minus the new arm.
        const Vector2 arm = PositionOf(anchor) - PositionOf(shape);
        static constexpr const char* Ways[] = {"turned", "scaled", "flipped"};
        const size_t choice = m_Random.Below(std::size(Ways));
        m_Edits += std::string(", ") + Ways[choice];
        // In the order of Ways. An arm of (2, 1) becomes (-1, 2) when turned by 90 degrees, (4, 2)
        // when scaled to double size, and (-2, 1) when flipped.
        const Vector2 newArms[] = {{-arm.y, arm.x}, arm * 2.0f, {-arm.x, arm.y}};
        const Vector2 position = target - newArms[choice];
        TypeNumber("PosX", position.x);
        TypeNumber("PosY", position.y);
        if (choice == 0) TypeNumber("Rot", shape.m_RotationDegrees + 90.0f);
        // The field takes percent, so doubling needs the factor 200: a scale of 1.5 is typed as
        // 300.
        if (choice == 1) TypeNumber("Scale", shape.GetTransform().LocalScale().y * 200.0f);
        if (choice == 2) Push("SandboxEditCustomShape/FlipToggle");
    }

    // An anchor that a custom shape carries is moved by moving the shape. The offset is measured
    // between the joints but applied to the item: with the anchor at (3, 1), the target at (5, 4)
    // and the shape at (2, 2), the shape goes to (4, 5).
    void PutOnto(const BridgeJoint& anchor, const BridgeJoint& target) {
        const auto* shape = anchor.Object().GetInParents<CustomShape>();
        SandboxItem& item = shape ? *shape->m_SandboxItem : *anchor.m_SandboxItem;
        const Vector2 offset = PositionOf(target) - PositionOf(anchor), position = PositionOf(item) + offset;
        static constexpr const char* Ways[] = {"typed", "dragged", "copied", "raised", "with others"};
        const size_t choice = m_Random.Below(std::size(Ways));
        m_Edits += "\n" + anchor.m_Guid + " onto " + target.m_Guid + ", " + Ways[choice];
        Select(item);
        // The way drawn above is not used then, though m_Edits names it before the one that
        // PoseOnto adds.
        if (shape && OneIn(3)) return PoseOnto(*shape, anchor, PositionOf(target));
        switch (choice) {
            case 0:
                TypeNumber("PosX", position.x);
                return TypeNumber("PosY", position.y);
            case 1:
                return DragBy(item, offset);
            case 2:
                // The duplicate appears at m_DuplicateOffset from its original. So the original
                // stops short by that much, and it is the copy that lands on the target. The
                // others are selected only after the drag, and are thus copied but not moved.
                DragBy(item, offset - Selection::m_DuplicateOffset.XY());
                SelectSomeOthers();
                if (CanClick("SandboxEdit/DuplicateButton")) Click("SandboxEdit/DuplicateButton");
                return;
            case 3: {
                // Only the height of a random piece of ground changes, by the vertical part of the
                // offset. The sideways part plays no role here.
                const TerrainIsland& ground = AnyOf<TerrainIsland>(TerrainIslands::m_Terrains);
                Select(*ground.m_SandboxItem);
                return TypeNumber("Stretch", ground.m_HeightAdded + offset.y);
            }
            default:
                // Selected before the drag, so that they move along with the item.
                SelectSomeOthers();
                return DragBy(item, offset);
        }
    }

    // Builds to where redo will put the anchors.
    void BuildTo(const std::vector<BridgeJointProxy>& anchors) {
        GoTo(GameState::BUILD);
        for (const BridgeJointProxy& anchor : anchors) {
            const Vector2 position = anchor.m_Pos.XY();
            const BridgeJoint* joint = BridgeJoints::FindClosestJointWithin(position, 2.0f);
            // Skips anchors with no joint within 2 units to draw from, and those that already have
            // one closer than 0.3.
            if (!joint || Distance(PositionOf(*joint), position) < 0.3f) continue;
            LookAt(*joint);
            InTheEditor::Drag(PositionOf(*joint), position);
            Driver::PressKey(KeyCode::Escape);
            CloseWindows();
        }
        GoTo(GameState::SANDBOX);
    }

    static void ExpectNoCoincidentJoints() {
        Driver::RunFrames(2);
        for (const auto& [a, b] : JointSpatialIndex().FindCoincidentJoints())
            ADD_FAILURE() << a->m_Guid << " and " << b->m_Guid << " are in the same place";
    }
    // Takes all steps that are possible in one direction, and checks for coincident joints only at
    // the end.
    static void GoThrough(bool (*isPossible)(), void (*go)()) {
        while (isPossible()) go();
        ExpectNoCoincidentJoints();
    }
    static void UndoAll() { GoThrough(SandboxUndo::CanUndo, SandboxUndo::PrevSnapShot); }
    static void RedoAll() { GoThrough(SandboxUndo::CanRedo, SandboxUndo::NextSnapShot); }

    void EditOnce() {
        std::vector<BridgeJoint*> joints = BridgeJoints::m_Joints, anchors;
        // The game's list also holds joints that are not active. These can be neither moved nor
        // met.
        std::erase_if(joints, [](const BridgeJoint* joint) { return !joint->IsActive(); });
        std::ranges::copy_if(joints, std::back_inserter(anchors), &BridgeJoint::m_IsAnchor);
        if (anchors.empty()) return;
        // With the history emptied and this state as its first step, UndoAll must arrive exactly
        // at the level recorded here.
        SandboxUndo::Clear();
        SandboxUndo::SnapShot();
        const auto before = LevelComparison::SerializeLevel();
        // The target may be another anchor, or the same one, which makes the offset zero.
        PutOnto(AnyOf(anchors), AnyOf(joints));
        SandboxUndo::FinishEdit();
        SCOPED_TRACE(m_Edits);
        ExpectNoCoincidentJoints();
        const auto after = LevelComparison::SerializeLevel();
        UndoAll();
        LevelComparison::ExpectEqual(*LevelComparison::SerializeLevel(), *before);
        // After building, the level can't equal the recorded one any more, so this branch only
        // asks that no joints coincide. It ends undone.
        if (OneIn(3)) {
            BuildTo(after->m_Anchors);
            RedoAll();
            UndoAll();
        } else {
            RedoAll();
            LevelComparison::ExpectEqual(*LevelComparison::SerializeLevel(), *after);
        }
        // Where the edit is kept, the next one starts from a changed level.
        if (OneIn(2)) UndoAll();
    }

    std::string m_Edits;
};

TEST_F(CoincidentAnchors, LeaveNoTwoJointsInTheSamePosition) {
    const std::vector<std::string> levels = Levels();
    const testing::TestResult& result = *testing::UnitTest::GetInstance()->current_test_info()->result();
    Trial::PlayCases([&](Fuzzer& fuzzer) {
        m_Random = fuzzer.random;
        // "Everything" has a custom shape with an anchor.
        const std::string level = OneIn(4) ? "Everything" : levels[m_Random.Below(levels.size())];
        SCOPED_TRACE(level);
        OpenLevelWithBridge(level);
        GoTo(GameState::SANDBOX);
        Settle();
        CloseWindows();  // an earlier case may have left its bridge in the level, and the game says so
        m_Edits = "The edits so far:";
        const int failures = result.total_part_count();
        // Passed expectations add no part to the result, so the count grows with the first failure
        // and ends the loop. The list of edits then ends with the one that failed. The count is
        // taken anew for each case, as the result spans all of them.
        for (int i = 0; i < 20 && result.total_part_count() == failures; i++) EditOnce();
    });
}

}  // namespace
