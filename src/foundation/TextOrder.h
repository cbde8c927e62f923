#pragma once

#include <string_view>

// The order in which lists show names, the same on every machine: alpha, Bravo, charlie.
bool ComesBefore(std::string_view a, std::string_view b);
