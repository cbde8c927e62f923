#pragma once

#include "foundation/ScopedState.h"
#include "records/level/SandboxSettingsProxy.h"

// Settings of the whole level, which the level's author chooses in Panel_SandboxSettings.
class SandboxSettings {
  public:
    static inline LevelScoped<bool> m_HydraulicControllerEnabled{false};
    static inline LevelScoped<bool> m_Unbreakable{false};
    // Whether split joints may have three parts. Not saved, but set whenever the player's bridge is loaded.
    static inline LevelScoped<bool> m_ThreeWaySplitJointsEnabled{false};

    static void Init();
    static SandboxSettingsProxy Serialize();
    static void Deserialize(const SandboxSettingsProxy* proxy);  // null switches both settings off
};
