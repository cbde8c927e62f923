#pragma once

#include "foundation/Lives.h"
#include "records/level/SandboxSettingsProxy.h"

// The switches of the level that belong to none of its objects.
class SandboxSettings {
  public:
    static inline OfLevel<bool> m_HydraulicControllerEnabled{false};
    static inline OfLevel<bool> m_Unbreakable{false};
    // Follows from the bridge, and is not saved.
    static inline OfLevel<bool> m_ThreeWaySplitJointsEnabled{false};

    static void Init();
    static SandboxSettingsProxy Serialize();
    static void Deserialize(const SandboxSettingsProxy* proxy);  // none switches both off
};
