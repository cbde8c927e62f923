#pragma once

#include <string>

namespace engine {

// Deletes files that a crash has left incomplete, in this folder and all folders below. Recent files stay,
// because another process may still be writing them.
void DeleteUnfinishedFiles(const std::string& folder);

}  // namespace engine
