#pragma once

#include <string_view>

#include "engine/math/Vector3.h"
#include "engine/sound/Sound.h"

// Plays the sounds of a run at a position in the world.
class SimAudio {
  public:
    static constexpr float DEFAULT_FADE_TIME_SECONDS = 0.2f;

    // With `useSimPitch`, the pitch follows the speed at which the run is shown.
    static void Play(std::string_view id, engine::Vector3 position, bool useSimPitch);
    static engine::Voice PlaySound3DFollowTransform(std::string_view id, engine::SceneObject& carrier);
    static engine::Voice Loop(std::string_view id, engine::Vector3 position, float volume, float pitch);
    static void StopLoop(engine::Voice& voice, bool skipTail);  // true: at once, without fading out
};
