#pragma once

// Moved; tests still include it from here.
#include "view/ScreenMessage.h"
