#pragma once

#include "records/bridge/BridgeSaveData.h"

// Applies the difference between two records of a bridge to a third one, for undo in the level editor: pieces
// that are only in `from` are removed, those only in `to` are added, and moved joints move by the same
// distance. Everything else in `bridge` stays as it is.
BridgeSaveData ApplyBridgeDiff(BridgeSaveData bridge, const BridgeSaveData& from, const BridgeSaveData& to);
