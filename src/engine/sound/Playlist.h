#pragma once

#include <functional>
#include <string_view>

// Music: plays the songs of content/music/<playlist>.json one after the other, again and again.
namespace engine::Playlist {

bool Start(std::string_view name);  // returns false if there is no such playlist
void Stop();
void SetShuffled(bool shuffled);
void Pause();  // Resume() continues at the same place
void Resume();
float Volume();
// Calls `ended` after the fade, unless another fade has replaced it by then.
void FadeTo(float volume, float seconds = 0.0f, std::function<void()> ended = {});

void Update();  // called by the frame loop

}  // namespace engine::Playlist
