#pragma once

#include <functional>

#include "tests/trials/Fuzzer.h"

// Trials play at random, and ask one question about each case. ./test plays only a few cases; the environment
// variables TRIAL_SEED (the first case) and TRIAL_CASES (how many) ask for others. A failure names its case:
// TRIAL_SEED=17 TRIAL_CASES=1 plays case 17 again.
namespace Trial {

// The number in this environment variable, or the usual one.
uint32_t Setting(const char* name, uint32_t usual);

// Plays the cases one after the other, each with random numbers of its own. A logged error fails the case.
// TRIAL_REPORT names a file in which the findings are noted, too.
void PlayCases(const std::function<void(Fuzzer&)>& play);

}  // namespace Trial
