#pragma once

#include <string>

#include "engine/scene/Component.h"

// Holds the rows of a level's suggestions while another level is on screen.
class KeloTwitchSuggestionsParent : public engine::Component {
    FIELDS(KeloTwitchSuggestionsParent)
    std::string m_LayoutHash;

    void RemoveSuggestions();  // those of its rows, from the list of the level on screen
};
