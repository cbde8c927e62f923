#include "engine/ui/controls/ScreenKeyboard.h"

#include <algorithm>
#include <utility>

#include "engine/platform/Device.h"
#include "engine/platform/Input.h"
#include "engine/platform/Screen.h"
#include "engine/platform/Window.h"
#include "engine/ui/Element.h"
#include "engine/ui/Pointer.h"

namespace engine::ScreenKeyboard {
namespace {

// The part of the screen's height that the keyboard covers at most; no system tells its real height.
constexpr float MaxHeight = 0.55f;

Ref<const Element> field;
bool isRequested = false;  // the system was asked to open its keyboard for `field`
float lift = 0.0f;
Result reported = Result::None;

float TargetLift() {
    if (!field || !Device::IsPhone()) return 0.0f;
    const Rect rect = field->PixelRect();
    const float covered = MaxHeight * Screen::Size().y - (rect.y - lift);
    const float room = Screen::Size().y - (rect.Max().y - lift);
    return std::clamp(covered, 0.0f, std::max(room, 0.0f));
}

}  // namespace

void Show(const Element& textField) {
    field = &textField;
    isRequested = false;
    reported = Result::None;
}

void Hide() {
    field = nullptr;
    Window::StopTextInput();
}

float Lift() {
    return lift;
}

void Update() {
    // While a finger is pressing, the interface doesn't move, because a button would slip away from it.
    if (!Input::IsMouseHeld(0)) lift = TargetLift();
    if (!field) return;
    if (!std::exchange(isRequested, true)) return Window::StartTextInput(field->PixelRect());
    if (Window::IsTextInputActive()) return;
    // The player has closed the keyboard.
    Report(Result::Cancelled);
    SetFocus(nullptr);
}

Result TakeResult() {
    return std::exchange(reported, Result::None);
}

void Report(Result result) {
    reported = result;
}

}  // namespace engine::ScreenKeyboard
