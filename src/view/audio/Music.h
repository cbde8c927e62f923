#pragma once

#include "engine/scene/Ref.h"

class PlaylistController;

// Starts, pauses and resumes the soundtrack. Without a PlaylistController in the scene, nothing plays.
class Music {
  public:
    static inline bool m_PlayListFadeInComplete = true;

    static void Init();
    static void Start();
    static void Pause(float fadeTime);
    static void UnPause();

  private:
    static inline engine::Ref<PlaylistController> m_Controller;
    static inline float m_PlayListVolumeAtPauseTime = 1.0f;
};
