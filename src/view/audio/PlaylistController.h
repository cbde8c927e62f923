#pragma once

#include "engine/scene/Component.h"

// Music plays only in a scene that has this component.
class PlaylistController : public engine::Component {
    FIELDS(PlaylistController)
    float m_Volume = 1.0f;  // of the whole playlist; multiplied by the player's setting
};
