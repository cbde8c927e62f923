#pragma once

#include <string>

#include "engine/scene/Component.h"

// Keeps the rows of a level's suggestions while another level is on screen. Panel_KeloTwitchMain_Suggestions
// moves them here and back.
class KeloTwitchSuggestionsParent : public engine::Component {
    FIELDS(KeloTwitchSuggestionsParent)
    std::string m_LayoutHash;  // identifies the level

    // Removes the suggestions of these rows from KeloTwitchSuggestions, which lists those of the level on
    // screen.
    void RemoveSuggestions();
};
