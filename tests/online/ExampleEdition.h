#pragma once

#include <string>

#include "online/client/AuthenticationProvider.h"

// All that an edition with a web service adds to the game: it signs the player in, starts the online features
// and opens the ways to them that the shipped edition hides. docs/SERVICE.md says where it goes.
class ExampleEdition : public AuthenticationProvider {
    FIELDS(ExampleEdition)
    std::string m_Token;  // a real edition gets the player's own from its platform

    void Authenticate() override;
    void Update() override;

  private:
    static void OpenDoors();

    bool m_HasStarted = false;
};
