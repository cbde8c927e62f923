#pragma once

#include <array>
#include <cstdint>

#include "records/bridge/BridgeMaterialType.h"

class BridgeEdge;

// What is left to spend, as plain data: a plan charges a copy piece by piece, and the budget stays as it is.
class Supplies {
  public:
    Supplies();  // as the budget has them now

    void Take(BridgeMaterialType material, float length);
    void GiveBack(const BridgeEdge& edge);

    bool HasPiece(BridgeMaterialType material) const;
    bool CanPay(BridgeMaterialType material, float length) const;

  private:
    void Charge(BridgeMaterialType material, float price, int pieces);

    float m_BridgeCost;
    std::array<int32_t, 8> m_PiecesLeft;  // as the budget counts them
};
