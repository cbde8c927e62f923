#pragma once

#include <string>

namespace engine {

// Removes what a crash has left half written, here and in all folders below. Another game may be writing at
// this moment, so young files stay.
void DeleteUnfinishedFiles(const std::string& folder);

}  // namespace engine
