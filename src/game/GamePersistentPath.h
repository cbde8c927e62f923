#pragma once

// Moved; tests still include it from here.
#include "foundation/GamePersistentPath.h"
