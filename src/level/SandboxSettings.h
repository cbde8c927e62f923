#pragma once

#include "records/level/SandboxSettingsProxy.h"

// The switches of the level that belong to none of its objects.
class SandboxSettings {
  public:
    static inline bool m_HydraulicControllerEnabled = false;
    static inline bool m_Unbreakable = false;
    static inline bool m_ThreeWaySplitJointsEnabled = false;  // follows from the bridge, and is not saved

    static void Init();
    static SandboxSettingsProxy Serialize();
    static void Deserialize(const SandboxSettingsProxy* proxy);  // none switches both off
};
