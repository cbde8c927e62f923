#include "view/audio/Music.h"

#include "engine/sound/Playlist.h"

void Music::Start() {
    if (engine::Playlist::Start("soundtrack")) engine::Playlist::SetShuffled(true);
}
