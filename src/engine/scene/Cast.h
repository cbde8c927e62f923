#pragma once

#include "engine/scene/Component.h"

namespace engine {

// Like dynamic_cast, but asks each class only once, because the interface and the tools cast thousands of
// components in every frame.
template <class T>
T* Cast(Component* component) {
    constexpr short Unknown = 0, HasNone = -1;
    // Where T begins in each class: bytes after the start of the component, plus 1. A table for each T, and
    // small, because the first use of a page of memory takes long.
    static short offsets[Component::MaxClasses];
    if (!component) return nullptr;

    char* const start = reinterpret_cast<char*>(component);
    short& offset = offsets[component->ClassNumber()];
    if (offset == Unknown) {
        T* const found = dynamic_cast<T*>(component);
        offset = found ? static_cast<short>(reinterpret_cast<char*>(found) - start + 1) : HasNone;
    }
    return offset == HasNone ? nullptr : reinterpret_cast<T*>(start + offset - 1);
}

}  // namespace engine
