#include "engine/core/MemoryPool.h"

#include <new>

namespace engine {

#ifdef WITH_ASSERTIONS

// The address checker finds the use of a freed object only if its memory isn't used again at once.
void* AllocateFromPool(size_t size) {
    return ::operator new(size);
}
void ReturnToPool(void* block, size_t) {
    ::operator delete(block);
}

#else

namespace {

struct FreeBlock {
    FreeBlock* next;
};

constexpr size_t Step = 16, MaxPooledSize = 2048, ChunkSize = 16384;

// The free blocks of each size, in steps of 16 bytes. A block may be returned on another thread than the one
// that has taken it, and is then used there.
thread_local FreeBlock* freeBlocks[MaxPooledSize / Step + 1];

// Chunks are never freed, only their blocks are used again.
FreeBlock* MakeBlocks(size_t size) {
    char* const chunk = static_cast<char*>(::operator new(ChunkSize));
    FreeBlock* first = nullptr;
    for (size_t i = ChunkSize / size; i-- > 0;) first = new (chunk + i * size) FreeBlock{first};
    return first;
}

}  // namespace

void* AllocateFromPool(size_t size) {
    if (size > MaxPooledSize) return ::operator new(size);
    const size_t steps = (size + Step - 1) / Step;
    FreeBlock*& first = freeBlocks[steps];
    if (!first) first = MakeBlocks(steps * Step);
    FreeBlock* const block = first;
    first = block->next;
    return block;
}

void ReturnToPool(void* block, size_t size) {
    if (size > MaxPooledSize) return ::operator delete(block);
    FreeBlock*& first = freeBlocks[(size + Step - 1) / Step];
    first = new (block) FreeBlock{first};
}

#endif

}  // namespace engine
