#pragma once

#include <optional>
#include <string>

#include "ui/sandbox/fields/SandboxInputFieldFormat.h"

namespace engine {
class SceneObject;
}

// Describes how a SandboxInputField of one format reads, changes and shows its value. Values are in the unit
// that the player sees: percent for scales, and the game's own unit for weights.
struct SandboxProperty {
    // Which changes are recorded as an undo step at once. Others become a step when the player releases the
    // button, or with the next edit. UnlessHeld: not while a held button or key repeats the change.
    // WhileVisibleExceptWater: only if the field is visible and the object isn't a block of water.
    enum class Recorded { Always, UnlessHeld, WhileVisibleExceptWater, Never };

    // Value of `step` for fields that step by one square of the grid.
    static constexpr float GridStep = -1.0f;

    SandboxInputFieldFormat format;
    float step;
    // Returns nullopt if the object has no such value. Budgets belong to the level and ignore the object.
    std::optional<float> (*read)(const engine::SceneObject*) = nullptr;
    // Clamps the value to its limits. Returns false if the object can't take it.
    bool (*write)(engine::SceneObject*, float value) = nullptr;
    std::string (*text)(float value) = nullptr;
    Recorded recorded = Recorded::Always;
    // Adjusts the result of a step, for example to the grid. Null if the plain sum is right.
    float (*adjust)(const engine::SceneObject*, float sum) = nullptr;

    static const SandboxProperty* Of(SandboxInputFieldFormat format);  // null if unknown
};
