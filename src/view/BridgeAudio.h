#pragma once

#include "records/BridgeMaterialType.h"

// What the player hears while building.
class BridgeAudio {
  public:
    static void PlayCreateEdge(BridgeMaterialType material);
    static void PlayMaterialSelect(BridgeMaterialType material);
    static void PlayFailPlacement();  // sounds of money when that is the reason
};
