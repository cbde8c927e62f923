#pragma once

// The file has moved. This one keeps older includes working.
#include "physics/solver/generic/EdgeSolver.h"
