#pragma once

#include <string>

#include "records/bridge/BridgeMaterialType.h"

class BridgeJoint;
class PistonSlider;

// The guided first levels. What the player may do there depends on the stage; no stage exists yet.
class CampaignTutorial {
  public:
    static inline std::string m_LevelId;

    static bool IsRunning();
    static bool BlockJointEdgeSelection() { return IsRunning(); }
    static bool CanShowPistonSlider(const PistonSlider*) { return !IsRunning(); }
    static void CreatedNewEdge(const BridgeJoint*, const BridgeJoint*, BridgeMaterialType) {}
};
