#pragma once

namespace engine {

// Call this once in each frame of a level. The system clears each page of memory at its first use, and that
// can take longer than what the game does there. So the game uses some pages beforehand, a few in each frame,
// and a step that needs hundreds at once finds them ready.
void KeepMemoryReady();

}  // namespace engine
