#include "engine/core/Heap.h"

#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

#include <cstdint>
#include <cstdlib>

#include "engine/core/Worker.h"

namespace engine {

void FillHeap() {
    constexpr int Megabyte = 1 << 20, Size = 96 * Megabyte, LargestBlock = 4 * Megabyte;
    mallopt(M_TRIM_THRESHOLD, 2 * Size);
    // Larger blocks, such as the pages for letters, are mostly empty. They come from the system one by one.
    mallopt(M_MMAP_THRESHOLD, LargestBlock);
    mallopt(M_TOP_PAD, Size);  // the heap grows by this much with the next block that needs more room
    void* const block = std::malloc(LargestBlock / 2);
    const auto pageSize = static_cast<uintptr_t>(sysconf(_SC_PAGESIZE));
    const uintptr_t begin = (reinterpret_cast<uintptr_t>(block) + pageSize - 1) / pageSize * pageSize;
    const auto end = reinterpret_cast<uintptr_t>(sbrk(0));
    std::free(block);
    // Piece by piece, because the main thread may have to wait for the end of a call. An older system
    // refuses, and the memory comes when it is used.
    static Worker worker;
    worker.Add([=] {
        for (uintptr_t piece = begin; piece + Megabyte <= end; piece += Megabyte)
            madvise(reinterpret_cast<void*>(piece), Megabyte, MADV_POPULATE_WRITE);
    });
}

}  // namespace engine
