/*
 * Polls the keyboard for the actions of menus and lists. Both scroll directions go through
 * KeyScrolls() and share one timer in GameUI.
 */
#include "ui/menus/MenuKeys.h"

#include "engine/core/Time.h"
#include "engine/platform/Input.h"
#include "ui/GameUI.h"

using engine::KeyCode;

namespace {

bool KeyScrolls(KeyCode arrow, KeyCode letter) {
    const float now = engine::Time::UnscaledNow();
    if (engine::Input::WentDown(arrow) || engine::Input::WentDown(letter)) {
        // The first repeat waits for AUTOSCROLL_START_DELAY, the later ones for AUTOSCROLL_DELAY.
        GameUI::m_NextAutoScrollTime = now + GameUI::AUTOSCROLL_START_DELAY;
        return true;
    }
    const bool isHeld = engine::Input::IsHeld(arrow) || engine::Input::IsHeld(letter);
    if (!isHeld || now <= GameUI::m_NextAutoScrollTime) return false;
    // Asking changes the timer, so ask once per frame: a second call in the same frame would no
    // longer report the repeat.
    GameUI::m_NextAutoScrollTime = now + GameUI::AUTOSCROLL_DELAY;
    return true;
}

}  // namespace

bool MenuKeys::Cancels() {
    return engine::Input::WentDown(KeyCode::Escape);
}

bool MenuKeys::Confirms() {
    return engine::Input::WentDown(KeyCode::Return) || engine::Input::WentDown(KeyCode::KeypadEnter);
}

bool MenuKeys::ScrollsUp() {
    return KeyScrolls(KeyCode::UpArrow, engine::LetterKey('W'));
}

bool MenuKeys::ScrollsDown() {
    return KeyScrolls(KeyCode::DownArrow, engine::LetterKey('S'));
}
