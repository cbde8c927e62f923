#pragma once

namespace KeloPhysics {
struct PolygonShape;
}

// Levels have none yet.
class Rocks {
  public:
    static void AddToSimulation() {}
    static bool OverlapsPolygonShape(const KeloPhysics::PolygonShape&) { return false; }
};
