/*
 * Static functions that make selectors, switch the one under the pointer and refresh which ones
 * are visible.
 */
#pragma once

#include "bridge/tools/BridgeJointSelector.h"
#include "engine/math/Vector2.h"

class BridgeJointSelectors {
  public:
    static BridgeJointSelector* Create(BridgeEdge& edge, BridgeJointSelectorSide side);
    static bool CycleUnderMouse(engine::Vector2 screenPos, bool forward);
    static void RefreshVisibility();
};
