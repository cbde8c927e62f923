#pragma once

#include "engine/scene/Component.h"

namespace engine {

// Like dynamic_cast, but asks each class only once, because the interface and the tools cast thousands of
// components in every frame.
template <class T>
T* Cast(Component* component) {
    constexpr short NotAsked = 0, HasNone = -1;
    // For each class, or else where its T begins: bytes after the start of the component, plus 1. A table for
    // each T, and small, because the first use of a page of memory takes long.
    static short answers[Component::MostClasses];
    if (!component) return nullptr;

    char* const start = reinterpret_cast<char*>(component);
    short& answer = answers[component->ClassNumber()];
    if (answer == NotAsked) {
        T* const found = dynamic_cast<T*>(component);
        answer = found ? static_cast<short>(reinterpret_cast<char*>(found) - start + 1) : HasNone;
    }
    return answer == HasNone ? nullptr : reinterpret_cast<T*>(start + answer - 1);
}

}  // namespace engine
