#pragma once

#include <string_view>

// Returns whether `a` comes before `b` in a sorted list of names. Ignores case: alpha, Bravo, charlie. The
// order is the same on every machine.
bool ComesBefore(std::string_view a, std::string_view b);
