#pragma once

#include "records/BridgeMaterialType.h"

class BridgeJoint;
class PistonSlider;

// The guided first levels.
class CampaignTutorial {
  public:
    static bool IsRunning() { return false; }
    static bool BlockJointEdgeSelection() { return false; }
    static bool CanShowPistonSlider(const PistonSlider*) { return true; }
    static void CreatedNewEdge(const BridgeJoint*, const BridgeJoint*, BridgeMaterialType) {}
};
