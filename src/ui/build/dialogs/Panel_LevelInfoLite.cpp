/*
 * Runs the small window with the level's title and stages. Opening fills in the title and decides,
 * once for that opening, whether active stages are highlighted. In each frame the window is then
 * placed beside the sandbox menu and m_Drag gets the input for the stages. Deactivating the object
 * is all it takes to close it.
 */
#include "ui/build/dialogs/Panel_LevelInfoLite.h"

#include "engine/content/FieldValues.h"
#include "engine/platform/Input.h"
#include "engine/ui/Element.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "foundation/GameManager.h"
#include "foundation/GameStateManager.h"
#include "game/input/GameStateCommonInput.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/stages/Panel_Stages.h"
#include "ui/sandbox/Panel_SandboxMenu.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_LevelInfoLite, Window, m_Title, m_Cancel, m_Stages)

void Panel_LevelInfoLite::Created() {
    // Kept as a fixed origin. If MoveBesideMenu started from the current position instead, the
    // window would wander further in every frame.
    m_EdgePosition = Object().Get<engine::Element>()->Position();
    Connect(*m_Cancel, this, &Panel_LevelInfoLite::OnCancel);
}

void Panel_LevelInfoLite::Opened() {
    RefreshTexts();
    m_Stages->m_HighlightActiveStages = GameStateManager::GetState() == GameState::SIM;
}

void Panel_LevelInfoLite::RefreshTexts() {
    m_Title->SetText(GameManager::GetLevelTitle());
}

void Panel_LevelInfoLite::Closed() {
    m_Drag.Cancel();
}

void Panel_LevelInfoLite::Update() {
    MoveBesideMenu();
    m_Drag.ProcessCameraPan(*m_Stages);
    ProcessInput();
}

// While something is selected in the editor, a menu covers the edge of the screen.
void Panel_LevelInfoLite::MoveBesideMenu() {
    const engine::Element& menu = *GameUI::m_Instance->m_SandboxMenu->Object().Get<engine::Element>();
    // A hidden menu counts as 0 wide, which puts the window back at the edge. With an edge
    // position of x = -10 and a menu 300 wide, x becomes -310.
    const float menuWidth = menu.IsActiveAndEnabled() ? menu.Size().x : 0.0f;
    Object().Get<engine::Element>()->SetPosition(m_EdgePosition - engine::Vector2(menuWidth, 0.0f));
}

void Panel_LevelInfoLite::ProcessInput() {
    if (GameStateCommonInput::IgnoreKeyboardInputForPanel(Object())) return;
    m_Drag.ProcessInput(*m_Stages, Type());
    if (engine::Input::WentDown(engine::KeyCode::Escape)) OnCancel();
}

void Panel_LevelInfoLite::OnCancel() {
    Object().SetActive(false);
    InterfaceAudio::Play("ui_menubar_gen_off");
}

bool Panel_LevelInfoLite::PointerIsOverPanel() const {
    return GameUI::PointerOver(Type());
}
