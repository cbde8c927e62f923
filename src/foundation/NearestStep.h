#pragma once

// Looks for the nearest place on either side: calls `fits` with 0, 1, -1, 2, -2 and so on up to `farthest`,
// until it returns true. Returns false if it never does.
template <class Fits>
bool FindNearestStep(int farthest, Fits fits) {
    for (int step = 0; step <= farthest; step = step > 0 ? -step : 1 - step)
        if (fits(step)) return true;
    return false;
}
