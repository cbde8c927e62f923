#pragma once

#include "engine/math/Vector3.h"
#include "records/bridge/BridgeMaterialType.h"

// The sounds of building the bridge and of its pieces breaking.
class BridgeAudio {
  public:
    static void PlayCreateEdge(BridgeMaterialType material);
    static void PlayMaterialSelect(BridgeMaterialType material);
    static void PlayBreakEdge(BridgeMaterialType material, engine::Vector3 position);
    static void PlayFailPlacement();  // with another sound when the budget or the material is used up
};
