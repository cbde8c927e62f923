#pragma once

#include "foundation/Lives.h"
#include "records/level/SandboxSettingsProxy.h"

// Settings that apply to the level as a whole.
class SandboxSettings {
  public:
    static inline OfLevel<bool> m_HydraulicControllerEnabled{false};
    static inline OfLevel<bool> m_Unbreakable{false};
    // Not saved: loading a bridge sets it if the bridge has three-way split joints.
    static inline OfLevel<bool> m_ThreeWaySplitJointsEnabled{false};

    static void Init();
    static SandboxSettingsProxy Serialize();
    static void Deserialize(const SandboxSettingsProxy* proxy);  // null switches both off
};
