#pragma once

#include <string>

// A number as players read it: taken to seven significant digits first, so that 0.35 (stored a little
// lower) rounds up, then to the given decimals with halves away from zero. Never "-0".
std::string FormatDecimals(float value, int decimals);
