#pragma once

#include <optional>
#include <string>

#include "ui/sandbox/fields/SandboxInputFieldFormat.h"

namespace engine {
class SceneObject;
}

// How a SandboxInputField of one format reads and writes its value. All values are in the unit that the
// player types, such as percent for a scale.
struct SandboxProperty {
    // When a change becomes an undo step. With UnlessHeld, a held button adds its step when it is released.
    enum class Recorded { Always, UnlessHeld, WhileShownButNotOfWater, Never };

    static constexpr float GridStep = -1.0f;

    SandboxInputFieldFormat format;
    float step;
    // Returns no value for an object that doesn't have it. Budgets belong to the level, and ignore the
    // object.
    std::optional<float> (*read)(const engine::SceneObject*) = nullptr;
    // Clamps the value to its limits. Returns false if the object refuses the value.
    bool (*write)(engine::SceneObject*, float value) = nullptr;
    std::string (*text)(float value) = nullptr;
    Recorded recorded = Recorded::Always;
    // Adjusts the result of a step with the buttons, for example to the grid. May be null.
    float (*settle)(const engine::SceneObject*, float sum) = nullptr;

    // Null for a value outside the enumeration.
    static const SandboxProperty* Of(SandboxInputFieldFormat format);
};
