#pragma once

#include <string>

// Formats a number for the player. The value is first taken to seven significant digits, so that 0.35, stored
// as 0.34999999, rounds up. Then it is rounded to the given decimals, halves away from zero. Never returns
// "-0".
std::string FormatDecimals(float value, int decimals);
