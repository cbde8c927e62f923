#pragma once

#include <string>
#include <vector>

// Runs the command of `./play` that `words` begin with, or the game itself if there are none. Returns the
// program's exit code.
int RunCommand(const std::vector<std::string>& words);
