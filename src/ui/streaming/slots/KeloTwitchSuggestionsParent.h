#pragma once

#include <string>

#include "engine/scene/Component.h"

// Keeps the rows of a level's suggestions while another level is on screen.
class KeloTwitchSuggestionsParent : public engine::Component {
    FIELDS(KeloTwitchSuggestionsParent)
    std::string m_LayoutHash;

    // Removes the suggestions of these rows from KeloTwitchSuggestions, which lists those of the level on
    // screen.
    void RemoveSuggestions();
};
