#pragma once

#include <cstddef>
#include <cstdint>
#include <typeinfo>

namespace engine {

// Like dynamic_cast, but remembers for each class how it answered: the interface and the tools ask thousands
// of objects in every frame, as a rule of the same few classes.
template <class T, class Base>
T* Cast(Base* object) {
    struct Answer {
        const std::type_info* type;  // of the whole object
        std::ptrdiff_t offset;       // of the T in it
        bool isOne;
    };
    constexpr size_t Size = 2048;  // enough that few classes share a place, since those forget each other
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
