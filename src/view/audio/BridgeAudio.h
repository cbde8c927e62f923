#pragma once

#include "engine/math/Vector3.h"
#include "records/bridge/BridgeMaterialType.h"

// What the player hears of the bridge: how it is built, and how it breaks.
class BridgeAudio {
  public:
    static void PlayCreateEdge(BridgeMaterialType material);
    static void PlayMaterialSelect(BridgeMaterialType material);
    static void PlayBreakEdge(BridgeMaterialType material, engine::Vector3 position);
    static void PlayFailPlacement();  // sounds of money when that is the reason
};
