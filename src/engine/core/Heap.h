#pragma once

namespace engine {

// Takes memory from the system before the main thread needs it, and keeps what is freed. Otherwise the system
// interrupts a frame at the first use of each 4 KB: a thousand times when a large window opens.
void FillHeap();

}  // namespace engine
