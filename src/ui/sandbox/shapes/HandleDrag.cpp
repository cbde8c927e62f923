#include "ui/sandbox/shapes/HandleDrag.h"

#include "engine/platform/Input.h"
#include "engine/ui/PressOwner.h"
#include "input/GameInput.h"
#include "level/editor/SandboxUndo.h"

bool HandleDrag::LevelWasPressed() {
    return GameInput::GetMouseButtonDown(0) && engine::IsLevelPressed();
}

// Uses engine::Input, because with Control held GameInput takes the release for another button's.
bool HandleDrag::IsOver() {
    return engine::Input::MouseWentUp(0) || !engine::IsLevelPressed();
}

void HandleDrag::Start(engine::Vector3 handlePosition) {
    SandboxUndo::FinishEdit();
    m_IsActive = true;
    m_Grip.Take(handlePosition);
}

void HandleDrag::TakeBack() {
    if (!m_IsActive) return;
    if (PointerHasMoved()) SandboxUndo::TakeBackEdit();
    engine::DisownPresses();  // otherwise the release would select something
    Stop();
}

engine::Vector3 HandleDrag::Target() const {
    return {m_Grip.Target().XY(), 0.0f};
}
