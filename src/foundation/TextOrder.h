#pragma once

#include <string_view>

// Sorts names for lists, ignoring case: alpha, Bravo, charlie. The order is the same on every machine.
bool ComesBefore(std::string_view a, std::string_view b);
