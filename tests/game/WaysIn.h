#pragma once

#include <map>
#include <string>
#include <vector>

#include "tests/game/Game.h"

struct CampaignLevel;

// Knows all ways in which a player gets into a level, and takes a snapshot of the game's state afterwards.
class WaysIn : public GameNotStarted {
  protected:
    struct Way {
        const char* name;
        GameState leadsTo;
        void (*take)();
    };
    // The values of the game's static fields, and what it shows, by name.
    using Picture = std::map<std::string, std::string>;

    void SetUp() override;
    static const std::vector<Way>& All();
    static Picture PictureAfter(const Way& way);
    static Picture TakePicture();
    static void Settle(GameState state);  // Waits until the game is in this state and its camera is at rest.
    // counts from 1, through all worlds
    static const CampaignLevel* Level(size_t number);
};
