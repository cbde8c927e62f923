#include <algorithm>
#include <cmath>
#include <functional>
#include <map>

#include "bridge/tools/clipboard/ClipboardManager.h"
#include "bridge/tools/selection/BridgeSelectionSet.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/core/EnumNames.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Interface.h"
#include "game/input/GameStateCommonInput.h"
#include "input/Bindings.h"
#include "level/SandboxItem.h"
#include "level/SandboxItems.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/editor/SandboxUndo.h"
#include "progress/Campaign.h"
#include "progress/CampaignLevel.h"
#include "progress/Profile.h"
#include "tests/bridge/tools/Workbench.h"
#include "tests/monkey/Eyes.h"
#include "tests/trials/Trial.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/build/results/Panel_LevelComplete.h"
#include "ui/menus/ActivePanels.h"
#include "ui/popups/PopUpMessage.h"
#include "view/CameraInterpolate.h"
#include "view/Cameras.h"

using namespace engine::Driver;
using engine::KeyCode;
namespace Input = engine::Input;

namespace {

constexpr double Quick = 1.0 / 60.0, Slow = 0.25;

// The same acts at the same times lead to the same state, however long the frames take.
class SlowFrames : public Workbench {
  protected:
    static void Report(KeyCode key) {
        Input::ReportKey(key, true);
        Input::ReportKey(key, false);
    }

    // What a player could tell of the game, and how much of each.
    using Notes = std::map<std::string, float>;

    static Notes Describe() {
        Notes notes;
        notes[engine::NameOf(State())] = 1.0f;
        for (const auto& panel : ActivePanels::m_Panels) notes["window " + panel->name]++;
        if (State() != GameState::BUILD && State() != GameState::SANDBOX) return notes;  // time goes on there
        notes["view x"] = Cameras::View().Position().x;
        notes["view y"] = Cameras::View().Position().y;
        notes["view size"] = Cameras::GetOrthographicSize();
        notes["held"] = GameStateCommonInput::PointerCarriesSomething() || ClipboardManager::ReadyToPaste();
        if (State() == GameState::BUILD) NoteBridge(notes);
        if (State() == GameState::SANDBOX) NoteLevel(notes);
        return notes;
    }

    static void NoteBridge(Notes& notes) {
        notes["tool " + engine::NameOf(GameToolMode::GetMode())] = 1.0f;
        notes["hand " + engine::NameOf(Bridge::m_BuildMaterialType)] = 1.0f;
        notes["steps to undo"] = static_cast<float>(BridgeUndo::m_Stack.size());
        notes["steps to redo"] = static_cast<float>(BridgeRedo::m_Stack.size());
        notes["selected"] =
            static_cast<float>(BridgeSelectionSet::m_Joints.size() + BridgeSelectionSet::m_Edges.size());
        notes["traces"] = BridgeTrace::IsTracingActive();
        notes["grid"] = Profile::m_GridEnabled;
        notes["triangles"] = Profile::m_AutoTriangulateEnabled;
        notes["stress"] = Profile::m_StressViewEnabled;
        for (const BridgeJoint* joint : BridgeJoints::m_Joints) {
            if (!joint->IsActive()) continue;
            notes["joints"]++;
            notes["split joints"] += joint->m_IsSplit;
            notes["joints' x"] += joint->Position().x;
            notes["joints' y"] += joint->Position().y;
        }
        for (const BridgeEdge* edge : BridgeEdges::m_Edges) {
            if (!edge->IsActive()) continue;
            notes[engine::NameOf(edge->GetMaterialType())]++;
            notes["metres"] += edge->GetLength();
        }
    }

    static void NoteLevel(Notes& notes) {
        notes["steps to undo"] = static_cast<float>(SandboxUndo::m_States.size());
        notes["selected"] = static_cast<float>(SandboxSelectionSet::m_Items.size());
        for (const SandboxItem* item : SandboxItems::m_Items) {
            notes[engine::NameOf(item->m_Type)]++;
            notes["items' x"] += item->GetTransform().Position().x;
            notes["items' y"] += item->GetTransform().Position().y;
        }
    }

    static std::string Compare(Notes quick, Notes slow) {
        std::string text;
        for (const auto& [name, value] : slow) quick.try_emplace(name, 0.0f);
        for (const auto& [name, value] : quick)
            if (std::fabs(value - slow[name]) > 0.05f)
                text +=
                    "\n  " + name + ": " + std::to_string(value) + ", slowly " + std::to_string(slow[name]);
        return text;
    }

    void Open() const {
        if (!GameUI::HudIsActive()) GameUI::EnableHud();
        if (Profile::m_StressViewEnabled) Hub().m_TopBar->OnStressSelected();
        OpenWithBridge();
        if (isEditor) GoTo(GameState::SANDBOX);
        MoveTo({10.0f, 300.0f});
        RunSeconds(1.0);
    }

    // Seen by the next frame, and by the slow ones later on.
    void Do(const std::string& name, std::function<void()> report) {
        if (!name.empty()) text += std::to_string(std::lround(now * 1000.0)) + " " + name + "; ";
        report();
        acts.push_back({now, std::move(report)});
        Wait(1);
    }
    void Wait(size_t frames) {
        RunFrames(static_cast<int>(frames), Quick);
        now += static_cast<double>(frames) * Quick;
    }
    void WaitABit() { Wait(1 + Below(6)); }
    size_t Below(size_t count) { return dice->Below(count); }

    Vector2 AnyPlace() {
        std::vector<Vector2> places;
        for (const BridgeJoint* joint : BridgeJoints::m_Joints)
            if (joint->IsActive()) places.push_back(joint->Position().XY());
        const Vector2 place = places[Below(places.size())];
        return OnScreen(Below(6) ? place : place + Aside());
    }
    Vector2 Aside() {
        const float x = dice->Next(), y = dice->Next();
        return Vector2(x, y) * 2.0f;
    }

    void Follow(Vector2 place) {
        Do("to " + std::to_string(std::lround(place.x)) + " " + std::to_string(std::lround(place.y)),
           [place, finger = isFinger] {
               finger ? Input::ReportTouchMovement(1, place) : Input::ReportPointer(place);
           });
    }
    void SetButton(int button, bool down, Vector2 place) {
        const std::string name = isFinger ? "finger" : "button " + std::to_string(button);
        Do(name + (down ? " down" : " up"), [=, finger = isFinger] {
            finger ? Input::ReportTouch(1, place, down) : Input::ReportKey(Input::MouseKey(button), down);
        });
    }
    void ClickOn(Vector2 place, int button = 0) {
        if (!isFinger) Follow(place);
        SetButton(button, true, place);
        WaitABit();
        SetButton(button, false, place);
    }

    // Within the level: the view doesn't follow while a frame sees the pointer over a bar, or over an arc's
    // handle.
    void Stroke(int button) {
        const Vector2 from = AnyPlace(), to = from + OnScreen(Aside()) - OnScreen({});
        constexpr float Shares[] = {0.3f, 0.7f, 1.0f};
        const auto isCovered = [&](float share) { return !engine::HitTest(Lerp(from, to, share)).empty(); };
        if (ActivePanels::None() && std::ranges::any_of(Shares, isCovered)) return;
        if (!isFinger) Follow(from);
        SetButton(button, true, from);
        WaitABit();
        for (const float share : Shares) {
            Follow(Lerp(from, to, share));
            if (Below(3) == 0) WaitABit();
            if (Below(12) == 0) StrikeKey();
        }
        SetButton(button, false, to);
    }

    void StrikeKey() {
        using enum BindingType;
        constexpr KeyCode Fixed[] = {KeyCode::Escape, KeyCode::Escape, KeyCode::Return};
        const Binding& binding = Bindings::m_Bindings[Below(Bindings::m_Bindings.size())];
        const KeyCode key = Below(3) ? binding.m_KeyCode : Fixed[Below(std::size(Fixed))];
        if (key == KeyCode::None || key >= KeyCode::Mouse0) return;
        // These go on while they are held, as long as the frames let them.
        for (const BindingType type : {SCREENSHOT, PAN_CAMERA_LEFT, PAN_CAMERA_RIGHT, PAN_CAMERA_UP,
                                       PAN_CAMERA_DOWN, ZOOM_IN, ZOOM_OUT})
            if (Bindings::GetBinding(type)->Contains(key)) return;
        Do("key " + std::string(Input::NameOf(key)), [key] { Input::ReportKey(key, true); });
        WaitABit();
        Do("", [key] { Input::ReportKey(key, false); });
    }

    void ClickWidget() {
        const std::vector<Eyes::Widget> widgets = Eyes::Widgets();
        if (widgets.empty()) return;
        const Eyes::Widget& widget = widgets[Below(widgets.size())];
        const Vector2 place = widget.place.Center();
        if (!Eyes::CanTouch(widget, place)) return;
        text += widget.name + ": ";
        ClickOn(place);
    }

    // Notches within one frame zoom as one of their sum, which is a hair less.
    void TurnWheel() {
        if (now < nextNotch) return;
        nextNotch = now + 2.0 * Slow;
        const float notches = Below(2) ? 1.0f : -1.0f;
        Do("wheel " + std::to_string(notches), [notches] { Input::ReportWheel(notches); });
    }

    void DoSomething() {
        isFinger = Below(4) == 0;
        const int button = Below(5) ? 0 : 1;
        const size_t choice = Below(10);
        if (choice < 3) return Stroke(button);
        if (choice < 4) return ClickOn(AnyPlace(), button);
        if (choice < 5) {
            const Vector2 place = AnyPlace();
            ClickOn(place);
            WaitABit();
            return ClickOn(place);
        }
        if (choice < 7) return ClickWidget();
        choice < 8 ? TurnWheel() : StrikeKey();
    }

    // A camera on its way and a window that comes or goes have a time of their own, so the player waits.
    Notes PlayQuickly() {
        Open();
        acts.clear();
        text = isEditor ? "in the editor: " : "";
        now = nextNotch = 0.0;
        const GameState state = State();
        for (size_t i = 0; i < 5 && State() == state; i++) {
            const bool hadWindow = !ActivePanels::None();
            DoSomething();
            if (CameraInterpolate::IsActive() || GameStateManager::GetPendingState() != GameState::INVALID)
                Wait(150);
            if (hadWindow || !ActivePanels::None()) Wait(60);
            Wait(Below(3) ? 1 + Below(12) : 60);
        }
        Wait(180);
        return Describe();
    }

    Notes PlaySlowly() const {
        Open();
        auto next = acts.begin();
        for (double time = Slow; time < now + Slow; time += Slow) {
            for (; next != acts.end() && next->time < time; ++next) next->report();
            RunFrames(1, Slow);
        }
        RunSeconds(2.0);
        return Describe();
    }

    struct Act {
        double time;
        std::function<void()> report;
    };
    engine::Dice* dice = nullptr;
    std::vector<Act> acts;
    std::string text;
    double now = 0.0, nextNotch = 0.0;
    bool isFinger = false, isEditor = false;
};

TEST_F(SlowFrames, LeadToTheSameState) {
    Trial::PlayCases([&](Damage& damage) {
        dice = &damage.dice;
        isEditor = Below(4) == 0;
        const Notes quick = PlayQuickly();
        const std::string difference = Compare(quick, PlaySlowly());
        if (!difference.empty()) ADD_FAILURE() << text << difference;
    });
}

TEST_F(SlowFrames, BringAStrokeAndAKeyInTheirOrder) {
    const auto stroke = [](Vector2 to, bool isCut) {
        Input::ReportPointer(OnScreen({0.0f, 0.0f}));
        Input::ReportKey(KeyCode::Mouse0, true);
        Input::ReportPointer(OnScreen(to));
        if (isCut) Report(KeyCode::Escape);
        Input::ReportKey(KeyCode::Mouse0, false);
        if (!isCut) Report(KeyCode::Escape);
        RunFrames(1, Slow);
    };
    stroke({1.5f, 0.0f}, true);
    EXPECT_EQ(NumEdges(), 0);
    EXPECT_TRUE(ActivePanels::None()) << "Escape was for the stroke";
    stroke({1.5f, 0.0f}, false);
    EXPECT_EQ(NumEdges(), 1);
    EXPECT_FALSE(ActivePanels::None());
}

TEST_F(SlowFrames, TellTwoClicksFromADoubleClick) {
    AddPhase("phase");
    const BridgeJoint& joint = *JointAt({0.0f, 0.0f});
    PointAt({0.0f, 0.0f});
    for (int click = 0; click < 3; click++) {
        Report(KeyCode::Mouse0);
        RunFrames(4, Slow);
    }
    EXPECT_FALSE(joint.m_IsSplit);
    Report(KeyCode::Mouse0);
    Report(KeyCode::Mouse0);
    RunFrames(1, Slow);
    EXPECT_TRUE(joint.m_IsSplit);
}

TEST_F(SlowFrames, KeepAKeyUntilTheWindowBeforeItHasGone) {
    for (const double seconds : {Quick, Slow}) {
        Strike(KeyCode::Escape);
        RunSeconds(1.0);
        EXPECT_FALSE(ActivePanels::None());
        const bool before = Profile::m_StressViewEnabled;
        Report(KeyCode::Escape);
        RunFrames(1, seconds);
        Report(engine::LetterKey('T'));
        RunFrames(1, seconds);
        RunSeconds(0.5);
        EXPECT_NE(Profile::m_StressViewEnabled, before) << seconds;
    }
}

TEST_F(SlowFrames, GiveEnterToTheWindowThatHasJustAppeared) {
    bool isAnswered = false;
    PopUpMessage::DisplayOkOnly("Well?", [&] { isAnswered = true; });
    Report(KeyCode::Return);
    RunFrames(1, Slow);
    EXPECT_TRUE(isAnswered);
    RunSeconds(1.0);

    OpenLevelWithBridge("1-01");
    const CampaignLevel* level = Campaign::m_CurrentLevel;
    EXPECT_EQ(TryBridge(), Outcome::Passed);
    const auto& results = *Hub().m_LevelComplete;
    for (int frame = 0; frame < 100 && !IsShown(results); frame++) {
        Report(KeyCode::Return);  // too early, whichever frame it opens in
        RunFrames(1, Slow);
    }
    EXPECT_EQ(Campaign::m_CurrentLevel, level);
    Report(KeyCode::Return);
    RunFrames(1, Slow);
    EXPECT_NE(Campaign::m_CurrentLevel, level);
}

}  // namespace
