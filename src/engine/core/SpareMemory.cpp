#include "engine/core/SpareMemory.h"

#include <unistd.h>

#include <algorithm>
#include <cstddef>
#include <cstdlib>

namespace engine {

void KeepMemoryReady() {
#ifndef WITH_ASSERTIONS  // the checkers have an allocator of their own, for which this would be useless work
    constexpr size_t Reserve = 4 << 20, Page = 4096, PagesAtOnce = 16;
    static char* next = nullptr;                         // the first page that wasn't used yet
    next = std::min(next, static_cast<char*>(sbrk(0)));  // the allocator may have given pages back
    // What the allocator gives out from now on comes from the place of this block.
    char* const block = static_cast<char*>(std::malloc(Reserve));
    if (!block) return;
    next = std::clamp(next, block, block + Reserve);
    for (char* const end = std::min(next + PagesAtOnce * Page, block + Reserve); next < end; next += Page)
        *const_cast<volatile char*>(next) = 0;
    std::free(block);
#endif
}

}  // namespace engine
