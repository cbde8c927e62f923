#include "level/editor/SandboxInput.h"

#include "game/input/GameInput.h"
#include "game/input/GameStateCommonInput.h"
#include "level/Sandbox.h"
#include "ui/build/GameUI.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/sandbox/shapes/Panel_SandboxEditCustomShapeTools.h"
#include "ui/sandbox/shapes/Panel_SandboxEditRampSpline.h"

void SandboxInput::UpdateManual() {
    if (GameStateCommonInput::IgnoreKeyboardInput()) return;
    if (engine::Input::WentDown(engine::KeyCode::Escape)) GameStateCommonInput::ProcessEscapeKeypress();
    m_ForceIgnoreGrid = GameInput::IsDown(BindingType::MOVE_OFF_GRID);
    Sandbox::m_AllowedToPanCamera = true;
    if (GameInput::JustPressed(BindingType::START_SIM)) GameUI::m_Instance->m_TopBar->OnSim();
    if (GameInput::JustPressed(BindingType::SANDBOX_BUILD_SIM_CYCLE)) GameUI::m_Instance->m_TopBar->OnBuild();
    GameStateCommonInput::Process();
}

bool SandboxInput::EditingRampSpline() {
    return GameUI::m_Instance->m_SandboxEditRampSpline->IsOn();
}

bool SandboxInput::EditingCustomShape() {
    return GameUI::m_Instance->m_SandboxEditCustomShapeTools->IsOn();
}
