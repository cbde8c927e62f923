#pragma once

#include <vector>

#include "engine/scene/Ref.h"

class SandboxItem;

namespace SandboxCopies {

// To be called with new copies, which stand beside their originals. Two joints can't be in the same place, so
// if a copy brings one to where another is, all copies go on to the right together.
void FinalizePlacement(const std::vector<engine::Ref<SandboxItem>>& copies);

}  // namespace SandboxCopies
