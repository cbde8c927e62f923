#pragma once

#include "records/bridge/BridgeSaveData.h"

// The bridge after the change that leads from one record to the other. Whatever else was built in it stays.
BridgeSaveData MergeBridge(BridgeSaveData bridge, const BridgeSaveData& from, const BridgeSaveData& to);
