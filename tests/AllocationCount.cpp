#include "tests/AllocationCount.h"

#include <cstdlib>
#include <new>

static thread_local size_t count = 0;

size_t AllocationCount() {
    return count;
}

// The address sanitizer needs its own operators new and delete. It offers a hook that can count instead.
#ifdef __SANITIZE_ADDRESS__

extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*onMalloc)(const volatile void*, size_t),
                                                         void (*onFree)(const volatile void*));

[[maybe_unused]] static const int isCounting = __sanitizer_install_malloc_and_free_hooks(
    [](const volatile void*, size_t) { count++; }, [](const volatile void*) {});

#else

void* operator new(size_t size) {
    count++;
    if (void* memory = std::malloc(size != 0 ? size : 1)) return memory;
    throw std::bad_alloc();
}

// Also replaced, because std::stable_sort allocates its buffer with it and frees it with the delete below.
void* operator new(size_t size, const std::nothrow_t&) noexcept {
    count++;
    return std::malloc(size != 0 ? size : 1);
}

void operator delete(void* memory) noexcept {
    std::free(memory);
}

void operator delete(void* memory, size_t) noexcept {
    std::free(memory);
}

#endif
