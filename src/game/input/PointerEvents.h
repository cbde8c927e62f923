#pragma once

// Moved; tests still include it from here.
#include "input/PointerEvents.h"
