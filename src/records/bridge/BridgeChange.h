#pragma once

#include "records/bridge/BridgeSaveData.h"

// The bridge after the change that leads from one record to the other: pieces that went there go here, too,
// those that came come, and those that moved move by as much. All others stay.
BridgeSaveData ChangeAlike(BridgeSaveData bridge, const BridgeSaveData& from, const BridgeSaveData& to);
