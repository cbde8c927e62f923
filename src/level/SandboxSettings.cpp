#include "level/SandboxSettings.h"

#include "engine/scene/SceneObject.h"
#include "ui/build/GameUI.h"

void SandboxSettings::Init() {
    m_HydraulicControllerEnabled = false;
    m_Unbreakable = false;
}

SandboxSettingsProxy SandboxSettings::Serialize() {
    return {m_HydraulicControllerEnabled, m_Unbreakable};
}

void SandboxSettings::Deserialize(const SandboxSettingsProxy* proxy) {
    if (!proxy) return Init();
    m_HydraulicControllerEnabled = proxy->m_HydraulicControllerEnabled;
    m_Unbreakable = proxy->m_Unbreakable;
}
