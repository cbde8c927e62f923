/*
 * Resets, saves and restores two switches of the level, and on loading shows or hides the
 * hydraulic controller's control to match.
 */
#include "level/SandboxSettings.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/controls/Button.h"
#include "ui/GameUI.h"
#include "ui/build/bars/Panel_BottomBar.h"

void SandboxSettings::Init() {
    m_HydraulicControllerEnabled = false;
    m_Unbreakable = false;
}

SandboxSettingsProxy SandboxSettings::Serialize() {
    // Filled by position: two swapped bools would still compile.
    return {m_HydraulicControllerEnabled, m_Unbreakable};
}

void SandboxSettings::Deserialize(const SandboxSettingsProxy* proxy) {
    if (!proxy) return Init();
    m_HydraulicControllerEnabled = proxy->m_HydraulicControllerEnabled;
    m_Unbreakable = proxy->m_Unbreakable;
    GameUI::m_Instance->m_BottomBar->m_HydraulicController->Object().SetActive(m_HydraulicControllerEnabled);
}
