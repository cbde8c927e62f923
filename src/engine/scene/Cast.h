#pragma once

#include <cstddef>
#include <cstdint>
#include <typeinfo>

namespace engine {

// Like dynamic_cast, but caches the result for each class, because the interface and the tools cast thousands
// of objects in every frame, mostly of the same few classes.
template <class T, class Base>
T* Cast(Base* object) {
    struct Answer {
        const std::type_info* type;  // class of the object
        std::ptrdiff_t offset;       // from the start of the object to its T
        // False if the class has no T.
        bool isOne;
    };
    // Large enough that few classes share a slot, because these overwrite each other's results.
    constexpr size_t Size = 2048;
    static Answer answers[Size];
    if (!object) return nullptr;

    const std::type_info& type = typeid(*object);
    Answer& answer = answers[reinterpret_cast<uintptr_t>(&type) / sizeof(void*) / 3 % Size];
    auto* bytes = reinterpret_cast<const char*>(object);
    if (answer.type != &type) {
        T* found = dynamic_cast<T*>(object);
        answer = {&type, found ? reinterpret_cast<const char*>(found) - bytes : 0, found != nullptr};
    }
    return answer.isOne ? reinterpret_cast<T*>(const_cast<char*>(bytes + answer.offset)) : nullptr;
}

}  // namespace engine
