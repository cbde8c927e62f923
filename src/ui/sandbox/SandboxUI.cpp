#include "ui/sandbox/SandboxUI.h"

#include "engine/scene/SceneObject.h"
#include "ui/build/GameUI.h"
#include "ui/sandbox/Panel_EventEditor.h"
#include "ui/sandbox/Panel_SandboxMenu.h"

void SandboxUI::DeActivateAllPanels() {
    GameUI::m_Instance->m_SandboxMenu->Object().SetActive(false);
    GameUI::m_Instance->m_EventEditor->Object().SetActive(false);
}
