#include "streaming/KeloTwitchAutoPlay.h"

#include "bridge/BridgeSave.h"
#include "foundation/utils/Utils.h"
#include "streaming/KeloTwitch.h"

void KeloTwitchAutoPlay::MaybeLoadForSimulation() {
    KeloTwitch::m_BridgeHashForSimulation = Utils::MD5HashFor(BridgeSave::SerializeBinary());
}
