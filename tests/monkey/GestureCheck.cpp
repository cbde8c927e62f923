/*
 * Notes before an act what the game must or must not do, and compares afterwards. Begin reads the
 * act and stores the expectations with the values they are measured against; End returns the first
 * one that was broken. Each End relies on the Begin of the same act. What is expected of clicks
 * and zooming holds for one act, whereas the limits on building and editing are set when no finger
 * is down yet and judged when none is left, so they span a gesture of several acts.
 */
#include "tests/monkey/GestureCheck.h"

#include <algorithm>
#include <sstream>
#include <utility>

#include "bridge/edges/BridgeEdges.h"
#include "bridge/tools/GameToolMode.h"
#include "bridge/tools/clipboard/ClipboardManager.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/core/Time.h"
#include "engine/platform/Input.h"
#include "engine/platform/Screen.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/controls/Button.h"
#include "foundation/GameSettings.h"
#include "foundation/GameStateManager.h"
#include "game/input/GameStateCommonInput.h"
#include "level/SandboxItem.h"
#include "level/SandboxItems.h"
#include "level/editor/SandboxUndo.h"
#include "progress/Profile.h"
#include "tests/monkey/UiQuery.h"
#include "ui/widgets/TwoStateButton.h"
#include "view/CameraInterpolate.h"
#include "view/Cameras.h"

using namespace engine;

namespace {

// With these settings, one drag may build several pieces.
bool BuildsByItself() {
    return Profile::m_AutoTriangulateEnabled || Profile::m_EdgeBisectEnabled || Profile::m_AutoDrawEnabled;
}

}  // namespace

void GestureCheck::Begin(const std::string& act, bool isFingerDown) {
    std::istringstream line(act);
    int finger = 0;
    Vector2 point;
    line >> m_Verb;
    // The line of a pinch has no finger number and goes on with its middle. For verbs that aren't
    // touches, the numbers read here are not used.
    if (m_Verb != "pinch") line >> finger;
    line >> point.x >> point.y;
    // Seconds since the last touch. A finger that has been quiet for a while counts as resting.
    const float quiet = Time::UnscaledNow() - m_LastTouch;
    // These two belong to a single act. m_Draws and m_EditsNothing stay as they are until a new
    // gesture begins.
    m_MustClick = m_MustZoom = false;
    if (m_Verb == "tap") {
        CountClicks();
        // Sooner, a list may still be rolling, or the tap may count as the second of a double click.
        m_MustClick = quiet > 1.5f && MustClick(point);
    }
    // Another finger rests after 0.2 s, and then leaves the pinch alone.
    if (m_Verb == "pinch" && (!isFingerDown || quiet > 0.25f)) {
        float before = 0.0f, after = 0.0f;
        line >> before >> after;
        // For "pinch 400 300 100 300" the fingers go from x = 350 and 450 to 250 and 550. The
        // distance grows, so the camera has to zoom in.
        const Vector2 half(before * 0.5f, 0.0f), halfAfter(after * 0.5f, 0.0f);
        m_Size = Cameras::GetOrthographicSize();
        m_ZoomsIn = after > before;
        m_MustZoom = MayZoom({point - half, point + half, point - halfAfter, point + halfAfter});
    }
    // A finger is still down from an earlier act, so the gesture goes on and is measured against
    // the counts from its beginning.
    if (isFingerDown) return;
    const bool isTouch = m_Verb == "tap" || m_Verb == "swipe" || m_Verb == "finger";
    const bool isInLevel = isTouch && HitTest(point).empty();
    // Holds for touches that start beside the interface with the plain building tool. Taps are
    // watched even when the game builds by itself, since they may not build anything in any case.
    m_Draws = isInLevel && GameStateManager::GetState() == GameState::BUILD &&
              GameToolMode::GetMode() == GameToolModeType::BUILD && !BridgeTrace::IsTracingActive() &&
              !BridgeTrace::IsFilling() && !ClipboardManager::ReadyToPaste() &&
              (m_Verb == "tap" || !BuildsByItself());
    m_NumEdges = BridgeEdges::GetNumActiveEdges();
    // A tap that ends typing makes a step of what was typed.
    m_EditsNothing = isInLevel && m_Verb == "tap" && GameStateManager::GetState() == GameState::SANDBOX &&
                     !SandboxItems::m_NewUnPlacedItem && !FocusedWidget();
    m_NumSteps = SandboxUndo::m_States.size();
}

// Counts the clicks on all buttons together, so that a tap that presses two is noticed.
void GestureCheck::CountClicks() {
    // Made once and kept across scenes, as the owner by which the callbacks are found and removed
    // again.
    if (!m_Counter) {
        m_Counter = &SceneObject::Make("Counter");
        m_Counter->KeepAcrossScenes();
    }
    for (const UiQuery::Widget& widget : UiQuery::Widgets()) {
        auto* button = widget.object->Get<Button>();
        if (!button) continue;
        // Runs before every tap, and buttons may have been counted before. Without the removal,
        // one click would be counted several times and look like two buttons.
        button->m_OnClick.RemoveOf(m_Counter);
        button->m_OnClick.Add(m_Counter, [this] { m_NumClicks++; });
    }
    m_NumClicks = 0;
}

// Stores the first button that a press at this point would reach, and returns whether it has to
// react. A button that is disabled, sits in a closing window or has its own action for the press
// is excused. So is a point without a button.
bool GestureCheck::MustClick(Vector2 point) {
    for (const UiQuery::Widget& widget : UiQuery::Widgets()) {
        auto* button = widget.object->Get<Button>();
        if (!button || !UiQuery::CanTouch(widget, point)) continue;
        const auto* window = widget.object->GetInParents<Animator>();
        const auto* material = widget.object->Get<TwoStateButton>();  // may react to the press alone
        m_Button = button;
        m_Place = UiQuery::Place();
        return button->IsInteractable() && !(window && window->IsClosing()) &&
               !(material && !material->m_PointerDownEvent.IsEmpty());
    }
    return false;
}

// All places of both fingers, first and last, must be on the screen and beside the interface. A
// camera that is already moving, or a state that forbids zooming, makes the result unpredictable,
// so nothing is demanded then.
bool GestureCheck::MayZoom(std::initializer_list<Vector2> points) {
    const Rect screen{0.0f, 0.0f, Screen::Size().x, Screen::Size().y};
    const auto isInLevel = [&](Vector2 point) { return screen.Contains(point) && HitTest(point).empty(); };
    const GameState state = GameStateManager::GetState();
    return (state == GameState::BUILD || state == GameState::SANDBOX || state == GameState::SIM) &&
           std::ranges::all_of(points, isInLevel) && !CameraInterpolate::IsActive() &&
           GameStateCommonInput::AllowedToZoomCamera() && !GameStateCommonInput::IgnoreKeyboardInput();
}

std::string GestureCheck::End(bool isFingerDown) {
    // Waiting isn't a touch, so the quiet time that Begin measures goes on growing through it.
    if (m_Verb != "wait") m_LastTouch = Time::UnscaledNow();
    if (m_Verb == "tap" && m_NumClicks > 1) return "One tap pressed two buttons";
    // If the button is gone or hidden, or the game shows another place by now, a missing click is
    // no failure.
    const bool isThere = m_Button && m_Button->Object().IsActiveInTree() && UiQuery::Place() == m_Place;
    if (m_Verb == "tap" && m_MustClick && m_NumClicks == 0 && isThere)
        return "One tap didn't press " + UiQuery::NameOf(m_Button->Object());
    // Asked again after the act, because the game may have begun to ignore such input during the
    // pinch.
    if (m_MustZoom && !GameStateCommonInput::IgnoreKeyboardInput() && !HasZoomed())
        return "A pinch didn't zoom";
    if (m_Verb == "tap" && m_NumClicks > 0) m_Draws = false;  // the button may repeat undone pieces
    // The checks below compare whole gestures and must wait until the last finger is up.
    if (isFingerDown) return "";
    const GameState state = GameStateManager::GetState();
    const int built = BridgeEdges::GetNumActiveEdges() - m_NumEdges;
    // With 12 pieces before, a tap fails at 13 and a swipe at 14. Removed pieces make the
    // difference negative, which passes.
    if (m_Draws && state == GameState::BUILD && built > (m_Verb == "tap" ? 0 : 1))
        return "One gesture built " + std::to_string(built) + " pieces";
    if (m_EditsNothing && state == GameState::SANDBOX && SandboxUndo::m_States.size() > m_NumSteps)
        return "One tap edited the level";
    // With no finger left, touches and the left mouse button must both be released, and nothing
    // may still be dragged.
    if (!Input::Touches().empty() || Input::IsMouseHeld(0)) return "A button is held without a finger";
    return GameStateCommonInput::IsDraggingAnything() ? "Something is carried without a finger" : "";
}

// A smaller size shows less of the level, so zooming in must shrink it. At the limit the size
// can't change any more, and being there counts as zoomed.
bool GestureCheck::HasZoomed() const {
    const float size = Cameras::GetOrthographicSize();
    return m_ZoomsIn ? size < m_Size || size == GameSettings::MinOrthographicSize()
                     : size > m_Size || size == GameSettings::MaxOrthographicSize();
}
