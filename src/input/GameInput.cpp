#include "input/GameInput.h"

#include <algorithm>

#include "engine/platform/Input.h"
#include "foundation/GameStateManager.h"
#include "input/Bindings.h"
#include "progress/CampaignTutorial.h"

using namespace engine;

namespace {

using Query = bool (*)(int button);

// While Control is held, the left button acts as the right one (1), and the others do nothing.
bool QueryButton(Query query, int button) {
    if (!GameInput::ControlIsDown()) return query(button);
    return button == 1 && (query(0) || query(1));
}

BindingModeFlags CurrentMode() {
    switch (GameStateManager::GetState()) {
        case GameState::BUILD:
            return BindingModeFlags::Build;
        case GameState::SANDBOX:
            return BindingModeFlags::Sandbox;
        case GameState::SIM:
            return BindingModeFlags::Simulation;
        default:
            return BindingModeFlags::None;
    }
}

bool IsUsedIn(const Binding& binding, BindingModeFlags mode) {
    return (static_cast<int>(binding.m_Modes) & static_cast<int>(mode)) != 0;
}

bool IsKeyActive(KeyCode key) {
    return Input::WentDown(key) || Input::IsHeld(key) || Input::WentUp(key);
}

// Some actions also work in states that aren't in their m_Modes. If the player has assigned the same key to
// an action of the current state, that one has priority, so that a key never does two things.
bool IsOverridden(const Binding& binding) {
    const BindingModeFlags mode = CurrentMode();
    if (IsUsedIn(binding, mode)) return false;
    return std::ranges::any_of(Bindings::m_Bindings, [&](const Binding& other) {
        const auto isShared = [&](KeyCode key) { return IsKeyActive(key) && other.Contains(key); };
        return IsUsedIn(other, mode) && (isShared(binding.m_KeyCode) || isShared(binding.m_AltKeyCode));
    });
}

// Returns false if the action has no keys or a tutorial blocks it.
bool QueryBinding(BindingType type, bool (Binding::*query)() const) {
    const Binding* binding = Bindings::GetBinding(type);
    return binding && (binding->*query)() && !CampaignTutorial::BindingIsBlocked(*binding) &&
           !IsOverridden(*binding);
}

}  // namespace

bool GameInput::ControlIsDown() {
    // Some keyboards report AltGr as Control and Alt.
    const bool control = Input::IsHeld(KeyCode::LeftControl) || Input::IsHeld(KeyCode::RightControl);
    return control && !Input::IsHeld(KeyCode::AltGr);
}

bool GameInput::GetMouseButton(int button) {
    return QueryButton(Input::IsMouseHeld, button);
}
bool GameInput::GetMouseButtonDown(int button) {
    return QueryButton(Input::MouseWentDown, button);
}
bool GameInput::GetMouseButtonUp(int button) {
    return QueryButton(Input::MouseWentUp, button);
}

bool GameInput::JustPressed(BindingType type) {
    return QueryBinding(type, &Binding::JustPressed);
}

bool GameInput::JustReleased(BindingType type) {
    return QueryBinding(type, &Binding::JustReleased);
}

bool GameInput::IsDown(BindingType type) {
    return QueryBinding(type, &Binding::IsDown);
}

bool GameInput::IsDownRaw(BindingType type) {
    return QueryBinding(type, &Binding::IsDownRaw);
}

bool GameInput::JustPressedRaw(BindingType type) {
    const Binding* binding = Bindings::GetBinding(type);
    return binding && binding->JustPressedRaw();
}

int GameInput::GetNumFingers() {
    // A held mouse button is also a touch, with a negative id.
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
    return Input::Touches().empty() ? Input::PointerPosition() : Input::Touches().front().position;
}
