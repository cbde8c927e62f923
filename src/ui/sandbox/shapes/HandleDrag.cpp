#include "ui/sandbox/shapes/HandleDrag.h"

#include "engine/platform/Input.h"
#include "engine/render/Camera.h"
#include "foundation/utils/UtilsNumbers.h"
#include "game/input/GameInput.h"
#include "ui/GameUI.h"
#include "view/Cameras.h"
#include "view/UtilsPicking.h"

bool HandleDrag::LevelWasPressed() {
    return GameInput::GetMouseButtonDown(0) && !GameUI::IsPointerOverGameObject();
}

// Straight from the device: a Control key that was pressed meanwhile would make it another button.
bool HandleDrag::IsOver() {
    return engine::Input::MouseWentUp(0) || GameInput::GetNumFingers() > 1;
}

void HandleDrag::Start(engine::Vector3 handlePosition) {
    m_IsActive = true;
    m_HasMoved = false;
    m_StartDragMouseScreenPos = GameInput::GetMousePosition();
    m_OffsetFromPointer =
        Cameras::MainCamera()->WorldToScreen(handlePosition).XY() - m_StartDragMouseScreenPos;
}

bool HandleDrag::PointerHasMoved() {
    if (engine::Input::IsFinger()) return engine::Input::HasSlipped();
    m_HasMoved |= !Utils::ApproximatelyEquals(GameInput::GetMousePosition(), m_StartDragMouseScreenPos, 1.0f);
    return m_HasMoved;
}

engine::Vector3 HandleDrag::Target() const {
    return {Utils::GetWorldPointFromScreenPos(GameInput::GetMousePosition() + m_OffsetFromPointer).XY(),
            0.0f};
}
