#pragma once

#include <map>
#include <string>
#include <vector>

#include "tests/game/Game.h"

struct CampaignLevel;

// All ways into a level, and what it is like there.
class WaysIn : public GameNotStarted {
  protected:
    struct Way {
        const char* name;
        GameState leadsTo;
        void (*take)();
    };
    // What the game knows and shows, by the names of its fields.
    using Picture = std::map<std::string, std::string>;

    void SetUp() override;
    static const std::vector<Way>& All();
    static Picture PictureAfter(const Way& way);
    static Picture TakePicture();
    static void Settle(GameState state);  // until it has come, and its camera rests
    static const CampaignLevel* Level(size_t number);
};
