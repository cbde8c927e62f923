#pragma once

#include <array>
#include <cstdint>

#include "records/bridge/BridgeMaterialType.h"

class BridgeEdge;

// A copy of what the Budget has left to spend. A tool that plans several pieces charges them to this copy one
// by one to see whether they are affordable; the Budget itself stays as it is.
class RemainingBudget {
  public:
    RemainingBudget();  // copies the Budget's current values

    void Spend(BridgeMaterialType material, float length);
    void Refund(const BridgeEdge& edge);

    bool HasMaterialLeft(BridgeMaterialType material) const;
    bool CanAfford(BridgeMaterialType material, float length) const;

  private:
    void Charge(BridgeMaterialType material, float price, int pieces);

    float m_BridgeCost;
    std::array<int32_t, 8> m_PiecesLeft;  // one for each counter in Budget.cpp
};
