#pragma once

#include "records/bridge/BridgeMaterialType.h"

struct BudgetProxy;

// Whether players can build with a material: the level allows it and has at least one piece.
bool IsOffered(BridgeMaterialType material, const BudgetProxy& budget);
bool IsOffered(BridgeMaterialType material);  // in the loaded level, by the limits that hold at the moment
