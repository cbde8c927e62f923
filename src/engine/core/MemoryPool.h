#pragma once

#include <cstddef>

// Memory for the small objects of a scene, which come and go by the thousand. Freed blocks are handed out
// again, which is several times as fast as the general allocator.
namespace engine {

void* AllocateFromPool(size_t size);
void ReturnToPool(void* block, size_t size);  // with the size for which it was taken

}  // namespace engine
