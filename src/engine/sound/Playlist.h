#pragma once

#include <functional>
#include <string_view>

// The music: the songs of content/music/<playlist>.json, one after another, for ever.
namespace engine::Playlist {

bool Start(std::string_view name);  // from its first song; false when there is none
void Stop();
void SetShuffled(bool shuffled);
void Pause();  // goes on later where it was
void Resume();
float Volume();
// A fade that a later one replaces never ends.
void FadeTo(float volume, float seconds = 0.0f, std::function<void()> ended = {});

void Update();  // for the frame loop

}  // namespace engine::Playlist
