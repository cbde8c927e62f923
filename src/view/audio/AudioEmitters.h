#pragma once

#include <vector>

class AudioEmitter;

// The registry of all AudioEmitters in the level.
class AudioEmitters {
  public:
    static inline std::vector<AudioEmitter*> m_Emitters;

    static void Add(AudioEmitter& emitter);
    static void Remove(AudioEmitter& emitter);
    static void PlayAll();  // starts those that aren't playing yet
    static void StopAll();
    static void Clear();
};
