#pragma once

#include "engine/scene/Component.h"

// A scene that holds one has music.
class PlaylistController : public engine::Component {
    FIELDS(PlaylistController)
    float m_Volume = 1.0f;  // of all songs, before the player's setting
};
