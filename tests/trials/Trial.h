#pragma once

#include <functional>

#include "tests/trials/Damage.h"

// Tests that ./test plays only for a moment. The programs in tools/ play them for hours, and tell them so by
// environment variables.
namespace Trial {

uint32_t Setting(const char* name, uint32_t usual);

// Plays the case TRIAL_SEED and those after it. One fails when it logs an error.
void PlayCases(const std::function<void(Damage&)>& play);

}  // namespace Trial
