#include "ui/sandbox/shapes/HandleDrag.h"

#include "engine/platform/Input.h"
#include "engine/ui/PressOwner.h"
#include "game/input/GameInput.h"

bool HandleDrag::LevelWasPressed() {
    return GameInput::GetMouseButtonDown(0) && engine::IsLevelPressed();
}

// Straight from the device: a Control key that was pressed meanwhile would make it another button.
bool HandleDrag::IsOver() {
    return engine::Input::MouseWentUp(0) || !engine::IsLevelPressed();
}

void HandleDrag::Start(engine::Vector3 handlePosition) {
    m_IsActive = true;
    m_Grip.Take(handlePosition);
}

engine::Vector3 HandleDrag::Target() const {
    return {m_Grip.Target().XY(), 0.0f};
}
