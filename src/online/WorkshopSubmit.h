#pragma once

class WorkshopSubmit {
  public:
    // A joint inside the ground or another object, or an edge through something that blocks it.
    static bool BridgeHasIllegalNodePlacement();
};
