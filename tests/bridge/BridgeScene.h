#pragma once

#include <gtest/gtest.h>

#include "records/bridge/BridgeMaterialType.h"

class BridgeEdge;
class BridgeJoint;

// A level without a landscape: the shipped templates, settings and materials, at prices and lengths that the
// tests can count on.
class BridgeScene : public testing::Test {
  protected:
    BridgeScene();

    static BridgeJoint& Joint(float x, float y);
    static BridgeJoint& Anchor(float x, float y);
    // As the player draws it.
    static BridgeEdge& Edge(BridgeJoint& a, BridgeJoint& b,
                            BridgeMaterialType type = BridgeMaterialType::WOOD);
    static void Simulate(int steps);
    static void EndFrame();  // what was destroyed is gone
};
