#include "ui/sandbox/shapes/HandleDrag.h"

#include "engine/platform/Input.h"
#include "engine/ui/PressOwner.h"
#include "input/GameInput.h"
#include "level/editor/SandboxUndo.h"

bool HandleDrag::HasPressBegun() {
    return GameInput::GetMouseButtonDown(0) && engine::IsLevelPressed();
}

// Uses engine::Input, because with Control held GameInput takes the release for another button's.
bool HandleDrag::HasPressEnded() {
    return engine::Input::MouseWentUp(0) || !engine::IsLevelPressed();
}

void HandleDrag::Start(engine::Vector3 handlePosition) {
    SandboxUndo::FinishEdit();
    m_IsActive = true;
    m_Drag.Start(handlePosition);
}

void HandleDrag::Cancel() {
    if (!m_IsActive) return;
    if (PointerHasMoved()) SandboxUndo::CancelEdit();
    engine::CancelLevelPresses();  // otherwise the release would select something
    Stop();
}

engine::Vector3 HandleDrag::Target() const {
    return {m_Drag.Target().XY(), 0.0f};
}
