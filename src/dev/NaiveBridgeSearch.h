#pragma once

#include <optional>

#include "dev/LevelTester.h"
#include "dev/NaiveBridge.h"

// Finds out whether a level can be solved without a clever idea. Tries one NaiveBridge after another, the
// cheapest first, and removes the pieces that carry nothing. If such a bridge earns all three marks, the
// level is too easy.
class NaiveBridgeSearch {
  public:
    struct Trial {
        NaiveBridge plan;
        LevelTester::Result result;

        bool EarnsAllMarks() const;  // in the level that is open
    };

    static Trial Try(const NaiveBridge& plan);
    // Returns nullopt if no naive bridge for up to 1.5 times the budget holds.
    static std::optional<Trial> FindCheapest();
    // Tries the campaign's levels whose file names begin with one of the prefixes, or all levels if there are
    // none. Prints the results, and returns the number of levels tried.
    static int TryLevels(const std::vector<std::string>& prefixes);
};
