#pragma once

#include <gtest/gtest.h>

#include "records/bridge/BridgeMaterialType.h"

class BridgeEdge;
class BridgeJoint;

// The bridge without a level around it: the shipped templates, settings and materials, but with fixed prices
// and lengths (see BridgeScene.cpp).
class BridgeScene : public testing::Test {
  protected:
    BridgeScene();

    static BridgeJoint& Joint(float x, float y);
    static BridgeJoint& Anchor(float x, float y);
    // Connects two joints as the player does: hydraulics get a piston, springs a coil.
    static BridgeEdge& Edge(BridgeJoint& a, BridgeJoint& b,
                            BridgeMaterialType type = BridgeMaterialType::WOOD);
    static void Simulate(int steps);
    static void EndFrame();  // removes the objects that were destroyed in this frame
};
