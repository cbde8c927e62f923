#include "sim/GameStateSim.h"

#include "bridge/Bridge.h"

bool GameStateSim::IsSimulatingWithoutPassOrFail() {
    return !m_LevelPassed && !m_LevelFailed && Bridge::IsSimulating();
}
