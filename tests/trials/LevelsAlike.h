#pragma once

#include <memory>

#include "records/level/SandboxLayoutData.h"

// Levels are compared to the last byte, and where they part, the test shows the lines around that place.
namespace LevelsAlike {

// Without what undo leaves alone: what the workshop knows the level by.
std::shared_ptr<SandboxLayoutData> Record();
void Expect(const SandboxLayoutData& found, const SandboxLayoutData& expected);

}  // namespace LevelsAlike
