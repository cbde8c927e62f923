#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "bridge/Bridge.h"
#include "bridge/BridgeDirtyFlag.h"
#include "bridge/Budget.h"
#include "bridge/actuators/BridgeSpring.h"
#include "bridge/actuators/BridgeSpringSlider.h"
#include "bridge/actuators/BridgeSprings.h"
#include "bridge/actuators/Piston.h"
#include "bridge/actuators/PistonSlider.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/GameToolMode.h"
#include "bridge/tools/clipboard/ClipboardManager.h"
#include "bridge/tools/history/BridgeRedo.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "bridge/tools/selection/BridgeSelectionSet.h"
#include "bridge/tools/trace/ArcTracer.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/picking/Collider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/DropDown.h"
#include "engine/ui/controls/Toggle.h"
#include "foundation/ValueText.h"
#include "foundation/utils/UtilsLayers.h"
#include "game/input/GameStateCommonInput.h"
#include "level/SandboxItems.h"
#include "level/editor/SandboxInput.h"
#include "level/ramps/Ramp.h"
#include "level/ramps/Ramps.h"
#include "level/ramps/SplineControlPoint.h"
#include "level/shapes/CustomShapeHandles.h"
#include "records/level/SandboxLayoutData.h"
#include "sim/hydraulics/HydraulicsController.h"
#include "sim/hydraulics/HydraulicsPhases.h"
#include "tests/trials/LevelComparison.h"
#include "tests/trials/Trial.h"
#include "tests/ui/sandbox/InTheEditor.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/sandbox/Panel_SandboxMenu.h"
#include "ui/sandbox/Panel_SandboxResources.h"
#include "ui/sandbox/Panel_SandboxSettings.h"
#include "ui/sandbox/events/Panel_EventEditor.h"
#include "ui/sandbox/shapes/Panel_SandboxEditCustomShapeTools.h"

using namespace engine;

namespace {

// Edits a level, builds in it, runs, saves and loads it, all at random. Every step has to be undone and
// redone to the same level, to the last byte.
class UndoRoundTrips : public InTheEditor {
  protected:
    // Leaves out the support pillars, because undo can't take back that one was placed or moved.
    static std::shared_ptr<SandboxLayoutData> Record() {
        const auto level = LevelComparison::SerializeLevel();
        level->m_SupportPillars.clear();
        return level;
    }

    Vector2 AnyPoint() { return {5.0f + 10.0f * m_Random.Next(), 5.0f + 4.0f * m_Random.Next()}; }
    // The place of any object. While a ramp or a shape shows its handles, that of a handle.
    Vector2 AnyItem() {
        std::vector<const Component*> handles;
        if (const SceneObject* selected = Selection::GetSelectedGameObject()) {
            for (const Component* handle : selected->GetAllBelow<CustomShapeHandle>())
                handles.push_back(handle);
            for (const Component* handle : selected->GetAllBelow<SplineControlPoint>())
                handles.push_back(handle);
        }
        if (!handles.empty()) return PositionOf(*handles[m_Random.Below(handles.size())]);
        const SandboxItem& item = *SandboxItems::m_Items[m_Random.Below(SandboxItems::m_Items.size())];
        return PositionOf(item) + Vector2(0.0f, item.m_Type == SandboxItemType::ANCHOR ? 0.0f : 0.1f);
    }

    void PlaceAnything() {
        static constexpr const char* Tiles[] = {
            "Objects/Anchor",        "Objects/Platform",    "Objects/Ramp", "Objects/Pillar",
            "Objects/SupportPillar", "Objects/Island",      "Objects/Rock", "Objects/FlyingObject",
            "Objects/CustomShape",   "Objects/CustomShape", "Vehicles/Van", "Vehicles/Taxi",
            "Vehicles/Sailboat"};
        const char* tile = Tiles[m_Random.Below(std::size(Tiles))];
        Place(tile, AnyPoint());
    }

    void PressAnythingIn(const Component& panel) {
        std::vector<const Component*> controls;
        for (const Button* button : panel.Object().GetAllBelow<Button>()) controls.push_back(button);
        for (const Toggle* toggle : panel.Object().GetAllBelow<Toggle>()) controls.push_back(toggle);
        if (!panel.IsActiveAndEnabled() || controls.empty()) return;
        Driver::MoveTo(
            controls[m_Random.Below(controls.size())]->Object().Get<Element>()->PixelRect().Center());
        Driver::Press();
        Driver::Release();
    }

    void PressAnythingInDropPanel(const Component& panel, const std::string& button) {
        if (!panel.IsActiveAndEnabled()) Click(button);
        PressAnythingIn(panel);
        if (!panel.IsActiveAndEnabled()) return;
        Click(button);
        Driver::RunSeconds(0.5);  // sooner, the next click there would be the second half of a double click
    }

    // Chooses in the first drop-down of the panel, such as
    // the type of a vehicle or the kind of a ramp's curve.
    void ChooseAnything() {
        if (auto* list = Ui().m_SandboxMenu->Object().GetBelow<DropDown>())
            list->SetValue(static_cast<int>(m_Random.Below(list->Options().size())));
    }

    // Drags most objects together. The bridge follows its anchors.
    void DragMany() {
        Selection::CancelSelection();
        for (SandboxItem* item : SandboxItems::m_Items) {
            const auto* anchor = item->Object().Get<BridgeJoint>();
            // A selection frame never takes these.
            const bool isOnShape = anchor && anchor->IsDynamicAnchor();
            if (!isOnShape && m_Random.Below(10) > 0) Selection::SelectItem(item);
        }
        const Vector2 from = AnyOf(BridgeJoints::m_Joints);
        const float x = m_Random.Next(), y = m_Random.Next();
        Drag(from, from + Vector2(2.0f * x, y));
        ZoomOut();
    }

    void Edit() {
        switch (m_Random.Below(16)) {
            case 0:
            case 1:
                return PlaceAnything();
            case 2:
            case 3: {
                const Vector2 from = AnyItem(),
                              to = from + Vector2(m_Random.Next(), 0.0f) + Vector2(0.0f, m_Random.Next());
                if (std::fabs(from.x - 5.0f) < 11.0f && std::fabs(from.y - 5.0f) < 5.0f) Drag(from, to);
                return ZoomOut();  // a drag that missed the object has moved the view
            }
            case 4:
                return PressAnythingIn(*Ui().m_EventEditor);
            case 5:
                if (m_Random.Below(3) == 0) Driver::PressKey(KeyCode::Delete);
                return;
            case 6:
                return PressAnythingInDropPanel(*Ui().m_SandboxResources, "SandboxResourcesButton");
            case 7:
                return PressAnythingInDropPanel(*Ui().m_SandboxSettings, "SandboxSettingsButton");
            case 8:
                return ChooseAnything();
            case 9:
                return DragMany();
            default:
                return PressAnythingIn(*Ui().m_SandboxMenu);
        }
    }

    // Confirms questions, and closes other windows.
    static void CloseWindows() {
        if (PopUpMessage::IsActive()) Click("PopUpMessage/OkButton");
        for (int i = 0; i < 3 && GameStateCommonInput::IgnoreKeyboardInput(); i++) {
            Driver::PressKey(KeyCode::Escape);
            Settle();
        }
        Driver::RunFrames();
    }

    template <class Piece>
    Vector2 AnyOf(const std::vector<Piece*>& pieces) {
        std::vector<Vector2> places;
        for (const Piece* piece : pieces)
            if (piece->Object().IsActiveInTree()) places.push_back(PositionOf(*piece));
        return places.empty() ? Vector2() : places[m_Random.Below(places.size())];
    }

    void PasteAround(Vector2 point) {
        BridgeJoint* joint = BridgeJoints::FindClosestJoint(point);
        if (!joint) return;
        BridgeSelectionSet::SelectJointAndConnectedEdges(joint);
        if (BridgeJoint* other = BridgeJoints::FindClosestJoint(AnyOf(BridgeJoints::m_Joints)))
            BridgeSelectionSet::SelectJointAndConnectedEdges(other);
        m_Random.Below(3) == 0 ? BridgeSelectionSet::CutSelectionSet()
                               : BridgeSelectionSet::CopySelectionSet();
        const float x = m_Random.Next(), y = m_Random.Next();
        ClipboardManager::SetContainerPosition(point + Vector2(3.0f * x, 3.0f * y));
        ClipboardManager::Rotate(90.0f * m_Random.Next());
        ClipboardManager::Paste();
        ClipboardManager::ClearClipboard();
        BridgeSelectionSet::CancelSelection();
    }

    void FillFrom(Vector2 point) {
        const float x = m_Random.Next(), y = m_Random.Next();
        BridgeTrace::m_ArcTracer->StartDrawingFrom(point);
        BridgeTrace::m_ArcTracer->ContinueDrawingTo(point + Vector2(4.0f * x, 4.0f * y));
        BridgeTrace::m_ArcTracer->SetShape(ArcShape::CURVED);
        BridgeTrace::Fill(1.0f);
        BridgeTrace::CompleteFillingInstantly();
        BridgeTrace::ClearTraceLine();
    }

    // Chooses what a hydraulic phase moves. That is no step of undo, so all steps are forgotten here.
    void ChooseForAnyPhase() {
        if (HydraulicsPhases::m_Phases.empty()) return;
        const HydraulicsPhase* phase =
            HydraulicsPhases::m_Phases[m_Random.Below(HydraulicsPhases::m_Phases.size())];
        for (Piston* piston : Pistons::m_Pistons)
            if (piston->Object().IsActiveInTree() && m_Random.Below(2) == 0)
                HydraulicsController::TogglePiston(phase, piston);
        for (BridgeJoint* joint : BridgeJoints::GetSplitjoints())
            if (joint->IsActive() && m_Random.Below(2) == 0)
                HydraulicsController::ToggleSplitJoint(phase, joint);
        m_Steps.clear();
        m_Start = Record();
    }

    // Draws, moves or erases, from a joint or a slider. Or splits a joint, pastes, fills an arc, or chooses
    // what a phase moves.
    void Build() {
        using enum BridgeMaterialType;
        constexpr BridgeMaterialType Materials[] = {ROAD, REINFORCED_ROAD, WOOD,  STEEL,
                                                    ROPE, HYDRAULICS,      CABLE, SPRING};
        constexpr GameToolModeType Tools[] = {GameToolModeType::MOVE, GameToolModeType::ERASE};
        Bridge::m_BuildMaterialType = Materials[m_Random.Below(std::size(Materials))];
        const size_t choice = m_Random.Below(12);
        GameToolMode::SetMode(choice < 2 ? Tools[choice] : GameToolModeType::BUILD);
        BridgeJointPlacement::ClearDoubleClickTimer();
        const Vector2 joint = AnyOf(BridgeJoints::m_Joints);
        if (choice == 2 || choice == 7) {
            ClickAt(joint);
            ClickAt(joint);
        }
        std::vector<EdgeSlider*> sliders;
        for (const Piston* piston : Pistons::m_Pistons) sliders.push_back(piston->m_Slider);
        for (const BridgeSpring* spring : BridgeSprings::m_BridgeSprings) sliders.push_back(spring->m_Slider);
        const Vector2 from = choice == 3 ? AnyOf(sliders) : joint;
        const float x = m_Random.Next(), y = m_Random.Next();
        if (choice == 4)
            PasteAround(joint);
        else if (choice == 5)
            FillFrom(joint);
        else if (choice == 6)
            ChooseForAnyPhase();
        else
            Drag(from, from + Vector2(2.0f * x, 2.0f * y));
        Driver::PressKey(KeyCode::Escape);  // the pen lets go of its joint
        GameToolMode::SetMode(GameToolModeType::BUILD);
        CloseWindows();
    }

    // From further away, the numbers of split joints are hidden. Clicks on those aren't part of undo.
    static void LookAtLevel() {
        ZoomOut();
        if (State() != GameState::BUILD) return;
        Cameras::SetOrthographicSize(14.5f);
        Bridge::RefreshZoomDependentVisibility();
    }

    // How many steps can be undone in the present mode.
    static size_t GetUndoIndex() {
        if (State() == GameState::BUILD) return BridgeUndo::m_Stack.size();
        const auto& states = SandboxUndo::m_States;
        return static_cast<size_t>(std::ranges::find(states, SandboxUndo::m_CurrentState) - states.begin());
    }

    // A step of undo: in which mode it was made, and the level after it. That level is null, thus unknown,
    // between two steps that came at once.
    struct Step {
        GameState state;
        std::shared_ptr<SandboxLayoutData> after;
    };

    // What the bridge costs, and for each edge the boxes around what is drawn of it and what the pointer
    // hits.
    static std::vector<float> RecordBridgeAppearance() {
        std::vector<float> looks{Budget::m_BridgeCost};
        const auto add = [&](const Box& box) {
            looks.insert(looks.end(), {box.Min().x, box.Min().y, box.Max().x, box.Max().y});
        };
        for (const BridgeEdge* edge : BridgeEdges::m_Edges) {
            if (!edge->IsActive()) continue;
            for (const auto* mesh : edge->Object().GetAllBelow<MeshRenderer>()) add(mesh->WorldBounds());
            for (const auto* collider : edge->Object().GetAllBelow<Collider>())
                if (collider->Object().layer != Utils::JOINT_SELECTOR_LAYER) add(collider->WorldBounds());
        }
        return looks;
    }
    static void ExpectSameAppearance(const std::vector<float>& before) {
        const std::vector<float> now = RecordBridgeAppearance();
        const auto isSame = [](float a, float b) { return std::fabs(a - b) < 0.01f; };
        EXPECT_TRUE(std::ranges::equal(now, before, isSame))
            << ValueText(now) << "\nnot " << ValueText(before);
    }
    // Edges are only laid out again after a change. To do so without one must change nothing.
    static void ExpectBridgeUpToDate() {
        Driver::RunFrames();
        const std::vector<float> looks = RecordBridgeAppearance();
        BridgeDirtyFlag::MarkDirty();
        Driver::RunFrames();
        ExpectSameAppearance(looks);
    }

    void Act() {
        const size_t before = GetUndoIndex();
        const GameState state = State();
        state == GameState::BUILD ? Build() : Edit();
        CloseWindows();
        // The press may have hit a button of the top bar:
        // the one for undo, or one that leads to another mode.
        if (State() != state) GoTo(state);
        for (size_t i = before; i > 0 && GetUndoIndex() < before; i--) Redo();
        if (State() == GameState::SANDBOX) SandboxUndo::FinishEdit();
        const size_t now = GetUndoIndex();
        for (size_t i = before; i < now; i++) m_Steps.push_back({State(), i + 1 == now ? Record() : nullptr});
        DropUnfinishedShape();
    }

    // The pivot of a shape moves to its middle when the shape's tools close. That can't be seen and is no
    // step, but changes the level's bytes, so the levels before it are no longer compared.
    void DropUnfinishedShape() {
        const auto withoutShapes = [](SandboxLayoutData level) {
            level.m_CustomShapes.clear();
            return level.SerializeBinary();
        };
        const SandboxLayoutData now = *Record();
        SandboxLayoutData snapshot = *SandboxUndo::m_CurrentState->m_State;
        snapshot.m_Bridge = now.m_Bridge;
        snapshot.m_SupportPillars.clear();
        snapshot.m_Workshop = {};
        const bool isOpen = SandboxInput::EditingCustomShape();
        if (!isOpen && (now.SerializeBinary() == snapshot.SerializeBinary() ||
                        withoutShapes(now) != withoutShapes(snapshot)))
            return;
        for (auto step = m_Steps.rbegin(); step != m_Steps.rend(); ++step) {
            step->after = nullptr;
            if (step->state == GameState::SANDBOX) return;  // steps of the bridge don't change the shape
        }
        m_Start = nullptr;
    }

    void StepAndCompare(size_t index, bool back) {
        if (State() != m_Steps[index].state) GoTo(m_Steps[index].state);
        const size_t before = GetUndoIndex();
        back ? Undo() : Redo();
        ASSERT_EQ(GetUndoIndex(), back ? before - 1 : before + 1) << "the step is missing";
        const auto& expected = back ? index == 0 ? m_Start : m_Steps[index - 1].after : m_Steps[index].after;
        if (expected) LevelComparison::ExpectEqual(*Record(), *expected);
    }

    static void CloseShapeTools() {
        if (SandboxInput::EditingCustomShape())
            Ui().m_SandboxEditCustomShapeTools->ExitCustomShapeEditToolsMode();
    }

    void UndoAndRedo(size_t numSteps) {
        const size_t all = m_Steps.size(), first = all - std::min(all, numSteps);
        CloseShapeTools();
        for (size_t i = all; i-- > first && !HasFailed();) {
            SCOPED_TRACE("undoing step " + std::to_string(i));
            StepAndCompare(i, true);
            if (m_Random.Below(20) == 0) Run();
        }
        for (size_t i = first; i < all && !HasFailed(); i++) {
            SCOPED_TRACE("redoing step " + std::to_string(i));
            StepAndCompare(i, false);
            if (m_Random.Below(20) == 0) Run();
        }
    }

    void Run() {
        CloseShapeTools();
        const auto before = Record();
        StartRun();
        Driver::RunSeconds(0.5);
        StopRun();
        LevelComparison::ExpectEqual(*Record(), *before);
    }

    // A level that was just loaded has no steps to undo.
    void SaveAndLoad() {
        for (Ramp* ramp : Ramps::m_Ramps) {  // loading calculates the number of segments again
            ramp->RecalulateNumSegments();
            ramp->RefreshMesh();
        }
        const auto before = Record();
        const std::vector<float> looks = RecordBridgeAppearance();
        ASSERT_TRUE(Sandbox::Save("there.layout", "there"));
        Sandbox::LoadLayout("there.layout", "there");
        Driver::RunFrames(2);
        ASSERT_EQ(SandboxUndo::m_States.size(), 1u);
        m_Steps.clear();
        m_Start = Record();
        LevelComparison::ExpectEqual(*m_Start, *before);
        ExpectSameAppearance(looks);
    }

    static int NumFailures() {
        return testing::UnitTest::GetInstance()->current_test_info()->result()->total_part_count();
    }
    bool HasFailed() const { return NumFailures() > m_FailuresBefore; }  // in this case

    void Play() {
        m_FailuresBefore = NumFailures();
        Utils::SeedRandomIndex(static_cast<int>(m_Random.Below(1000)));
        GoTo(GameState::SANDBOX);
        Sandbox::StartNewSandbox("PineMountains");
        if (m_Random.Below(2) == 0)
            for (int i = 0; i < 2; i++) Ui().m_EventEditor->OnAddHydraulicsPhase();
        m_Steps.clear();
        m_Start = Record();
        for (int turn = 0; turn < 150 && !HasFailed(); turn++) {
            SCOPED_TRACE("turn " + std::to_string(turn));
            LookAtLevel();
            Act();
            ExpectBridgeUpToDate();
            switch (HasFailed() ? 0 : m_Random.Below(60)) {
                case 1:
                case 2:
                case 3:
                    GoTo(State() == GameState::BUILD ? GameState::SANDBOX : GameState::BUILD);
                    break;
                case 4:
                case 5:
                    UndoAndRedo(m_Random.Below(10));
                    break;
                case 6:
                    Run();
                    break;
                case 7:
                    UndoAndRedo(m_Steps.size());
                    if (!HasFailed()) SaveAndLoad();
                    break;
                default:
                    break;
            }
        }
        if (!HasFailed()) UndoAndRedo(m_Steps.size());
    }

    Random m_Random{1};
    int m_FailuresBefore = 0;
    std::vector<Step> m_Steps;
    std::shared_ptr<SandboxLayoutData> m_Start;
};

TEST_F(UndoRoundTrips, EveryStepLeadsToTheSameLevel) {
    Trial::PlayCases([this](Fuzzer& fuzzer) {
        m_Random = fuzzer.random;
        Play();
    });
}

}  // namespace
