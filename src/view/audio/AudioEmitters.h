#pragma once

#include <vector>

class AudioEmitter;

// All spots of the level that make a sound of their own.
class AudioEmitters {
  public:
    static inline std::vector<AudioEmitter*> m_Emitters;

    static void Add(AudioEmitter& emitter);
    static void Remove(AudioEmitter& emitter);
    static void PlayAll();  // those that are silent
    static void StopAll();
    static void Clear();
};
