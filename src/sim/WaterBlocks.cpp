/*
 * AddToSimulation adds nothing, so a call leaves the simulation as it was.
 */
#include "sim/WaterBlocks.h"
void WaterBlocks::AddToSimulation() {}
