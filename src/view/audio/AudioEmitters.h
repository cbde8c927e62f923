#pragma once

// The sounds of a landscape's mills and geysers. There are none yet.
class AudioEmitters {
  public:
    static void PlayAll() {}
    static void StopAll() {}
    static void Clear() {}
};
