#pragma once

#include <optional>

#include "dev/LazyBridge.h"
#include "dev/LevelTrial.h"

// A player who doesn't want to think, but would like all three marks: he tries one lazy bridge after another,
// the cheapest first, and leaves out what carries nothing. Where he succeeds, the level asks for no idea.
class LazyBuilder {
  public:
    struct Trial {
        LazyBridge plan;
        LevelTrial::Result result;

        bool EarnsAllMarks() const;  // in the level that is open
    };

    static Trial Try(const LazyBridge& plan);
    // None when nothing lazy holds, though he looks at half as much again as the budget.
    static std::optional<Trial> FindCheapest();
    // Prints what he finds in the campaign's levels whose files begin so, or in all. Returns how many.
    static int TryLevels(const std::vector<std::string>& prefixes);
};
