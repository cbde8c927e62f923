#pragma once

#include <optional>
#include <string>

#include "ui/sandbox/fields/SandboxInputFieldFormat.h"

namespace engine {
class SceneObject;
}

// What one format of the numeric fields reads and changes. Values are those that the player types: percent
// for a scale, the game's own unit for a weight.
struct SandboxProperty {
    // When a change becomes a step of undo. One that is held back is recorded when the hold ends.
    enum class Recorded { Always, UnlessHeld, WhileShownButNotOfWater, Never };

    static constexpr float GridStep = -1.0f;

    SandboxInputFieldFormat format;
    float step;
    // None for an object that has no such value. The budgets belong to the level, and need no object.
    std::optional<float> (*read)(const engine::SceneObject*) = nullptr;
    // Keeps the value's limits. False when it refuses.
    bool (*write)(engine::SceneObject*, float value) = nullptr;
    std::string (*text)(float value) = nullptr;
    Recorded recorded = Recorded::Always;
    // Where a step leads, if that isn't the plain sum.
    float (*settle)(const engine::SceneObject*, float sum) = nullptr;

    static const SandboxProperty* Of(SandboxInputFieldFormat format);  // none outside the enumeration
};
