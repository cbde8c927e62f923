#pragma once

#include <memory>

#include "records/level/SandboxLayoutData.h"

// Compares levels to the last byte, or up to rounding errors. Where they differ, the failure shows the lines
// around that place.
namespace LevelComparison {

// The present level, without the ids by which the workshop knows it, as undo leaves these alone.
std::shared_ptr<SandboxLayoutData> SerializeLevel();
void ExpectEqual(const SandboxLayoutData& found, const SandboxLayoutData& expected, bool isRounded = false);

}  // namespace LevelComparison
