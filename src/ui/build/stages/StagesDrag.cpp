/*
 * Moves the root canvas of a stages panel together with the pointer. The press stores the distance
 * between the two, and each pan call restores that distance, so the canvas doesn't jump to the
 * pointer when the drag begins. Releasing button 0 ends the drag.
 */
#include "ui/build/stages/StagesDrag.h"

#include "engine/scene/SceneObject.h"
#include "input/GameInput.h"
#include "ui/GameUI.h"
#include "ui/build/stages/Panel_Stages.h"

void StagesDrag::ProcessInput(const Panel_Stages& stages, const engine::TypeInfo& panel) {
    if (GameInput::GetMouseButtonDown(0) && GameUI::PointerOver(panel)) {
        const engine::Vector3 position = stages.m_RootCanvas->transform.Position();
        m_PanOffset = GameInput::GetMousePosition() - engine::Vector2{position.x, position.y};
        m_AllowedToPan = true;
    }
    if (GameInput::GetMouseButtonUp(0)) Cancel();
}

void StagesDrag::ProcessCameraPan(Panel_Stages& stages) const {
    const bool isHeld = GameInput::IsDownRaw(BindingType::DRAW_BUILD_PAN) ||
                        GameInput::IsDownRaw(BindingType::PAN_WITH_MOUSE);
    if (m_AllowedToPan && isHeld) {
        engine::Transform& canvas = stages.m_RootCanvas->transform;
        const engine::Vector2 position = GameInput::GetMousePosition() - m_PanOffset;
        canvas.SetPosition({position.x, position.y, canvas.Position().z});
    }
    // Runs without a drag too, so the canvas is also clamped in frames in which nobody moves it.
    stages.ClampCanvasPos();
}
