#pragma once

// Moved; tests still include it from here.
#include "sim/checkpoints/TriggerCallbackManager.h"
