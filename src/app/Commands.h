#pragma once

#include <string>
#include <vector>

// What stands behind `./play`: without words the game itself. Gives the program's exit code.
int RunCommand(const std::vector<std::string>& words);
