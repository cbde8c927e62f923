/*
 * Checks that the game reacts to the times and the order of input, and not to the number of
 * frames. The random test plays at 60 frames a second, while Do notes what it reports and when;
 * PlaySlowly then feeds the same notes to far fewer frames, and Compare looks for differences
 * between the two final snapshots. The notes, the clock and the choices of the case are shared
 * fields, so the quick play has to come first. The other tests put chosen sequences of keys and
 * clicks into long frames.
 */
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
#include "tests/bridge/tools/EmptyLevel.h"
#include "tests/monkey/UiQuery.h"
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

// One slow frame lasts as long as 15 quick ones, so a whole click or several keys can fall into
// it.
constexpr double Quick = 1.0 / 60.0, Slow = 0.25;  // seconds per frame

// Plays something with 60 frames a second, and then the same input at the same times with 4. Both have to
// lead to the same state.
class SlowFrames : public EmptyLevel {
  protected:
    // No frame runs between the two reports, so the press and the release reach the game in the
    // same frame.
    static void Report(KeyCode key) {
        Input::ReportKey(key, true);
        Input::ReportKey(key, false);
    }

    // What a player can notice of the game's state, as numbers.
    using Snapshot = std::map<std::string, float>;

    static Snapshot TakeSnapshot() {
        Snapshot snapshot;
        // The name of the state is the key. Since Compare takes a missing name as 0, two different
        // states show up as two differences. Tools and materials in hand are noted in the same
        // way.
        snapshot[engine::NameOf(State())] = 1.0f;
        // Counts the windows by name, so that one opened twice is noticed too.
        for (const auto& panel : ActivePanels::m_Panels) snapshot["window " + panel->name]++;
        // In a run and in the main menu, time goes on.
        if (State() != GameState::BUILD && State() != GameState::SANDBOX) return snapshot;
        snapshot["view x"] = Cameras::MainTransform().Position().x;
        snapshot["view y"] = Cameras::MainTransform().Position().y;
        snapshot["view size"] = Cameras::GetOrthographicSize();
        snapshot["held"] = GameStateCommonInput::IsDraggingAnything() || ClipboardManager::ReadyToPaste();
        if (State() == GameState::BUILD) AddBridge(snapshot);
        if (State() == GameState::SANDBOX) AddLevel(snapshot);
        return snapshot;
    }

    static void AddBridge(Snapshot& snapshot) {
        snapshot["tool " + engine::NameOf(GameToolMode::GetMode())] = 1.0f;
        snapshot["hand " + engine::NameOf(Bridge::m_BuildMaterialType)] = 1.0f;
        snapshot["steps to undo"] = static_cast<float>(BridgeUndo::m_Stack.size());
        snapshot["steps to redo"] = static_cast<float>(BridgeRedo::m_Stack.size());
        snapshot["selected"] =
            static_cast<float>(BridgeSelectionSet::m_Joints.size() + BridgeSelectionSet::m_Edges.size());
        snapshot["traces"] = BridgeTrace::IsTracingActive();
        snapshot["grid"] = Profile::m_GridEnabled;
        snapshot["triangles"] = Profile::m_AutoTriangulateEnabled;
        snapshot["stress"] = Profile::m_StressViewEnabled;
        for (const BridgeJoint* joint : BridgeJoints::m_Joints) {
            if (!joint->IsActive()) continue;
            snapshot["joints"]++;
            snapshot["split joints"] += joint->m_IsSplit;
            // Sums don't depend on the order of the joints, and still reveal one that has been
            // placed elsewhere.
            snapshot["joints' x"] += joint->Position().x;
            snapshot["joints' y"] += joint->Position().y;
        }
        for (const BridgeEdge* edge : BridgeEdges::m_Edges) {
            if (!edge->IsActive()) continue;
            snapshot[engine::NameOf(edge->GetMaterialType())]++;
            snapshot["metres"] += edge->GetLength();
        }
    }

    static void AddLevel(Snapshot& snapshot) {
        snapshot["steps to undo"] = static_cast<float>(SandboxUndo::m_States.size());
        snapshot["selected"] = static_cast<float>(SandboxSelectionSet::m_Items.size());
        for (const SandboxItem* item : SandboxItems::m_Items) {
            snapshot[engine::NameOf(item->m_Type)]++;
            snapshot["items' x"] += item->GetTransform().Position().x;
            snapshot["items' y"] += item->GetTransform().Position().y;
        }
    }

    // Gets copies, because it fills in names that one side lacks. The first loop adds those that
    // only the slow play has; slow[name] does the reverse. If the quick play has 4 "joints" and
    // the slow one no such entry, the text says 4 and 0. The tolerance of 0.05 forgives small
    // deviations of positions, but no count that is off by one.
    static std::string Compare(Snapshot quick, Snapshot slow) {
        std::string text;
        for (const auto& [name, value] : slow) quick.try_emplace(name, 0.0f);
        for (const auto& [name, value] : quick)
            if (std::fabs(value - slow[name]) > 0.05f)
                text +=
                    "\n  " + name + ": " + std::to_string(value) + ", slowly " + std::to_string(slow[name]);
        return text;
    }

    // Both plays begin here and have to find the same conditions. The previous play may have
    // hidden the interface, switched on the stress view or left the pointer elsewhere, so these
    // are set back first.
    void Open() const {
        if (!GameUI::HudIsActive()) GameUI::EnableHud();
        if (Profile::m_StressViewEnabled) Ui().m_TopBar->OnStressSelected();
        OpenWithBridge();
        if (isEditor) GoTo(GameState::SANDBOX);
        MoveTo({10.0f, 300.0f});
        RunSeconds(1.0);
    }

    // Reports some input to the next frame, and notes it with its time for the slow frames.
    void Do(const std::string& name, std::function<void()> report) {
        // The time is in milliseconds, so that input at 0.05 s is listed with 50. An empty name
        // keeps the input out of the failure text, but not out of the notes.
        if (!name.empty()) text += std::to_string(std::lround(now * 1000.0)) + " " + name + "; ";
        report();
        // Noted with the time before the wait, which is when the quick play reported it. The
        // function is called again in the slow play, so it must hold copies of its values: by then
        // isFinger and the caller's variables have changed or gone.
        acts.push_back({now, std::move(report)});
        Wait(1);
    }
    // Moves the clock together with the frames. Quick frames that are run in another way would be
    // missing from the noted times, and the slow play would get its input too early.
    void Wait(size_t frames) {
        RunFrames(static_cast<int>(frames), Quick);
        now += static_cast<double>(frames) * Quick;
    }
    // One to six quick frames, at most 0.1 s, which is less than one slow frame.
    void WaitABit() { Wait(1 + Below(6)); }
    size_t Below(size_t count) { return random->Below(count); }

    // Aims exactly at a joint five times out of six, where input is most likely to do something,
    // and otherwise near one. There has to be an active joint, or there is nothing to choose from.
    Vector2 RandomPosition() {
        std::vector<Vector2> positions;
        for (const BridgeJoint* joint : BridgeJoints::m_Joints)
            if (joint->IsActive()) positions.push_back(joint->Position().XY());
        const Vector2 position = positions[Below(positions.size())];
        return OnScreen(Below(6) ? position : position + RandomOffset());
    }
    Vector2 RandomOffset() {
        // Drawn one after the other, and not as arguments of the constructor call, whose order C++
        // may leave open. So the same seed gives the same offset.
        const float x = random->Next(), y = random->Next();
        return Vector2(x, y) * 2.0f;
    }

    void Follow(Vector2 position) {
        Do("to " + std::to_string(std::lround(position.x)) + " " + std::to_string(std::lround(position.y)),
           [position, finger = isFinger] {
               finger ? Input::ReportTouchMovement(1, position) : Input::ReportPointer(position);
           });
    }
    // A touch carries its position, but a button acts where the pointer is, so callers move the
    // pointer there first. The button's number has no effect for a finger.
    void SetButton(int button, bool down, Vector2 position) {
        const std::string name = isFinger ? "finger" : "button " + std::to_string(button);
        Do(name + (down ? " down" : " up"), [=, finger = isFinger] {
            finger ? Input::ReportTouch(1, position, down) : Input::ReportKey(Input::MouseKey(button), down);
        });
    }
    void ClickOn(Vector2 position, int button = 0) {
        if (!isFinger) Follow(position);
        SetButton(button, true, position);
        WaitABit();
        SetButton(button, false, position);
    }

    // A stroke that stays clear of the interface. Over a bar or the handle of an arc, the view doesn't follow
    // the pointer, and slow frames may miss that it was there.
    void Stroke(int button) {
        // The difference of two screen points turns an offset in the level into pixels. If the
        // origin is shown at (400, 300) and the offset at (450, 300), the stroke goes 50 pixels to
        // the right.
        const Vector2 from = RandomPosition(), to = from + OnScreen(RandomOffset()) - OnScreen({});
        constexpr float Ratios[] = {0.3f, 0.7f, 1.0f};
        const auto isCovered = [&](float ratio) { return !engine::HitTest(Lerp(from, to, ratio)).empty(); };
        // With a window open, the stroke is made even across the interface.
        if (ActivePanels::None() && std::ranges::any_of(Ratios, isCovered)) return;
        if (!isFinger) Follow(from);
        SetButton(button, true, from);
        WaitABit();
        for (const float ratio : Ratios) {
            Follow(Lerp(from, to, ratio));
            if (Below(3) == 0) WaitABit();
            // A key in the middle of a stroke, for instance Escape, tests that both arrive in
            // their order.
            if (Below(12) == 0) PressRandomKey();
        }
        SetButton(button, false, to);
    }

    void PressRandomKey() {
        using enum BindingType;
        constexpr KeyCode Fixed[] = {KeyCode::Escape, KeyCode::Escape, KeyCode::Return};
        const Binding& binding = Bindings::m_Bindings[Below(Bindings::m_Bindings.size())];
        // One key in three comes from the fixed list, where Escape is twice as likely as Return.
        const KeyCode key = Below(3) ? binding.m_KeyCode : Fixed[Below(std::size(Fixed))];
        // Bindings without a key are skipped, and so are the codes from Mouse0 on; SetButton
        // reports the mouse.
        if (key == KeyCode::None || key >= KeyCode::Mouse0) return;
        // These keys act in each frame while they are held, so slow frames lead elsewhere.
        for (const BindingType type : {SCREENSHOT, PAN_CAMERA_LEFT, PAN_CAMERA_RIGHT, PAN_CAMERA_UP,
                                       PAN_CAMERA_DOWN, ZOOM_IN, ZOOM_OUT})
            if (Bindings::GetBinding(type)->Contains(key)) return;
        Do("key " + std::string(Input::NameOf(key)), [key] { Input::ReportKey(key, true); });
        WaitABit();
        // Noted without a name, so the text lists only the press. The slow play still needs the
        // release, or the key would stay down.
        Do("", [key] { Input::ReportKey(key, false); });
    }

    void ClickWidget() {
        const std::vector<UiQuery::Widget> widgets = UiQuery::Widgets();
        if (widgets.empty()) return;
        const UiQuery::Widget& widget = widgets[Below(widgets.size())];
        const Vector2 position = widget.rect.Center();
        // Skips a widget that can't be touched at its centre.
        if (!UiQuery::CanTouch(widget, position)) return;
        text += widget.name + ": ";
        ClickOn(position);
    }

    // Two notches in one frame zoom a little less than in two frames, so there is time between them.
    void TurnWheel() {
        if (now < nextNotch) return;
        // Half a second is two slow frames, so two notches can't fall into the same one.
        nextNotch = now + 2.0 * Slow;
        const float notches = Below(2) ? 1.0f : -1.0f;
        Do("wheel " + std::to_string(notches), [notches] { Input::ReportWheel(notches); });
    }

    // Of ten choices, three are strokes, one is a click, one is two clicks at the same place, two
    // are widgets, one is the wheel and two are keys. One action in four is done with a finger.
    void DoSomething() {
        isFinger = Below(4) == 0;
        const int button = Below(5) ? 0 : 1;
        const size_t choice = Below(10);
        if (choice < 3) return Stroke(button);
        if (choice < 4) return ClickOn(RandomPosition(), button);
        if (choice < 5) {
            const Vector2 position = RandomPosition();
            ClickOn(position);
            WaitABit();
            // The pause before it is at most 0.1 s, so that the two clicks can count as a double
            // click.
            return ClickOn(position);
        }
        if (choice < 7) return ClickWidget();
        choice < 8 ? TurnWheel() : PressRandomKey();
    }

    // A moving camera and a window that opens or closes take the
    // same time with any frames, so the player waits for them.
    Snapshot PlayQuickly() {
        Open();
        // Time starts after the level is open, as it does in PlaySlowly after its own opening. The
        // notes of the previous case have to go, or they would be played again.
        acts.clear();
        text = isEditor ? "in the editor: " : "";
        now = nextNotch = 0.0;
        const GameState state = State();
        // Ends after five actions, or as soon as the game has left the state it started in, for
        // example because a run has begun.
        for (size_t i = 0; i < 5 && State() == state; i++) {
            const bool hadWindow = !ActivePanels::None();
            DoSomething();
            if (CameraInterpolate::IsActive() || GameStateManager::GetPendingState() != GameState::INVALID)
                Wait(150);
            if (hadWindow || !ActivePanels::None()) Wait(60);
            // Mostly a short pause of up to 0.2 s, and sometimes a full second.
            Wait(Below(3) ? 1 + Below(12) : 60);
        }
        // Three seconds for what is still moving, so that the snapshot shows a state at rest.
        Wait(180);
        return TakeSnapshot();
    }

    // Repeats the noted input with 4 frames a second.
    Snapshot PlaySlowly() const {
        Open();
        auto next = acts.begin();
        // Each frame gets the input from before its end: with frames of 0.25 s, input at 0.2 goes
        // to the first and input at 0.25 to the second. Several inputs in one frame keep their
        // order. The loop goes on to the end of the quick play, so none is left over.
        for (double time = Slow; time < now + Slow; time += Slow) {
            for (; next != acts.end() && next->time < time; ++next) next->report();
            RunFrames(1, Slow);
        }
        RunSeconds(2.0);
        return TakeSnapshot();
    }

    struct Act {
        double time;
        std::function<void()> report;
    };
    // Belongs to the fuzzer of the current case. The test sets it before anything is drawn.
    engine::Random* random = nullptr;
    std::vector<Act> acts;
    std::string text;
    double now = 0.0, nextNotch = 0.0;
    bool isFinger = false, isEditor = false;
};

TEST_F(SlowFrames, LeadToTheSameState) {
    Trial::PlayCases([&](Fuzzer& fuzzer) {
        random = &fuzzer.random;
        isEditor = Below(4) == 0;
        const Snapshot quick = PlayQuickly();
        // The quick play has its own statement above, because the slow one needs its notes, and
        // the order of two arguments isn't fixed.
        const std::string difference = Compare(quick, PlaySlowly());
        if (!difference.empty()) ADD_FAILURE() << text << difference;
    });
}

// Puts a whole stroke and Escape into one slow frame. If Escape comes before the release, it
// cancels the stroke; if it comes after, the piece is built and Escape opens a window.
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
    EXPECT_TRUE(ActivePanels::None()) << "Escape has ended the stroke, and must not open the menu";
    stroke({1.5f, 0.0f}, false);
    EXPECT_EQ(NumEdges(), 1);
    EXPECT_FALSE(ActivePanels::None());
}

TEST_F(SlowFrames, TellTwoClicksFromADoubleClick) {
    AddPhase("phase");
    const BridgeJoint& joint = *JointAt({0.0f, 0.0f});
    PointAt({0.0f, 0.0f});
    // With a second between them, three clicks must not split the joint. Two clicks within one
    // frame, further down, must.
    for (int click = 0; click < 3; click++) {
        Report(KeyCode::Mouse0);
        RunFrames(4, Slow);  // one second between the clicks
    }
    EXPECT_FALSE(joint.m_IsSplit);
    Report(KeyCode::Mouse0);
    Report(KeyCode::Mouse0);
    RunFrames(1, Slow);
    EXPECT_TRUE(joint.m_IsSplit);
}

// The first Escape opens a window and the second closes it. T comes one frame later, when the
// window may still be closing, and has to take effect once it has gone. This is tried with short
// and long frames.
TEST_F(SlowFrames, KeepAKeyUntilTheWindowBeforeItHasGone) {
    for (const double seconds : {Quick, Slow}) {
        PressKey(KeyCode::Escape);
        RunSeconds(1.0);
        EXPECT_FALSE(ActivePanels::None());
        // Read anew in each round, since the previous round has switched the view.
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
    // The window is already there when Enter is reported, so Enter has to answer it, even before a
    // frame has run.
    Report(KeyCode::Return);
    RunFrames(1, Slow);
    EXPECT_TRUE(isAnswered);
    RunSeconds(1.0);

    OpenLevelWithBridge("1-01");
    const CampaignLevel* level = Campaign::m_CurrentLevel;
    EXPECT_EQ(TryBridge(), Outcome::Passed);
    const auto& results = *Ui().m_LevelComplete;
    // Enter is reported ahead of each frame, also of the one in which the results appear. That
    // press is older than the window, so the level must stay the same until Enter is pressed once
    // more. The limit of 100 frames, 25 s, ends the loop if no window comes.
    for (int frame = 0; frame < 100 && !IsShown(results); frame++) {
        Report(KeyCode::Return);  // comes before the window, and so must not answer it
        RunFrames(1, Slow);
    }
    EXPECT_EQ(Campaign::m_CurrentLevel, level);
    Report(KeyCode::Return);
    RunFrames(1, Slow);
    EXPECT_NE(Campaign::m_CurrentLevel, level);
}

}  // namespace
