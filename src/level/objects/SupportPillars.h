#pragma once

namespace KeloPhysics {
struct PolygonShape;
}

// Levels have none yet.
class SupportPillars {
  public:
    static void AddToSimulation() {}
    static bool OverlapsPolygonShape(const KeloPhysics::PolygonShape&) { return false; }
};
