#pragma once

// Ships and aircraft that cross the level. There are none yet.
class ZedAxisVehicles {
  public:
    static void EnablePhysics() {}
};
