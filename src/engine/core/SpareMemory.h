#pragma once

namespace engine {

// Called once a frame. The system clears each page of memory at its first use, and that can take longer than
// what the game does there. So the game uses some pages beforehand, a few in each frame, and a step that
// needs hundreds at once finds them ready.
void KeepMemoryReady();

}  // namespace engine
