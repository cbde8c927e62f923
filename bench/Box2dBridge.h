#pragma once

#include <box2d/box2d.h>

#include <string>
#include <vector>

#include "bench/Truss.h"

// The same bridge in Box2D, for comparison:
// a body for each joint, and a rigid distance joint for each member.
class Box2dBridge {
  public:
    static constexpr int NumIterations = 4;

    explicit Box2dBridge(int numFloors);

    void Step();
    float Sag() const;
    std::string Fault() const;

  private:
    const Truss m_Truss;
    b2World m_World{{0.0f, -9.81f}};
    std::vector<b2Body*> m_Joints;
};
