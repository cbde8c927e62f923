#pragma once

#include "records/bridge/BridgeMaterialType.h"

struct BudgetProxy;

// Whether players can build with a material: the level allows it and has at least one piece.
bool IsMaterialAvailable(BridgeMaterialType material, const BudgetProxy& budget);
// The same for the loaded level, with its current limits.
bool IsMaterialAvailable(BridgeMaterialType material);
