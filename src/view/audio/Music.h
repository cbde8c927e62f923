#pragma once

// Starts, pauses and resumes the soundtrack. Without a PlaylistController in the scene, nothing plays.
class Music {
  public:
    static inline bool m_PlayListFadeInComplete = true;

    static void Init();
    static void Start();
    static void Pause(float fadeTime);
    static void UnPause();

  private:
    static inline float m_PlayListVolumeAtPauseTime = 1.0f;
};
