/*
 * Answers questions about actions, mouse buttons, fingers and the pointer. An action is first
 * looked up as a Binding, which then checks its own two keys; without a usable binding the answer
 * is false. Mouse buttons go through Ask, which applies the Control rule in one place. No state is
 * kept here, so the answers follow the engine's input at the moment of the call.
 */
#include "game/input/GameInput.h"

#include <algorithm>

#include "engine/platform/Input.h"
#include "game/input/Bindings.h"
#include "progress/CampaignTutorial.h"

using namespace engine;

namespace {

using Query = bool (*)(int button);

bool Ask(Query query, int button) {
    // With Control held, a left click stands for a right click: button 1 is true if either of the
    // two answers the query, and button 0 is false.
    if (!GameInput::ControlIsDown()) return query(button);
    return button == 1 && (query(0) || query(1));
}

// None for an action without keys, and for one that the tutorial keeps from the player.
const Binding* UsableBinding(BindingType type) {
    const Binding* binding = Bindings::GetBinding(type);
    return binding && !CampaignTutorial::BindingIsBlocked(*binding) ? binding : nullptr;
}

}  // namespace

bool GameInput::ControlIsDown() {
    // AltGr reaches us as Control and Alt on some keyboards.
    const bool control = Input::IsHeld(KeyCode::LeftControl) || Input::IsHeld(KeyCode::RightControl);
    return control && !Input::IsHeld(KeyCode::AltGr);
}

bool GameInput::GetMouseButton(int button) {
    return Ask(Input::IsMouseHeld, button);
}
bool GameInput::GetMouseButtonDown(int button) {
    return Ask(Input::MouseWentDown, button);
}
bool GameInput::GetMouseButtonUp(int button) {
    return Ask(Input::MouseWentUp, button);
}

bool GameInput::JustPressed(BindingType type) {
    const Binding* binding = UsableBinding(type);
    return binding && binding->JustPressed();
}

bool GameInput::JustReleased(BindingType type) {
    const Binding* binding = UsableBinding(type);
    return binding && binding->JustReleased();
}

bool GameInput::IsDown(BindingType type) {
    const Binding* binding = UsableBinding(type);
    return binding && binding->IsDown();
}

// Unlike IsDown, this also counts a mouse button that was pressed on the interface.
bool GameInput::IsDownRaw(BindingType type) {
    const Binding* binding = UsableBinding(type);
    return binding && binding->IsDownRaw();
}

bool GameInput::JustPressedRaw(BindingType type) {
    const Binding* binding = Bindings::GetBinding(type);
    return binding && binding->JustPressedRaw();
}

int GameInput::GetNumFingers() {
    // Touches with a negative id are left out, so Touches() can be longer than this number.
    return static_cast<int>(
        std::ranges::count_if(Input::Touches(), [](const Touch& touch) { return touch.id >= 0; }));
}

bool GameInput::IsMouseButton(KeyCode keyCode) {
    return keyCode >= KeyCode::Mouse0 && keyCode <= KeyCode::Mouse6;
}

float GameInput::GetScrollWheel() {
    return 0.6f * Input::Wheel();
}

Vector2 GameInput::GetMouseMovement() {
    return 0.1f * Input::PointerMovement();
}

Vector2 GameInput::GetMousePosition() {
    // A touch takes precedence over the pointer, and the first one in the list counts.
    return Input::Touches().empty() ? Input::PointerPosition() : Input::Touches().front().position;
}
