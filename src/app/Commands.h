#pragma once

#include <string>
#include <vector>

// Runs the command of `./play` that `args` begin with, or the game itself if there are none. Returns the
// program's exit code.
int RunCommand(const std::vector<std::string>& args);
