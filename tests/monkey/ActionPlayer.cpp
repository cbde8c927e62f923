/*
 * Turns a line of text into input and runs the game's frames between the single events, so that
 * the game meets them as it would meet a player's. Do reads the verb and its numbers and calls the
 * method for that gesture, which reports events to the engine and lets Frame advance the game.
 * Fingers put down by Touch stay in m_Fingers from act to act until Lift, while the other gestures
 * release what they press before they return. Solve and Furnish go past the input and load a
 * bridge or a level directly.
 */
#include "tests/monkey/ActionPlayer.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cctype>
#include <ctime>
#include <sstream>

#include "bridge/Bridge.h"
#include "dev/LevelViewer.h"
#include "engine/platform/Driver.h"
#include "engine/platform/Input.h"
#include "engine/platform/Screen.h"
#include "engine/platform/Window.h"
#include "foundation/GameManager.h"
#include "foundation/GameStateManager.h"
#include "level/Sandbox.h"
#include "online/client/ResponseData.h"
#include "online/workshop/Workshop.h"
#include "progress/Campaign.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/SandboxLayout.h"
#include "ui/menus/ActivePanels.h"

using namespace engine;

namespace {

// Counts only the time in which this thread was running, so other processes on a busy machine
// don't make a frame look slow. Work on other threads and time spent sleeping are left out as
// well.
double ProcessorSeconds() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

// Does nothing unless a level is being built with no panel open, nor in a tutorial, nor if the
// open level isn't a shipped one and Solution returns null.
void Solve() {
    if (GameStateManager::GetState() != GameState::BUILD || !ActivePanels::None()) return;
    if (GameManager::IsCurrentLevelTutorial()) return;
    if (const auto level = ActionPlayer::Solution()) Bridge::ClearAndLoad(level->m_Bridge);
}

void Furnish(const std::string& level, const std::string& kind) {
    if (GameStateManager::GetState() != GameState::SANDBOX || !ActivePanels::None()) return;
    // Works on a copy, because the changes below must not reach the level that LevelViewer hands
    // out to others.
    const auto layout = std::make_shared<SandboxLayoutData>(*LevelViewer::Find(level));
    // Any other kind, or none, leaves the copy as it was shipped.
    if (kind == "unlimited") layout->m_Budget.m_CashBudget = BudgetProxy::UNLIMITED_CASH_BUDGET;
    if (kind == "shared") layout->m_Workshop.m_Id = "i1";  // a level that the service has already
    Sandbox::OnLoadAsyncComplete(SandboxLayout::AddFileExtension(level), level, layout);
}

}  // namespace

// The name to look up depends on the mode: the layout's file name in the campaign, the item's
// title in the workshop. All else, including the workshop without a last played item, uses the
// sandbox's current name.
std::shared_ptr<const SandboxLayoutData> ActionPlayer::Solution() {
    const GameMode mode = GameManager::GetGameMode();
    const auto& item = Workshop::m_LastPlayedWorkshopItem;
    return LevelViewer::Find(mode == GameMode::CAMPAIGN           ? Campaign::GetCurrentLayoutFilename()
                             : mode == GameMode::WORKSHOP && item ? item->title
                                                                  : Sandbox::m_CurrentLayoutName);
}

void ActionPlayer::Do(const std::string& act) {
    // Starts anew for each act, while m_NumFrames goes on counting over all of them.
    m_SlowestFrame = 0.0;
    std::istringstream line(act);
    std::string verb;
    line >> verb;
    // A missing number reads as 0. So "key 97" has no held key, and "wait" alone runs no frame.
    const auto number = [&] {
        int value = 0;
        line >> value;
        return value;
    };
    const auto point = [&] {
        // Two declarations run from left to right, so x is read before y. As two arguments of one
        // call, the reads could happen in either order.
        const int x = number(), y = number();
        return Vector2(static_cast<float>(x), static_cast<float>(y));
    };
    if (verb == "click" || verb == "double") {
        const Vector2 at = point();
        const int button = number();
        Click(at, button);
        if (verb == "double") Click(at, button);
    } else if (verb == "drag") {
        const Vector2 from = point(), to = point();
        Drag(from, to, number());
    } else if (verb == "tap") {
        const int finger = number();
        const Vector2 at = point();
        // A tap is a swipe that ends where it began. Swipe then leaves out the movement.
        Swipe(finger, at, at);
    } else if (verb == "swipe") {
        const int finger = number();
        const Vector2 from = point(), to = point();
        Swipe(finger, from, to);
    } else if (verb == "finger") {
        const int finger = number();
        Touch(finger, point());
    } else if (verb == "lift") {
        Lift(number());
    } else if (verb == "pinch") {
        // The second pair isn't a point but the two distances, before as x and after as y.
        const Vector2 middle = point(), distances = point();
        Pinch(middle, distances.x, distances.y);
    } else if (verb == "wheel") {
        Input::ReportWheel(static_cast<float>(number()));
        Frame();
    } else if (verb == "key") {
        const int key = number();
        PressKey(key, number());
    } else if (verb == "write") {
        // Taken from the whole act, since reading from the stream would split the text at blanks:
        // "write a b" gives "a b". For "write" alone, the start would be 6 in a text of 5
        // characters and substr would throw, so it is limited to the size.
        Write(act.substr(std::min(act.size(), verb.size() + 1)));
    } else if (verb == "size") {
        const int width = number(), height = number();
        Screen::SetSize(width, height);
        Frame();
    } else if (verb == "leave") {
        Leave();
    } else if (verb == "solve") {
        Solve();
        Frame();
    } else if (verb == "furnish") {
        std::string level, kind;
        line >> level >> kind;
        Furnish(level, kind);
        Frame();
    } else if (verb == "wait") {
        const int frames = number(), milliseconds = number();
        for (int i = 0; i < frames; i++) Frame(milliseconds * 0.001);
    } else {
        ADD_FAILURE() << "No monkey can do this: " << act;
    }
}

// The callback runs after the time was taken, so that its own work doesn't count as part of a slow
// frame.
void ActionPlayer::Frame(double seconds) {
    const double start = ProcessorSeconds();
    Driver::RunFrames(1, seconds);
    m_SlowestFrame = std::max(m_SlowestFrame, ProcessorSeconds() - start);
    m_NumFrames++;
    m_AfterFrame();
}

// The pointer arrives a frame before the press, and the press and the release each get a frame, so
// the game sees all three one after the other.
void ActionPlayer::Click(Vector2 at, int button) {
    Input::ReportPointer(at);
    Frame();
    for (const bool down : {true, false}) {
        Input::ReportKey(Input::MouseKey(button), down);
        Frame();
    }
}

void ActionPlayer::Drag(Vector2 from, Vector2 to, int button) {
    Input::ReportPointer(from);
    Frame();
    Input::ReportKey(Input::MouseKey(button), true);
    Frame();
    // Moves in uneven steps with a frame for each: from x = 100 to 200 the pointer passes 120 and
    // 170. The button goes up only after the end was reached.
    for (const float fraction : {0.2f, 0.7f, 1.0f}) {
        Input::ReportPointer(Lerp(from, to, fraction));
        Frame();
    }
    Input::ReportKey(Input::MouseKey(button), false);
    Frame();
}

void ActionPlayer::Swipe(int finger, Vector2 from, Vector2 to) {
    Input::ReportTouch(finger, from, true);
    Frame();
    if (!(from == to))
        for (const float fraction : {0.2f, 0.7f, 1.0f}) {
            Input::ReportTouch(finger, Lerp(from, to, fraction), true);
            Frame();
        }
    Input::ReportTouch(finger, to, false);
    Frame();
    // This gesture's own finger isn't in m_Fingers, so only those put down by Touch count here.
    if (!HasFingersDown()) return;
    for (int i = 0; i < 2; i++) Frame();  // the game releases a resting finger first
}

void ActionPlayer::Touch(int finger, Vector2 at) {
    // The second value is true if the finger is new, which makes this a touch, and false if it was
    // there already and moves. The map gets the new place in both cases, for Lift to use.
    if (m_Fingers.insert_or_assign(finger, at).second)
        Input::ReportTouch(finger, at, true);
    else
        Input::ReportTouchMovement(finger, at);
    Frame();
}

void ActionPlayer::Lift(int finger) {
    const auto held = m_Fingers.find(finger);
    // A finger that isn't down is ignored, without a frame, so acts can be removed from a recorded
    // list and the rest still plays.
    if (held == m_Fingers.end()) return;
    Input::ReportTouch(finger, held->second, false);
    m_Fingers.erase(held);
    Frame();
    Frame();  // the release may wait until the last movement was seen
}

void ActionPlayer::Pinch(Vector2 middle, float before, float after) {
    const auto report = [&](float distance, bool down) {
        // Each finger is half the distance from the middle: 100 pixels around x = 400 puts them at
        // 350 and 450.
        const Vector2 half(distance * 0.5f, 0.0f);
        Input::ReportTouch(1, middle - half, down);
        Input::ReportTouch(2, middle + half, down);
        Frame();
    };
    report(before, true);
    report((before + after) * 0.5f, true);
    report(after, true);
    report(after, false);
    Frame();  // the release of the second finger may come a frame later
}

// The held key goes down a frame before the other and comes up after it, as with a shortcut. Zero
// stands for no held key.
void ActionPlayer::PressKey(int key, int held) {
    if (held) {
        Input::ReportKey(static_cast<KeyCode>(held), true);
        Frame();
    }
    for (const bool down : {true, false}) {
        Input::ReportKey(static_cast<KeyCode>(key), down);
        Frame();
    }
    if (!held) return;
    Input::ReportKey(static_cast<KeyCode>(held), false);
    Frame();
}

void ActionPlayer::Write(const std::string& text) {
    // One letter at a time, with all the bytes that UTF-8 needs for it.
    for (size_t i = 0, next; i < text.size(); i = next) {
        // Bytes of the form 10xxxxxx continue a letter in UTF-8. For "é", C3 A9, next moves on by
        // two, and both bytes are reported as one text.
        const auto isContinued = [&](size_t at) { return at < text.size() && (text[at] & 0xC0) == 0x80; };
        for (next = i + 1; isContinued(next);) next++;
        // Only small letters and digits get a key press around their text, with the character's
        // code used as KeyCode. The rest, such as capitals and blanks, arrive as text alone and
        // take one frame instead of two.
        const bool isKey = std::islower(text[i]) || std::isdigit(text[i]);
        const auto key = static_cast<KeyCode>(text[i]);
        if (isKey) Input::ReportKey(key, true);
        Input::ReportText(std::string_view(text).substr(i, next - i));
        Frame();
        if (!isKey) continue;
        Input::ReportKey(key, false);
        Frame();
    }
}

void ActionPlayer::Leave() {
    // Lets go of all input before the pause, so that nothing is held while the player is away.
    Input::ReleaseAll();
    Window::ReportPause(true);
    Frame();
    Window::ReportPause(false);
    Frame();
}
