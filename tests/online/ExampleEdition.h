#pragma once

#include <string>

#include "online/client/AuthenticationProvider.h"

// All that an edition with a web service has to add to the game: it signs the
// player in, starts the online features, and shows the buttons that lead to
// them, which the shipped edition hides. docs/SERVICE.md says where to put it.
class ExampleEdition : public AuthenticationProvider {
    FIELDS(ExampleEdition)
    std::string m_Token;  // a real edition gets the player's token from its platform

    void Authenticate() override;
    void Update() override;

  private:
    void Start();
    static void ShowHiddenButtons();
    static void ShowChallenge();
    static void ShowLevelLeaderboard();

    bool m_HasStarted = false;
};
